/*
 * Carries the bridge's calls between the page and the host. Outgoing messages are encoded and
 * given to the host's binding; incoming ones arrive as events, and go either to a channel's
 * listeners or, by id, to the request that waits for them.
 */
import type { Listener, Transport } from '../../bridge/transport.ts';
import { askBeforeCapture } from './screenCapture.ts';
import { bindingName, decode, encode, messageEvent, type FromPage, type ToPage } from './messages.ts';

declare const hostPageOrigin: string;

/**
 * The function is kept in this module before its global name is deleted, so later scripts don't
 * find it there.
 */
const page = globalThis as unknown as Record<string, (text: string) => void>;
const sendText = page[bindingName]!;
delete page[bindingName];

const listeners = new Map<string, Set<Listener>>();
const waiting = new Map<number, PromiseWithResolvers>();
let lastId = 0;

interface PromiseWithResolvers {
  resolve(value: unknown): void;
  reject(error: Error): void;
}

addEventListener(messageEvent, (event) => {
  const message: ToPage = decode((event as CustomEvent<string>).detail);
  if ('channel' in message) {
    // Who begins to listen meanwhile hears the next message.
    for (const listener of Array.from(listeners.get(message.channel) ?? [])) listener(...message.values);
    return;
  }
  // An id that nobody waits for is ignored. Failure is compared with undefined, so an empty error
  // text still rejects.
  const request = waiting.get(message.id);
  waiting.delete(message.id);
  if (message.failure === undefined) request?.resolve(message.value);
  else request?.reject(new Error(message.failure));
});

const send = (message: FromPage) => sendText(encode(message));

export const transport: Transport = {
  pageOrigin: hostPageOrigin,

  request: (channel, ...values) =>
    new Promise((resolve, reject) => {
      const id = ++lastId;
      // Entered before sending, so that the answer finds its request.
      waiting.set(id, { resolve, reject });
      send({ id, channel, values });
    }),

  post: (channel, ...values) => send({ channel, values }),

  on(channel, listener) {
    if (!listeners.has(channel)) listeners.set(channel, new Set());
    listeners.get(channel)!.add(listener);
  },

  once(channel, listener) {
    // Takes itself off first, so a message that arrives while the listener runs doesn't call it
    // again.
    const first: Listener = (...values) => {
      transport.off(channel, first);
      listener(...values);
    };
    transport.on(channel, first);
  },

  off: (channel, listener) => void listeners.get(channel)?.delete(listener),
  offAll: (channel) => void listeners.delete(channel),

  // Properties defined this way can't be overwritten or deleted by the page, and freezing keeps
  // the object's own members as they are.
  expose: (name, object) => void Object.defineProperty(window, name, { value: Object.freeze(object) }),
};

askBeforeCapture(transport);
