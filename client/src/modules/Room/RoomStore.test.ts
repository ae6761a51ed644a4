// @vitest-environment happy-dom
import { autorun } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { RoomInfo } from '../Api/records.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { rootStore } from '../Root/RootStore.ts';
import { RoomCall } from '../RoomCall/RoomCall.ts';
import { logger } from '../Telemetry/logger.ts';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

// The two lengths of sleep lie on either side of what the comeback counts as a long absence.
test.each([
  ['a minute takes camera and microphone along', 60_000, true],
  ['five minutes comes unseen and unheard', 300_000, false],
])('to another room, whose computer was asleep for %s', async (_, sleptMs, isOn) => {
  const { roomStore, participantStore } = rootStore;
  const { deviceStore } = participantStore;
  vi.spyOn(pelQuintApiClient.room, 'getRoomById').mockResolvedValue({ room: { id: 'main' } } as never);
  const join = vi.spyOn(RoomCall.prototype, 'reJoinParticipant').mockResolvedValue(true);
  // Without a space id the move ends before it asks for the other room.
  roomStore.spaceId = 'space';
  roomStore.roomCall!.comeback.arrive();
  deviceStore.setShouldEnableCameraAfterJoin(true);
  deviceStore.setShouldEnableMicrophoneAfterJoin(true);
  // A minute awake, in which timers run as usual. The sleep after it only moves the clock, so code
  // that counted ticks would miss it.
  await vi.advanceTimersByTimeAsync(60_000);

  // No timer runs meanwhile.
  vi.setSystemTime(Date.now() + sleptMs);
  await roomStore.moveToRoom('main');
  // moveToRoom never rejects, so a move that failed early would leave the devices on and pass the
  // first case unnoticed.
  expect(join).toHaveBeenCalled();
  const { shouldEnableCameraAfterJoin: isSeen, shouldEnableMicrophoneAfterJoin: isHeard } = deviceStore;
  expect([isSeen, isHeard]).toEqual([isOn, isOn]);
});

const record = { id: 'main', alias: 'demo', appId: 'app', channelId: 'channel', spaceId: 'space', type: 'lesson' };
const withChat = (isChatAllowed: boolean, id = 'main') => ({ ...record, id, isChatAllowed }) as RoomInfo;

test.each(['catchUpWithSettings', 'reloadRoomInfo'] as const)(
  'an answer from before the latest change of the settings does not take it back (%s)',
  async (load) => {
    const { roomStore } = rootStore;
    // The spy outlives each test here; the reset drops the answers it was given before.
    const getRoom = vi.spyOn(pelQuintApiClient.room, 'getRoomById').mockReset();
    roomStore.setRoom(withChat(false));
    // The change arrives while the first request is under way, so its answer, chat not allowed, is
    // already old when it comes.
    getRoom.mockImplementationOnce(async () => {
      eventBus.post('roomUpdated', { room: { id: 'main', isChatAllowed: true } });
      return { room: withChat(false) };
    });
    // The name is found only in this second answer, so 'Newest' at the end proves that the room
    // was asked for again.
    getRoom.mockResolvedValueOnce({ room: { ...withChat(true), name: 'Newest' } });
    // Collects every value on the way. The end alone would hide a short fall back, which would
    // read false, true, false, true.
    const seen: boolean[] = [];
    const stop = autorun(() => seen.push(roomStore.isChatAllowed));
    await roomStore[load]();
    stop();
    expect([seen, roomStore.name]).toEqual([[false, true], 'Newest']);
  },
);

test('the settings of a room that was left for another one do not come over that one', async () => {
  const { roomStore } = rootStore;
  const logError = vi.spyOn(logger, 'error');
  roomStore.setRoom(withChat(true));
  // The person changes rooms while the request for 'main' is under way. Its answer must be dropped
  // quietly: 'group' stays, and no error is logged.
  vi.spyOn(pelQuintApiClient.room, 'getRoomById').mockImplementation(async () => {
    roomStore.setRoom(withChat(false, 'group'));
    return { room: withChat(true) };
  });
  await roomStore.reloadRoomInfo();
  expect([roomStore.id, roomStore.isChatAllowed, logError.mock.calls]).toEqual(['group', false, []]);
});
