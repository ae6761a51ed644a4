/*
 * Runs a real UiStore through a made-up call: leaving, the side panel, reactions, cropping, the
 * error page and the page title. joinCall builds an observable room, mocked services and a store
 * on top of them; the tests then change the room inside an action, call the store or post on the
 * shared event bus. Handlers and MobX reactions run synchronously, so most results are asserted on
 * the very next line, while leaving, cropping and the delayed controls are awaited. The bus
 * outlives a test, so the previous store has to be taken off it before the next one is built.
 */
import { observable, runInAction } from 'mobx';
import { beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '../Bus/eventBus.ts';
import { UiEvent } from '#shared/busEvents.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { RoomLeavingState } from '#shared/rooms.ts';
import { ReactionType, SidePanelContent } from '#shared/ui.ts';
import { logger } from '../Telemetry/logger.ts';
import { UiStore } from './UiStore.ts';
import { roomVenue, type Venue } from './venue.ts';

const { ANNOUNCEMENTS, CHAT, HIDDEN, POLLS, USERS } = SidePanelContent;

/**
 * The bus still holds a store after its test has ended, so the next beforeEach needs this
 * reference to detach it. It is undefined before the first test.
 */
let latestStore: UiStore | undefined;

beforeEach(() => {
  latestStore?.dispose();
  // The constructor registers every store on the bus. One left there would go on handling the
  // events of later tests with its own room and services.
  if (latestStore) eventBus.unregister(latestStore);
  // Restoring comes before the logger is silenced, because it would undo that spy as well.
  vi.restoreAllMocks();
  vi.spyOn(logger, 'info').mockImplementation(() => {});
});

/** The state of the screen in a call, as a participant who is no moderator. */
function joinCall({ canResetReactionsCounters = false, isNoChat = false } = {}) {
  // Observable, so that a change made by a test reaches the computed values and reactions of the
  // store. The nullable type of currentPoll has to be spelled out, or it would be inferred as null
  // alone.
  const room = observable({
    name: 'Physics',
    type: 'lesson',
    isWebinar: false,
    isBreakoutRoom: false,
    isChatAllowed: true,
    isSlotFullScreenOpened: false,
    breakoutRooms: { status: 'enabled' },
    myPeer: { isModerator: false },
    polls: { currentPoll: null as { id: string; votes: number } | null },
  });
  // Returned to the tests as well, which make single calls fail or check that they took place.
  const services = {
    chat: { closeChatInPopupWindow: vi.fn(), close: vi.fn() },
    accessLinks: { closeDialog: vi.fn() },
    waitingRoom: { removeTicket: vi.fn() },
    grid: { viewSettings: {} },
    leave: vi.fn(async () => {}),
    finishCallForEveryone: vi.fn(async () => {}),
  };
  const roomPermissions = observable({ canResetReactionsCounters, canUseAnnouncements: true });
  // The id 'me' marks a reaction as the person's own. The webinar guest flag is set although the
  // room is no webinar, so it matters only in a test that turns isWebinar on.
  const participant = { userSettings: {}, client: { id: 'me' }, roomPermissions, isNoChat, isWebinarGuest: true };
  // Object.assign returns room itself with the services added, so what a test later writes to room
  // is what the store reads.
  const stores = { roomStore: Object.assign(room, services), participantStore: participant } as never;
  const ui = new UiStore(stores);
  ui.openVenue(roomVenue(stores));
  latestStore = ui;
  // Reactions run when the action ends, before setPoll returns, so the panel can be checked
  // directly afterwards.
  const setPoll = (poll: typeof room.polls.currentPoll) => runInAction(() => (room.polls.currentPoll = poll));
  return { ui, room, participant, roomPermissions, services, setPoll };
}

test('of two causes to leave at the same time the first one counts, also after leaving', async () => {
  const { ui, services } = joinCall();
  // Not awaited yet: leaveRoom sets Leaving before its first await, so the event below arrives in
  // the middle of leaving and its own call to leaveRoom returns at once.
  const leaving = ui.leaveRoom(RoomLeavingState.LeftDueCallKickedOut);
  eventBus.post('finishRoomCallForEveryone', { code: 'finishCallForEveryone' });
  expect(ui.isLeavingRoom).toBe(true);
  await leaving;
  // The state is still set after leaving, so this call is dropped too. Only resetRoomLeavingState
  // clears the way for another departure.
  await ui.leaveRoom(RoomLeavingState.Left);
  expect(ui.roomLeavingState).toBe(RoomLeavingState.LeftDueCallKickedOut);
  expect(services.leave).toHaveBeenCalledTimes(1);

  ui.resetRoomLeavingState();
  expect(ui.isRoomLeft).toBe(false);
});

test.each([
  ['kickOutTimeSec', RoomLeavingState.LeftDueCallTimeLimit],
  ['finishCallForEveryone', RoomLeavingState.LeftDueCallFinishedByModerator],
])('a call finished with %s ends as %s', async (code, expected) => {
  const { ui, services } = joinCall();
  eventBus.post('finishRoomCallForEveryone', { code, reason: 'free plan' });
  // The event handler does not hand out the promise of leaveRoom, so the test polls until the
  // final state has replaced Leaving.
  await vi.waitFor(() => expect(ui.roomLeavingState).toBe(expected));
  expect(services.waitingRoom.removeTicket).toHaveBeenCalled();
});

test('a call that could not be finished for all is not left, and the moderator is told and may try again', async () => {
  const { ui, services } = joinCall();
  ui.setIntentToKickAllAndLeaveRoom(true);
  // The rejection leads to the toast and an early return, yet the finally block still clears the
  // intent. leaveRoom is not reached, so the state stays null and a second attempt is possible.
  services.finishCallForEveryone.mockRejectedValue(new Error('bad_gateway'));
  await ui.kickAllAndLeaveRoom();
  expect([ui.hasIntentToKickAllAndLeaveRoom, ui.roomLeavingState]).toEqual([false, null]);
  expect(ui.commonToast).toMatchObject({ type: 'Error' });
});

// A poll takes the panel and hands back what it found: CHAT, POLLS, CHAT in the first row. For a
// moderator the panel stays on POLLS when the poll becomes null.
test.each([
  ['a participant gets the chat back', CHAT, false, CHAT],
  ['a participant without a panel has none again', HIDDEN, false, HIDDEN],
  ['a moderator stays with the results', CHAT, true, POLLS],
])('after a poll %s', (_, before, isModerator, expected) => {
  const { ui, room, setPoll } = joinCall();
  runInAction(() => (room.myPeer.isModerator = isModerator));
  ui.setSidePanelContent(before);
  setPoll({ id: 'poll', votes: 0 });
  expect(ui.sidePanelContent).toBe(POLLS);
  setPoll(null);
  expect(ui.sidePanelContent).toBe(expected);
});

test.each([
  ['still runs comes back', CHAT, false, false, POLLS],
  ['has ended gives the chat back', CHAT, true, false, CHAT],
  ['has ended leaves no panel where none was', HIDDEN, true, false, HIDDEN],
  ['has ended shows a moderator its results', CHAT, true, true, POLLS],
])('after a tile has filled the screen, a poll that %s', (_, before, isEnded, isModerator, expected) => {
  const { ui, room, setPoll } = joinCall();
  runInAction(() => (room.myPeer.isModerator = isModerator));
  ui.setSidePanelContent(before);
  setPoll({ id: 'poll', votes: 0 });
  eventBus.post(UiEvent.FullScreenOpen, { slotId: 'tile' });
  // The poll ends while the tile hides the panel, so nothing may open yet. What to show is settled
  // when the tile closes.
  if (isEnded) setPoll(null);
  expect(ui.sidePanelContent).toBe(HIDDEN);
  eventBus.post(UiEvent.FullScreenClose, { slotId: 'tile' });
  expect(ui.sidePanelContent).toBe(expected);
});

test.each([
  ['a viewer of a webinar has the chat again', true, true, CHAT],
  ['a host of a webinar who joins again keeps its results', true, false, POLLS],
  ['a moderator of a meeting who joins again does, too', false, true, POLLS],
])('after a poll that ended while a tile filled the screen %s', (_, isWebinar, isWebinarGuest, expected) => {
  const { ui, room, participant, setPoll } = joinCall();
  // With myPeer null there is no moderator flag to go by. The rows show that the guest flag then
  // decides in a webinar, and that it has no say in a meeting, where the results stay.
  runInAction(() => Object.assign(room, { isWebinar, myPeer: null }));
  Object.assign(participant, { isWebinarGuest });
  ui.setSidePanelContent(CHAT);
  setPoll({ id: 'poll', votes: 0 });
  eventBus.post(UiEvent.FullScreenOpen, { slotId: 'tile' });
  setPoll(null);
  eventBus.post(UiEvent.FullScreenClose, { slotId: 'tile' });
  expect(ui.sidePanelContent).toBe(expected);
});

test('a poll that runs while a tile fills the screen gives back what it found, now or after the tile', () => {
  const { ui, room, setPoll } = joinCall();
  const fillScreen = (isFilled: boolean) => {
    // The room's flag changes before the event is posted, so a handler of the event already finds
    // the new value.
    runInAction(() => (room.isSlotFullScreenOpened = isFilled));
    eventBus.post(isFilled ? UiEvent.FullScreenOpen : UiEvent.FullScreenClose, { slotId: 'tile' });
  };
  // The steps share one store, and each starts from what the one before left. CHAT from step 1 has
  // to survive long chains: in steps 6 to 11 it passes through a poll, the tile and a third poll
  // opened over the tile, and returns only when that poll ends. In steps 2 to 4 the poll found a
  // hidden panel, so it gives back HIDDEN, and CHAT waits for the tile to close.
  const steps: [() => void, SidePanelContent][] = [
    [() => ui.setSidePanelContent(CHAT), CHAT],
    [() => fillScreen(true), HIDDEN],
    [() => setPoll({ id: 'first', votes: 0 }), POLLS],
    [() => setPoll(null), HIDDEN],
    [() => fillScreen(false), CHAT],

    [() => setPoll({ id: 'second', votes: 0 }), POLLS],
    [() => fillScreen(true), HIDDEN],
    [() => setPoll(null), HIDDEN],
    [() => setPoll({ id: 'third', votes: 0 }), POLLS],
    [() => fillScreen(false), POLLS],
    [() => setPoll(null), CHAT],

    // Opened over the tile.
    [() => fillScreen(true), HIDDEN],
    [() => ui.toggleChatPanel(), CHAT],
    [() => setPoll({ id: 'fourth', votes: 0 }), POLLS],
    [() => setPoll(null), CHAT],
  ];
  for (const [index, [step, expected]] of steps.entries()) {
    step();
    expect(ui.sidePanelContent, `step ${index + 1}`).toBe(expected);
  }
});

test('a poll that somebody put away does not come back with each vote', () => {
  const { ui, setPoll } = joinCall();
  setPoll({ id: 'poll', votes: 0 });
  ui.toggleChatPanel();
  // A new object with the same id, as after a vote: currentPoll changes, but it is still the poll
  // that was put away.
  setPoll({ id: 'poll', votes: 1 });
  expect(ui.sidePanelContent).toBe(CHAT);
});

test('where the chat is not allowed, polls do not open and an open panel closes', () => {
  const { ui, room, services, setPoll } = joinCall();
  setPoll({ id: 'first', votes: 0 });
  runInAction(() => (room.isChatAllowed = false));
  expect(ui.sidePanelContent).toBe(HIDDEN);
  expect(services.chat.closeChatInPopupWindow).toHaveBeenCalled();
  // A different id would normally open the panel, so HIDDEN here shows that the missing permission
  // for the chat also holds back new polls.
  setPoll({ id: 'second', votes: 0 });
  expect(ui.sidePanelContent).toBe(HIDDEN);
});

test.each([
  ['a room on a computer', false, false, USERS],
  ['a room on a phone', false, true, CHAT],
  ['an event on a phone', true, true, USERS],
])('where a site leaves the chat out, no panel opens for it: %s', (_, isEvent, isMobile, expected) => {
  // The property is a getter, hence the third argument. It is replaced before the store exists,
  // and the next beforeEach restores it.
  vi.spyOn(deviceDetector, 'isMobileDevice', 'get').mockReturnValue(isMobile);
  const { ui } = joinCall({ isNoChat: true });
  if (isEvent) ui.openVenue({ isEvent } as Venue);
  // The users panel opens first, so that USERS at the end proves that the chat toggle did nothing.
  // In a room on a phone the toggle does work, despite isNoChat.
  ui.toggleUsersPanel();
  ui.toggleChatPanel();
  expect(ui.sidePanelContent).toBe(expected);
});

test('a room that is forgotten late takes nothing from the page of an event', () => {
  const { ui, room, services } = joinCall();
  ui.setSidePanelContent(POLLS);
  ui.closeVenue();
  ui.openVenue({ isEvent: true, hasChat: true } as Venue);
  expect(ui.sidePanelContent).toBe(HIDDEN);
  ui.toggleChatPanel();
  // Forgets the calls made so far, so that the last assertion sees only what the late change of
  // the old room sets off.
  services.chat.closeChatInPopupWindow.mockClear();
  runInAction(() => (room.isChatAllowed = false));
  expect(ui.sidePanelContent).toBe(CHAT);
  expect(services.chat.closeChatInPopupWindow).not.toHaveBeenCalled();
});

test.each([
  ['the chat comes in place of the sharing panel', true, CHAT],
  ['what stands beside the call in a browser stays', false, POLLS],
])('when a screen is no longer shared, %s', (_, hasSharingPanel, expected) => {
  const { ui } = joinCall();
  ui.setIsDesktopAppSharingActive(hasSharingPanel);
  // In the second row sharing was inactive from the start, so setting it to false again is no
  // change and POLLS must stay.
  if (!hasSharingPanel) ui.setSidePanelContent(POLLS);
  ui.setIsDesktopAppSharingActive(false);
  expect(ui.sidePanelContent).toBe(expected);
});

test('a tile that closes by itself or by a key leaves the bars to the next one', async () => {
  const { ui } = joinCall();
  // Written directly, because the setter is debounced and would take effect only 250 ms later. The
  // wait below allows for that same delay with real timers.
  runInAction(() => (ui.isRoomFullScreenControlsVisible = false));
  eventBus.post(UiEvent.FullScreenClose, { slotId: 'tile' });
  await vi.waitFor(() => expect(ui.isRoomFullScreenControlsVisible).toBe(true));
});

test.each([
  ['the chat comes back', CHAT, null, CHAT],
  ['a hidden panel stays hidden', HIDDEN, null, HIDDEN],
  ['a panel opened meanwhile stays', CHAT, USERS, USERS],
])('after a tile has filled the screen %s', (_, before, meanwhile, expected) => {
  const { ui } = joinCall();
  ui.setSidePanelContent(before);
  eventBus.post(UiEvent.FullScreenOpen, { slotId: 'tile' });
  expect(ui.isSidePanelHidden).toBe(true);
  if (meanwhile) ui.setSidePanelContent(meanwhile);
  eventBus.post(UiEvent.FullScreenClose, { slotId: 'tile' });
  expect(ui.sidePanelContent).toBe(expected);
});

test('every change of the panel closes the views inside it, also a change to the same panel', () => {
  const { ui, room } = joinCall();
  runInAction(() => (room.myPeer.isModerator = true));
  ui.openWaitingRooms();
  expect([ui.sidePanelContent, ui.isWaitingRoomsOpen]).toEqual([USERS, true]);
  ui.toggleBreakoutRooms();
  // The width tells whether the breakout rooms are open inside the panel: 740 with them, 388 once
  // USERS has been set again.
  expect([ui.isWaitingRoomsOpen, ui.currentSidePanelWidth]).toEqual([false, 740]);
  ui.setSidePanelContent(USERS);
  expect(ui.currentSidePanelWidth).toBe(388);

  ui.toggleBreakoutRooms();
  runInAction(() => (room.myPeer.isModerator = false));
  expect(ui.isBreakoutRoomsOpen).toBe(false);
});

test.each([true, false])(
  'the breakout rooms stay open for who is still a moderator after a break: %s',
  (isModerator) => {
    const { ui, room } = joinCall();
    runInAction(() => (room.myPeer.isModerator = true));
    ui.toggleBreakoutRooms();
    // Each value gets its own action, so reactions see the gap with no peer. In a single action
    // they would see only the last value.
    for (const myPeer of [null, { isModerator }]) runInAction(() => Object.assign(room, { myPeer }));
    expect(ui.isBreakoutRoomsOpen).toBe(isModerator);
  },
);

test('who may no longer announce anything is led out of the announcements', () => {
  const { ui, roomPermissions } = joinCall();
  ui.setSidePanelContent(ANNOUNCEMENTS);
  // The permission is withdrawn while the panel is open, so a check made only on opening would not
  // pass.
  runInAction(() => (roomPermissions.canUseAnnouncements = false));
  expect(ui.sidePanelContent).toBe(HIDDEN);
});

test('a reaction counts once for each person and type, and only for who may reset the counters', () => {
  const { ui } = joinCall({ canResetReactionsCounters: true });
  const { Heart, Fire } = ReactionType;
  for (const [peerId, reactionType] of [
    ['ann', Heart],
    ['ann', Heart],
    ['ann', Fire],
    ['bob', Heart],
    ['me', Heart],
  ] as const) {
    eventBus.post('newReaction', { peerId, reactionType });
  }
  // Ann's second heart is not counted and neither is the person's own, which leaves Ann and Bob:
  // 2. The own reaction came last, yet Bob's remains the latest.
  expect(ui.reactionsCounter).toMatchObject({ [Heart]: 2, [Fire]: 1 });
  expect(ui.latestReaction?.peerId).toBe('bob');
  ui.clearReactions();
  expect([ui.roomReactions, ui.reactionsCounter[Heart]]).toEqual([[], 0]);

  // Without the right to reset the counters, a reaction is still kept as the latest one, but the
  // counter stays at 0.
  const participant = joinCall().ui;
  participant.setLatestReaction({ peerId: 'ann', reactionType: Heart });
  expect([participant.latestReaction?.peerId, participant.reactionsCounter[Heart]]).toEqual(['ann', 0]);
});

test('of two crops in a row only the newest is delivered, and the open profile waits hidden', async () => {
  const { ui } = joinCall();
  ui.openUserProfile();
  ui.openUserAvatarCropper('data:first');
  const first = ui.preprocessImage('image/png');
  ui.closeImageCropper();
  ui.openUserAvatarCropper('data:second');
  const second = ui.preprocessImage('image/png');
  ui.closeUserProfile();
  // Checked before the picture arrives, because delivering it ends the crop. Until then closing
  // the profile leaves it open but hidden behind the cropper.
  expect([ui.isUserProfileOpen, ui.isUserProfileVisible]).toEqual([true, false]);

  // Calls back at once with a known text, so no real drawing is needed and the delivered blob can
  // be recognised.
  const canvas = { toBlob: (done: BlobCallback) => done(new Blob(['picture'])) } as HTMLCanvasElement;
  ui.setCroppedImage(canvas);
  expect(await first).toBeNull();
  expect(await (await second)?.text()).toBe('picture');
  expect([ui.imageCropperState, ui.croppedImage]).toEqual([null, null]);
});

// A code without a message gets the general text and no hint. 'constructor' is a name that plain
// objects inherit, and what such a lookup finds has no errorText, so it ends the same way. For
// undefined the default code steps in.
test.each([
  ['no such code', 'Something went wrong', undefined],
  ['constructor', 'Something went wrong', undefined],
  [undefined, 'Something went wrong', undefined],
  ['space_not_found', 'This space does not exist', 'Check if the entered URL is valid'],
])('the error page for the code %s', (code, error, hint) => {
  const { ui } = joinCall();
  eventBus.post('app_error', code);
  expect(ui.hasPageError).toBe(true);
  expect(ui.errorPageData).toEqual({ error, hint });
  ui.hideErrorPage();
  expect(ui.hasPageError).toBe(false);
});

// Only digits at the very end of a breakout room's name count: 'Physics 12' gives 12, while
// 'Physics' gives none and keeps its name.
test.each([
  ['Physics 12', true, 'Breakout Room 12'],
  ['Physics', true, 'Physics'],
  ['Physics 12', false, 'Physics 12'],
])('the page of the room %s (breakout: %s) is titled %s', (name, isBreakoutRoom, title) => {
  const { ui, room } = joinCall();
  runInAction(() => Object.assign(room, { name, isBreakoutRoom }));
  expect(ui.htmlTitle).toBe(title);
});
