/*
 * Lays a layer over a participant's picture, with buttons in one block and hand, microphone, name
 * and connection mark in another. Slot, peer and interface stores decide which parts appear, and
 * CSS classes move the layer clear of the room's panels in full screen. The layer and the
 * full-screen button call the same handler, so double clicks on the buttons must not reach the
 * layer.
 */
import AudioLines from 'lucide-react/icons/audio-lines';
import Hand from 'lucide-react/icons/hand';
import Maximize from 'lucide-react/icons/maximize';
import Minimize from 'lucide-react/icons/minimize';
import { observer } from 'mobx-react-lite';
import type { CSSProperties } from 'react';
import { useTranslation } from '../../../../locales/useTranslation.ts';
import { useStores } from '../../../../modules/Root/StoresContext.ts';
import { isRecordPage } from '../../../../modules/Shared/address.ts';
import { Icon } from '../../../../ui-kit/components/Icon.tsx';
import { colors } from '../../../../ui-kit/palettes.ts';
import { useGridSlot } from '../../useGridSlot.ts';
import { SlotButton } from '../SlotButton.tsx';
import { GoToSpeakerSlotButton } from './GoToSpeakerSlotButton.tsx';
import { PeerConnectionMark } from './PeerConnectionMark.tsx';
import { usePeerSlotContext } from './peerSlotContext.ts';
import styles from './PeerSlotControls.module.css';
import { SlotMicrophoneButton } from './SlotMicrophoneButton.tsx';

interface PeerSlotControlsProps {
  /**
   * Called for a double click on the layer and for a click on the full-screen button, so it has to
   * work as a toggle.
   */
  handleDoubleClick(): void;
  /**
   * Hides the buttons with a class; they stay in the document. The record page does the same
   * without this flag.
   */
  noButtons?: boolean;
  /** Also on a tile that shows a screen. */
  showName?: boolean;
}

/** What lies over the picture of a participant: the name, the state of the devices, a raised hand, and buttons. */
export const PeerSlotControls = observer(
  ({ handleDoubleClick, noButtons = false, showName = false }: PeerSlotControlsProps) => {
    const { t } = useTranslation();
    const { uiStore, roomStore } = useStores();
    const { slot, isFullScreenSlot: isFullScreen, isRoomFullScreenControlsVisible } = useGridSlot();
    const { peer } = usePeerSlotContext();
    const { isDynamicSlot, isScreenSharingSlot } = slot;

    const isRecorded = isRecordPage();
    // An empty name gets the stub as well, not just a missing one.
    const name = peer.name || t('room.participantNameStub');
    const isNamePermanent = isRecorded || uiStore.uiGridViewMenu.isShowPeerNamesByHover;
    // A dynamic slot shows no raised hand, neither the small indicator nor the large icon.
    const isHandShown = peer.isHandRaised && !isDynamicSlot;
    // The layer makes room for panels only while the tile fills the screen and the room's controls
    // are visible. The panel classes and the side offset below all depend on this.
    const isClearOfPanels = isFullScreen && isRoomFullScreenControlsVisible;

    // Conditions that don't hold leave false or undefined here; these are filtered out before the
    // names are joined.
    const classes = [
      isFullScreen && styles.fullScreen,
      isClearOfPanels && (uiStore.isDesktopAppSharingActive ? styles.inSharingPanel : styles.clearOfPanels),
      isClearOfPanels && uiStore.isTopPanelDisplayed && styles.belowTopPanel,
      roomStore.grid.slots.demoSlotZoom.isZoomed(slot) && styles.zoomed,
    ];
    // A panel 320 wide with a gap of 8 gives "328px" in the CSS variable. Without a panel to avoid
    // it is "0px", so the variable has a valid length either way.
    const sidePanel = isClearOfPanels && uiStore.isSidePanelVisible ? uiStore.currentSidePanelWidth + uiStore.gap : 0;

    // The button block stops double clicks. Otherwise a double click on the full-screen button
    // would call the handler three times: twice for its clicks and once more for the layer. The
    // large hand stands before the status block in a mini slot and at the end of it in other
    // slots, so there is one at most.
    return (
      // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- a shortcut for the full-screen button inside
      <div
        id="slot-controls"
        data-testid="peer-slot-controls"
        className={[styles.layer, ...classes].filter(Boolean).join(' ')}
        style={{ '--side-panel': `${sidePanel}px` } as CSSProperties}
        onDoubleClick={handleDoubleClick}
      >
        <div
          data-demo-slot-zoom-gesture-ignore="true"
          className={`${styles.buttons} ${isRecorded || noButtons ? styles.invisible : ''}`}
          onDoubleClick={(event) => event.stopPropagation()}
        >
          <SlotButton
            id="slot-fullscreen"
            data-stats="ui_room_slot_full_size_state"
            data-qa-enable={isFullScreen}
            aria-label={t(isFullScreen ? 'common.slotFullScreenExit' : 'common.slotFullScreenEnter')}
            icon={<Icon of={isFullScreen ? Minimize : Maximize} size={20} />}
            onClick={handleDoubleClick}
          />
          {isDynamicSlot && <GoToSpeakerSlotButton />}
        </div>

        {isHandShown && slot.miniSlot && <RaisedHand />}
        <div className={styles.status}>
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
  },
);

/**
 * The large hand, shared by the two places where it can stand. The status block has a smaller one
 * of its own.
 */
const RaisedHand = () => (
  <span id="hand-icon" className={styles.hand}>
    <Icon of={Hand} strokeWidth={2} />
  </span>
);
