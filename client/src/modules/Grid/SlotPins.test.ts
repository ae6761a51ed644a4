/*
 * Runs pins through whole grids and checks where the tiles end up. Pins come in as an event on the
 * bus or with the record of the call; tiles come and go through `TestGrid`; what is sent out is
 * read from a spy on the API client. Time is faked, because waiting pins are applied only after a
 * delay, so a test must advance the clock before it looks. Some tests use one page, and one sets
 * up several pages that hear the same bus.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { TrackLabel } from '#shared/media.ts';
import { RoomRole } from '#shared/roles.ts';
import { DemoSlotType, GridViewSetting } from '#shared/ui.ts';
import { logger } from '../Telemetry/logger.ts';
import { Slot } from './Slot.ts';
import type { SlotPin } from '../OutsideData/activeCall.ts';
import { SlotViewType, SpecialSlotId } from './slotViews.ts';
import { TestGrid } from './testGrid.fixture.ts';

let call: TestGrid;
beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(logger, 'info').mockImplementation(() => {});
  call = new TestGrid();
  call.join('me', {}, { isMe: true });
  for (const peerId of ['a', 'b']) call.join(peerId);
});
afterEach(() => {
  call.dispose();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const { Big, BigSecondary, Mini, MiniSecondary, Small } = SlotViewType;
/**
 * Has to spell the ids just as the tiles carry them, since `getSlot` compares whole strings.
 */
const screenOf = (peerId: string) => `${peerId}_screen-video_screen-video-of-${peerId}`;
const cameraOf = (peerId: string) => `${peerId}_camera`;
/**
 * The type is the same even for screens and boards. Placing tiles reads only `meta`, so this
 * matters just where sent pins are compared: there the type is replaced or left out.
 */
const pin = (slotId: string, slotViewType: SlotViewType): SlotPin => ({
  targetId: slotId,
  type: 'participant',
  meta: { slotId, slotViewType },
});
/**
 * The default sender is somebody else, so an empty list sends pinned tiles home. From `me` the
 * same list is ignored unless the grid is shared.
 */
const announce = (pins: SlotPin[], userId = 'moderator') =>
  eventBus.post(RoomEvent.PinsUpdatedInCall, { pins, userId });
/** The service tells everybody of the pins that it gets. */
const answerPins = () =>
  vi.spyOn(pelQuintApiClient.calls, 'pinSlots').mockImplementation(({ pins }) => {
    // Posted before the promise resolves, and `SlotPins.pinSlots` reaches this call without
    // awaiting anything, so the tiles have already moved when the caller gets its promise.
    announce(pins as SlotPin[], 'me');
    return Promise.resolve({ data: {} } as never);
  });
/**
 * Undefined when no such tile is on the page, which differs from `Small`.
 */
const viewOf = (slotId: string) => call.slots.getSlot(slotId)?.slotViewType;

test('everybody follows the pins, and what they no longer name returns', () => {
  call.publish('a', TrackLabel.ScreenVideo);
  // The order in which they come does not matter.
  announce([pin(cameraOf('me'), Mini), pin(cameraOf('b'), Big), pin(screenOf('a'), BigSecondary)]);
  expect([cameraOf('b'), screenOf('a'), cameraOf('me')].map(viewOf)).toEqual([Big, BigSecondary, Mini]);
  expect(call.slots.getSlot(cameraOf('b'))!.miniSlot?.slotId).toBe(cameraOf('me'));
  // The camera was pinned as mini before, so it does not count as a tile that the user put there,
  // and goes back to its original `Small`.
  announce([pin(cameraOf('b'), Big), pin(screenOf('a'), BigSecondary)]);
  expect(viewOf(cameraOf('me'))).toBe(Small);

  // A screen comes big by itself. Its pin to `Small` keeps it out of the search for main windows,
  // so both places stay empty until the empty list below frees it.
  announce([pin(screenOf('a'), Small)]);
  expect([cameraOf('b'), screenOf('a'), cameraOf('me')].map(viewOf)).toEqual([Small, Small, Small]);
  announce([]);
  expect(viewOf(screenOf('a'))).toBe(Big);
});

