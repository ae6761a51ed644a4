/*
 * Checks the call report from end to end: visits are made directly in the hosted state, their
 * durations are reported over HTTP, and the resulting spreadsheets are downloaded and read back.
 * One service is started for the whole file and closed after the tests.
 */
import { afterAll, expect, test } from 'vitest';
import { readSpreadsheet } from '../http/spreadsheet.fixture.ts';
import type { Room } from '../state/hosted.ts';
import { startTestService } from '../testService.ts';

const service = await startTestService();
const { call, hosted } = service;
afterAll(() => service.close());

/** Somebody comes into the room at the same tab as ever, and is there for a while. */
async function spend(minutes: number, room: Room, name: string) {
  // Each visit uses the same tab and browser whatever the name, so the two calls have to be kept
  // apart by something other than the visitor's device.
  const tab = { person: 'guest/tab', userId: null, clientUniqueId: 'browser', origin: service.origin };
  const { id: participantId } = hosted.calls.enter(room, { ...tab, name });
  const channel = hosted.media.channel(room.id);
  const member = channel.join({ participantId, role: 'host', producePermissions: [], isModerator: false }, {});
  // The call id is read while the visitor is still in the room. Durations are reported in seconds,
  // so 3 minutes are sent as 180.
  const report = { roomId: room.id, callId: hosted.calls.of(room.id)!.id, participantId, onlineDuration: minutes * 60 };
  await call('POST', '/v1/analytics/metrics', report);
  member.leave();
}

test("a call's file counts the time in its breakout rooms, and nothing of the next call", async () => {
  const room = hosted.roomByAlias('demo')!;
  const { spaceId, type } = room;
  const group = hosted.addRoom({ spaceId, type, name: 'Group 1', parentRoomId: room.id });
  await spend(3, room, 'Anna');
  await spend(20, group, 'Anna');
  hosted.calls.end(group.id);
  hosted.calls.end(room.id);
  await spend(5, room, 'Boris');
  hosted.calls.end(room.id);

  const calls = hosted.calls.past.filter(({ roomId }) => roomId === room.id);
  const files = calls.map(async ({ id }) => {
    const address = `${service.origin}/v1/spaces/${spaceId}/analytics/report?callId=${id}`;
    const response = await fetch(address, { headers: service.ownerHeader() });
    return readSpreadsheet(new Uint8Array(await response.arrayBuffer())).slice(4);
  });
  // The first file adds 3 minutes in the room to 20 in the group and shows 23. The second shows
  // only the 5 minutes of the later call.
  expect(await Promise.all(files)).toEqual([[['Anna', '', '', 23, 0, 0]], [['Boris', '', '', 5, 0, 0]]]);
});
