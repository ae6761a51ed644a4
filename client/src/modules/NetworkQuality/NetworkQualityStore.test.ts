/*
 * Feeds the store with reports under a fake clock and checks what it indicates, how it restricts
 * the videos of others and what it sends as telemetry. Several waiting times are pinned from both
 * sides, with one check half a second before a change is due and one right at it. The peers are
 * observable, so they can change in the middle of a test.
 */
import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { NetworkQualityEntry, NetworkQualityGrade } from '#media-client/types.ts';
import { featureFlags } from '../Telemetry/featureFlags.ts';
import { TelemetryCollector } from '../Telemetry/TelemetryCollector.ts';
import { NetworkQualityStore } from './NetworkQualityStore.ts';

let store: NetworkQualityStore;
let room: ReturnType<typeof createRoom>;
const enabled = vi.spyOn(featureFlags, 'getFlagValue');
const push = vi.spyOn(TelemetryCollector, 'pushEvent').mockImplementation(() => {});

// The clock is faked before the store is made, and the spies are set back because they outlive
// each test.
beforeEach(() => {
  vi.useFakeTimers();
  push.mockClear();
  enabled.mockReturnValue(true as never);
  room = createRoom();
  store = new NetworkQualityStore({ roomStore: room, participantStore: {} } as never);
});
afterEach(() => void vi.useRealTimers());

const sender = () => ({
  isMe: false,
  hasActiveCameraPublishers: true,
  activePublishers: [{}],
  networkQuality: { uplink: { level: 'good' as NetworkQualityGrade } },
});

/** Two others who send their cameras over good uplinks. */
function createRoom() {
  const myPeer = { isMe: true, setNetworkQuality: vi.fn() };
  // MobX leaves myPeer as it is, so setNetworkQuality stays the mock whose calls a test reads.
  return observable({ myPeer, participantPeers: [sender(), sender()] }, { myPeer: false });
}

const entry = (level: NetworkQualityGrade, score?: number): NetworkQualityEntry => ({ level, reasons: [], score });
function report(downlink: NetworkQualityEntry, uplink = entry('good')) {
  store.setOwn({ uplink, downlink, device: entry('good') });
}
/** The media client goes on reporting the same. */
function last(seconds: number, downlink: NetworkQualityEntry) {
  // For 4.5 s that is nine rounds: each reports first and then lets 500 ms pass.
  for (let passed = 0; passed < seconds; passed += 0.5) {
    report(downlink);
    vi.advanceTimersByTime(500);
  }
}
const policy = () => store.videoPolicy.level;
const critical = entry('bad', 10);

test('a collapsed downlink counts after 5 s, shrinks the videos, and hides them 10 s later', () => {
  last(4.5, critical);
  expect([store.indicated.downlink.level, policy()]).toEqual(['fair', 'full']);
  last(0.5, critical);
  expect([store.indicated.downlink.level, policy()]).toEqual(['bad', 'lowered']);
  last(7, critical);
  expect(store.isIncomingCritical).toBe(false);
  last(0.5, critical);
  expect([store.isIncomingCritical, policy()]).toEqual([true, 'lowered']);
  last(2.5, critical);
  expect(store.visibleRestrictions).toEqual(['peers-video-hidden', 'layers-lowered']);
  expect(room.myPeer.setNetworkQuality.mock.lastCall![0].downlink.level).toBe('bad');
});

test('a bad downlink that still carries something never hides videos, and a poor one restricts nothing', () => {
  last(60, entry('poor', 40));
  expect(policy()).toBe('full');
  // The level is bad as in critical, but with a score of 25 instead of 10 even a whole minute only
  // lowers.
  last(60, entry('bad', 25));
  expect(policy()).toBe('lowered');
});

