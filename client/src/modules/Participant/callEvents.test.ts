/*
 * Plays events of the media client and the event bus to a participant store and checks what
 * follows for the call, the devices and the messages on the screen. Client events go in through
 * the observer, those of the service through the bus, and the results are read from the fixture's
 * mocks and its list of live tracks. Time is faked, so the pauses, debounces and moves pass only
 * when a test calls wait. Each test gets new stores, and disposing of them takes the old
 * participant off the shared bus, where it would otherwise hear the events of the next test.
 */
import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { BreakoutRoomsLocalStorage } from '../Breakout/BreakoutRoomsLocalStorage.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { RoomRole } from '#shared/roles.ts';
import { RoomType } from '#shared/rooms.ts';
import { logger } from '../Telemetry/logger.ts';
import { createParticipant } from './testStores.fixture.ts';

let stores: ReturnType<typeof createParticipant>;
/**
 * Promise callbacks run as well while the clock advances, so a wait of 0 is enough for work that
 * needs no timer.
 */
const wait = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds);

beforeEach(() => {
  vi.useFakeTimers();
  vi.restoreAllMocks();
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(logger, level).mockImplementation(() => {});
  stores = createParticipant();
});
afterEach(() => {
  stores.participant.dispose();
  vi.useRealTimers();
});

/**
 * Puts a call in place whose every attempt to rejoin fails, and hands back the mock so that the
 * attempts can be counted.
 */
function failToRejoin() {
  const reJoin = vi.fn(async () => false);
  runInAction(() => (stores.roomStore.roomCall = stores.createCall(reJoin)));
  return reJoin;
}

test.each([
  ['a participant', false, 5],
  ['the recorder', true, 20],
])('%s tries to come back, with pauses, and then gives up', async (_, isRecorder, attempts) => {
  const reJoin = failToRejoin();
  stores.participant.setIsRecorder(isRecorder);
  stores.client.observer.emit('channel-rejoin-required');
  // The second signal joins the run that is under way: the number of attempts below stays the
  // same.
  stores.client.observer.emit('channel-rejoin-required');
  // A pause of 2000 ms follows each attempt, the last one too. For a participant all 5 attempts
  // are made by 9999 ms, and the error is logged at 10,000; for the recorder that is 20 attempts
  // and 40,000 ms.
  await wait(2000 * attempts - 1);
  expect(reJoin).toHaveBeenCalledTimes(attempts);
  expect(logger.error).not.toHaveBeenCalled();
  await wait(1);
  expect(logger.error).toHaveBeenCalledTimes(1);
  // Giving up is not final: a new signal starts another run, and its first attempt is made at
  // once, without a pause.
  stores.client.observer.emit('channel-rejoin-required');
  expect(reJoin).toHaveBeenCalledTimes(attempts + 1);
});

test.each([
  ['moved on', () => (stores.roomStore.roomCall = stores.createCall(async () => true))],
  ['left', () => Object.assign(stores.roomStore.roomCall, { hasLeft: true })],
])('somebody who has %s is not brought back, and the next call is looked after at once', async (_, change) => {
  const reJoin = failToRejoin();
  const isOver = stores.participant.handleRejoinRequired('test');
  // This ends within the first pause of 2000 ms, so the change comes between two attempts.
  await wait(500);
  runInAction(change);
  // The clock stands still here, so this resolves only if the change itself ends the pause. A run
  // that slept on to its end would hang the test.
  await isOver;
  // Longer than the 10 seconds that all 5 attempts would take, so a run that still went on would
  // show.
  await wait(20_000);
  expect(reJoin).toHaveBeenCalledTimes(1);
  expect(stores.roomStore.prepareToJoinCall).not.toHaveBeenCalled();
  expect(logger.error).not.toHaveBeenCalled();
});

test('nobody is brought back behind an error page', async () => {
  const reJoin = failToRejoin();
  stores.client.observer.emit('channel-rejoin-required');
  await wait(500);
  stores.uiStore.hasPageError = true;
  await wait(20_000);
  expect(reJoin).toHaveBeenCalledTimes(1);
});

