/*
 * Drives CallPeers with imitated media peers: a test emits the events of the media client and
 * reads the lists, publishers and tiles that follow from them. A listener on the event bus notes
 * what the rest of the program would be told. It is registered before a call is loaded, since
 * loading already sends events.
 */
import { autorun } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus, subscribe, type BusEvent } from '../Bus/eventBus.ts';
import { CallEvent, ReactionEvent } from '#shared/busEvents.ts';
import { RoomType } from '#shared/rooms.ts';
import { CallPeers } from './CallPeers.ts';
import {
  createTestClient,
  createTestTrack,
  publicationOf,
  TestMediaPeer,
  TestStreamTrack,
} from './testMediaPeer.fixture.ts';

/** The events of the bus by topic. */
class Ear {
  heard: string[] = [];
  @subscribe(CallEvent.PeerAdded) handleAdded({ payload }: BusEvent<typeof CallEvent.PeerAdded>) {
    this.heard.push(`added ${payload.peerId}`);
  }
  /**
   * The payload is the id itself here, while that of an added peer is an object.
   */
  @subscribe(CallEvent.PeerDeleted) handleDeleted({ payload }: BusEvent<typeof CallEvent.PeerDeleted>) {
    this.heard.push(`deleted ${payload}`);
  }
  @subscribe(ReactionEvent.emitRaisedHand) handleHand({ payload }: BusEvent<typeof ReactionEvent.emitRaisedHand>) {
    this.heard.push(`hand of ${payload.userName}`);
  }
}

let ear: Ear;
let call: CallPeers;
beforeEach(() => {
  ear = new Ear();
  eventBus.register(ear);
});
afterEach(() => {
  eventBus.unregister(ear);
  // The call comes from load, so each test has to load one, or this would dispose of that of an
  // earlier test.
  call.dispose();
});

/**
 * Answers the loaded peers in the order given. A viewer is not in the call, so the exclamation
 * mark would hide a missing one.
 */
function load(...peers: TestMediaPeer[]) {
  call = new CallPeers({ client: createTestClient(peers), room: { type: RoomType.Lesson } });
  call.loadPeers();
  return peers.map(({ id }) => call.getPeer(id)!);
}

test('a whole call arrives in one step; viewers are not in it and the recorder stands apart', () => {
  const viewer = new TestMediaPeer('viewer', {}, { role: 'audience' });
  const recorder = new TestMediaPeer('recorder', { isBroadcaster: true });
  load(recorder, new TestMediaPeer('b'), viewer, new TestMediaPeer('A'), new TestMediaPeer('a', {}, { isMe: true }));

  expect(call.peers.map(({ peerId }) => peerId)).toEqual(['b', 'A', 'a']);
  // Peers keep their order of arrival, users are sorted. Comparing character codes alone would put
  // A before a.
  expect(call.users.map(({ peerId }) => peerId)).toEqual(['a', 'A', 'b']);
  // The recorder was loaded first but comes last in the full list.
  expect(call.all.at(-1)).toBe(call.recorderPeer);
  expect(call.myPeer?.peerId).toBe('a');
  // Of all who are there at loading, only the own peer is announced.
  expect(ear.heard).toEqual(['added a']);

  call.deletePeer('recorder');
  call.deletePeer('nobody');
  expect([call.recorderPeer, ear.heard.at(-1)]).toEqual([null, 'deleted recorder']);
  call.clearPeers();
  // Neither the unknown id nor clearing the call sends an event, so the count stays at two: one
  // added, one deleted.
  expect([call.all, call.myPeer, ear.heard.length]).toEqual([[], null, 2]);
});

test('a new role changes what a peer may do and where it is listed', () => {
  // Neither features nor nq can be read in this form. The peer still loads, without the right to
  // draw and with an unknown network level.
  const media = new TestMediaPeer('anna', { name: 'Anna', features: 'all of them', nq: 'garbage' });
  const [anna] = load(media);
  expect([anna!.features.canRemoteDrawing(), anna!.networkQuality.uplink.level]).toEqual([false, 'unknown']);

  // One update carries both the role and the raised hand: the lists change and the hand is
  // announced on the bus.
  media.observer.emit('app-data-updated', { name: 'Anna', roleInRoom: 'role_room_co-moderator', isHandRaised: true });
  expect([call.moderators, call.administrators]).toEqual([[anna], []]);
  expect(anna!.permissions.canModerateRoom).toBe(true);
  expect(ear.heard.at(-1)).toBe('hand of Anna');
  // A peer that joins later with the role must enter the list of moderators, and leave it when
  // deleted.
  call.addPeer(new TestMediaPeer('boris', { roleInRoom: 'role_room_co-moderator' }));
  expect(call.moderators).toHaveLength(2);
  call.deletePeer('boris');
  expect(call.moderators).toEqual([anna]);

  media.observer.emit('app-data-updated', { name: 'Anna', roleInRoom: 'role_room_user' });
  expect(call.moderators).toEqual([]);
});

