import type { IncomingMessage, OutgoingHttpHeaders } from 'node:http';
import type { WebSocket } from 'ws';

/**
 * One capability of the local service: its REST routes, its sockets and the commands that tests may give it.
 * `service/main.ts` puts the modules together; a module knows the others only through `Hosted`.
 */
export interface ServiceModule {
  routes?: Route[];
  /** WebSocket endpoints by path. */
  sockets?: Record<string, (socket: WebSocket, request: IncomingMessage) => void>;
  /** Commands of the control API, by name: `POST /control/<name>`. They exist only when the control API is on. */
  control?: Record<string, (body: never) => unknown>;
  /** Ends timers and connections that the module holds. */
  close?(): void;
}

export interface Route {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** With named segments: `/v1/spaces/:spaceId/rooms`. */
  path: string;
  /** Raise `new Refusal(403, { code: … })` to refuse. */
  handle(request: ServiceRequest): Answer | void | Promise<Answer | void>;
}

export interface ServiceRequest {
  params: Record<string, string>;
  query: URLSearchParams;
  headers: IncomingMessage['headers'];
  /** The parsed JSON body, the fields of a form, or the raw bytes of anything else. */
  body: any;
  /** Whose access token came with the request; null without a valid one. */
  session: Session | null;
}

export interface Answer {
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
}

export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body?: unknown,
  ) {
    super(`refused with ${status}`);
  }
}
