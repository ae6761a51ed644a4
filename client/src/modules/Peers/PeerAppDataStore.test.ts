/*
 * Drives a store through a client that keeps every record it is asked to send. Data goes out
 * through `setAttributes` and comes back just when a test calls `update`, so each test decides
 * what is still unconfirmed.
 */
import { expect, test, vi } from 'vitest';
import type { AppData } from '#media-client/types.ts';
import type { PeerAppData } from './peerAppData.ts';
import { PeerAppDataStore } from './PeerAppDataStore.ts';
import { createTestClient } from './testMediaPeer.fixture.ts';

function createStore(answer: (sent: AppData) => Promise<void>) {
  const sent: AppData[] = [];
  const client = createTestClient([], (record) => {
    sent.push(record);
    return answer(record);
  });
  return { sent, store: new PeerAppDataStore('anna', client, { name: 'Anna' }) };
}

test('a write carries what was written before it and has not come back', async () => {
  const { sent, store } = createStore(async () => {});
  // Both calls run up to their send before either is answered, so the second record already holds
  // the field of the first.
  await Promise.all([store.setAttributes({ isHandRaised: true }), store.setAttributes({ isNoMic: true })]);
  expect(sent[1]).toEqual({ name: 'Anna', isHandRaised: true, isNoMic: true });
  expect(store.data).toEqual({ name: 'Anna' });

  // What the service says later holds over what was sent before.
  store.update({ name: 'Renamed', isHandRaised: false, isNoMic: true });
  // Both writes were accepted, so `update` has dropped them, and the earlier `isHandRaised: true`
  // no longer covers the false.
  await store.setAttribute('image', 'a.png');
  expect(sent[2]).toEqual({ name: 'Renamed', isHandRaised: false, isNoMic: true, image: 'a.png' });
});

test('a refused write is forgotten, and a value that is there already is not sent', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { sent, store } = createStore(async ({ isNoCam }) => {
    if (isNoCam) throw new Error('refused');
  });
  expect(await store.setAttributes({ isNoCam: true })).toBe(false);
  expect(await store.setAttributes({ isNoMic: true })).toBe(true);
  expect(sent[1]).toEqual({ name: 'Anna', isNoMic: true } satisfies PeerAppData);
  // The accepted value has not come back through `update`, but `latest` holds it, so the count
  // stays at two.
  await store.setAttribute('isNoMic', true);
  expect(sent).toHaveLength(2);
});
