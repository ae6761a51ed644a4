/*
 * Runs the monitor on fake time against plain objects that stand for the room, the media client
 * and one other participant; the fixer is the real one. `start` builds them and starts the checks,
 * a test then changes the objects it got back, and `wait` moves the clock. Checks fall on
 * multiples of five seconds and read the objects anew. Three of them collect a difference, and the
 * fourth, at 20 seconds, acts on it.
 */
import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { logger } from '../Telemetry/logger.ts';
import { StateConsistencyMonitor } from './StateConsistencyMonitor.ts';

/**
 * `vi.mock` is moved above the imports, so its factory can use `report` only if that is hoisted as
 * well.
 */
const { report } = vi.hoisted(() => ({ report: vi.fn() }));
vi.mock('../Telemetry/QosReporter.ts', () => ({ qosReporter: { reportSPARoomStateInconsistent: report } }));

beforeEach(() => {
  vi.useFakeTimers();
  report.mockClear();
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(logger, level).mockImplementation(() => {});
  vi.stubGlobal('addEventListener', vi.fn());
  vi.stubGlobal('removeEventListener', vi.fn());
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Anna publishes her microphone, which this page should hear. `subscribe` tells whether a new try helps. */
function start(kind: 'audio' | 'video' = 'audio', subscribe = () => false) {
  const producer = { id: 'p', paused: false, kind, label: kind === 'audio' ? 'microphone' : 'camera' };
  const track = {
    label: producer.label,
    isPaused: false,
    track: { readyState: 'live' },
    peerTrack: { consumer: { producerId: 'p', paused: false } },
  };
  const anna = {
    peerId: 'anna',
    allMediaTracks: [] as object[],
    allPublishers: [{ producerId: 'p', label: producer.label }],
    syncPublisher: vi.fn(async () => {
      const publisher = {
        kind,
        isSubscribed: false,
        async subscribe() {
          publisher.isSubscribed = subscribe();
          if (publisher.isSubscribed) anna.allMediaTracks = [track];
        },
      };
      return publisher;
    }),
  };
  const peers = new Map([['anna', anna]]);
  const hasPeerOnPage = vi.fn(() => true);
  const grid = { slots: { pagination: { hasPeerOnPage } } };
  // Shallow, so that a change of `isConnectionLost` reaches the monitor's reaction while the
  // nested objects stay the very ones the tests change and spy on.
  const roomStore = observable(
    {
      isConnectionLost: false,
      myPeer: { peerId: 'me' },
      grid,
      peersMedia: { audioTracks: { all: [] } },
      roomCall: { isJoinedCall: true, peers: { getPeer: (id: string) => peers.get(id) } },
    },
    {},
    { deep: false },
  );
  const client = {
    peers: [
      { id: 'me', role: 'host', producers: [producer] },
      { id: 'anna', role: 'host', producers: [producer] },
      { id: 'viewer', role: 'audience', producers: [] },
    ],
  };
  const params = { roomStore, grid, client, uiStore: { isParticipantsVideoDisabled: false } };
  const monitor = new StateConsistencyMonitor(params as never);
  monitor.startMonitoring();
  return { monitor, anna, track, peers, hasPeerOnPage, roomStore };
}
/**
 * The async variant lets promises settle between timers, which `syncPublisher` and `subscribe`
 * need to take effect.
 */
const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

test('a voice that does not arrive is fetched without a word', async () => {
  const { anna } = start('audio', () => true);
  await wait(19);
  expect(anna.syncPublisher).not.toHaveBeenCalled();
  await wait(60);
  expect(anna.syncPublisher).toHaveBeenCalledTimes(1);
  expect(report).not.toHaveBeenCalled();
});

test('a voice that never arrives is reported once, after four tries', async () => {
  const { anna, monitor } = start();
  // The first try comes with the check at 20 seconds and the other three within the next 12.1. A
  // later check finds that the fixer has failed, and reports.
  await wait(32.1);
  expect(anna.syncPublisher).toHaveBeenCalledTimes(4);
  await wait(60);
  expect(anna.syncPublisher).toHaveBeenCalledTimes(4);
  expect(report.mock.calls).toEqual([['track_missing', { producerId: 'p', kind: 'audio' }]]);
  monitor.stopMonitoring();
  expect(vi.getTimerCount()).toBe(0);
});

test('a missing participant is reported again only after having been there', async () => {
  const { anna, peers, track, roomStore } = start();
  anna.allMediaTracks = [track];
  peers.clear();
  await wait(15);
  // What was seen before a break in the connection proves nothing.
  runInAction(() => (roomStore.isConnectionLost = true));
  // Both checks in this gap return at once. Those at 30, 35 and 40 seconds collect anew, so the
  // report comes at 45.
  await wait(10);
  runInAction(() => (roomStore.isConnectionLost = false));
  await wait(15);
  expect(report).not.toHaveBeenCalled();
  await wait(60);
  expect(report.mock.calls).toEqual([['peer_missing', { peerId: 'anna' }]]);

  peers.set('anna', anna);
  // One check that sees Anna takes her key out of `reported`; the fourth check after she goes
  // reports her again.
  await wait(5);
  peers.clear();
  await wait(20);
  expect(report).toHaveBeenCalledTimes(2);
});

test('a voice that this page keeps paused is reported, a camera on another page is not missed', async () => {
  const { anna, track } = start();
  anna.allMediaTracks = [track];
  // For audio a paused consumer is wrong by itself, though the producer and the track agree.
  track.peerTrack.consumer.paused = true;
  await wait(20);
  expect(report.mock.calls).toEqual([['track_state_inconsistent', { producerId: 'p', kind: 'audio' }]]);

  const camera = start('video');
  camera.hasPeerOnPage.mockReturnValue(false);
  await wait(60);
  expect(camera.anna.syncPublisher).not.toHaveBeenCalled();
});
