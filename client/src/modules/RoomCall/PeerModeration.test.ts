/*
 * Tests which requests and stops the moderation of participants sets off, and in which order. Each
 * test builds a fresh room and service with `moderate`, calls one method on a peer, then compares
 * the shared `done` list or the failure that `onError` heard of. The service answers every request
 * of a test alike, so a test of a failure passes its own answer.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { type FakeAnswer, fakeService } from '../Api/fakeService.fixture.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { logger } from '../Telemetry/logger.ts';
import { PeerModeration } from './PeerModeration.ts';

beforeEach(() => {
  for (const level of ['info', 'error'] as const) vi.spyOn(logger, level).mockImplementation(() => {});
});

/** A moderator's room. `done` lists what was asked of the service and what was stopped, in order. */
function moderate(room: object = {}, answer: FakeAnswer = [200, {}]) {
  const done: string[] = [];
  fakeService(pelQuintApiClient.participant.api, ({ line, body }) => {
    const appData = body?.appData as { isHandRaised?: boolean } | undefined;
    // A change of app data is noted by its hand alone, any other request by its method and the
    // last part of its path: a DELETE on a path that ends in `/revoke` becomes `DELETE revoke`.
    done.push(appData ? `hand ${appData.isHandRaised}` : line.replace(/^(\S+) .*\//, '$1 '));
    return answer;
  });
  const stop = (what: string) => async () => void done.push(`stop ${what}`);
  // `room` is spread last, so a test can replace any of these fields. Boris has a board on the
  // stage but is missing from `allPeers`, which the guest's case depends on.
  const moderation = new PeerModeration({
    id: 'room',
    spaceId: 'space',
    allPeers: [{ userId: 'anna' }, {}],
    grid: { slots: { demo: [slotOf('anna', 'isBroadcastSlot'), slotOf('boris', 'isDemoBoardSlot')] } },
    broadcast: { stopBroadcast: stop('broadcast') },
    demoBoard: { stopBoard: stop('board') },
    embeddedContent: { stopEmbeddedContent: stop('content') },
    devicesController: { turnOffPeersCustomTracksSharing: stop('tracks') },
    ...room,
  } as never);
  return { moderation, done };
}

const slotOf = (startedUserId: string, kind: string) => ({ slotData: { startedUserId }, [kind]: true });
/**
 * A hand counts as raised once the field is there, whatever its value.
 */
const peerOf = (appData: { userId?: string; [field: string]: unknown }) =>
  ({ peerId: 'p', appData, userId: appData.userId, isHandRaised: 'isHandRaised' in appData }) as never;

// The last column is what must come before the role goes. Custom tracks are stopped whenever
// demonstrations are lost, even if no slot is the peer's. The hand is raised in each case, but
// lowered in webinars alone.
test.each([
  ['in a room where all may demonstrate', {}, 'co-moderator', 'anna', []],
  ['in a room where few may', { isClosed: true }, 'co-moderator', 'anna', ['stop broadcast', 'stop tracks']],
  ['of a speaker there, who showed nothing by role', { isClosed: true }, 'speaker', 'anna', []],
  ['of a speaker in a webinar', { isWebinar: true }, 'speaker', 'boris', ['stop board', 'stop tracks', 'hand false']],
  // Anna's broadcast goes on. Nobody in the call is known as Boris.
  ['of a guest', { isWebinar: true }, 'speaker', undefined, ['stop board', 'stop tracks', 'hand false']],
])('taking a role back %s', async (_, { isClosed = false, isWebinar = false }: Room, role, userId, before) => {
  const { moderation, done } = moderate({ isWebinar, isScreenMediaPublishingAllowed: !isClosed });
  await moderation.revokeTemporaryRole(peerOf({ roleInRoom: `role_room_${role}`, userId, isHandRaised: true }));
  expect(done).toEqual([...before, 'DELETE revoke']);
  expect(moderation.isBusy).toBe(false);
});

interface Room {
  isClosed?: boolean;
  isWebinar?: boolean;
}

// The text about permissions wins over the code `forbidden`, and its capitals don't matter.
// Without a code the general reason is given.
test.each<[FakeAnswer, string]>([
  [[403, { code: 'forbidden', message: 'Participant has NO permissions here' }], 'participant_permission_error'],
  [[404, { code: 'room_not_found' }], 'room_not_found'],
  [[500], 'something_went_wrong'],
])('a move that fails with %j tells why', async (answer, reason) => {
  const onError = vi.fn();
  await moderate({}, answer).moderation.moveParticipant({ participantId: 'p', spaceId: 's', roomId: 'r' }, onError);
  expect(onError).toHaveBeenCalledExactlyOnceWith(expect.any(Error), reason);
});

test('a moderator hears that somebody could not be put out of the call', async () => {
  const onError = vi.fn();
  const { moderation } = moderate({}, [500]);
  await moderation.kickParticipant({ participantId: 'p', spaceId: 's', roomId: 'r' }, onError);
  expect(onError).toHaveBeenCalledOnce();
});

test('nobody comes onto a full screen of a webinar, and everybody can be taken off it', async () => {
  const { moderation, done } = moderate({ isWebinar: true, usersPeerOnScreenInWebinarReachedLimit: true });
  await moderation.setIsPeerOutOfScreen(peerOf({}), false);
  // The refusal comes before any request, so the service hears nothing.
  expect(done).toEqual([]);
  expect(await moderation.setIsPeerOutOfScreen(peerOf({}), true)).toBe(true);
  expect(done).toHaveLength(1);
});
