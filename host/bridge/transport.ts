/** How a bridge script reaches the host. Each runtime brings its own; it is bundled into the script. */
export interface Transport {
  /** The origin on which the host expects this script's page. */
  readonly pageOrigin: string;
  /** Sends a request and answers the host's reply; rejects with the host's message. */
  request(channel: string, ...values: unknown[]): Promise<any>;
  /** Sends a message that has no reply. */
  post(channel: string, ...values: unknown[]): void;
  on(channel: string, listener: Listener): void;
  once(channel: string, listener: Listener): void;
  off(channel: string, listener: Listener): void;
  offAll(channel: string): void;
  /** Puts an object into the page's global scope, out of reach of what the page could change. */
  expose(name: string, object: object): void;
}

export type Listener = (...values: any[]) => void;

/** The page may have been led elsewhere, and a frame may show any site: only the expected page gets objects. */
export function isExpectedPage({ pageOrigin }: Transport) {
  return window.top === window && location.origin === pageOrigin;
}

/** The subscription rules of the bridge's objects. An operation that subscribes uses exactly one of them. */
export function subscriptions(transport: Transport) {
  return {
    replace: (channel: string, listener: Listener) => {
      transport.offAll(channel);
      transport.on(channel, listener);
    },
    add: (channel: string) => (listener: Listener) => transport.on(channel, wrapped(listener)),
    once: (channel: string) => (listener: Listener) => transport.once(channel, wrapped(listener)),
    removable: (channel: string) => (listener: Listener) => {
      const own = wrapped(listener);
      transport.on(channel, own);
      return () => transport.off(channel, own);
    },
  };
}

/** A listener of its own for each call, so that taking one off leaves another subscription of the same function. */
function wrapped(listener: Listener): Listener {
  return (...values) => listener(...values);
}
