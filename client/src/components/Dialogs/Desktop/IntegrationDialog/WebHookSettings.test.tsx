// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { WebHookStore } from '#modules/Integrations/WebHookStore.ts';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { WebHookSettings } from './WebHookSettings.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// Tells React that updates are wrapped in `act` here; otherwise it warns about an environment that
// isn't set up for it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

// The answers are functions so that the rejected promise is made only when it is handed over. Made
// in the table, it would count as an unhandled rejection.
test.each([
  ['its address', async () => ({ url: 'https://old.example' }), 'https://old.example'],
  ['that there is none', async () => Promise.reject(new Error('not_found')), ''],
])('the address of a webhook can be typed as soon as the service has said %s', async (_, answer, expected) => {
  // Assigned when the store calls `get`, which happens in the effect after mounting, so it is set
  // once the first `act` is over.
  let respond!: (webhook: Promise<object>) => void;
  const get = () => new Promise((resolve) => (respond = resolve));
  const page = document.createElement('div');
  const root = createRoot(page);
  await act(async () =>
    root.render(
      <StoresContext value={{ webHookStore: new WebHookStore({ get } as never) } as never}>
        <WebHookSettings spaceId="S" />
      </StoresContext>,
    ),
  );
  const field = page.querySelector<HTMLInputElement>('#webhook-url-input')!;
  expect(field.disabled).toBe(true);
  // Resolving with a promise makes the pending one follow it, so the second row really rejects.
  await act(async () => respond(answer()));
  expect([field.disabled, field.value]).toEqual([false, expected]);
  act(() => root.unmount());
});
