/*
 * Frames the content of a demonstration tile and, unless told not to, puts a header with its
 * buttons above it. The frame owns a key for the content; the header gets a callback that changes
 * it and passes that on to the options menu, so a reload there mounts the content anew. Full
 * screen and the room's controls go through a shared hook, which works on the tile found in the
 * slot context.
 */
import { clsx } from 'clsx';
import EllipsisVertical from 'lucide-react/icons/ellipsis-vertical';
import Maximize from 'lucide-react/icons/maximize';
import Minimize from 'lucide-react/icons/minimize';
import { observer } from 'mobx-react-lite';
import { Fragment, type MouseEvent, type ReactNode, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { gestureIgnoreProps } from '#modules/Grid/DemoSlotZoomSession.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { HiddenFromRecorder } from '../../../../Common/Visibility/Visibility.tsx';
import { useGridSlot } from '../../useGridSlot.ts';
import { PeerSettingsButton } from '../PeerSlot/PeerSettingsButton/PeerSettingsButton.tsx';
import { useSlotFullScreenControls } from '../PeerSlot/useSlotFullScreenControls.ts';
import { ViewSettingsButton } from '../PeerSlot/ViewSettingsButton/ViewSettingsButton.tsx';
import { SlotButton } from '../SlotButton.tsx';
import { SettingsMenu } from './SettingsMenu.tsx';
import styles from './SlotWithHeader.module.css';

interface SlotWithHeaderProps {
  children: ReactNode;
  title?: ReactNode;
  icon?: ReactNode;
  statusIcons?: ReactNode;
  /** More buttons. */
  controls?: ReactNode;
  /** The content alone. */
  noHeader?: boolean;
}

/** A demonstration under a header that names it and holds what can be done with its tile. */
export const SlotWithHeader = observer(({ children, noHeader = false, ...header }: SlotWithHeaderProps) => {
  // The key of the content: when it changes, React drops the children with their state and mounts
  // them again. Taking at least key + 1 makes each reload count. With the key at 1000, a click at
  // 1000 or 995 gives 1001, and one at 1500 gives 1500.
  const [reloadKey, setReloadKey] = useState(() => Date.now());
  const { isDesktopAppSharingActive } = useStores().uiStore;
  return (
    <div className={styles.frame}>
      {!noHeader && <Header {...header} onReload={() => setReloadKey((key) => Math.max(Date.now(), key + 1))} />}
      <div className={`${styles.body} ${isDesktopAppSharingActive ? styles.rounded : ''}`}>
        <Fragment key={reloadKey}>{children}</Fragment>
      </div>
    </div>
  );
});

type HeaderProps = Omit<SlotWithHeaderProps, 'children' | 'noHeader'> & { onReload(): void };

const Header = observer(({ title, icon, statusIcons, controls, onReload }: HeaderProps) => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  const { slot, isBelowAnnouncement, isUnderPanels } = useGridSlot();
  // The hook also starts the timer that hides the room's controls, so content shown without a
  // header runs no such timer from here.
  const { toggleControls, toggleFullScreen, isFullScreenSlot } = useSlotFullScreenControls();
  const isModerator = roomStore.myPeer?.isModerator ?? false;
  // A board has a menu for moderators only, while a broadcast or a web page has one for everybody,
  // since anyone may reload it. Whether stopping is offered too is decided in the menu.
  const hasContentMenu = (slot.isDemoBoardSlot && isModerator) || slot.isBroadcastSlot || slot.isEmbeddedContentSlot;

  // Clicks on the full screen button bubble up to here as well. Opening is put off by a timeout
  // and closing is done by then, so toggleControls finds no tile in full screen and leaves the
  // controls as they are.
  const onClick = ({ target, currentTarget }: MouseEvent) => {
    // What is clicked in a menu arrives here too.
    if (!currentTarget.contains(target as Node)) return;
    // In full screen, a click on the header of a zoomed tile leaves the controls alone. In the
    // other cases toggleControls still has its own checks.
    if (!(isFullScreenSlot && roomStore.grid.slots.demoSlotZoom.isZoomed(slot))) toggleControls();
  };

  // The sharing panel of the desktop application is excepted: a header there is not moved down.
  const isLowered = isUnderPanels && !uiStore.isDesktopAppSharingActive;
  // Under the panels, with the top one displayed and no desktop sharing, the header is raised,
  // lowered and belowRoomHeader. With desktop sharing it is raised and inSharingPanel instead.
  // clsx drops the false entries.
  const classes = [
    styles.header,
    isUnderPanels && styles.raised,
    uiStore.isDesktopAppSharingActive && styles.inSharingPanel,
    isLowered && styles.lowered,
    isLowered && uiStore.isTopPanelDisplayed && styles.belowRoomHeader,
    isBelowAnnouncement && styles.belowAnnouncement,
  ];
  return (
    // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions -- only shows the room's own controls, which keys reach anyway
    <div {...gestureIgnoreProps} className={clsx(classes)} onClick={onClick}>
      <HiddenFromRecorder>
        <SlotButton
          id="slot-fullscreen"
          data-stats="ui_room_slot_full_size_state"
          data-qa-enable={isFullScreenSlot}
          aria-label={t(isFullScreenSlot ? 'common.slotFullScreenExit' : 'common.slotFullScreenEnter')}
          icon={<Icon of={isFullScreenSlot ? Minimize : Maximize} />}
          onClick={toggleFullScreen}
        />
      </HiddenFromRecorder>
      <div id="slot-title" className={styles.title}>
        {icon}
        <span className={styles.text}>{title}</span>
      </div>
      {statusIcons && <div className={styles.status}>{statusIcons}</div>}
      <HiddenFromRecorder>
        <div className={styles.buttons}>
          {controls}
          <ViewSettingsButton id="slot-view-settings" slot={slot} />
          {slot.isScreenSharingSlot && <PeerSettingsButton />}
          {hasContentMenu && (
            <DropDownButton
              id={`peer-settings-${slot.slotId}`}
              button={SlotButton}
              icon={<Icon of={EllipsisVertical} />}
              tooltip={t('common.options')}
              menu={<SettingsMenu onReload={onReload} />}
            />
          )}
        </div>
      </HiddenFromRecorder>
    </div>
  );
});
