/*
 * Tests tiles through a whole test grid: their ids, the turning of the picture, zoom, order and
 * full screen. Each test gets a new grid, lets peers join, publishes or receives tracks and then
 * looks at the resulting slots. Publishing and receiving are separate steps, since a tile can
 * stand before its picture has arrived.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { eventBus, subscribe, type BusEvent } from '../Bus/eventBus.ts';
import { createTestTrack } from '../Peers/testMediaPeer.fixture.ts';
import { RoomRole } from '#shared/roles.ts';
import { UiEvent } from '#shared/busEvents.ts';
import { TrackLabel } from '#shared/media.ts';
import { DemoSlotType } from '#shared/ui.ts';
import { MediaTrack } from '../Peers/MediaTrack.ts';
import { makeSlotId, peerIdOfSlotId } from './PeerTrackSlot.ts';
import { Slot } from './Slot.ts';
import { sortSlots } from './slotOrder.ts';
import { SlotViewType, SpecialSlotId } from './slotViews.ts';
import { TestGrid } from './testGrid.fixture.ts';

let call: TestGrid;
beforeEach(() => {
  call = new TestGrid();
});
afterEach(() => {
  call.dispose();
});

/**
 * Gives a peer that has already joined a picture, which its tile finds by the label. The track is
 * returned so that a test can pause it.
 */
function receive(peerId: string, label: TrackLabel = TrackLabel.Camera) {
  const peer = call.peers.getPeer(peerId)!;
  const track = new MediaTrack(createTestTrack(label), peer);
  peer.setMediaTrack(track);
  return track;
}

test('a peer is found by the id of its tile', () => {
  // The id is p1_screen-video_x_1. Only the part before the first underscore counts, so the one in
  // the producer's id does no harm.
  expect(peerIdOfSlotId(makeSlotId('p1', TrackLabel.ScreenVideo, 'x_1'))).toBe('p1');
  // An empty producer id is dropped and leaves no underscore at the end.
  expect(makeSlotId('p1', TrackLabel.Camera, '')).toBe('p1_camera');
});

test('only the own camera is mirrored; a turned one is turned for all', () => {
  const transformParams = { videoFlipH: true, videoFlipV: true, videoIncline: 90 };
  call.join('me', { transformParams }, { isMe: true });
  call.join('other', { transformParams });
  call.join('strange', { transformParams: undefined });
  // A tile without a picture answers the untouched values whatever the peer has set, so all three
  // need one.
  for (const peerId of ['me', 'other', 'strange']) receive(peerId);
  call.publish('me', TrackLabel.ScreenVideo);
  receive('me', TrackLabel.ScreenVideo);
  const untouched = { videoFlipH: false, videoFlipV: false, videoIncline: 0 };
  expect(call.slotOf('me').transformParams).toEqual(transformParams);
  expect(call.slotOf('other').transformParams).toEqual({ ...transformParams, videoFlipH: false });
  expect(call.slotOf('strange').transformParams).toEqual(untouched);
  // The same peer's camera is turned, but the settings apply to the camera label alone.
  expect(call.slotOf('me', TrackLabel.ScreenVideo).transformParams).toEqual(untouched);
});

test.each([
  ['a shared screen, also the own one', 'me', TrackLabel.ScreenVideo, SlotViewType.Big, true],
  ['a small screen', 'me', TrackLabel.ScreenVideo, SlotViewType.Small, false],
  ['the own file', 'me', TrackLabel.CustomVideo, SlotViewType.Big, false],
  ["somebody else's file", 'other', TrackLabel.CustomVideo, SlotViewType.Big, true],
  ['a camera', 'other', TrackLabel.Camera, SlotViewType.Big, false],
])('what can be magnified: %s', (_, peerId, label, view, expected) => {
  call.join('me', {}, { isMe: true });
  call.join('other');
  call.publish(peerId, label);
  // No picture has been received yet, and zoom needs a track with an id, whatever the label.
  expect(call.slotOf(peerId, label).canZoom).toBe(false);
  receive(peerId, label);
  call.move(peerId, view, label);
  expect(call.slotOf(peerId, label).canZoom).toBe(expected);
});

