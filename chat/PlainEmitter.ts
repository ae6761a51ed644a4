/**
 * Keeps an array of listeners for each event name and calls them synchronously on emit. Adding and
 * removing both store a new array instead of changing the old one, so an emit under way finishes
 * over the list it began with, even when a listener removes itself.
 */
type Listener = (payload: any) => void;

type PayloadOf<Payload> = undefined extends Payload ? [payload?: Payload] : [payload: Payload];

/** Calls its listeners at once, in the order in which they came. */
export class PlainEmitter<Events> {
  private readonly listeners = new Map<keyof Events, Listener[]>();

  on<Name extends keyof Events>(name: Name, listener: (payload: Events[Name]) => void): this {
    this.listeners.set(name, [...(this.listeners.get(name) ?? []), listener]);
    return this;
  }

  once<Name extends keyof Events>(name: Name, listener: (payload: Events[Name]) => void): this {
    const onlyOnce = (payload: Events[Name]) => {
      // Removed before the call, so that a listener which emits the same name again is not called
      // twice.
      this.removeListener(name, onlyOnce);
      listener(payload);
    };
    return this.on(name, onlyOnce);
  }

  removeListener<Name extends keyof Events>(name: Name, listener: (payload: Events[Name]) => void): this {
    const left = (this.listeners.get(name) ?? []).filter((known) => known !== listener);
    this.listeners.set(name, left);
    return this;
  }

  /** Answers whether anybody listens. */
  emit<Name extends keyof Events>(name: Name, ...[payload]: PayloadOf<Events[Name]>): boolean {
    const listeners = this.listeners.get(name) ?? [];
    for (const listener of listeners) listener(payload);
    return listeners.length > 0;
  }
}
