import { compilePath } from './requests.ts';
import type { Answer, ServiceModule, ServiceRequest } from './module.ts';

/** What the next requests to a path get instead of the service's own answer. */
export interface PlannedAnswer {
  /** As in a route: `/v1/spaces/:spaceId/rooms`, `/v1/*`. */
  path: string;
  /** Any method, unless given. */
  method?: string;
  /** Without a status the service answers itself, after the delay. */
  status?: number;
  body?: unknown;
  headers?: Record<string, string>;
  delayMs?: number;
  /** How long the service's own answer is on its way, once the service has done what it was asked. */
  lateMs?: number;
  /** Cuts the connection without an answer. */
  dropped?: boolean;
  /** The most items that the service's own answer then lists, whatever the request asks for. */
  pageSize?: number;
  /** What the service's own answer then lacks, as `room.joinSettings`. */
  without?: string[];
  /** How many requests it is for; 1 unless given. */
  times?: number;
}

export interface RecordedRequest {
  method: string;
  path: string;
  query: Record<string, string>;
  headers: Record<string, string>;
  body: unknown;
  at: number;
}

/** Records requests and answers them as planned, for tests. */
export class Steering implements ServiceModule {
  private recorded: RecordedRequest[] = [];
  private planned: (PlannedAnswer & { left: number; pattern: RegExp })[] = [];

  readonly control = {
    answer: (plan: PlannedAnswer) => {
      this.planned.push({ ...plan, left: plan.times ?? 1, pattern: compilePath(plan.path) });
    },
    requests: () => this.recorded,
    /** Forgets the recorded requests and every planned answer. */
    reset: () => {
      this.recorded = [];
      this.planned = [];
    },
  };

  /** Called for every request before its route. */
  async intercept(
    method: string,
    path: string,
    request: ServiceRequest,
    answer: () => Promise<Answer>,
  ): Promise<Answer | 'dropped'> {
    if (path.startsWith('/control/')) return answer();
    this.recorded.push({
      method,
      path,
      query: Object.fromEntries(request.query),
      headers: request.headers as Record<string, string>,
      body: request.body instanceof Uint8Array ? `${request.body.length} bytes` : request.body,
      at: Date.now(),
    });

    const plan = this.planned.find(
      (candidate) => candidate.left > 0 && (candidate.method ?? method) === method && candidate.pattern.test(path),
    );
    if (!plan) return answer();
    plan.left -= 1;
    if (plan.delayMs) await new Promise((resolve) => setTimeout(resolve, plan.delayMs));
    if (plan.dropped) return 'dropped';
    if (plan.status) return { status: plan.status, body: plan.body, headers: plan.headers };

    const { query } = request;
    if (plan.pageSize) query.set('limit', String(Math.min(plan.pageSize, Number(query.get('limit')) || Infinity)));
    const own = await answer();
    if (plan.lateMs) await new Promise((resolve) => setTimeout(resolve, plan.lateMs));
    return plan.without ? { ...own, body: leaveOut(own.body, plan.without) } : own;
  }
}

function leaveOut(body: unknown, fields: string[]) {
  const rest = structuredClone(body);
  for (const field of fields) {
    const names = field.split('.');
    const last = names.pop()!;
    delete names.reduce((record, name) => record[name], rest as any)[last];
  }
  return rest;
}
