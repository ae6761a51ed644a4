/*
 * Lays the name, the device marks and the buttons over a tile, or replaces them with a surface for
 * remote control and drawing. The choice is made on each render from the remote stores and the
 * size of the slot. Whichever is shown, the tile's root is registered with demoSlotZoom for wheel
 * and pointer input. The layer also keeps its content clear of the side panel, the top panel,
 * announcements and the mini slot, through classes and computed sizes.
 */
import { clsx } from 'clsx';
import AudioLines from 'lucide-react/icons/audio-lines';
import Hand from 'lucide-react/icons/hand';
import Maximize from 'lucide-react/icons/maximize';
import Minimize from 'lucide-react/icons/minimize';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useEffect } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { gestureIgnoreProps } from '#modules/Grid/DemoSlotZoomSession.ts';
import type { Slot } from '#modules/Grid/Slot.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isRecordPage } from '#shared/address.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { colors } from '#ui-kit/palettes.ts';
import { useGridSlot } from '../../useGridSlot.ts';
import { SlotButton } from '../SlotButton.tsx';
import { GoToSpeakerSlotButton } from './GoToSpeakerSlotButton.tsx';
import { PeerConnectionMark } from './PeerConnectionMark.tsx';
import { PeerSettingsButton } from './PeerSettingsButton/PeerSettingsButton.tsx';
import { usePeerSlotContext } from './peerSlotContext.ts';
import styles from './PeerSlotControls.module.css';
import { RemoteSurface } from './RemoteSurface/RemoteSurface.tsx';
import { SlotMicrophoneButton } from './SlotMicrophoneButton.tsx';
import { ViewSettingsButton } from './ViewSettingsButton/ViewSettingsButton.tsx';

interface PeerSlotControlsProps {
  handleDoubleClick(): void;
  /** Of the tile: wheel and presses anywhere on it go to a picture that can be magnified. */
  root: HTMLElement | null;
  /**
   * Leaves out the row of buttons; the name and marks stay. On the record page the buttons are
   * absent whatever is passed here.
   */
  noButtons?: boolean;
  /** Also on a tile that shows a screen. */
  showName?: boolean;
}

/** What lies over the picture of a participant: the name and the buttons, or what this participant works with there. */
export const PeerSlotControls = observer((props: PeerSlotControlsProps) => {
  const { slot } = useGridSlot();
  const { isSlotRemoteControlled, isSlotRemoteDrawed } = useRemoteWork(slot);
  // Called before the choice below, so the zones stay bound when the tile switches between the
  // layer and the remote surface.
  useZoomZones(slot, props.root);

  // Remote work needs a big slot. On a smaller tile the usual layer stays, even while control or
  // drawing goes on.
  if (!slot.isBigSlot || !(isSlotRemoteControlled || isSlotRemoteDrawed)) return <ControlsLayer {...props} />;
  return (
    <RemoteSurface
      root={props.root}
      isSlotRemoteControlled={isSlotRemoteControlled}
      isSlotRemoteDrawed={isSlotRemoteDrawed}
      onDoubleClick={props.handleDoubleClick}
    />
  );
});

