/*
 * Builds the popup with the settings of the grid and of the window. The outer component reads the
 * stores and decides which sections appear, from the kind of page, the person's permission and the
 * device. The rows then read and change their own settings in the stores, so no values are passed
 * up or down except the sync row's disabled flag. On a compact screen the same content gets the
 * sheet's styles instead of the popup's.
 */
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { VideoFitOption } from '#modules/Peers/videoLayerSelector.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isRoomPage } from '#shared/address.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { ButtonSelect } from '#ui-kit/components/ButtonSelect.tsx';
import { Menu, MenuSection } from '#ui-kit/components/Menu.tsx';
import { NewPopup, type NewPopupProps } from '#ui-kit/components/NewPopup.tsx';
import styles from './GridViewMenu.module.css';
import {
  DynamicSlot,
  MaxPeers,
  PeerNames,
  RaisedHand,
  Speakers,
  SyncGridViewSettingsCheckbox,
} from './settingItems.tsx';
import { PageFullScreenMenuItem, PipAutoOpenToggle, PipMenuItem } from './windowItems.tsx';

/** How people are shown, for whom that holds, and how the window is used. */
export const GridViewMenu = observer((props: NewPopupProps) => {
  const { t } = useTranslation();
  const { eventStore, participantStore, recordStore, roomStore, uiStore } = useStores();
  const { isSyncInProgress, isAutoSyncGridViewEnabled } = roomStore.grid.viewSettings;
  const { isCompact } = uiStore;
  const isEventPage = Boolean(eventStore.event);
  // Permissions that are not there yet count as a refusal, so the sync section stays hidden until
  // they say otherwise.
  const canSync = participantStore.roomPermissions?.canSyncGridViewSettings ?? false;
  // With automatic sync on, somebody who may not sync gets the grid from others, so the
  // participants section is hidden from them. Somebody who may sync keeps it, since their choices
  // are the ones passed on.
  const isImposed = isAutoSyncGridViewEnabled && !canSync;

  // The sections depend on separate conditions. On an event page both the participants and the
  // sync section are gone, while the window section stays except on mobile devices. Video fit is
  // offered on the room page alone.
  return (
    <NewPopup
      alignment="left-top"
      isCompact={isCompact}
      showSwipeIndicator
      className={isCompact ? styles.sheet : styles.popup}
      {...props}
    >
      <Menu id="grid-view-menu" isCompact={isCompact} className={isCompact ? '' : styles.menu}>
        {!isEventPage && !isImposed && (
          <li className={`${styles.section} ${isSyncInProgress ? styles.busy : ''}`}>
            <Menu subMenu>
              <MenuSection title={t('room.gridViewMenu.participantsView.header')}>
                {!roomStore.isWebinar && <DynamicSlot />}
                <RaisedHand />
                <Speakers />
                <PeerNames />
                {!roomStore.isWebinar && <MaxPeers />}
              </MenuSection>
            </Menu>
          </li>
        )}
        {!isEventPage && canSync && (
          <MenuSection title={t('room.gridViewMenu.syncViewTitle')}>
            <SyncGridViewSettingsCheckbox disabled={recordStore.cloudRoomRecorder.isActive || isSyncInProgress} />
          </MenuSection>
        )}
        {!deviceDetector.isMobileDevice && (
          <MenuSection title={t('room.gridViewMenu.windowView.header')}>
            {!uiStore.isDesktopAppSharingActive && <PageFullScreenMenuItem />}
            {!(isEventPage && eventStore.isKinescopeVideo) && <PipMenuItem />}
            {isRoomPage() && <PipAutoOpenToggle />}
          </MenuSection>
        )}
        {isRoomPage() && (
          <MenuSection title={t('room.gridViewMenu.videoFitMenuTitle')}>
            <VideoFit />
          </MenuSection>
        )}
      </Menu>
    </NewPopup>
  );
});

/**
 * An observer of its own, so that a new video fit renders this row again and not the whole menu.
 */
const VideoFit = observer(() => {
  const { t } = useTranslation();
  const { uiGridViewMenu } = useStores().uiStore;
  const { videoFitOption } = uiGridViewMenu;
  // One enum value serves as the button's id, the end of its translation key and its statistics
  // value, so a new option also needs a text under videoFitOption. The list is rebuilt when the
  // language function or the choice changes, as the selected flag is part of it.
  const options = useMemo(
    () =>
      Object.values(VideoFitOption).map((option) => ({
        id: option,
        text: t(`room.gridViewMenu.videoFitOption.${option}`),
        selected: option === videoFitOption,
        dataStats: 'ui_room_grid_settings_video_fit_kind' as const,
        dataStatsValue: option,
      })),
    [t, videoFitOption],
  );
  return (
    <li className={styles.videoFit}>
      <ButtonSelect size="small" options={options} onChange={({ id }) => uiGridViewMenu.setVideoFitOption(id)} />
    </li>
  );
});
