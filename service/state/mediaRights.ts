import { isRoomModeratorRole, isRoomPresenterRole, type RoomRole } from '#shared/roles.ts';
import { TrackLabel } from '#shared/media.ts';
import { RoomType } from '#shared/rooms.ts';
import type { Room } from './hosted.ts';
import type { Admission } from '../media/signaling.ts';

type MediaRights = Pick<Admission, 'role' | 'producePermissions' | 'isModerator'>;

/** What somebody with a role may do in the media channel of a room. Viewers of a webinar only watch. */
export function mediaRightsOf(room: Room, role: RoomRole): MediaRights {
  const isPresenter = isRoomPresenterRole(role);
  const isViewer = room.type === RoomType.Webinar && !isPresenter;
  const allowed = labels.filter(([, setting]) => isPresenter || (!isViewer && room[setting]));
  return {
    role: isViewer ? 'audience' : 'host',
    producePermissions: allowed.map(([label]) => label),
    isModerator: isRoomModeratorRole(role),
  };
}

const labels = [
  [TrackLabel.Camera, 'isCameraPublishingAllowed'],
  [TrackLabel.Microphone, 'isMicrophonePublishingAllowed'],
  [TrackLabel.ScreenVideo, 'isScreenMediaPublishingAllowed'],
  [TrackLabel.ScreenAudio, 'isScreenMediaPublishingAllowed'],
  [TrackLabel.CustomVideo, 'isCustomMediaPublishingAllowed'],
  [TrackLabel.CustomAudio, 'isCustomMediaPublishingAllowed'],
] as const satisfies [TrackLabel, keyof Room][];
