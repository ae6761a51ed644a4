import { withoutSecrets } from './withoutSecrets.ts';

/** Tells of what nobody caught, always as an error, until the answered function is called. */
export function watchUncaught(type: 'error' | 'unhandledrejection', report: (error: Error) => void): () => void {
  const listener = (event: ErrorEvent | PromiseRejectionEvent) =>
    // Of an error in a script of another site the page learns only a text.
    report(errorOf('reason' in event ? event.reason : (event.error ?? event.message)));
  globalThis.addEventListener(type, listener);
  return () => globalThis.removeEventListener(type, listener);
}

/** Anything can be thrown, also the answer of a failed API call with its request inside. */
function errorOf(thrown: unknown): Error {
  if (thrown instanceof Error) return thrown;
  return new Error(typeof thrown === 'object' && thrown ? JSON.stringify(withoutSecrets(thrown)) : String(thrown));
}