// Each reason has one relay setting that can be at fault: on for ice, off for dtls. The first and
// third rows meet it, so the setting is turned round and a rejoin follows; the other two keep the
// setting and open one warning.
test.each([
  ['dtls', false, { relay: true, rejoins: 1, firewall: 0, antivirus: 0 }],
  ['dtls', true, { relay: true, rejoins: 0, firewall: 1, antivirus: 0 }],
  ['ice', true, { relay: false, rejoins: 1, firewall: 0, antivirus: 0 }],
  ['ice', false, { relay: false, rejoins: 0, firewall: 0, antivirus: 1 }],
] as const)('a connection that fails by %s with relay %s', async (reason, relay, expected) => {
  const { client, uiStore, roomStore } = stores;
  client.isRelayPreferred = relay;
  client.observer.emit('transport-connection-timeout', { reason });
  await wait();
  expect({
    relay: client.isRelayPreferred,
    rejoins: roomStore.prepareToJoinCall.mock.calls.length,
    firewall: uiStore.setIsFirewallBlocksConnectionWarningOpen.mock.calls.length,
    antivirus: uiStore.setIsAntivirusBlocksConnectionWarningOpen.mock.calls.length,
  }).toEqual(expected);
});

test('after a rejoin the devices are as the person last had them', async () => {
  const { participant, client } = stores;
  await participant.toggleMicrophone('button');
  await participant.toggleMicrophone('button');
  await participant.enableVideo();
  // Leaves and joins again as the page does it. The tracks are stopped by hand, in the place of a
  // real client that ends its captures on leaving. The state is synced twice, 50 ms apart, and
  // must still start the devices only once; even counted from the second signal, gathering (200
  // ms) and debounce (100 ms) fit into the 400.
  const leaveAndJoin = async () => {
    participant.reset();
    for (const track of client.tracks) track.mediaStreamTrack.stop();
    client.observer.emit('channel-state-synced');
    await wait(50);
    client.observer.emit('channel-state-synced');
    await wait(400);
  };
  await leaveAndJoin();
  // The microphone was pressed on and off again, so its last state is off, and only the camera
  // returns.
  expect(client.live).toEqual(['camera']);

  await participant.disableVideo();
  await participant.enableAudio('iframeApi');
  participant.reset();
  // What the screen does as long as the new call has not said what is allowed.
  await participant.disableAudio('permissionLost');
  await leaveAndJoin();
  expect(client.live).toEqual(['microphone']);

  // The same source as above, but now during a call and not after the reset, so it counts as the
  // last state and the microphone stays off.
  await participant.disableAudio('permissionLost');
  await leaveAndJoin();
  expect(client.live).toEqual([]);
});

test('devices that the room forbade at the join stay off when they are allowed and the connection comes back', async () => {
  const { client, deviceStore, myPeer } = stores;
  deviceStore.setShouldEnableMicrophoneAfterJoin(true);
  deviceStore.setShouldEnableCameraAfterJoin(true);
  // The first round, with everything forbidden, clears both wishes to start a device. The second
  // finds nothing left to start, although all is allowed by then.
  for (const isAllowed of [false, true]) {
    Object.assign(myPeer, { hasMicrophonePermission: isAllowed, hasCameraPermission: isAllowed });
    client.observer.emit('channel-state-synced');
    await wait(500);
  }
  expect(client.tracks).toEqual([]);
});

test('a speaker who went back to the viewers is not heard when called up once more', async () => {
  const { participant, client, deviceStore, roomStore } = stores;
  deviceStore.setShouldEnableMicrophoneAfterJoin(true);
  roomStore.isWebinar = true;
  const heard: string[][] = [];
  // The round as a guest turns off the wish for a microphone, which is why the same role gives a
  // live microphone in the first round and none in the third.
  for (const role of [RoomRole.Speaker, RoomRole.Guest, RoomRole.Speaker]) {
    participant.reset();
    for (const track of client.tracks) track.mediaStreamTrack.stop();
    participant.setRoleInRoom(role, RoomType.Webinar);
    client.observer.emit('channel-state-synced');
    await wait(500);
    heard.push(client.live);
  }
  expect(heard).toEqual([['microphone'], [], []]);
});