test('who let go of all tiles keeps the own view of them', () => {
  // Leaves one pin in force. The first empty list from `me` returns before anything is touched, so
  // both the pin and the view survive it.
  announce([pin(cameraOf('a'), Big)]);
  announce([], 'me');
  expect(viewOf(cameraOf('a'))).toBe(Big);

  // While the grid is everybody's, the others see the tile small now.
  call.grid.viewSettings.setIsEnabled(GridViewSetting.AutoSyncGridView, true, false);
  announce([], 'me');
  expect([viewOf(cameraOf('a')), call.slots.pins.has(cameraOf('a'))]).toEqual([Small, false]);
});

test('pins wait for their tiles, and a mini one for the tile that holds it', () => {
  // None of the three can be placed: the screen and the board are not there, and the camera finds
  // no big tile to hold it.
  call.loadCall({ pins: [pin(cameraOf('a'), Mini), pin(screenOf('c'), Big), pin(SpecialSlotId.Board, Small)] });
  // Longer than the 100 ms after which waiting pins are tried, so the camera is small because it
  // has no holder, not because it is too early.
  vi.advanceTimersByTime(200);
  expect(viewOf(cameraOf('a'))).toBe(Small);

  call.join('c');
  call.publish('c', TrackLabel.ScreenVideo);
  const slotData = {
    type: DemoSlotType.Microboard,
    id: '1',
    demonstrationId: 'demo',
    authorLink: '',
    visitorsLink: '',
    startedUserId: '',
  };
  // Comes as `Big`, so `Small` below can only be the work of the pin that waited for it.
  call.slots.addCustomSlot(new Slot({ slotId: SpecialSlotId.Board, slotViewType: Big, slotData }));
  vi.advanceTimersByTime(100);
  expect([screenOf('c'), cameraOf('a'), SpecialSlotId.Board].map(viewOf)).toEqual([Big, Mini, Small]);
  expect([...call.slots.pins.pinsWithoutSlot]).toEqual([]);
});

test('the dynamic tile comes with its pin and goes with it', () => {
  // The tile need not exist beforehand: placing a pin with this id adds it.
  announce([pin(SpecialSlotId.Dynamic, Big)]);
  expect(viewOf(SpecialSlotId.Dynamic)).toBe(Big);
  // The tile goes because its pin is missing from the new list and the dynamic tile is not enabled
  // in the view settings.
  announce([pin(cameraOf('a'), Big)]);
  expect(call.slots.dynamicSlot).toBeNull();
});

test('news of the same call, or of one without pins, leave the own places alone', () => {
  call.move('a', Big);
  // With no pins before and none now, `setPins` is not called. If it were, the camera would return
  // to `Small` as a changed tile without a pin.
  call.loadCall({ pins: [] });
  expect(viewOf(cameraOf('a'))).toBe(Big);
});

test('the menu of a place offers what is there to choose, and sends the choice while the grid is everybody’s', async () => {
  const pinSlots = vi.spyOn(pelQuintApiClient.calls, 'pinSlots').mockResolvedValue({ data: {} } as never);
  vi.spyOn(pelQuintApiClient.calls, 'syncGridViewSettings').mockResolvedValue({ data: {} } as never);
  const { settings } = call.slots;
  const camera = call.slotOf('a');
  // Nothing is big yet, so there is neither a second place to take nor a tile to be mini in.
  expect(settings.getSlotViewMenuSettings(camera).selectableSlots).toEqual([Big]);

  call.publish('b', TrackLabel.ScreenVideo);
  announce([pin(screenOf('b'), Big)]);
  expect(settings.getSlotViewMenuSettings(camera)).toMatchObject({
    selectableSlots: [Big, BigSecondary, Mini],
    disabledSlots: [Big],
  });
  // The only big tile is not offered the second place, nor a place inside itself.
  expect(settings.getSlotViewMenuSettings(call.slotOf('b', TrackLabel.ScreenVideo)).selectableSlots).toEqual([Big]);

  call.promote();
  expect(settings.getSlotViewMenuSettings(camera).disabledSlots).toEqual([]);
  // The choice stays on this page, because the grid is not shared yet.
  settings.setSlotViewSettings(camera, Mini);
  expect(pinSlots).not.toHaveBeenCalled();
  call.grid.viewSettings.setIsEnabled(GridViewSetting.AutoSyncGridView, true);
  settings.setSlotViewSettings(camera, BigSecondary);
  await vi.waitFor(() => expect(pinSlots).toHaveBeenCalledTimes(2));
  // The whole list goes out and replaces the old one, so the screen that did not move is in it
  // too. `Big` stands before `BigSecondary`, and the screen's type comes from the tile.
  expect(pinSlots).toHaveBeenLastCalledWith({
    spaceId: 'space',
    roomId: 'room',
    pins: [{ ...pin(screenOf('b'), Big), type: 'screensharing' }, pin(cameraOf('a'), BigSecondary)],
    shouldReplace: true,
  });
});

