/*
 * Passes a rendered channel to the join observer and, once that answers `readyEmitted`, posts
 * `chat.isReady` and closes a completed attempt.
 */
import { eventBus } from '#modules/Bus/eventBus.ts';
import { chatLogger } from '../ChatLogger.ts';
import type { Channel } from '../models/Channel.ts';
import type { Root } from '../models/Root.ts';

/** The first screen that is shown after a join makes the chat ready. */
export function reportChannelRendered(root: Root, channel: Channel) {
  const { joinObserver } = root.chat;
  // While a join is in flight, a scope other than the active attempt's stops here, before the
  // observer hears of the channel.
  if (root.isJoinInFlight && !root.isActiveJoinAttempt(joinObserver.getScope())) return;
  const { scope, completed, readyEmitted } = joinObserver.channelRendered(channel);
  if (!readyEmitted) return;
  eventBus.post('chat.isReady', true);
  if (completed) {
    root.completeJoinAttempt(scope);
    joinObserver.emitJoinCompleted(scope.joinGeneration);
  }
  chatLogger.info('Channel is ready', { channelId: channel.id });
}
