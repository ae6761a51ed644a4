/*
 * Keeps callbacks by message id and calls each one once, as soon as `check` finds its message; the
 * owner must call `check` whenever the messages change.
 */
import type { ChatEventData } from '../../boundary.ts';
import { chatLogger } from '../../ChatLogger.ts';
import type { Message } from '../../models/Message.ts';

type Watch = ChatEventData['WatchMessage'];

/** Tells whoever waits for a message once it stands in the list. */
export class MessageWatches {
  private readonly callbacks = new Map<string, Watch['callback']>();

  constructor(private readonly getMessages: () => readonly Message[]) {}

  add({ id, callback }: Partial<Watch> = {}) {
    if (!id || typeof callback !== 'function') return;
    // A second watch for the same id replaces the first.
    this.callbacks.set(String(id), callback);
    // The message may be there already.
    this.check();
  }

  check() {
    if (!this.callbacks.size) return;
    for (const message of this.getMessages()) {
      this.settle(String(message.id), message);
      // A watch may name either id.
      if (message.randomId) this.settle(message.randomId, message);
    }
  }

  private settle(id: string, message: Message) {
    const callback = this.callbacks.get(id);
    if (!callback) return;
    // Removed before the call, so that a callback which leads to another check isn't called twice.
    this.callbacks.delete(id);
    try {
      callback(message);
    } catch (e) {
      chatLogger.error('WatchMessage callback error', { e });
    }
  }
}