test('small tiles: changed and shared first, moderators before others, the invitation last', () => {
  const invite = new Slot({
    slotId: SpecialSlotId.Invite,
    slotViewType: SlotViewType.Small,
    slotData: { type: DemoSlotType.InviteSlot },
  });
  const people = { a: RoomRole.User, b: RoomRole.User, c: RoomRole.Owner, d: RoomRole.User, e: RoomRole.Moderator };
  for (const [peerId, roleInRoom] of Object.entries(people)) call.join(peerId, { roleInRoom });
  for (const peerId of ['b', 'c']) call.publish(peerId, TrackLabel.Camera);
  call.publish('d', TrackLabel.ScreenVideo);
  call.move('d', SlotViewType.Small, TrackLabel.ScreenVideo);
  // The invitation goes in first and must come out last. A published camera outweighs the role: b,
  // a user, stands before e, a moderator without one. The camera of d is off too, yet it follows
  // its shared screen to the front.
  expect(sortSlots([invite, ...call.slots.small], call.slots.demo).map(({ slotId }) => slotId)).toEqual([
    'd_screen-video_screen-video-of-d',
    'd_camera',
    'c_camera',
    'b_camera',
    'e_camera',
    'a_camera',
    'invite_slot',
  ]);
});

/** What the rest of the page hears of full screen. */
class Ear {
  /**
   * Each entry also notes whether full screen was open at that moment: still true at the intent,
   * false at the close.
   */
  readonly heard: string[] = [];
  @subscribe(UiEvent.FullScreenCloseIntent) handleIntent({ payload }: BusEvent<typeof UiEvent.FullScreenCloseIntent>) {
    this.heard.push(`intent ${payload.slotId} ${call.slots.fullScreen.isOpen}`);
  }
  @subscribe(UiEvent.FullScreenClose) handleClose({ payload }: BusEvent<typeof UiEvent.FullScreenClose>) {
    this.heard.push(`close ${payload.slotId} ${call.slots.fullScreen.isOpen}`);
  }
}

test('full screen ends with the picture or its tile, and is told once', () => {
  const ear = new Ear();
  eventBus.register(ear);
  call.join('a');
  call.join('b');
  const { fullScreen } = call.slots;
  const track = receive('a');
  // The picture of b is paused, so opening its tile below must not replace a.
  receive('b').setIsPaused(true);

  fullScreen.open('a_camera');
  fullScreen.open('b_camera');
  fullScreen.open('a_camera');
  // A tile that only changes its size stays in full screen, and nothing is announced.
  call.move('a', SlotViewType.Big);
  expect([fullScreen.slot?.slotId, ear.heard]).toEqual(['a_camera', []]);
  fullScreen.close();
  // Taking the entries out with splice lets the next step count from zero.
  expect(ear.heard.splice(0)).toEqual(['intent a_camera true', 'close a_camera false']);

  fullScreen.open('a_camera');
  // The pause ends full screen, and resuming doesn't bring it back. The 2 entries are one intent
  // and one close.
  track.setIsPaused(true);
  track.setIsPaused(false);
  expect([fullScreen.isOpen, ear.heard.splice(0).length]).toEqual([false, 2]);

  fullScreen.open('a_camera');
  // When the peer leaves, its tile goes too, and the last thing heard must be the close.
  call.leave('a');
  expect([fullScreen.isOpen, ear.heard.splice(0).at(-1)]).toEqual([false, 'close a_camera false']);
  // No tile has this id, so there is nothing to open.
  fullScreen.open('unknown');
  expect(fullScreen.isOpen).toBe(false);
  eventBus.unregister(ear);
});
