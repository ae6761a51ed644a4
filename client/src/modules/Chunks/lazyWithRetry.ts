import { type ComponentType, createElement, lazy } from 'react';
import { importInTries, importWithRetry, PAUSE_MS } from './importWithRetry.ts';

interface LazyChunk<Props> {
  default: ComponentType<Props>;
}

/**
 * A component that comes with its own chunk of the build. Show it inside a `Suspense`. What `preload` has brought before
 * is drawn at once; what it could not bring is loaded again.
 */
export function lazyWithRetry<Props extends object>(
  load: () => Promise<LazyChunk<Props>>,
): ComponentType<Props> & { preload(): Promise<void> } {
  let loaded: LazyChunk<Props> | undefined;
  const start = () => lazy(() => (loaded ? atOnce(loaded) : importWithRetry(load).catch(giveUp)));
  let component = start();
  // React keeps a failure, and asks for it again while it draws it. Whoever opens the place later gets new tries.
  const giveUp = (failure: unknown) => {
    setTimeout(() => (component = start()), PAUSE_MS);
    throw failure;
  };
  const preload = async () => {
    loaded = await importInTries(load);
  };
  return Object.assign((props: Props) => createElement(component, props), { preload });
}

/** A real promise answers a moment later, in which the place of the component would be empty. */
const atOnce = <Value>(value: Value) =>
  // oxlint-disable-next-line unicorn/no-thenable -- React asks for one
  ({ then: (resolve: (value: Value) => void) => resolve(value) }) as Promise<Value>;
