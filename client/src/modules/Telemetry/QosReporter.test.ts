/*
 * The tests drive a `QosReporter` through observable stores and an emitter, and compare the items
 * that reach `sendQoSEvents`. Before each test `start` builds a fresh reporter under fake timers.
 * `join` then puts the room store into the joined state, which sets off the reporter's own
 * reaction, and moving the clock brings out its verdict on the tracks.
 */
import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Emitter } from '#media-client/Emitter.ts';
import type { MediaClientEvents } from '#media-client/types.ts';
import { logger } from './logger.ts';
import { QosReporter } from './QosReporter.ts';

/**
 * Vitest lifts `vi.mock` above the imports, so the function that its factory calls must be lifted
 * too. `QosReporter.ts` builds a reporter on import, and that constructor already reads
 * `deviceStore` and calls `observer.on`, hence these default fields.
 */
const { createStores } = vi.hoisted(() => ({
  createStores: (fields: object = {}) => ({
    participantStore: { deviceStore: {}, client: { observer: { on() {} } } },
    roomStore: { calls: {} },
    ...fields,
  }),
}));
vi.mock('../Root/RootStore.ts', () => ({ rootStore: createStores() }));
vi.spyOn(logger, 'warn').mockImplementation(() => {});

interface Item {
  type: string;
  tag?: string;
  state?: string;
  meta?: object;
}
let items: Item[];
let stores: ReturnType<typeof start>;

beforeEach(() => {
  vi.useFakeTimers();
  items = [];
  stores = start();
});
afterEach(() => void vi.useRealTimers());

function start() {
  const observer = new Emitter<MediaClientEvents>();
  const deviceStore = observable({
    isDevicesLoaded: false,
    hasDeviceError: false,
    hasDevicePermissionError: true,
    availableAudioDevices: [{}],
    availableVideoDevices: [],
  });
  const room = { id: 'room', spaceId: 'space', calls: {}, isRoomJoined: false, isRoomReJoining: false };
  // With deep observation MobX would copy the plain peers, tracks and map. `revive` and `leave`
  // would then change objects that the reporter no longer looks at.
  const roomStore = observable({ ...room, allPeers: [] as object[], peers: new Map() }, {}, { deep: false });
  const fields = {
    participantStore: { deviceStore, client: { observer } },
    roomStore,
    userStore: {},
    pelQuintAnalyticsApiClient: { analytics: { sendQoSEvents } },
  };
  return { observer, deviceStore, roomStore, reporter: new QosReporter(createStores(fields) as never) };
}

/**
 * An async function without `await` runs through at once, so an item is in the list as soon as the
 * reporter sends it.
 */
const sendQoSEvents = async (sent: Item[]) => void items.push(...sent);

function join(tracks: object[], isRoomReJoining = false) {
  const peer = { peerId: 'anna', allMediaTracks: tracks.map((track) => ({ track })) };
  const peers = new Map([['anna', peer]]);
  // In one action the reaction runs after all fields are set. Set one by one, `isRoomJoined` would
  // set it off before the peers and the rejoin mark are there.
  runInAction(() => Object.assign(stores.roomStore, { isRoomJoined: true, isRoomReJoining, allPeers: [peer], peers }));
  return peers;
}
const live = { id: 't', label: 'camera', readyState: 'live', muted: false };
const dead = [{ peerId: 'anna', trackId: 't', trackLabel: 'camera' }];

test.each([
  ['everything arrived', [live], () => {}, 'got_all_tracks', { attempt: 'first', tracksCount: 1 }],
  ['there is nothing to come', [], () => {}, 'got_none_tracks', { attempt: 'first', tracksCount: 0 }],
  ['a picture came late', [{ ...live, muted: true }], revive, 'got_all_tracks', { attempt: 'second' }],
  ['a picture never came', [{ ...live, muted: true }], () => {}, 'got_some_tracks', { deadTracks: dead }],
  ['its sender left', [{ ...live, muted: true }], leave, 'got_all_tracks', { attempt: 'second' }],
])('after a join: %s', async (_, tracks, change, type, meta) => {
  const peers = join(tracks);
  // The first check comes at 5 s and the change after it, so only the second check, at 10 s, can
  // see the change.
  await vi.advanceTimersByTimeAsync(5000);
  change(tracks, peers);
  await vi.advanceTimersByTimeAsync(5000);
  expect(items).toMatchObject([
    { type: 'join_succeeded', category: 'room', roomId: 'room' },
    { type: 'devices_access_state', state: 'devices_access_denied' },
    { type, category: 'media', meta: { peersCount: 1, ...meta } },
  ]);
});

function revive(tracks: { muted?: boolean }[]) {
  tracks[0]!.muted = false;
}
function leave(_tracks: object[], peers: Map<string, object>) {
  // The peer stays in `allPeers`; the second check goes by this map to learn who is still there.
  peers.clear();
}

test('the reporter sees by itself what becomes of the connection and the devices', () => {
  runInAction(() => (stores.deviceStore.isDevicesLoaded = true));
  stores.observer.emit('connection-lost');
  stores.observer.emit('channel-state-inconsistent', { type: 'peer-unknown', peerId: 'x' });
  join([], true);
  // The join also sends `devices_access_state` as a fifth item, which is cut off here.
  expect(items.slice(0, 4)).toMatchObject([
    { type: 'devices_ready' },
    { type: 'connection_lost' },
    { type: 'room_state_inconsistent', tag: 'peer-unknown', meta: { peerId: 'x' } },
    { type: 'rejoin_succeeded' },
  ]);
});

test('a rejoin counts as that of a lost line until the channel is whole again', () => {
  const { observer, reporter } = stores;
  observer.emit('connection-lost');
  observer.emit('connection-restored');
  reporter.reportRoomReJoinAttempt();
  observer.emit('channel-state-synced');
  reporter.reportRoomReJoinAttempt();
  // Items without a state fall out, which leaves the two rejoin attempts. The restored line alone
  // does not change the reason; the synced channel does.
  expect(items.flatMap(({ state }) => state ?? [])).toEqual(['connection_lost', 'room_change']);
});
