/*
 * Checks how the local participant sends its hand state and network quality through a fake media
 * client. Each test starts with a new MyPeer, whose client records what it is asked to send and
 * then either fails or echoes it back as an event, which is how the change becomes visible on the
 * peer.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { AppData } from '#media-client/types.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { RoomType } from '#shared/rooms.ts';
import { MyPeer } from './MyPeer.ts';
import * as networkQuality from './peerNetworkQuality.ts';
import { createTestClient, TestMediaPeer } from './testMediaPeer.fixture.ts';

const sent: AppData[] = [];
let isServiceReachable = true;
let me: MyPeer;

beforeEach(() => {
  sent.length = 0;
  isServiceReachable = true;
  // Has to be on before MyPeer is built, as its constructor already reports the quality.
  vi.spyOn(networkQuality, 'isNetworkQualityEnabled').mockReturnValue(true);
  const sdkPeer = new TestMediaPeer('me', { name: 'Me' }, { isMe: true });
  const client = createTestClient([sdkPeer], async (record) => {
    sent.push(record);
    // Leaves a gap between sending and showing, in which the second press falls.
    await Promise.resolve();
    if (!isServiceReachable) throw new Error('unreachable');
    sdkPeer.observer.emit('app-data-updated', record);
  });
  me = new MyPeer({ client, sdkPeer, roomType: RoomType.Lesson });
});
afterEach(() => {
  // Takes the peer off the shared event bus, where it would still react to the next test's
  // settings.
  me.reset();
  vi.restoreAllMocks();
});

test('a hand is raised and lowered once, however often it is pressed before that shows', async () => {
  for (const isHandRaised of [true, false]) {
    await Promise.all([me.toggleRaiseHand(), me.toggleRaiseHand()]);
    expect(me.isHandRaised).toBe(isHandRaised);
  }
  expect(sent).toMatchObject([{ isHandRaised: true }, { isHandRaised: false, handRaisedAt: null }]);
});

const allowHands = (isHandRaisingAllowed: boolean) =>
  eventBus.post(RoomEvent.UpdateRoomSettings, { room: { isHandRaisingAllowed } });

test('a raised hand goes down when the room no longer allows hands', async () => {
  // The hand is down, so there is nothing to lower and nothing to send.
  allowHands(false);
  expect(sent).toEqual([]);
  await me.setIsHandRaised(true);
  allowHands(true);
  expect(me.isHandRaised).toBe(true);
  allowHands(false);
  await vi.waitFor(() => expect(me.isHandRaised).toBe(false));
});

test('network quality is told when it is news, and again when telling it failed', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const state = networkQuality.emptyNetworkQuality();
  await me.setNetworkQuality(state);
  expect(sent).toEqual([]);

  state.uplink = { level: 'bad', reasons: ['packet-loss'] };
  isServiceReachable = false;
  // This report is recorded and then fails. The next one succeeds, and the copy after it equals
  // what was sent, so two records remain.
  await me.setNetworkQuality(state);
  isServiceReachable = true;
  await me.setNetworkQuality(state);
  await me.setNetworkQuality({ ...state });
  expect(sent).toHaveLength(2);
  expect(me.networkQuality).toEqual(state);
});