/** The name, the state of the devices, a raised hand, and buttons. */
const ControlsLayer = observer(({ handleDoubleClick, noButtons = false, showName = false }: PeerSlotControlsProps) => {
  const { t } = useTranslation();
  const { uiStore, roomStore } = useStores();
  const tile = useGridSlot();
  const { slot, isFullScreenSlot: isFullScreen, isUnderPanels, gridComposer } = tile;
  const { peer } = usePeerSlotContext();
  const { isDynamicSlot, isScreenSharingSlot } = slot;

  const isRecorded = isRecordPage();
  // An empty name falls back to the stub as well, not just a missing one.
  const name = peer.name || t('room.participantNameStub');
  const isNamePermanent = isRecorded || uiStore.uiGridViewMenu.isShowPeerNamesByHover;
  // The tile that follows the speaker shows no hand.
  const isHandShown = peer.isHandRaised && !isDynamicSlot;

  // Panels matter only for a tile that lies under them. The sharing panel and clearOfPanels
  // classes exclude each other; the others add up, and clsx drops the false entries.
  const classes = [
    isFullScreen && styles.fullScreen,
    isUnderPanels && (uiStore.isDesktopAppSharingActive ? styles.inSharingPanel : styles.clearOfPanels),
    isUnderPanels && uiStore.isTopPanelDisplayed && styles.belowTopPanel,
    tile.isBelowAnnouncement && styles.belowAnnouncement,
    roomStore.grid.slots.demoSlotZoom.isZoomed(slot) && styles.zoomed,
  ];
  // The room the side panel takes, handed to the styles as --side-panel. A visible panel 300 wide
  // with a gap of 8 gives 308px; a hidden panel, or a tile that isn't under the panels, gives 0px.
  const sidePanel = isUnderPanels && tile.isSidePanelVisible ? tile.sidePanelWidth + uiStore.gap : 0;
  // Becomes the right padding of the status row, so that the name and marks keep out of the width
  // of the mini slot.
  const miniSlotWidth = slot.miniSlot ? gridComposer.currentTemplateOptions.miniSlotSize.width : 0;

  // The buttons stop double clicks from reaching the layer. Two quick clicks on the full-screen
  // button already call handleDoubleClick twice, and the double click that follows would call it a
  // third time and leave the tile in the other state.
  return (
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- a shortcut for the full-screen button inside
    <div
      id="slot-controls"
      data-testid="peer-slot-controls"
      tabIndex={-1}
      className={clsx(styles.layer, classes)}
      style={{ '--side-panel': `${sidePanel}px` } as CSSProperties}
      onDoubleClick={handleDoubleClick}
    >
      {!isRecorded && !noButtons && (
        <div {...gestureIgnoreProps} className={styles.buttons} onDoubleClick={(event) => event.stopPropagation()}>
          <SlotButton
            id="slot-fullscreen"
            data-stats="ui_room_slot_full_size_state"
            data-qa-enable={isFullScreen}
            aria-label={t(isFullScreen ? 'common.slotFullScreenExit' : 'common.slotFullScreenEnter')}
            icon={<Icon of={isFullScreen ? Minimize : Maximize} />}
            onClick={handleDoubleClick}
          />
          <div className={styles.menus}>
            {isDynamicSlot && <GoToSpeakerSlotButton />}
            <ViewSettingsButton id="slot-view-settings" slot={slot} />
            {!isDynamicSlot && <PeerSettingsButton />}
          </div>
        </div>
      )}

      {isHandShown && slot.miniSlot && <RaisedHand />}
      <div className={styles.status} style={{ paddingRight: miniSlotWidth }}>
        {isHandShown && (
          <span id="hand-indicator" className={styles.handIndicator}>
            <Icon of={Hand} size={14} strokeWidth={2.25} />
          </span>
        )}
        {(!isScreenSharingSlot || showName) && (
          <div className={styles.badge}>
            {isDynamicSlot ? <Icon of={AudioLines} size={18} color={colors.successBase} /> : <SlotMicrophoneButton />}
            <span id="peer-name" title={name} className={`${styles.name} ${isNamePermanent ? '' : styles.byHover}`}>
              {name}
            </span>
          </div>
        )}
        {!peer.isMe && !isScreenSharingSlot && <PeerConnectionMark peer={peer} />}
        {isHandShown && !slot.miniSlot && <RaisedHand />}
      </div>
    </div>
  );
});

/** Whether this participant controls the computer that the tile shows, and whether they draw on what it shows. */
function useRemoteWork(slot: Slot) {
  const { remoteControl, remoteDrawing } = useStores().roomStore;
  const { peer } = usePeerSlotContext();
  // Nobody works remotely on their own screen or on a camera tile, so both answers are false
  // there. The hooks come first, as this return is conditional.
  if (!slot.isPeerSlot() || !slot.isScreenSharingSlot || peer.isMe) {
    return { isSlotRemoteControlled: false, isSlotRemoteDrawed: false };
  }
  const { controlledId, isController, remoteControlSession } = remoteControl;
  // The producer of exactly the track this tile shows, found by its label. It is undefined when
  // the peer has no such publisher.
  const demoId = peer.publishers.get(slot.videoTrackLabel)?.producerId;
  // Control counts only when all three hold: this participant is the controller, a session exists,
  // and the controlled peer is the one on this tile. Drawing is asked for by peer and producer
  // together, so it belongs to this demonstration.
  return {
    isSlotRemoteControlled: isController && remoteControlSession !== null && controlledId === peer.peerId,
    isSlotRemoteDrawed: remoteDrawing.isMeDrawingOn(peer.peerId, demoId),
  };
}

/**
 * Ties the wheel and pointer zones of a slot to the whole tile while zoom can be used. It does
 * nothing until the root is mounted.
 */
function useZoomZones(slot: Slot, root: HTMLElement | null) {
  const { demoSlotZoom } = useStores().roomStore.grid.slots;
  const canUseZoom = demoSlotZoom.canUseZoom(slot);
  useEffect(() => {
    if (!root || !canUseZoom) return;
    demoSlotZoom.bindWheelZone(slot, root, true);
    demoSlotZoom.bindPointerZone(slot, root, true);
    // Passing null lets go of both zones. This runs on unmount and also before a new slot or root
    // is bound, still with the old slot.
    return () => {
      demoSlotZoom.bindWheelZone(slot, null, false);
      demoSlotZoom.bindPointerZone(slot, null, false);
    };
  }, [demoSlotZoom, slot, root, canUseZoom]);
}

/**
 * ControlsLayer has two places for this mark: outside the status row when there is a mini slot,
 * inside it when there is none. The conditions exclude each other, so one tile never has the id
 * twice.
 */
const RaisedHand = () => (
  <span id="hand-icon" className={styles.hand}>
    <Icon of={Hand} strokeWidth={2} />
  </span>
);
