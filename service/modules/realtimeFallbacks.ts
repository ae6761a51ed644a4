import { EventEmitter } from 'node:events';
import { randomUUID } from 'node:crypto';
import { PassThrough } from 'node:stream';
import type { WebSocket } from 'ws';
import { Refusal, type CreateModule } from '../http/module.ts';

/**
 * The realtime channels for clients whose network lets no WebSocket through: the service speaks in a stream of
 * server-sent events, and the client sends its commands in requests of their own.
 */
export const realtimeFallbacks: CreateModule = ({ realtime }) => {
  const sessions = new Map<string, EmulatedSocket>();

  return {
    routes: [
      {
        method: 'GET',
        path: '/connection/sse',
        handle({ query }) {
          const socket = new EmulatedSocket();
          sessions.set(socket.session, socket);
          socket.on('close', () => sessions.delete(socket.session));
          realtime.accept(socket as unknown as WebSocket);
          socket.emit('message', query.get('cf_connect') ?? '');
          return {
            body: socket.stream,
            headers: { 'content-type': 'text/event-stream', 'cache-control': 'no-store' },
          };
        },
      },
      {
        method: 'POST',
        path: '/emulation',
        handle({ body }) {
          const socket = sessions.get(String(body.session));
          // The client then closes its stream and connects again.
          if (!socket) throw new Refusal(404, { code: 'not_found' });
          socket.emit('message', body.data);
        },
      },
    ],
  };
};

/** As much of a WebSocket as the realtime channels use of one. */
class EmulatedSocket extends EventEmitter {
  readonly session = randomUUID();
  readonly stream = new EventStream();

  constructor() {
    super();
    this.stream.on('close', () => this.emit('close'));
  }

  send(text: string) {
    if (!this.stream.writable) return;
    const message = JSON.parse(text);
    // Commands that come apart from the stream name its session.
    if (message.connect) Object.assign(message.connect, { session: this.session, node: 'local' });
    this.stream.write(`data: ${JSON.stringify(message)}\n\n`);
  }

  close(code: number, reason: string) {
    this.send(JSON.stringify({ push: { disconnect: { code, reason } } }));
    this.stream.end();
  }

  terminate() {
    this.stream.destroy();
  }
}

/** Ends as soon as its reader is gone. */
class EventStream extends PassThrough {
  override unpipe(destination?: NodeJS.WritableStream) {
    super.unpipe(destination);
    this.destroy();
    return this;
  }
}
