/*
 * Runs `PeersMedia` against twelve fake peers under fake timers and checks which cameras end up
 * subscribed. `createCall` builds a plain room around one observable `state`, and the functions it
 * returns change that state in actions, so the reactions in `VideoPlayback` fire as they would in
 * a call. A test makes a change, advances the clock past the 100 ms merge delay and the queued
 * requests, then reads `subscribed()`. Each test ends by disposing of `videoPlayback`, which stops
 * its reactions and takes it off the shared event bus.
 */
import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CallPeers } from '../Peers/CallPeers.ts';
import { createTestClient, createTestTrack, publicationOf, TestMediaPeer } from '../Peers/testMediaPeer.fixture.ts';
import { RoomType } from '#shared/rooms.ts';
import { logger } from '../Telemetry/logger.ts';
import { PeersMedia, type PlanSource } from './PeersMedia.ts';

/** Twelve people with cameras, six to a page; every request takes 50 ms. */
function createCall() {
  // `most` keeps the highest number of requests that ever ran at once, over all people of the
  // call.
  const load = { running: 0, most: 0 };
  const take = async () => {
    load.running += 1;
    load.most = Math.max(load.most, load.running);
    await new Promise((resolve) => setTimeout(resolve, 50));
    load.running -= 1;
  };
  const people = Array.from({ length: 12 }, (_, index) => {
    // Padding makes text order equal number order, and `subscribed` below turns 'p07' back into 7.
    const id = `p${String(index).padStart(2, '0')}`;
    const person = new TestMediaPeer(id, {}, { publishedMedia: [publicationOf('camera', id)] });
    // Each person gets mocks of their own, so a test can make the requests of a single camera fail
    // or hang.
    return Object.assign(person, { subscribe: vi.fn(take), unsubscribe: vi.fn(take) });
  });
  const peers = new CallPeers({ client: createTestClient(people), room: { type: RoomType.Lesson } });
  peers.loadPeers();

  const state = observable({ page: -1, isConnectionLost: false, isPiPOpen: false });
  // Page 1 takes the peers from 6 up to, not including, 12.
  const slots = () => peers.sortedPeers.slice(state.page * 6, state.page * 6 + 6).flatMap((peer) => peer.slots.all);
  const pagination = {
    paginatedSlotsViewType: null,
    get page() {
      // Page -1 is empty, so nothing is subscribed until a test turns to a page.
      const allSlots = state.page < 0 ? [] : slots();
      return { allSlots, bigSlots: [], smallSlots: allSlots, miniSlots: [] };
    },
  };
  const room = {
    // A getter, so that the reaction reads the observable itself; a copied value would stay false
    // for good.
    get isConnectionLost() {
      return state.isConnectionLost;
    },
    allPeers: peers.all,
    myPeer: null,
    roomVideoTracks: [],
    roomAudioTracks: [],
    grid: {
      slots: { pagination, forPiP: peers.sortedPeers.slice(5, 7).flatMap((peer) => peer.slots.all) },
      pictureInPicture: state,
    },
  };
  const currentPlan = { features: { hidePrivilegedParticipantsInRecording: true } };
  const payment = observable<PlanSource>({ currentPlan });
  const media = new PeersMedia(room, payment);
  const subscribed = () =>
    media.videoPublishers
      .filter(({ isSubscribed }) => isSubscribed)
      .map(({ producerId }) => Number(producerId.slice(1)));
  const turnTo = (page: number) => runInAction(() => (state.page = page));
  const loseConnection = (isLost: boolean) => runInAction(() => (state.isConnectionLost = isLost));
  const showPiP = (isOpen: boolean) => runInAction(() => (state.isPiPOpen = isOpen));
  // An unknown plan is stored as `false`, whose optional `features` read as undefined, so nobody
  // is hidden.
  const setPlan = (isKnown: boolean) =>
    runInAction(() => Object.assign(payment, { currentPlan: isKnown && currentPlan }));
  return { people, load, media, subscribed, turnTo, loseConnection, showPiP, setPlan };
}

const firstPage = [0, 1, 2, 3, 4, 5];
const secondPage = [6, 7, 8, 9, 10, 11];

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('exactly the cameras of the page are subscribed, five at a time', async () => {
  const { load, media, subscribed, turnTo } = createCall();
  turnTo(0);
  await vi.advanceTimersByTimeAsync(1000);
  expect(subscribed()).toEqual(firstPage);
  turnTo(1);
  await vi.advanceTimersByTimeAsync(1000);
  expect(subscribed()).toEqual(secondPage);
  expect(load.most).toBe(5);

  // Turned on while the first requests run, and again while that decision waits.
  turnTo(0);
  // The turn to page 0 is acted on after 100 ms, and its twelve requests take three rounds of 50
  // ms, until 250. The turn made at 120 comes through at 220 and waits for that end; the one made
  // at 230 falls into this wait.
  await vi.advanceTimersByTimeAsync(120);
  turnTo(1);
  await vi.advanceTimersByTimeAsync(110);
  turnTo(0);
  await vi.advanceTimersByTimeAsync(1000);
  expect(subscribed()).toEqual(firstPage);
  media.videoPlayback.dispose();
});

