import { RoomType, WaitingRoomAudience } from '#shared/rooms.ts';
import { Hosted } from './hosted.ts';

/** The account that a newcomer signs in with. The service listens on this machine only. */
export const owner = { email: 'owner@vortaxel.example', password: 'welcome-home' };

/** What a newcomer finds: one space of the owner with a conference, one with a waiting room, and a webinar. */
export function createSeededHosted(): Hosted {
  const hosted = new Hosted();
  const { id: ownerId } = hosted.addUser({ ...owner, username: 'Olga Owner' });
  const { id: spaceId } = hosted.addSpace({ name: 'First space', ownerId });

  hosted.addRoom({ spaceId, alias: 'demo', name: 'Demo', type: RoomType.Lesson });
  hosted.addRoom({
    spaceId,
    alias: 'lobby',
    name: 'Lobby',
    type: RoomType.Lesson,
    waitingRoomAudience: WaitingRoomAudience.All,
  });
  hosted.addRoom({ spaceId, alias: 'stage', name: 'Stage', type: RoomType.Webinar });
  return hosted;
}
