// @vitest-environment happy-dom
import { createRoot } from 'react-dom/client';
import { act } from 'react';
import { BrowserRouter } from 'react-router';
import { expect, test, vi } from 'vitest';
import { rootStore } from '#modules/Root/RootStore.ts';
import { Routes } from './Routes.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));

test('counters and the support chat hear of the page, but not of the token in its address', async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  // The spies must sit on the shared `rootStore`, set up before the first render sends anything.
  const { carrotQuest, metrics } = rootStore;
  const heard = vi.fn();
  vi.spyOn(metrics.marketing, 'trackPageView').mockImplementation(heard);
  vi.spyOn(carrotQuest, 'trackPageView').mockImplementation(heard);
  // Marked as ready by hand, since no service answers in this test.
  Object.defineProperty(carrotQuest, 'isReady', { value: true });
  // The router reads the address when it is first rendered, so it has to be in place by then.
  history.replaceState(null, '', '/change-email/apply?confirmationToken=one-time#accessToken=secret');

  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(() =>
    root.render(
      <BrowserRouter>
        <Routes />
      </BrowserRouter>,
    ),
  );
  // Both spies feed `heard`, so this expects one call from each; a query, a hash or a repeated
  // call would break the match.
  expect(heard.mock.calls).toEqual([['/change-email/apply'], ['/change-email/apply']]);
  act(() => root.unmount());
});
