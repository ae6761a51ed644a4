import type { IncomingMessage, OutgoingHttpHeaders } from 'node:http';
import type { WebSocket } from 'ws';
import type { Hosted } from '../state/hosted.ts';

/** Makes one module. `service/main.ts` lists them all; the first route that fits a request answers it. */
export type CreateModule = (hosted: Hosted) => ServiceModule;

/**
 * One capability of the local service: its REST routes, its sockets and the commands that tests may give it.
 * A module knows the others only through `Hosted`.
 */
export interface ServiceModule {
  routes?: Route[];
  /** WebSocket endpoints by path. */
  sockets?: Record<string, (socket: WebSocket, request: IncomingMessage) => void>;
  /** Commands of the control API, by name: `POST /control/<name>`. They exist only when the control API is on. */
  control?: Record<string, (body: never) => unknown>;
  /** Ends timers, connections and programs that the module holds. */
  close?(): void | Promise<void>;
}

export interface Route {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** With named segments: `/v1/spaces/:spaceId/rooms`. A last segment `*` takes the rest of the path. */
  path: string;
  /** Raise `new Refusal(403, { code: … })` to refuse. */
  handle(request: ServiceRequest): Answer | void | Promise<Answer | void>;
}

export interface ServiceRequest {
  /** Decoded named segments of the path. */
  params: Record<string, string>;
  query: URLSearchParams;
  headers: IncomingMessage['headers'];
  cookies: Record<string, string>;
  /** The parsed JSON body, the fields of a form, or the raw bytes of anything else. */
  body: any;
  /** Whose access token came with the request; null without a valid one. */
  session: Session | null;
  /** The address under which the caller reached the service: "http://localhost:8400". */
  origin: string;
}

export interface Answer {
  /** 200 with a body, 204 without, unless given. */
  status?: number;
  /** Sent as JSON, unless it is bytes. */
  body?: unknown;
  headers?: OutgoingHttpHeaders;
}

/** Who stands behind an access token. */
export interface Session {
  /** "user" for a signed-in person, anything else is a guest. */
  audience: string;
  subject: string;
  /** One per sign-in: every pair that grew out of it by refreshing shares it. */
  groupId: string;
}

export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body?: unknown,
  ) {
    super(`refused with ${status}`);
  }
}

/** The session of a request that needs one; 401 without. */
export function sessionOf(request: ServiceRequest): Session {
  if (!request.session) throw new Refusal(401, { code: 'unauthorized' });
  return request.session;
}

/** The session of a request that only a signed-in person may make; 401 for strangers, 403 for guests. */
export function userSessionOf(request: ServiceRequest): Session {
  const session = sessionOf(request);
  if (session.audience !== 'user') throw new Refusal(403, { code: 'forbidden' });
  return session;
}