test('picture-in-picture adds its cameras to those of the page while it is open', async () => {
  const { media, subscribed, turnTo, showPiP } = createCall();
  turnTo(0);
  showPiP(true);
  await vi.advanceTimersByTimeAsync(1000);
  // The window shows peers 5 and 6; camera 5 is on the page already and counts once.
  expect(subscribed()).toEqual([...firstPage, 6]);
  showPiP(false);
  await vi.advanceTimersByTimeAsync(1000);
  expect(subscribed()).toEqual(firstPage);
  media.videoPlayback.dispose();
});

test('cameras that are switched off to save the network stay off on a new page and in picture-in-picture', async () => {
  const { media, subscribed, turnTo, showPiP } = createCall();
  turnTo(0);
  await vi.advanceTimersByTimeAsync(1000);
  // The switch is a plain field and drops nothing by itself; the page turn after it makes playback
  // look again.
  media.videoPlayback.setIsParticipantsVideoAutoDisabled(true);
  turnTo(1);
  await vi.advanceTimersByTimeAsync(1000);
  expect(subscribed()).toEqual([]);
  showPiP(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(subscribed()).toEqual([]);
  media.videoPlayback.dispose();
});

test('a recording drops the camera of somebody who becomes a speaker, when the plan says so', async () => {
  vi.stubGlobal('location', new URL('https://app.example/record/room'));
  const { people, media, subscribed, turnTo, setPlan } = createCall();
  turnTo(0);
  await vi.advanceTimersByTimeAsync(1000);
  people[2]!.observer.emit('app-data-updated', { roleInRoom: 'role_room_speaker' });
  await vi.advanceTimersByTimeAsync(1000);
  expect(subscribed()).toEqual([0, 1, 3, 4, 5]);

  // The recorder may be in the call before it knows the plan.
  setPlan(false);
  // The list of the page is the same with or without the plan, so only the reaction to the hiding
  // rule can bring camera 2 back.
  await vi.advanceTimersByTimeAsync(1000);
  expect(subscribed()).toEqual(firstPage);
  setPlan(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(subscribed()).toEqual([0, 1, 3, 4, 5]);
  media.videoPlayback.dispose();
  vi.unstubAllGlobals();
});

test('what a page asked for in vain while the connection was lost comes when it is back', async () => {
  const { people, media, subscribed, turnTo, loseConnection } = createCall();
  vi.spyOn(logger, 'error').mockImplementationOnce(() => {});
  const unmute = vi.fn(async () => {});
  people[0]!.observer.emit('track-start', createTestTrack('camera', { isMuted: true, unmute }));
  // Only the first request for camera 1 fails, and nothing repeats it until the connection
  // returns.
  people[1]!.subscribe.mockRejectedValueOnce(new Error('connection_lost'));
  loseConnection(true);
  turnTo(0);
  await vi.advanceTimersByTimeAsync(1000);
  expect(subscribed()).toEqual([0, 2, 3, 4, 5]);
  loseConnection(false);
  await vi.advanceTimersByTimeAsync(1000);
  expect([subscribed(), unmute.mock.calls.length]).toEqual([firstPage, 1]);
  media.videoPlayback.dispose();
});

test('a camera that is wanted again while it is being dropped stays', async () => {
  const { media, subscribed, turnTo } = createCall();
  turnTo(0);
  await vi.advanceTimersByTimeAsync(1000);
  const camera = media.videoPublishers[0]!;
  // Both calls go past the queue in the same tick, so the publisher itself has to sort them out.
  void camera.unsubscribe();
  void camera.subscribe();
  await vi.advanceTimersByTimeAsync(1000);
  expect(subscribed()).toEqual(firstPage);
  media.videoPlayback.dispose();
});

test('a request that hangs holds up the others for five seconds at most', async () => {
  const { people, media, subscribed, turnTo } = createCall();
  people[0]!.subscribe.mockReturnValue(new Promise(() => {}));
  turnTo(0);
  await vi.advanceTimersByTimeAsync(1000);
  turnTo(1);
  await vi.advanceTimersByTimeAsync(3000);
  // The hanging request began at about 100 ms and holds its place until 5100. The new page waits
  // for an idle queue, so at 4000 the old cameras are all still there.
  expect(subscribed()).toEqual([1, 2, 3, 4, 5]);
  await vi.advanceTimersByTimeAsync(3000);
  expect(subscribed()).toEqual(secondPage);
  media.videoPlayback.dispose();
});
