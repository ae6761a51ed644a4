/*
 * Draws one room of a space's list: its name, type, how many people are in it, and what can be
 * done with it. The width of the card and the width of the page are judged apart: a compact card
 * gives its secondary actions to a menu button, while a wide one shows them as icons and lets the
 * page's width place the share link. The menu and the icons are handed the same object from
 * useRoomActions, so the work behind an action is written once. Opening a room is reported upwards
 * with the room's alias, so the card itself does no tracking.
 */
import { observer } from 'mobx-react-lite';
import { useNavigate } from 'react-router';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import { roomRecordsStoreHolder } from '#modules/Record/roomRecordsStoreHolder.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getRoomTypeHints, RoomType } from '#shared/rooms.ts';
import { roomsModuleHolder } from '#modules/Space/roomsModuleHolder.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { HelpIconWithTooltip } from '#ui-kit/components/HelpIconWithTooltip.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { wholeWords } from '#ui-kit/wholeWords.ts';
import { SpaceListCard } from '../../SpaceListCard.tsx';
import { JoinRoomButton } from './JoinRoomButton.tsx';
import { MoreButton } from './MoreButton.tsx';
import styles from './RoomCard.module.css';
import {
  AccessLinksButton,
  RecordsButton,
  RoomAnalyticsButton,
  type RoomActions,
  RoomSettingsButton,
} from './SecondaryButtons.tsx';
import { ShareLinkButton } from './ShareLinkButton.tsx';

interface RoomCardProps {
  room: RoomInfo;
  /**
   * Zero takes away both the accent of the card and the line with the count.
   */
  onlineUsersCount: number;
  isCompactCard: boolean;
  /**
   * The alias is passed back so that a list can give one unchanging function to its cards instead
   * of a closure for each room.
   */
  onOpen(alias: string): void;
  onLinkCopy(): void;
}

export const RoomCard = observer(({ room, onlineUsersCount, isCompactCard, onOpen, onLinkCopy }: RoomCardProps) => {
  const { t } = useTranslation();
  const { isMobileDeviceOrCompactView, isCompactWidth } = useStores().uiStore;
  // Matters to wide cards alone; a compact one ignores it.
  const isNarrow = useMediaQuery(MediaQuery.WIDTH_960);
  const actions = useRoomActions(room);
  const label = roomTypeLabels[room.type];
  const hint = getRoomTypeHints(t)[room.type];
  const isLive = onlineUsersCount > 0;
  // Made once and placed in exactly one of three spots: the bottom row of a compact card, the info
  // row of a wide card on a narrow page, or the header of a wide card on a wide page. Keep the
  // three conditions exclusive, or the button and its id would appear twice.
  const shareLink = <ShareLinkButton alias={room.alias} isCompact={isCompactCard} onCopy={onLinkCopy} />;

  return (
    <SpaceListCard
      id={room.id}
      isAccented={isLive}
      className={styles.card}
      data-qa="roomCard"
      data-qa-alias={room.alias}
    >
      <div className={styles.header}>
        <FigmaTypography
          size={isCompactCard ? 'main-text-bold' : 'h3'}
          as="h3"
          multilineWithEllipsis={2}
          style={wholeWords}
          className={styles.name}
        >
          {room.name}
        </FigmaTypography>
        {isCompactCard && <MoreButton actions={actions} />}
        {!isCompactCard && !isNarrow && <div className={styles.onHover}>{shareLink}</div>}
      </div>
      <div className={styles.info}>
        <span className={styles.type} data-qa={t(label)}>
          {t(label)}
          {!isMobileDeviceOrCompactView && <HelpIconWithTooltip icon="questionOutline" message={hint} />}
        </span>
        {isLive && (
          <span className={styles.online}>
            {t(isCompactWidth ? 'admin.classrooms.usersOnlineShort' : 'admin.classrooms.usersOnline', {
              onlineUsersCount,
            })}
          </span>
        )}
        {!isCompactCard && isNarrow && <div className={styles.atEnd}>{shareLink}</div>}
      </div>
      <div className={styles.buttons}>
        {isCompactCard ? (
          shareLink
        ) : (
          <>
            <AccessLinksButton onClick={actions.openAccessLinks} />
            <RoomSettingsButton onClick={actions.openSettings} />
            <RoomAnalyticsButton onClick={actions.openStatistics} />
            {!isMobileDeviceOrCompactView && <RecordsButton onClick={actions.openRecords} />}
          </>
        )}
        <JoinRoomButton room={room} isLive={isLive} isCompact={isCompactCard} onOpen={() => onOpen(room.alias)} />
      </div>
    </SpaceListCard>
  );
});

/**
 * Calls hooks, so it must run on every render of the card and before any early return. The
 * functions close over the room given at that render and are made anew each time.
 */
function useRoomActions(room: RoomInfo): RoomActions {
  const { spaceStore } = useStores();
  const navigate = useNavigate();
  return {
    openAccessLinks: () => spaceStore.accessLinks.openDialog(room),
    // The holder is asked for its store at the click, not while the card is drawn. Nothing is
    // navigated: the store is just told which room is being edited.
    openSettings: () => roomsModuleHolder.getInstance().store.setRoomToEdit(room),
    openStatistics: () => void navigate(`/room/${room.alias}/statistics`),
    openRecords() {
      // The page knows the room at once and stays as it is under the records.
      roomRecordsStoreHolder.getInstance().setRoom(room);
      // The records take the place of the current history entry, so going back does not return to
      // the address held before, whereas the statistics above add an entry of their own.
      void navigate(`/room/${room.alias}/records`, { replace: true });
    },
  };
}

/**
 * Translation keys, not texts: the card passes them through t. A room's type indexes this map
 * directly, so a new type needs its key here.
 */
const roomTypeLabels = {
  [RoomType.Lesson]: 'admin.classrooms.typeLesson',
  [RoomType.Webinar]: 'admin.classrooms.typeWebinar',
} as const;
