/*
 * Feeds `CallsStore` odd answers to its request for the running call and checks which error keys
 * remain. An empty answer or record only means that there is no call, while an HTML page counts as
 * a failed load.
 */
import { expect, test } from 'vitest';
import { fakeService, type FakeAnswer } from '../Api/fakeService.fixture.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { ActiveCall, ActiveCallData } from '../OutsideData/activeCall.ts';
import { CallsStore } from './CallsStore.ts';
import type { RoomStore } from './RoomStore.ts';

test.each<[string, FakeAnswer, string[]]>([
  ['an empty answer', [200, ''], []],
  ['an empty record', [200, {}], []],
  ['a foreign page', [200, '<html>', { 'content-type': 'text/html' }], ['calls.callLoadError']],
])('%s in place of the state of the call', async (_, answer, errors) => {
  fakeService(pelQuintApiClient.api, () => answer);
  const store = new CallsStore({ id: 'room', spaceId: 'space' } as RoomStore);
  await store.fetchActiveCallData();
  expect(store.errors).toEqual(errors);
  // A call that arrives later takes the error back.
  store.setActiveCallData({ id: 'call' } as ActiveCall, {} as ActiveCallData);
  expect(store.errors).toEqual([]);
  store.dispose();
});