test('a moderator turns the microphone off: it stays off after a rejoin, and the person is told why', async () => {
  const { participant, client, deviceStore, uiStore } = stores;
  await participant.enableAudio('button');
  client.observer.emit('track-force-closed', { label: 'microphone' });
  // No wait is needed: the handler does its work during emit.
  expect([participant.isAudioDisabled, participant.microphoneTrack]).toEqual([true, undefined]);
  expect(deviceStore.shouldEnableMicrophoneAfterJoin).toBe(false);
  expect(uiStore.setCommonToast).toHaveBeenCalledWith({ message: 'warnings.adminTurnedOffMicrophone', type: 'Warn' });

  uiStore.setCommonToast.mockClear();
  // After 500 ms wasJustTurnedOff is false again, so the next press is not taken for a late one.
  await wait(500);
  await participant.toggleMicrophone('button');
  runInAction(() => (deviceStore.isSwitchingAudioDevice = true));
  client.observer.emit('track-force-closed', { label: 'microphone' });
  expect(uiStore.setCommonToast).not.toHaveBeenCalled();
  // Pressed without a wait. A track closed during a switch of devices is not noted as turned off
  // by a moderator, so the press counts.
  await participant.toggleMicrophone('button');
  expect(participant.isAudioDisabled).toBe(false);
});

/**
 * The three kinds of roomId mean different things: a string is a move, null throws the participant
 * out, and a missing one is ignored.
 */
const update = (payload: { participantId: string; roomId?: string | null }) =>
  eventBus.post('updateParticipant', payload);

test('the service moves this participant, one move after another, or throws them out', async () => {
  const { roomStore, uiStore } = stores;
  roomStore.moveToRoom.mockImplementation(async (roomId: string) => {
    // From here on there is no own peer, so the next update is matched by the id set with setId
    // below.
    runInAction(() => (roomStore.myPeer = null));
    await new Promise((resolve) => setTimeout(resolve, 1000));
    runInAction(() => (roomStore.id = roomId));
  });
  stores.participant.setId('me');
  update({ participantId: 'somebody', roomId: 'other' });
  update({ participantId: 'me' });
  update({ participantId: 'me', roomId: 'room' });
  // A move to the current room is dropped only inside the promise chain, so the check has to wait
  // for it.
  await wait();
  expect(roomStore.moveToRoom).not.toHaveBeenCalled();

  update({ participantId: 'me', roomId: 'breakout' });
  await wait(500);
  // At this moment the room is still 'room', and a check made now would drop the update. It waits
  // for the first move, which ends at 1000 ms in 'breakout', and then leads back.
  update({ participantId: 'me', roomId: 'room' });
  await wait(2000);
  expect(roomStore.moveToRoom.mock.calls).toEqual([['breakout'], ['room']]);

  update({ participantId: 'me', roomId: null });
  expect(uiStore.leaveRoom).toHaveBeenCalledWith('LeftDueCallKickedOut');
});

test('who is thrown out of a breakout room is not led back there from the main room', () => {
  const stored = new Map<string, string>();
  const setItem = (key: string, value: string) => void stored.set(key, value);
  vi.stubGlobal('localStorage', { getItem: (key: string) => stored.get(key) ?? null, setItem });
  const remembered = new BreakoutRoomsLocalStorage();
  remembered.updateData({ parentRoomId: 'main', breakoutRoom: { id: 'side', alias: 'side' } });
  // Being thrown out does not queue behind the moves, so the result can be read at once.
  update({ participantId: 'me', roomId: null });
  expect(remembered.getData()).toEqual({});
  vi.unstubAllGlobals();
});

// The chat hears of a new name only if it was changed in the call by somebody else and the person
// has no account; each of the other two rows breaks one of these conditions.
test.each([
  ['whom a moderator renames is told to the chat', true, false, 1],
  ['who has told the chat themselves is not told to it again', false, false, 0],
  ['who has an account keeps its name there', true, true, 0],
])('of new names, that of somebody %s', (_, isChangeNameInCall, isUser, times) => {
  const { authStore, pelQuintApiClient } = stores.rootStore;
  authStore.isUser = isUser;
  eventBus.post(CallEvent.PeerNameChanged, { isMe: true, name: 'Max B.', isChangeNameInCall });
  expect(pelQuintApiClient.user.updateChatUserProfile).toHaveBeenCalledTimes(times);
});
