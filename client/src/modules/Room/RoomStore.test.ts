// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { rootStore } from '../Root/RootStore.ts';
import { RoomCall } from '../RoomCall/RoomCall.ts';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  ['a minute takes camera and microphone along', 60_000, true],
  ['five minutes comes unseen and unheard', 300_000, false],
])('to another room, whose computer was asleep for %s', async (_, sleptMs, isOn) => {
  const { roomStore, participantStore } = rootStore;
  const { deviceStore } = participantStore;
  vi.spyOn(pelQuintApiClient.room, 'getRoomById').mockResolvedValue({ room: { id: 'main' } } as never);
  const join = vi.spyOn(RoomCall.prototype, 'reJoinParticipant').mockResolvedValue(true);
  roomStore.spaceId = 'space';
  roomStore.roomCall!.comeback.arrive();
  deviceStore.setShouldEnableCameraAfterJoin(true);
  deviceStore.setShouldEnableMicrophoneAfterJoin(true);
  await vi.advanceTimersByTimeAsync(60_000);

  // No timer runs meanwhile.
  vi.setSystemTime(Date.now() + sleptMs);
  await roomStore.moveToRoom('main');
  expect(join).toHaveBeenCalled();
  const { shouldEnableCameraAfterJoin: isSeen, shouldEnableMicrophoneAfterJoin: isHeard } = deviceStore;
  expect([isSeen, isHeard]).toEqual([isOn, isOn]);
});
