import type { EventHub } from './types.ts';

type Handler = (payload: any) => void;

/** The side of an event hub that also speaks. A handler that throws keeps no other from hearing. */
export class Emitter<Events> implements EventHub<Events> {
  private readonly handlers = new Map<keyof Events, Set<Handler>>();

  on<Name extends keyof Events>(name: Name, handler: (payload: Events[Name]) => void) {
    const handlers = this.handlers.get(name) ?? new Set();
    this.handlers.set(name, handlers.add(handler));
  }

  once<Name extends keyof Events>(name: Name, handler: (payload: Events[Name]) => void) {
    const onlyOnce = (payload: Events[Name]) => {
      this.off(name, onlyOnce);
      handler(payload);
    };
    this.on(name, onlyOnce);
  }

  off<Name extends keyof Events>(name: Name, handler: (payload: Events[Name]) => void) {
    this.handlers.get(name)?.delete(handler);
  }

  removeAllListeners(name: keyof Events) {
    this.handlers.delete(name);
  }

  emit<Name extends keyof Events>(
    name: Name,
    ...[payload]: Events[Name] extends undefined ? [] : [payload: Events[Name]]
  ) {
    // A copy: whoever is added meanwhile hears the next event.
    const handlers = Array.from(this.handlers.get(name) ?? []);
    for (const handler of handlers) {
      try {
        handler(payload);
      } catch (error) {
        reportError(error);
      }
    }
  }
}
