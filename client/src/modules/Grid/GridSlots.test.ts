/*
 * Plays short scripts of moves against a TestGrid and compares the tiles that result with a short
 * picture of them. Five peers, a to e, are in the call before each test; act turns a step into a
 * call on the grid, and picture writes the big, mini and small shared tiles back as text while it
 * checks that places and links agree. Further tests cover custom tiles, the tile of the speaker,
 * the small window, needless recomputation and the tile that invites.
 */
import { autorun, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '../Bus/eventBus.ts';
import { RoomRole } from '#shared/roles.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { TrackLabel } from '#shared/media.ts';
import { RoomType } from '#shared/rooms.ts';
import { DemoSlotType, GridViewSetting } from '#shared/ui.ts';
import { logger } from '../Telemetry/logger.ts';
import { Slot } from './Slot.ts';
import type { SlotPin } from '../OutsideData/activeCall.ts';
import { SlotViewType, SpecialSlotId } from './slotViews.ts';
import { TestGrid } from './testGrid.fixture.ts';

let call: TestGrid;
beforeEach(() => {
  call = new TestGrid();
  for (const peerId of ['a', 'b', 'c', 'd', 'e']) call.join(peerId);
});
// The grid listens on the shared eventBus, so it has to be gone before the next test makes
// another. Restoring the mocks gives the logger its own methods back.
afterEach(() => {
  call.dispose();
  vi.restoreAllMocks();
});

/** Small letters are screens, capitals cameras: `a+` starts, `a-` stops, `a!` is pinned, `A=mini` moves. `a*` is a file. */
function act(text: string) {
  // `D=big-secondary` splits into the name D, the sign = and the view big-secondary; for `a+` the
  // view is empty and stays unused.
  const [name, sign, view] = [text[0]!, text[1], text.slice(2) as SlotViewType];
  const peerId = name.toLowerCase();
  const label = name === peerId ? TrackLabel.ScreenVideo : TrackLabel.Camera;
  if (sign === '+') call.publish(peerId, label);
  if (sign === '*') call.publish(peerId, TrackLabel.CustomVideo);
  if (sign === '-') call.unpublish(peerId, label);
  // The pin is an empty object put straight into the map, so a script can rely only on its being
  // there, not on what it holds.
  if (sign === '!') runInAction(() => call.slots.pins.pins.set(call.slotOf(peerId, label).slotId, {} as SlotPin));
  if (sign === '=') call.move(peerId, view, label);
}

/**
 * A tile of the speaker gets the capital of whoever it shows at the moment, as a camera does.
 */
const nameOf = (slot: Slot) => {
  if (!slot.isPeerSlot()) return slot.slotId;
  return slot.isScreenSharingSlot ? slot.peer.peerId : slot.peer.peerId.toUpperCase();
};

/** The big tiles with their mini ones, and the screens that are small. */
function picture() {
  const { big, small, mini } = call.slots;
  // The expected list ends after two entries, so a third big tile fails here, as does a second one
  // that still calls itself big.
  expect(big.map(({ slotViewType }) => slotViewType)).toEqual(['big', 'big-secondary'].slice(0, big.length));
  // Checks both ways: no tile may be mini without a big one that links to it, and no link may lead
  // to a tile that isn't mini.
  expect(new Set(big.flatMap(({ miniSlot }) => miniSlot ?? []))).toEqual(new Set(mini));
  for (const { miniSlot, slotViewType } of big) {
    if (miniSlot) expect(miniSlot.slotViewType).toBe(slotViewType === 'big' ? 'mini' : 'mini-secondary');
  }
  // `a(D) b | c` reads: a is big with the camera of d inside, b is second, the screen of c is
  // small. Small cameras are left out, or they would fill each line.
  const shown = big.map((slot) => nameOf(slot) + (slot.miniSlot ? `(${nameOf(slot.miniSlot)})` : ''));
  return [...shown, '|', ...small.filter(({ isDemoSlot }) => isDemoSlot).map(nameOf)].join(' ');
}

test.each([
  ['the third screen arrives small', 'a+ b+ c+', 'a b | c'],
  ['whoever shares first stays first', 'b+ a+', 'b a |'],
  ['a later screen takes no place', 'b+ c+ a+', 'b c | a'],
  ['two join one: the first of them is shown', 'c+ a+&b+', 'c a | b'],
  ['three at once', 'a+&b+&c+', 'a b | c'],
  ['who comes late finds them in the order in which they began', 'c+&b+&a+', 'c b | a'],
  ['who comes late finds the file that came before two screens', 'a*&b+&c+', 'b a | c'],
  ['whoever sees them come does too', 'a* b+ c+', 'b a | c'],
  ['two join two', 'c+ d+ a+&b+', 'c d | a b'],
  ['beside a pinned tile everybody else is small', 'a+ b+ b! c+&d+', 'a b | c d'],
  ['a screen ends: the next one moves up, a small one stays', 'a+ b+ c+ a-', 'b | c'],
  ['a screen that comes back stands behind', 'a+ b+ a- a+', 'b a |'],
  ['a camera in a screen', 'a+ D=mini', 'a(D) |'],
  ['the next camera takes its place', 'a+ D=mini C=mini', 'a(C) |'],
  ['a camera moves from one screen to the other', 'a+ b+ D=mini D=mini-secondary', 'a b(D) |'],
  ['a screen ends and returns its camera', 'a+ b+ D=mini a-', 'b |'],
  ['a screen ends inside another one', 'a+ b+ b=mini b-', 'a |'],
  ['a screen moves up with its camera', 'a+ b+ D=mini-secondary a-', 'b(D) |'],
  ['nothing big to stand in', 'D=mini', '|'],
  ['a big camera pushes the only screen aside', 'a+ D=big', 'D a |'],
  ['a big camera pushes the first of two screens out', 'a+ b+ D=big', 'D b | a'],
  ['a big camera becomes second', 'a+ b+ D=big-secondary', 'a D | b'],
  ['two screens swap, cameras and all', 'a+ b+ D=mini b=big', 'b a(D) |'],
  ['a screen is made small and big again', 'a+ b+ D=mini a=small a=big', 'a b |'],
  ['a big camera with another one inside becomes mini', 'a+ D=big C=mini D=mini-secondary', 'a(D) |'],
])('%s', (_, steps, expected) => {
  // Moving a tile to mini with nothing big to hold it logs a warning, which one of the cases does
  // on purpose.
  vi.spyOn(logger, 'warn').mockImplementation(() => {});
  // Each step is one action, so reactions see the moves joined by & as a single change. That is
  // how `a+&b+` differs from `a+ b+`, where they run in between.
  for (const step of steps.split(' ')) runInAction(() => step.split('&').forEach(act));
  expect(picture()).toBe(expected);
});

test('who leaves or is put off the screen takes only the own tiles along', () => {
  for (const step of ['a+', 'b+', 'D=mini', 'C=mini-secondary']) act(step);
  call.leave('d');
  expect(picture()).toBe('a b(C) |');

  call.change('c', { isOutOfScreen: true });
  call.change('a', { isOutOfScreen: true });
  expect(picture()).toBe('a b |');
  // Off the screen, a keeps its shared screen but loses its camera, c shared nothing and is gone
  // altogether, and d has left. In the list of peers a is missing too, although its screen still
  // shows.
  expect(call.slots.all.map(nameOf)).toEqual(['a', 'b', 'B', 'E']);
  expect(call.slots.peers.map(({ peerId }) => peerId)).toEqual(['b', 'e']);
});

test('custom tiles stand behind screens, and one id belongs to one tile', () => {
  const error = vi.spyOn(logger, 'error').mockImplementation(() => {});
  const slotData = { type: DemoSlotType.EmbeddedContent, id: '1', url: 'https://example.org', startedUserId: 'a' };
  // Makes a new tile each time, so the second one is refused for its id and not for being the same
  // object.
  const makePage = () => new Slot({ slotId: SpecialSlotId.EmbeddedContent, slotViewType: SlotViewType.Big, slotData });
  expect(call.slots.addCustomSlot(makePage())).not.toBeNull();
  expect(call.slots.addCustomSlot(makePage())).toBeNull();
  expect(error).toHaveBeenCalledOnce();
  act('c+');
  expect(picture()).toBe('c embedded_content_slot |');
  call.slots.removeCustomSlot('unknown');
  call.slots.removeCustomSlot(SpecialSlotId.EmbeddedContent);
  expect([picture(), call.slots.getSlot('unknown')]).toEqual(['c |', null]);
  call.slots.addEmptySlots(1, 2);
  // Big are the screen of c and one empty tile; small are the five cameras and two empty tiles.
  expect([call.slots.big.length, call.slots.small.length]).toEqual([2, 7]);
});

test('the tile of the speaker comes with the first word, follows the talk and is no tile of its own', () => {
  call.grid.viewSettings.setIsEnabled(GridViewSetting.DynamicSlot, true);
  expect(call.slots.dynamicSlot).toBeNull();
  call.speak('b');
  const { dynamicSlot } = call.slots;
  // The same tile turns to the next speaker instead of being replaced, so its place and its mini
  // tile can outlast a change of speaker.
  call.speak('c');
  expect([call.slots.dynamicSlot, dynamicSlot?.peer.peerId]).toEqual([dynamicSlot, 'c']);
  expect(call.slots.all).not.toContain(dynamicSlot);
  expect(call.slots.getSlot(SpecialSlotId.Dynamic)).toBe(dynamicSlot);

  // With it two tiles are big already.
  act('a+');
  // Takes the first place from the screen of a, which moves to second; the screen of b then finds
  // both places taken.
  call.slots.setSlotView(dynamicSlot!, SlotViewType.Big);
  act('b+');
  expect(call.slots.bigWithDynamic.map(nameOf)).toEqual(['C', 'a']);
  expect([dynamicSlot!.slotViewType, call.slotOf('a', TrackLabel.ScreenVideo).slotViewType]).toEqual([
    'big',
    'big-secondary',
  ]);
  act('E=mini');
  expect(dynamicSlot!.miniSlot).toBe(call.slotOf('e'));
  call.leave('e');
  expect(dynamicSlot!.miniSlot).toBeNull();
  call.slots.setSlotView(dynamicSlot!, SlotViewType.Small);

  call.grid.viewSettings.setIsEnabled(GridViewSetting.DynamicSlotOnlyWithPaginatedSlots, true);
  expect([call.pagination.pagesCount, call.slots.dynamicSlot !== null]).toEqual([2, true]);
  // Ending the screen of a takes the speaker's tile away under this setting; twelve more people
  // bring it back, showing c, who spoke last.
  act('a-');
  expect(call.slots.dynamicSlot).toBeNull();
  call.joinMany(12);
  expect(call.slots.dynamicSlot?.peer.peerId).toBe('c');
});

test.each([
  ['those who are large come first', 'B=big C=big-secondary', ['B', 'C', 'A']],
  ['those in a large tile come first', 'd+ d=big C=mini', ['C', 'A', 'B']],
  ['none is a shared screen, a file or the own one', 'a+ b* M=big', ['A', 'B', 'C']],
])('of the faces in the small window %s', (_, moves, expected) => {
  call.join('m', {}, { isMe: true });
  // Only a, b, c and m turn a camera on, so the tiles of d and e are missing from the lists. The
  // own camera stays out even when it is big.
  for (const move of ['A+', 'B+', 'C+', 'M+', ...moves.split(' ')]) act(move);
  expect(call.slots.forPiP.map(nameOf)).toEqual(expected);
});

test('a microphone changes no list of tiles', () => {
  act('a+');
  // The autorun runs once when it is made. A count that is still 1 at the end proves that a
  // microphone, a role and the network quality reach none of the three lists.
  let runs = 0;
  const stop = autorun(() => {
    void [call.pagination.page, call.slots.forPiP, call.slots.all];
    runs += 1;
  });
  call.publish('b', TrackLabel.Microphone);
  call.change('c', { roleInRoom: RoomRole.User, nq: { u: { l: 'bad', r: [] } } });
  stop();
  expect(runs).toBe(1);
});

test.each([
  ['a host alone in a public room', { roleInRoom: RoomRole.Owner }, RoomType.Lesson, true],
  ['a guest alone', { roleInRoom: RoomRole.Guest }, RoomType.Lesson, false],
  ['a host alone in a webinar', { roleInRoom: RoomRole.Owner }, RoomType.Webinar, false],
])('the tile that invites: %s', (_, appData, type, expected) => {
  // A room of its own beside the shared one; afterEach clears only that one, so the test disposes
  // of this room itself.
  const room = new TestGrid(type);
  const isOffered = () => room.slots.getSlot(SpecialSlotId.Invite) !== null;
  room.join('me', appData, { isMe: true });
  expect(isOffered()).toBe(expected);
  // Both the shared screen and the demo have to end before the tile can be offered again; somebody
  // else joining withdraws it.
  room.publish('me', TrackLabel.ScreenVideo);
  eventBus.post(CallEvent.StartDemo, { isMyDemo: true, demoType: 'board' });
  expect(isOffered()).toBe(false);
  room.unpublish('me', TrackLabel.ScreenVideo);
  eventBus.post(CallEvent.StopDemo, { isMyDemo: true, demoType: 'board' });
  expect(isOffered()).toBe(expected);
  room.join('guest');
  expect(isOffered()).toBe(false);
  room.dispose();
});
