/*
 * Draws the link that starts a call in a room or joins one that is running. The live flag changes
 * its colour, text and both tracking labels together.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import { getRoomUrl } from '#shared/address.ts';
import { RoomType } from '#shared/rooms.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './RoomCard.module.css';

interface JoinRoomButtonProps {
  room: RoomInfo;
  /** Somebody is in it. */
  isLive: boolean;
  isCompact: boolean;
  onOpen(): void;
}

/** Leads into the room as a new page: a call starts with nothing of this one. */
export const JoinRoomButton = ({ room, isLive, isCompact, onOpen }: JoinRoomButtonProps) => {
  const { t } = useTranslation();
  // A room type without an entry of its own is treated as a lesson, so text and goal are there for
  // any room.
  const start = startTexts[room.type] ?? startTexts.lesson;
  // Used on a wide card only: a compact one shows the same short text whether or not the room is
  // live.
  const text = isLive ? 'common.join' : start.text;
  return (
    <IconButton
      as="a"
      id="join"
      href={getRoomUrl(room.alias)}
      variant={isLive ? 'primary-green' : 'primary'}
      size="small"
      className={isCompact ? styles.half : styles.join}
      text={t(isCompact ? 'admin.classrooms.joinClassroom' : text)}
      onClick={onOpen}
      data-stats={isLive ? 'ui_call_join' : 'ui_call_start'}
      data-goal={isLive ? 'call_join' : start.goal}
    />
  );
};

const startTexts = {
  [RoomType.Lesson]: { text: 'common.startConference', goal: 'start_konference' },
  [RoomType.Webinar]: { text: 'common.startWebinar', goal: 'start_webinar' },
} as const;
