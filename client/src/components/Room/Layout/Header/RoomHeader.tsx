import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { useAnnouncements } from '#hooks/useAnnouncements.ts';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { isFirstClick } from '#shared/isFirstClick.ts';
import { RoomType } from '#shared/rooms.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Tooltip } from '#ui-kit/components/Tooltip.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { Logo } from '../../../Logo/Logo.tsx';
import { isWhiteLabelIframe } from '../../../Common/Visibility/Visibility.tsx';
import { PanelsVisibilityToggle } from '../ControlPanel/PanelsVisibilityToggle.tsx';
import styles from './RoomHeader.module.css';
import { RoomHeaderToolbar } from './RoomHeaderToolbar.tsx';

const typeNames = {
  [RoomType.Lesson]: 'admin.classrooms.typeLesson',
  [RoomType.Webinar]: 'admin.classrooms.typeWebinar',
} as const;

/** Names the room and holds what concerns it as a whole. */
export const RoomHeader = observer(() => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  const { isSlotFullScreenOpened, myPeer, type } = roomStore;
  const { announcementToShow } = useAnnouncements();

  const classes = [
    styles.header,
    deviceDetector.isMobileDevice && announcementToShow && styles.belowAnnouncement,
    isSlotFullScreenOpened && styles.overTile,
    isSlotFullScreenOpened && uiStore.isRoomFullScreenControlsVisible && styles.shown,
  ];
  return (
    <header id="room-header" className={clsx(classes)}>
      <div className={styles.room}>
        <SpaceLogo />
        {type && (
          <FigmaTypography size="main-text-medium" className={styles.type}>
            {t(typeNames[type])}
          </FigmaTypography>
        )}
        <FigmaTypography
          as="h1"
          size="main-text-bold"
          className={`${styles.name} ${myPeer?.isModerator ? styles.ofModerator : ''}`}
        >
          {uiStore.htmlTitle}
        </FigmaTypography>
      </div>
      <RoomHeaderToolbar />
      <PanelsVisibilityToggle place="top" />
    </header>
  );
});

/** A space's own logo, which takes those who run the room back to the space. */
const SpaceLogo = observer(() => {
  const { t } = useTranslation();
  const { participantStore, paymentStore, roomStore, uiStore } = useStores();
  const isNarrow = useMediaQuery(MediaQuery.WIDTH_1365);
  if (isNarrow || uiStore.isCompactWidth || !paymentStore.currentPlan?.features.customSpaceLogo) return null;

  const isClickable = participantStore.canModerateRoom && !isWhiteLabelIframe();
  return (
    <Tooltip title={t('room.backToSpace')} disabled={!isClickable}>
      <Logo
        id="home"
        data-stats="ui_room_zk_logo"
        isClickable={isClickable}
        to={`/space/${roomStore.spaceId}`}
        // A tile that fills the screen has the button that ends this in the same corner.
        onClick={(event) => isFirstClick(event) || event.preventDefault()}
      />
    </Tooltip>
  );
});