test('sound is subscribed when it is published, video is left to the grid', () => {
  const media = new TestMediaPeer('anna', {}, { publishedMedia: [publicationOf('microphone', 'old')] });
  const [anna] = load(media);
  // A microphone that was published before loading is not requested by loading itself.
  expect(media.requests).toEqual([]);

  media.observer.emit('media-published', publicationOf('camera', 'cam'));
  // A paused microphone counts as published too: it is subscribed at once and replaces the old one
  // under the same label.
  media.observer.emit('publisher-paused', publicationOf('microphone', 'new', true));
  expect(media.requests).toEqual(['subscribe new']);
  expect(anna!.publishers.get('microphone')).toMatchObject({ producerId: 'new', paused: true });

  // The end of the one before it may come late.
  media.observer.emit('media-unpublished', publicationOf('microphone', 'old'));
  // The label alone does not decide: the ended producer is old, the current one is new, so the
  // entry stays.
  expect(anna!.publishers.has('microphone')).toBe(true);
});

test('a subscription that is under way is neither repeated nor taken back', async () => {
  const media = new TestMediaPeer('anna', {}, { publishedMedia: [publicationOf('camera', 'cam')] });
  const camera = load(media)[0]!.publishers.get('camera')!;
  // All three calls start before the first is answered. The second joins the request under way,
  // and the unsubscribe has no effect.
  await Promise.all([camera.subscribe(), camera.subscribe(), camera.unsubscribe()]);
  expect([media.requests, camera.isSubscribed]).toEqual([['subscribe cam muted'], true]);
});

test('a peer that loses its permissions is neither heard nor seen, what it shares goes on', async () => {
  const media = new TestMediaPeer('anna');
  load(media);
  const calls: string[] = [];
  for (const label of ['microphone', 'screen-audio', 'camera', 'screen-video', 'custom-video'] as const) {
    // Makes a method that records its name and label, so the order of calls can be compared across
    // tracks.
    const note = (what: string) => async () => void calls.push(`${what} ${label}`);
    media.observer.emit('track-start', createTestTrack(label, { mute: note('mute'), unmute: note('unmute') }));
  }
  media.observer.emit('produce-permissions-changed', { labels: [] });
  media.observer.emit('produce-permissions-changed', { labels: ['camera', 'microphone'] });
  // Only microphone and camera follow the permissions. Both screen tracks and the custom video are
  // missing here, although no permission was left in between.
  expect(calls).toEqual(['mute microphone', 'mute camera', 'unmute microphone', 'unmute camera']);
});

test('a tile stays the same while its camera goes off and on; another shared screen is another tile', () => {
  const media = new TestMediaPeer('anna');
  const [anna] = load(media);
  const slots = () => anna!.slots.all;
  // MobX keeps a computed value only while something observes it. The autorun does so here, as a
  // view would, so that tiles can be compared by identity.
  const dispose = autorun(() => slots().length);
  const [camera] = slots();
  // The camera has a tile before anything is published, and its id names no producer; that is why
  // it survives the camera going off.
  expect(camera!.slotId).toBe('anna_camera');

  media.observer.emit('media-published', publicationOf('camera', 'cam'));
  media.observer.emit('media-published', publicationOf('screen-video', 's1'));
  media.observer.emit('publisher-paused', publicationOf('camera', 'cam', true));
  const [screen] = slots();
  expect(slots()).toEqual([screen, camera]);
  // The id of a shared screen ends in its producer, so s1 and s2 are different tiles.
  expect([screen!.slotId, screen!.slotViewType]).toEqual(['anna_screen-video_s1', 'big']);

  media.observer.emit('publisher-paused', publicationOf('screen-video', 's1', true));
  expect(slots()).toEqual([camera]);
  media.observer.emit('publisher-resumed', publicationOf('screen-video', 's1'));
  // Pausing takes the tile off the list but does not discard it: the same object returns.
  expect(slots()[0]).toBe(screen);

  media.observer.emit('media-published', publicationOf('screen-video', 's2'));
  // The new screen takes the place of s1, and the camera stays behind it.
  expect(slots().map(({ slotId }) => slotId)).toEqual(['anna_screen-video_s2', 'anna_camera']);
  dispose();
});

test('the own shared screen ends for whoever captured it, once', () => {
  const media = new TestMediaPeer('anna', {}, { isMe: true });
  load(media);
  const ended = vi.fn();
  const mediaStreamTrack = new TestStreamTrack('video');
  // Browsers fire no ended event when a script stops a track, so whoever captured the screen
  // learns of it only if the event is sent explicitly.
  mediaStreamTrack.addEventListener('ended', ended);
  const track = createTestTrack('screen-video', { mediaStreamTrack });
  media.observer.emit('track-start', track);
  media.observer.emit('track-end', track);
  // A repeated end must not send the event again: the count below stays at 1.
  media.observer.emit('track-end', track);
  expect([mediaStreamTrack.readyState, ended.mock.calls.length, call.myPeer!.videoTracks]).toEqual(['ended', 1, []]);
});
