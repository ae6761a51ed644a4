import { type ComponentType, lazy } from 'react';
import { importWithRetry } from './importWithRetry.ts';

/** A component that comes with its own chunk of the build. Show it inside a `Suspense`. */
export function lazyWithRetry<Props>(load: () => Promise<{ default: ComponentType<Props> }>) {
  return lazy(() => importWithRetry(load));
}
