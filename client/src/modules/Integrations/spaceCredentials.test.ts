/*
 * Runs the two stores on fake APIs that have just the methods a test calls, to check how they
 * treat late answers and missing credentials, and that an update keeps a webhook on or off.
 */
import { expect, test, vi } from 'vitest';
import { OAuth2ClientStore } from './OAuth2ClientStore.ts';
import { WebHookStore } from './WebHookStore.ts';

test('a secret that comes after the dialog has closed is dropped', async () => {
  let answer!: (client: object) => void;
  // Hands out the resolve function, so that the test decides when the service answers: here after
  // the reset.
  const create = () => new Promise((resolve) => (answer = resolve));
  const store = new OAuth2ClientStore({ create } as never);
  const creation = store.create('S', vi.fn());
  store.reset();
  answer({ clientId: 'C', clientSecret: 'secret' });
  await creation;
  expect([store.clientSecret, store.isExists]).toEqual([undefined, false]);
});

test('a space without credentials is no failure; anything else is', async () => {
  const onFailure = vi.fn();
  // The first get fails with not_found, which withoutMissing swallows; the second fails with
  // forbidden, the one text that onFailure hears.
  const get = vi.fn().mockRejectedValueOnce(new Error('not_found')).mockRejectedValueOnce(new Error('forbidden'));
  const store = new OAuth2ClientStore({ get } as never);
  await store.get('S', onFailure);
  await store.get('S', onFailure);
  expect(onFailure.mock.calls).toEqual([['forbidden']]);
});

test.each([
  ['that is on', true, true],
  ['that is off', false, false],
  ['of which the service does not say whether it is on', undefined, true],
])('another address leaves a webhook %s as it is', async (_, isActive, sent) => {
  const get = vi.fn().mockResolvedValue({ url: 'https://a.example', isActive });
  const update = vi.fn().mockResolvedValue({ url: 'https://b.example', isActive: sent });
  const store = new WebHookStore({ get, update } as never);
  await store.get('S', vi.fn());
  // Only the address changes, so the last argument of update comes from what get stored; where
  // that is undefined, true is sent.
  store.setWebHookUrl('https://b.example');
  await store.update('S', vi.fn());
  expect(update).toHaveBeenCalledWith('S', 'https://b.example', sent);
});
