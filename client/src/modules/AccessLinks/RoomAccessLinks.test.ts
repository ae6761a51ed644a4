// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { logger } from '../Telemetry/logger.ts';
import { RoomAccessLinks } from './RoomAccessLinks.ts';

test('a role that was taken back does not return with a reload, though its link still opens the room', async () => {
  vi.spyOn(logger, 'info').mockImplementation(() => {});
  const link = { id: 'link', name: 'Vera', role: 'role_room_speaker' };
  vi.spyOn(pelQuintApiClient.accessLink, 'getAccessLinkById').mockResolvedValue({ data: link } as never);
  // An answer without `error` counts as a successful activation.
  const activate = vi.spyOn(pelQuintApiClient.accessLink, 'activateAccessLink').mockResolvedValue({} as never);
  const record = { id: 'R', spaceId: 'S', alias: 'daily' };
  const room = { id: 'R', spaceId: 'S', room: record, rootStore: { participantStore: { id: 'me' } } } as never;

  const first = new RoomAccessLinks(room);
  // Stands for an earlier visit: with no parameter in the address and no link loaded, the id comes
  // from storage.
  first.saveStorageData('link');
  expect(await first.activateRoomAccessLink()).toBe(true);
  // An event without a role takes it back: the stored id stays but is marked as taken.
  eventBus.post(RoomEvent.UpdateTemporaryRoleForParticipant, { participantId: 'me', role: undefined });
  // The constructor registers on the shared bus, so an instance left there would go on handling
  // events.
  eventBus.unregister(first);

  // A new instance knows only what was stored, as after a reload.
  const reloaded = new RoomAccessLinks(room);
  expect(await reloaded.activateRoomAccessLink()).toBe(false);
  // The single activation is the first instance's; the second finds the mark and asks for no link.
  expect([activate.mock.calls.length, reloaded.getAccessLinkId()]).toEqual([1, 'link']);
});

test.each([
  ['role_room_co-moderator', true],
  ['role_room_moderator', false],
])('after a reload %s can be taken back: %s', async (roleInRoom, isTemporary) => {
  const record = { id: 'other', spaceId: 'S', alias: 'weekly', roleInRoom };
  // No link is stored for this room, so `tempRole` can come only from `roleInRoom`.
  const links = new RoomAccessLinks({ id: 'other', spaceId: 'S', room: record } as never);
  await links.activateRoomAccessLink();
  expect(links.tempRole !== null).toBe(isTemporary);
  eventBus.unregister(links);
});