test('videos return step by step, and go again at once when that was too early', () => {
  last(15, critical);
  expect(policy()).toBe('hidden');
  // It takes 18 s of good reports to get from hidden to lowered; then 7.5 s of critical ones hide
  // again, where the first time took 10 s from lowered.
  last(17.5, entry('good'));
  expect(policy()).toBe('hidden');
  last(0.5, entry('good'));
  expect(policy()).toBe('lowered');

  last(7, critical);
  expect(policy()).toBe('lowered');
  last(0.5, critical);
  expect(policy()).toBe('hidden');
  // Now the network has to prove itself twice as long.
  last(35.5, entry('good'));
  // 35.5 s are too few and 36 s are enough, twice the 18 s of before.
  expect(policy()).toBe('hidden');
  last(0.5, entry('good'));
  expect(policy()).toBe('lowered');
  last(15, entry('good'));
  expect(policy()).toBe('full');

  // The next time it is the person who decides.
  last(60, critical);
  // After two hidings of its own the store only lowers and offers. What the person hides then
  // outlasts a minute of poor reports, which by themselves restrict nothing.
  expect([policy(), store.videoPolicy.isHideOffered]).toEqual(['lowered', true]);
  store.hidePeersVideoByUser();
  last(60, entry('poor'));
  expect(policy()).toBe('hidden');
  store.restorePeersVideoByUser();
  expect(policy()).toBe('full');
});

test('the downlink is not to blame for senders who are badly connected themselves', () => {
  last(6, critical);
  expect(policy()).toBe('lowered');
  // No time passes here: the indicated level and the policy follow the peers at once.
  runInAction(() => room.participantPeers.forEach(({ networkQuality }) => (networkQuality.uplink.level = 'poor')));
  expect([store.indicated.downlink.level, policy()]).toEqual(['fair', 'full']);
  // It stays explained until all of them are well.
  runInAction(() => (room.participantPeers[0]!.networkQuality.uplink.level = 'good'));
  expect(store.indicated.downlink.level).toBe('fair');
  runInAction(() => (room.participantPeers[1]!.networkQuality.uplink.level = 'good'));
  // No new report comes; the last critical one still stands and needs its 5 s anew.
  vi.advanceTimersByTime(5000);
  expect(store.indicated.downlink.level).toBe('bad');

  store.reset();
  report(entry('poor'), entry('bad'));
  vi.advanceTimersByTime(5000);
  expect(store.indicated.downlink.level).toBe('fair');
});

test('without anybody to see, restrictions are nobody’s business', () => {
  last(6, critical);
  runInAction(() => room.participantPeers.forEach((peer) => (peer.hasActiveCameraPublishers = false)));
  expect([policy(), store.visibleRestrictions]).toEqual(['lowered', []]);
});

test('switched off, nothing is restricted or reported', () => {
  last(6, critical);
  // The flag goes off while videos are lowered, so this also shows that a running restriction is
  // lifted.
  enabled.mockReturnValue(false as never);
  last(60, critical);
  expect(policy()).toBe('full');
  store.reset();
  expect(push).not.toHaveBeenCalled();
  expect(vi.getTimerCount()).toBe(0);
});

test('the sums of a call are sent every five minutes and at its end', () => {
  report(entry('poor', 45));
  vi.advanceTimersByTime(90_000);
  report(entry('good', 85));
  // 90 s of poor and 210 s of good make the 300 s of one report; the scores 45 and 85 count under
  // downScore40 and downScore80.
  vi.advanceTimersByTime(210_000);
  const quiet = { upKnownS: '300', upWorst: 'good', deviceKnownS: '300', deviceWorst: 'good' };
  expect(push.mock.lastCall).toEqual([
    'network_quality_report',
    {
      trigger: 'periodic',
      seq: '1',
      intervalS: '300',
      ...quiet,
      downKnownS: '300',
      downPoorS: '90',
      downEpisodes: '1',
      downWorst: 'poor',
      downScore40: '90',
      downScore80: '210',
    },
  ]);

  // These 20 s and the 3 s below make the 23 s of the second report. All 20 count as bad, though
  // bad is indicated only after 5 s; lowering and hiding fall within them, at 5 s and 15 s.
  last(20, critical);
  store.restorePeersVideoByUser();
  last(3, entry('good', 100));
  store.telemetry.recordPopupOpen();
  store.reset();
  expect(push.mock.lastCall![1]).toMatchObject({
    trigger: 'leave',
    seq: '2',
    intervalS: '23',
    downBadS: '20',
    downEpisodes: '1',
    downScore90: '3',
    lowered: '1',
    autoHidden: '1',
    userRestored: '1',
    quickRestored: '1',
    popupOpens: '1',
  });
  expect(push).toHaveBeenCalledTimes(2);
  expect(vi.getTimerCount()).toBe(0);
});