const embedded = () => {
  const slotData = { type: DemoSlotType.EmbeddedContent, id: 'page', url: '', startedUserId: '' };
  return new Slot({ slotId: SpecialSlotId.EmbeddedContent, slotViewType: Big, slotData });
};
/**
 * The two ids differ on purpose, to show which of them becomes the `targetId`.
 */
const boardOf = (demonstrationId: string) => {
  const links = { authorLink: '', visitorsLink: '', startedUserId: '' };
  const slotData = { type: DemoSlotType.Microboard, id: 'microboard', demonstrationId, ...links };
  return new Slot({ slotId: SpecialSlotId.Board, slotViewType: Big, slotData });
};

test('a link demonstration has no pin and keeps no other tile from having one; a board goes by its demonstration', async () => {
  const pinSlots = vi.spyOn(pelQuintApiClient.calls, 'pinSlots').mockResolvedValue({ data: {} } as never);
  call.promote();
  call.slots.addCustomSlot(embedded());
  call.move('a', Big);
  expect(viewOf(SpecialSlotId.EmbeddedContent)).toBe(BigSecondary);
  // Both tiles have a changed view, the page being moved from `Big` to `BigSecondary`, but only
  // the camera has a pin type. The page is dropped silently and the result is still true.
  expect(await call.slots.pins.pinSlots(call.slots.withChangedView, true)).toBe(true);
  expect(pinSlots.mock.lastCall![0].pins).toEqual([pin(cameraOf('a'), Big)]);

  // The board was never added to the grid: a pin is made from the tile alone.
  await call.slots.pins.pinSlots([boardOf('demo')]);
  expect(pinSlots.mock.lastCall![0].pins).toMatchObject([{ targetId: 'demo', type: 'board' }]);
});

test('a page from the web takes the place that is left, for everybody', () => {
  answerPins();
  call.promote();
  call.grid.viewSettings.setIsEnabled(GridViewSetting.AutoSyncGridView, true, false);
  const { settings } = call.slots;
  const places = () => [screenOf('a'), screenOf('b'), SpecialSlotId.EmbeddedContent].map(viewOf);
  const page = embedded();
  call.slots.addCustomSlot(page);
  expect(settings.getSlotViewMenuSettings(page).disabledSlots).toEqual([Small]);

  for (const peerId of ['a', 'b']) call.publish(peerId, TrackLabel.ScreenVideo);
  // Only the first place gets a big pin. The second goes to the page before any screen, because
  // the page could not get it back through a pin, and so the screen of `a` is small.
  settings.setSlotViewSettings(call.slotOf('b', TrackLabel.ScreenVideo), Big);
  expect(places()).toEqual([Small, Big, BigSecondary]);
  // Now pins hold both places, and nothing is left for the page.
  settings.setSlotViewSettings(call.slotOf('a', TrackLabel.ScreenVideo), BigSecondary);
  expect(places()).toEqual([BigSecondary, Big, Small]);
  expect(settings.getSlotViewMenuSettings(page).disabledSlots).toEqual([]);
});

