import { PlanId } from '#shared/accounts.ts';
import { RoomType, WaitingRoomAudience } from '#shared/rooms.ts';
import { Hosted } from './hosted.ts';

/** The account that a newcomer signs in with. The service listens on this machine only. */
export const owner = { email: 'owner@vortaxel.example', password: 'welcome-home' };

/**
 * What a newcomer finds: one space of the owner with a conference, one with a waiting room, and a webinar. Their ids are
 * the same at every start, so that pages which were open meanwhile find them again.
 */
export function createSeededHosted(): Hosted {
  const hosted = new Hosted();
  const planId = PlanId.vortaxel_personal_may01_1m;
  const { id: ownerId } = hosted.addUser({ ...owner, id: seededId(1), username: 'Olga Owner', planId });
  const { id: spaceId } = hosted.addSpace({ id: '5eed00000000000000000001', name: 'First space', ownerId });

  hosted.addRoom({ id: seededId(2), spaceId, alias: 'demo', name: 'Demo', type: RoomType.Lesson });
  hosted.addRoom({
    id: seededId(3),
    spaceId,
    alias: 'lobby',
    name: 'Lobby',
    type: RoomType.Lesson,
    waitingRoomAudience: WaitingRoomAudience.All,
  });
  hosted.addRoom({ id: seededId(4), spaceId, alias: 'stage', name: 'Stage', type: RoomType.Webinar });
  return hosted;
}

const seededId = (number: number) => `5eed0000-0000-4000-8000-${String(number).padStart(12, '0')}`;
