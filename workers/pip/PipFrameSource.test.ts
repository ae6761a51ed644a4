/*
 * Checks which tiles a frame gets and where they land, by running the data of PipFrameSource
 * through placeSlots and writing each tile as a short string. Most cases use a provider whose
 * frames are plain objects, as nothing is drawn. The last test has no provider and replaces the
 * page's document instead, so that the search for a video element is covered too.
 */
import { expect, test, vi } from 'vitest';
import { PipFrameSource } from './PipFrameSource.ts';
import { pipTemplates } from './pipTemplates.ts';
import { placeSlots } from './placeSlots.ts';
import type { VideoFrameProvider } from './VideoFrameProvider.ts';

const publishers = new Map([['camera', { kind: 'video', paused: false }]]);
const untouched = { videoIncline: 0, videoFlipH: false, videoFlipV: false };

/** A tile of the named person, whose camera hasn't sent a picture yet when it is "late". */
const tile = (name: string, isDynamicSlot = false) => ({
  slotId: isDynamicSlot ? 'dynamic' : `${name}_camera`,
  isDynamicSlot,
  videoTrackLabel: 'camera',
  peer: { name, peerId: name, publishers },
  videoTrack: { isMuted: false, track: { id: name } as MediaStreamTrack, unmute: () => Promise.resolve() },
  transformParams: untouched,
});
const videoFrameProvider = {
  startTrack() {},
  // Null for "late" makes the slot null, yet it still counts when the template is chosen. That is
  // why "b" stays in the right half at x 320.
  getLatestFrame: (id: string) => (id === 'late' ? null : { clone: () => ({ id }) }),
} as unknown as VideoFrameProvider;

/** Every tile as "name@x,y,width,height", with a star where the speaker icon stands for the picture. */
function draw(me: string | null, speaker: string | null, others: string[]) {
  const slots = {
    mySlot: me === null ? null : tile(me),
    dynamicSlot: speaker === null ? null : tile(speaker, true),
    forPiP: others.map((name) => tile(name)),
  };
  const frameData = new PipFrameSource({ slots, templates: pipTemplates, videoFrameProvider }).prepareFrameData();
  const tiles = placeSlots(frameData).map(({ slot, place: { x, y, width, height }, picture }) => {
    return `${slot.peer.name}${picture ? '' : '*'}@${[x, y, width, height].map(Math.round).join()}`;
  });
  return { height: frameData.outputHeight, tiles };
}

// Each row gives the title, oneself, the speaker, the others, then the expected height and tiles.
// Oneself takes a second band of 480 only when somebody else is there, hence 960. Three tiles in a
// row are 640 / 3 = 213.33 wide, so their edges round to 213 and 427.
test.each([
  ['nobody', null, null, [], 480, []],
  ['only oneself', 'me', null, [], 480, ['me@0,0,640,480']],
  ['oneself above another', 'me', null, ['a'], 960, ['a@0,480,640,480', 'me@0,0,640,480']],
  ['others alone', null, null, ['a', 'b'], 480, ['a@0,0,320,480', 'b@320,0,320,480']],
  ['a late picture keeps its place', null, null, ['late', 'b'], 480, ['b@320,0,320,480']],
  ['the speaker once', null, 'a', ['a', 'b'], 480, ['a@0,0,213,480', 'a*@213,0,213,480', 'b@427,0,213,480']],
  ['oneself speaking', 'me', 'me', ['a'], 960, ['me*@0,480,320,480', 'a@320,480,320,480', 'me@0,0,640,480']],
])('%s', (_, me, speaker, others, height, tiles) => {
  expect(draw(me, speaker, others)).toEqual({ height, tiles });
});

// The speaker takes one of twelve places, so of the twelve others "a" to "k" remain and "l" is
// cut. Tiles are 160 square in four columns and three rows, which puts "k" last at 480, 320.
test('a full frame drops the last one for the speaker', () => {
  const { tiles } = draw(null, 'speaker', [...'abcdefghijkl']);
  expect(tiles).toHaveLength(12);
  expect(tiles[0]).toBe('speaker@0,0,160,160');
  expect(tiles[11]).toBe('k@480,320,160,160');
});

test.each([
  ['on', false, 'dynamic'],
  ['off', true, undefined],
])('without a provider the speaker has a place only while the camera is on: %s', (_, paused, shown) => {
  // Just enough of a video element to count as ready: it has a width, and its state 4 is not below
  // 2.
  const picture = { videoWidth: 640, readyState: 4, HAVE_CURRENT_DATA: 2 };
  vi.stubGlobal('document', { querySelector: () => picture });
  vi.stubGlobal('CSS', { escape: String });
  const speaker = tile('a', true);
  speaker.peer.publishers = new Map([['camera', { kind: 'video', paused }]]);
  const slots = { mySlot: null, dynamicSlot: speaker, forPiP: [] };
  const source = new PipFrameSource({ slots, templates: pipTemplates, videoFrameProvider: null });
  // With the camera paused the slot is null before the page is searched, so the slotId is
  // undefined.
  expect(source.prepareFrameData().dynamicSlot?.slotId).toBe(shown);
  vi.unstubAllGlobals();
});