test('who leads the grid pins what others would see elsewhere, and keeps the place of who is away', async () => {
  const pinSlots = answerPins();
  for (const peerId of ['c', 'd']) call.join(peerId);
  const share = async (peerId: string) => {
    call.publish(peerId, TrackLabel.ScreenVideo);
    // Gives reactions and requests time to finish before the next screen comes.
    await vi.advanceTimersByTimeAsync(1000);
  };
  call.grid.viewSettings.setIsEnabled(GridViewSetting.AutoSyncGridView, true, false);
  for (const peerId of ['b', 'a', 'c']) await share(peerId);
  expect(pinSlots).not.toHaveBeenCalled();

  // Another place that becomes free would go to the third screen.
  call.change('me', { roleInRoom: RoomRole.Owner });
  call.promote();
  await vi.advanceTimersByTimeAsync(1000);
  // The third screen is pinned too, though it is small: it came big, so without a pin it would
  // take the next free place.
  const places = [pin(screenOf('b'), Big), pin(screenOf('a'), BigSecondary), pin(screenOf('c'), Small)];
  expect(pinSlots.mock.lastCall![0].pins.map(({ meta }) => meta)).toEqual(places.map(({ meta }) => meta));

  // The pin of `b` stays in force. The screen of `a` moves up from the second place, and the new
  // one of `d` fills the gap, since that of `c` is pinned small. Everybody works this out alike,
  // so no second request is needed.
  call.leave('b');
  await share('d');
  expect([screenOf('a'), screenOf('d')].map(viewOf)).toEqual([Big, BigSecondary]);
  expect(pinSlots).toHaveBeenCalledTimes(1);
});

test('pins of screens that ended leave the others in the order in which they began', () => {
  // `b` begins first although `a` joined first, so the two orders can be told apart.
  for (const peerId of ['b', 'a']) call.publish(peerId, TrackLabel.ScreenVideo);
  call.loadCall({ pins: [pin(screenOf('gone'), Big), pin(cameraOf('me'), Small)] });
  expect([screenOf('b'), screenOf('a')].map(viewOf)).toEqual([Big, BigSecondary]);
  // The pin says `BigSecondary`, but the tile pinned as `Big` is gone, so the screen of `b` moves
  // up and the unpinned one of `a` follows it.
  call.loadCall({ pins: [pin(screenOf('gone'), Big), pin(screenOf('b'), BigSecondary)] });
  expect([screenOf('b'), screenOf('a')].map(viewOf)).toEqual([Big, BigSecondary]);
});

test('every page shows the same main windows after each move, whoever came when', async () => {
  const pinSlots = answerPins();
  // The pages below share one bus with this grid, which would otherwise react to their pins as
  // well.
  call.dispose();
  const people = ['anna', 'boris', 'olga'];
  const pages: TestGrid[] = [];
  const enter = (me: string, shared: string[] = []) => {
    const page = new TestGrid();
    pages.push(page);
    // The set keeps somebody who is already among `people` from joining twice.
    for (const peerId of new Set([...people, me])) page.join(peerId, {}, { isMe: peerId === me });
    page.grid.viewSettings.setIsEnabled(GridViewSetting.AutoSyncGridView, true, false);
    if (shared.length === 0) return page;
    page.slots.addCustomSlot(embedded());
    for (const peerId of shared) page.publish(peerId, TrackLabel.ScreenVideo);
    // A newcomer missed the events and gets the last list that was sent, as part of the call's
    // record.
    page.loadCall({ pins: pinSlots.mock.lastCall![0].pins as SlotPin[] });
    return page;
  };
  const expectSame = async (...expected: string[]) => {
    await vi.advanceTimersByTimeAsync(2000);
    const seen = pages.map(({ slots }) => slots.big.map(({ slotId }) => slotId));
    expect(seen).toEqual(pages.map(() => expected));
  };
  for (const me of people) enter(me);
  const olga = pages[2]!;
  olga.change('olga', { roleInRoom: RoomRole.Owner });
  // Only this page may pin; the others follow what it sends.
  olga.promote();
  const move = (peerId: string, view: SlotViewType) =>
    olga.slots.settings.setSlotViewSettings(olga.slotOf(peerId, TrackLabel.ScreenVideo), view);

  for (const page of pages) page.slots.addCustomSlot(embedded());
  // Each comes while the pins of the one before are on their way.
  for (const peerId of ['boris', 'anna', 'olga']) {
    for (const page of pages) page.publish(peerId, TrackLabel.ScreenVideo);
    await vi.advanceTimersByTimeAsync(700);
  }
  await expectSame(screenOf('boris'), SpecialSlotId.EmbeddedContent);
  // The screens reach the newcomer in another order than the one in which they began, and the main
  // windows must come out the same.
  enter('clara', ['olga', 'anna', 'boris']);
  await expectSame(screenOf('boris'), SpecialSlotId.EmbeddedContent);
  move('olga', BigSecondary);
  await expectSame(screenOf('boris'), screenOf('olga'));
  move('anna', Big);
  await expectSame(screenOf('anna'), screenOf('olga'));
  // The two change places: the screen that was `Big` is not sent away but takes the second place.
  move('olga', Big);
  await expectSame(screenOf('olga'), screenOf('anna'));

  // The screen of `anna` moves up, and the free place goes to the page from the web, not to the
  // small screen of `boris`.
  for (const page of pages) page.unpublish('olga', TrackLabel.ScreenVideo);
  await expectSame(screenOf('anna'), SpecialSlotId.EmbeddedContent);
  enter('denis', ['boris', 'anna']);
  await expectSame(screenOf('anna'), SpecialSlotId.EmbeddedContent);
  // `afterEach` knows only `call`, so these pages have to be disposed of here.
  for (const page of pages) page.dispose();
});

