/** What the client uses of the support chat's own object. */
export interface SupportWidget {
  settings: object;
  messenger?: { state?: string };
  connect(key: string): void;
  track(name: string, properties?: object): void;
  identify(properties: object): void;
  auth(userId: string, token: string): void;
  onReady(callback: () => void): void;
  open(): void;
}

declare global {
  /* oxlint-disable no-var */
  var carrotquest: SupportWidget | undefined;
  /** Calls that wait for the widget: the name of the method, then its arguments. */
  var carrotquestasync: unknown[] | undefined;
  /* oxlint-enable no-var */
}

/** Takes calls until the widget's own object stands in its place. It has no `open`: there is nothing to open yet. */
export function createWidgetQueue(): SupportWidget {
  const queue: unknown[] = [];
  globalThis.carrotquestasync = queue;
  const stubs = queuedMethods.map((method) => [method, (...values: unknown[]) => void queue.push(method, values)]);
  return { settings: {}, ...Object.fromEntries(stubs) } as SupportWidget;
}

const queuedMethods = [
  'connect',
  'track',
  'identify',
  'auth',
  'onReady',
  'addCallback',
  'removeCallback',
  'trackMessageInteraction',
];
