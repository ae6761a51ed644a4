// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { ListEnd } from './ListEnd.tsx';

// React expects this flag wherever `act` is used; without it every update here would log a
// warning.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('whoever scrolls to the end while the page is busy gets the next items', async () => {
  // Set by the stub's constructor, which runs in the effect of `ListEnd`: `act` flushes that
  // effect, so the calls below find it assigned.
  let tell!: (changes: { isIntersecting: boolean }[]) => void;
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(callback: typeof tell) {
        tell = callback;
      }
      observe() {}
      disconnect() {}
    },
  );
  const onReached = vi.fn(async () => {});
  const root = createRoot(document.createElement('div'));
  act(() => root.render(<ListEnd count={20} onReached={onReached} />));
  await act(async () => tell([{ isIntersecting: false }]));
  expect(onReached).not.toHaveBeenCalled();
  // Two changes in one delivery, the older one out of view: only a reader of the last entry calls
  // `onReached`.
  await act(async () => tell([{ isIntersecting: false }, { isIntersecting: true }]));
  expect(onReached).toHaveBeenCalledOnce();
  act(() => root.unmount());
});