test('who reloads the page is back in place for everybody', () => {
  // Tiles that leave are remembered as waiting only while the grid is shared.
  call.grid.viewSettings.setIsEnabled(GridViewSetting.AutoSyncGridView, true, false);
  call.publish('b', TrackLabel.ScreenVideo);
  announce([pin(cameraOf('a'), Big), pin(screenOf('b'), BigSecondary), pin(cameraOf('me'), Mini)]);
  const places = () => [cameraOf('a'), screenOf('b'), cameraOf('me')].map(viewOf);
  expect(places()).toEqual([Big, BigSecondary, Mini]);
  // Both the camera that left and the one that was mini in it now wait. The second is still here,
  // so the pins are applied again and the screen of `b` moves up.
  call.leave('a');
  vi.advanceTimersByTime(1000);
  expect(viewOf(screenOf('b'))).toBe(Big);
  call.join('a');
  vi.advanceTimersByTime(100);
  expect(places()).toEqual([Big, BigSecondary, Mini]);
  expect(call.slots.getSlot(cameraOf('a'))!.miniSlot?.slotId).toBe(cameraOf('me'));
});

test('a camera in a main window stays there for everybody, whichever screens end', async () => {
  const pinSlots = answerPins();
  call.grid.viewSettings.setIsEnabled(GridViewSetting.AutoSyncGridView, true, false);
  call.join('c');
  const share = (peerId: string) => call.publish(peerId, TrackLabel.ScreenVideo);
  const end = (peerId: string) => call.unpublish(peerId, TrackLabel.ScreenVideo);
  /** Also for who comes now. */
  const expectCameraIn = async (slotId: string) => {
    await vi.advanceTimersByTimeAsync(1000);
    const find = () => call.slots.big.find(({ miniSlot }) => miniSlot?.slotId === cameraOf('me'))?.slotId;
    expect(find()).toBe(slotId);
    // Takes the camera out, so that only applying the pins again can bring it back. The spread
    // makes a new array, which the reaction on the record's pins notices.
    call.move('me', Small);
    call.loadCall({ pins: [...call.slots.pins.pins.values()] });
    expect(find()).toBe(slotId);
  };
  for (const peerId of ['a', 'b']) share(peerId);
  announce([pin(screenOf('a'), Big), pin(screenOf('b'), BigSecondary), pin(cameraOf('me'), MiniSecondary)]);
  // The pin still says `MiniSecondary`, whose holder is the tile pinned as `BigSecondary`. That is
  // the screen of `b`, found by its id even though it now stands first.
  end('a');
  await expectCameraIn(screenOf('b'));

  announce([pin(screenOf('b'), Big), pin(cameraOf('me'), Mini)]);
  // The tile pinned as `Big` is gone, so the camera goes to whatever stands in the first place,
  // here the screen of `c`.
  end('b');
  share('c');
  await expectCameraIn(screenOf('c'));

  // A page from the web has no pin that the camera could follow.
  end('c');
  call.slots.addCustomSlot(embedded());
  await expectCameraIn(SpecialSlotId.EmbeddedContent);
  call.change('me', { roleInRoom: RoomRole.Owner });
  call.promote();
  // A screen that can be pinned appears next to the page that can't, and the camera must not move
  // over to it.
  share('c');
  await expectCameraIn(SpecialSlotId.EmbeddedContent);
  // One request in the whole test: the moves before the promotion sent nothing, and the answer to
  // the one after it left nothing more to send.
  expect(pinSlots).toHaveBeenCalledOnce();
});
