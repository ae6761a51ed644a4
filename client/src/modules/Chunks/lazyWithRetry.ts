import { type ComponentType, lazy, type LazyExoticComponent } from 'react';
import { importInTries, importWithRetry } from './importWithRetry.ts';

interface LazyChunk<Props> {
  default: ComponentType<Props>;
}

/**
 * A component that comes with its own chunk of the build. Show it inside a `Suspense`. What `preload` has brought before
 * is drawn at once; what it could not bring is loaded again.
 */
export function lazyWithRetry<Props>(
  load: () => Promise<LazyChunk<Props>>,
): LazyExoticComponent<ComponentType<Props>> & { preload(): Promise<void> } {
  let loaded: LazyChunk<Props> | undefined;
  const component = lazy(() => (loaded ? atOnce(loaded) : importWithRetry(load)));
  const preload = async () => {
    loaded = await importInTries(load);
  };
  return Object.assign(component, { preload });
}

/** A real promise answers a moment later, in which the place of the component would be empty. */
const atOnce = <Value>(value: Value) =>
  // oxlint-disable-next-line unicorn/no-thenable -- React asks for one
  ({ then: (resolve: (value: Value) => void) => resolve(value) }) as Promise<Value>;
