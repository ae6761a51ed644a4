import type { JoinScope } from '../boundary.ts';
import type { Root } from '../models/Root.ts';

/** The join that it belonged to is over. Without a join nothing is ever stale. */
export const isStale = (root: Root, scope: JoinScope | null) => scope !== null && !root.isActiveJoinAttempt(scope);

export function traceOf({ chat: { joinObserver } }: Root, scope: JoinScope | null) {
  return scope ? joinObserver.getJoinTraceContext() : joinObserver.getRuntimeTraceContext();
}
