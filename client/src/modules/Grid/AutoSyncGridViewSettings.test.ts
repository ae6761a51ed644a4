/*
 * Drives a test grid through bus events and setting changes, and checks which pins and settings go
 * to the service and which notices appear. The two API methods are spied on and the toasts mocked,
 * so requests and notices can be counted. A change by the user travels from the setting through
 * the pins to the sync request, while a change by others arrives as an announcement on the bus.
 * Requests settle asynchronously, so a test has to let them finish before it looks at their
 * outcome.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import * as toasts from '#ui-kit/toasts.tsx';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { RoomType } from '#shared/rooms.ts';
import { GridViewSetting } from '#shared/ui.ts';
import { logger } from '../Telemetry/logger.ts';
import type { GridViewSettingItem } from '../OutsideData/activeCall.ts';
import { SlotViewType } from './slotViews.ts';
import { TestGrid } from './testGrid.fixture.ts';

// Vitest lifts this above the imports, so the code under test gets the same mocked functions that
// the tests count.
vi.mock('#ui-kit/toasts.tsx', () => ({
  dismissToast: vi.fn(),
  showErrorToast: vi.fn(),
  showSuccessToast: vi.fn(),
  showWarningToast: vi.fn(),
}));
const { AutoSyncGridView, DynamicSlot, RaisedHands, ParticipantsNamesInSlots } = GridViewSetting;

let call: TestGrid;
const refused = { errorDetails: { originalError: new Error('refused') } } as never;
const accepted = { data: {} } as never;
const pinSlots = vi.spyOn(pelQuintApiClient.calls, 'pinSlots');
const sync = vi.spyOn(pelQuintApiClient.calls, 'syncGridViewSettings');

beforeEach(() => {
  // Fake time keeps the delayed pinning of main windows from firing unless a test moves the clock.
  vi.useFakeTimers();
  for (const level of ['info', 'error'] as const) vi.spyOn(logger, level).mockImplementation(() => {});
  // The reset also drops an answer that an earlier test set, such as a refusal, before acceptance
  // becomes the default again.
  pinSlots.mockReset().mockResolvedValue(accepted);
  sync.mockReset().mockResolvedValue(accepted);
  call = open();
});
afterEach(() => {
  // The bus is shared by all tests: a grid left registered would react to the events of the next
  // one.
  call.dispose();
  vi.useRealTimers();
  vi.clearAllMocks();
});

function open(type?: RoomType) {
  const opened = new TestGrid(type);
  opened.join('me', {}, { isMe: true });
  opened.join('a');
  return opened;
}

const item = (slug: GridViewSetting, enabled: boolean): GridViewSettingItem => ({ slug, enabled, availableFor: 'all' });
/**
 * Advancing by zero lets pending promises run without reaching the 500 ms delay or any longer
 * timer.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);
async function announce(participantId: string, ...viewSettings: GridViewSettingItem[]) {
  eventBus.post(RoomEvent.ViewSettingsUpdatedInCall, {
    viewSettings,
    viewSettingsMeta: { updatedBy: { participantId } },
  });
  await settle();
}
const isOn = (setting: GridViewSetting) => call.grid.viewSettings.isEnabled(setting);
async function toggle(setting: GridViewSetting, isEnabled: boolean) {
  call.grid.viewSettings.setIsEnabled(setting, isEnabled);
  await settle();
}

test('without a moderator’s grid everybody has the own one, in a webinar less of it', async () => {
  // The grid from beforeEach makes way for one of each room type. The lesson's is disposed in the
  // loop, the webinar's by afterEach.
  call.dispose();
  for (const type of [RoomType.Lesson, RoomType.Webinar]) {
    call = open(type);
    call.saved[DynamicSlot] = true;
    expect(isOn(ParticipantsNamesInSlots)).toBe(false);
    call.loadCall({ viewSettings: [item(AutoSyncGridView, false), item(RaisedHands, true)] });
    await settle();
    // The raised hands that came with the call don't count while its switch is off. The saved
    // dynamic slot is on in the lesson but not in the webinar.
    expect([ParticipantsNamesInSlots, RaisedHands, DynamicSlot].map(isOn)).toEqual([true, false, type === 'lesson']);
    if (type === RoomType.Lesson) call.dispose();
  }
  expect(sync).not.toHaveBeenCalled();
});

test('a moderator’s grid is taken over, announced, and given up again', async () => {
  call.move('a', SlotViewType.Big);
  await announce('moderator', item(AutoSyncGridView, true), item(RaisedHands, true));
  expect(isOn(RaisedHands)).toBe(true);
  expect(toasts.showWarningToast).toHaveBeenCalledTimes(1);

  // Raised hands are still on in this announcement, yet they go off here: with the switch off, the
  // own settings apply again.
  await announce('moderator', item(AutoSyncGridView, false), item(RaisedHands, true));
  expect(isOn(RaisedHands)).toBe(false);
  expect(toasts.showSuccessToast).toHaveBeenCalledTimes(1);
  expect(sync).not.toHaveBeenCalled();
});

test('the grid that a move finds in the other room is taken over as well, but is no news', async () => {
  call.isMoving = true;
  call.loadCall({ viewSettings: [item(AutoSyncGridView, true), item(RaisedHands, true)] });
  await settle();
  expect(isOn(RaisedHands)).toBe(true);
  // Settings without the switch count as the end of the imposed grid. The move is still going on,
  // so this passes without a notice too.
  call.loadCall({ viewSettings: [] });
  await settle();
  expect(isOn(RaisedHands)).toBe(false);
  expect(toasts.showWarningToast).not.toHaveBeenCalled();
  expect(toasts.showSuccessToast).not.toHaveBeenCalled();
});

test.each([
  ['is told of the grid that a moderator has imposed', 'moderator', 1],
  ['is told nothing of the own one after a reload', 'me', 0],
])('whoever comes into a call %s', async (_, participantId, notices) => {
  // The notice depends on who imposed the grid: an enabled switch last set by the participant's
  // own id is taken as left over from before.
  call.loadCall({ viewSettings: [item(AutoSyncGridView, true)], viewSettingsMeta: { updatedBy: { participantId } } });
  await settle();
  expect(isOn(AutoSyncGridView)).toBe(true);
  expect(toasts.showWarningToast).toHaveBeenCalledTimes(notices);
  expect(sync).not.toHaveBeenCalled();
});

test('the own switch sends the places, then the settings, and everything that changes afterwards', async () => {
  call.promote();
  call.move('a', SlotViewType.Big);
  await toggle(RaisedHands, true);
  // While the switch is off, a change to another setting stays local, so no request is due yet.
  expect(sync).not.toHaveBeenCalled();
  await toggle(AutoSyncGridView, true);
  // Only the tile that was moved is pinned.
  expect(pinSlots.mock.lastCall![0].pins.map(({ meta }) => meta)).toEqual([
    { slotId: 'a_camera', slotViewType: 'big' },
  ]);
  expect(sync.mock.lastCall![0]).toMatchObject({
    participantId: 'me',
    gridViewSettings: [item(RaisedHands, true), item(AutoSyncGridView, true)],
  });

  // Nothing more goes out until the service has announced it.
  await toggle(RaisedHands, false);
  expect(sync).toHaveBeenCalledTimes(1);
  // This ends the sync in progress and confirms raised hands as off, so turning them on afterwards
  // is a change that goes out as the second request.
  await announce('me', item(AutoSyncGridView, true), item(RaisedHands, false));
  await toggle(RaisedHands, true);
  expect(sync).toHaveBeenCalledTimes(2);
  expect(toasts.showWarningToast).not.toHaveBeenCalled();
});

test('an announcement that never comes does not end the syncing', async () => {
  call.promote();
  await toggle(AutoSyncGridView, true);
  expect(call.grid.viewSettings.isSyncInProgress).toBe(true);
  // No announcement follows, so only the passing of time can end the sync here.
  await vi.advanceTimersByTimeAsync(30_000);
  expect(call.grid.viewSettings.isSyncInProgress).toBe(false);
});

// The numbers are pin requests and error toasts. Refused places stop the switch after one request,
// before any settings are sent, and show no error toast. Refused settings cost a second pin
// request, which restores the earlier pins, and show one.
test.each([
  ['the places', () => pinSlots.mockResolvedValue(refused), 1, 0],
  ['the settings', () => sync.mockResolvedValue(refused), 2, 1],
])('the switch goes back when the service refuses %s', async (_, refuse, pinRequests, errorToasts) => {
  call.promote();
  refuse();
  await toggle(AutoSyncGridView, true);
  expect(isOn(AutoSyncGridView)).toBe(false);
  expect(pinSlots).toHaveBeenCalledTimes(pinRequests);
  expect(toasts.showErrorToast).toHaveBeenCalledTimes(errorToasts);
  // Going back is no news from a moderator: the error is set before the switch is, and the handler
  // announces nothing while there is one.
  expect(toasts.showSuccessToast).not.toHaveBeenCalled();
});

test('another setting that the service refuses goes back alone, and the call keeps its places', async () => {
  call.promote();
  call.speak('a');
  await toggle(DynamicSlot, true);
  await toggle(AutoSyncGridView, true);
  // The announcement completes the sync, so that the next toggle can send its own request.
  await announce('me', item(AutoSyncGridView, true), item(DynamicSlot, true));
  const dynamicPin = { targetId: 'me', type: 'participant', meta: { slotId: 'dynamic_slot', slotViewType: 'big' } };
  // The grid has to know of a pin on the dynamic slot: it brings the tile back in its big place
  // after the refusal, and it is what has to be removed after the acceptance.
  eventBus.post(RoomEvent.PinsUpdatedInCall, { pins: [dynamicPin], userId: 'me' } as never);
  // Clearing forgets the requests made by the switch but keeps the accepting answer.
  pinSlots.mockClear();

  sync.mockResolvedValue(refused);
  await toggle(DynamicSlot, false);
  // Only the refused setting is reversed. It is not the switch, so no pins were sent beforehand
  // and none need restoring.
  expect([AutoSyncGridView, DynamicSlot].map(isOn)).toEqual([true, true]);
  expect(call.slots.dynamicSlot?.slotViewType).toBe(SlotViewType.Big);
  expect(toasts.showErrorToast).toHaveBeenCalledTimes(1);
  expect(pinSlots).not.toHaveBeenCalled();

  sync.mockResolvedValue(accepted);
  await toggle(DynamicSlot, false);
  expect(call.slots.dynamicSlot).toBeNull();
  // Once the service accepts, the places are sent again as a full replacement. The list is empty
  // because the dynamic tile held the only pin.
  expect(pinSlots.mock.lastCall![0]).toMatchObject({ pins: [], shouldReplace: true });
});

test('a recording shows everybody the grid of who leads it', async () => {
  eventBus.post(RoomEvent.RecordState, { id: 'record', recordState: 'recording' });
  // A recording turns the switch on only for those who may sync their grid, which this participant
  // may not do before the promotion.
  expect(isOn(AutoSyncGridView)).toBe(false);
  call.promote();
  eventBus.post(RoomEvent.RecordState, { id: 'record', recordState: 'stopped' });
  // Only the state 'recording' has an effect, so the promotion and a stopped recording leave the
  // switch off.
  expect(isOn(AutoSyncGridView)).toBe(false);
  eventBus.post(RoomEvent.RecordState, { id: 'record', recordState: 'recording' });
  expect(isOn(AutoSyncGridView)).toBe(true);
  // The switch has started requests of its own; they finish here, before the grid is disposed.
  await settle();
});
