/*
 * Draws the tile that the grid slot around it describes and gives its tracks and peer to the parts
 * inside through a context. A shared screen and a camera get different content, but both take the
 * same double-click handler for full screen. A single click on a full-screen tile shows or hides
 * the controls, unless it began on something interactive or the slot is zoomed.
 */
import { observer } from 'mobx-react-lite';
import { type MouseEvent, useMemo, useRef, useState } from 'react';
import { useStores } from '../../../../modules/Root/StoresContext.ts';
import { useGridSlot } from '../../useGridSlot.ts';
import { PeerSlotContent } from './PeerSlotContent.tsx';
import { PeerSlotProvider } from './peerSlotContext.ts';
import styles from './PeerSlot.module.css';
import { ScreenSharingSlotContent } from './ScreenSharingSlotContent.tsx';
import { useMobileWebinarAutoFullScreen } from './useMobileWebinarAutoFullScreen.ts';
import { useSlotFullScreenControls } from './useSlotFullScreenControls.ts';
import { AutomaticQualitySelector } from './VideoTrack/AutomaticQualitySelector.tsx';

/** The tile of a participant: their camera, or what they show. */
export const PeerSlot = observer(() => {
  useMobileWebinarAutoFullScreen();
  const tile = useGridSlot();
  const { slot, peer } = tile;
  if (!slot.isPeerSlot() || !peer) throw new Error('PeerSlot: peer is not defined');

  const { demoSlotZoom } = useStores().roomStore.grid.slots;
  const { toggleControls, toggleFullScreen } = useSlotFullScreenControls();
  // State rather than a ref: setting the element causes another render, and the quality selector
  // can only be mounted once there is an element to give it.
  const [root, setRoot] = useState<HTMLDivElement | null>(null);
  const pressed = useRef<EventTarget>(null);

  const { videoTrack } = slot;
  const audioTrack = peer.matchAudioTrackForVideo(slot.videoTrackLabel);
  // Keeps the same object until a track or the peer changes, so other renders of the tile don't
  // disturb the readers of the context.
  const context = useMemo(() => ({ videoTrack, audioTrack, peer }), [videoTrack, audioTrack, peer]);

  const onClick = ({ target }: MouseEvent) => {
    // When a press and its release hit different elements, the browser sends the click to their
    // common ancestor. Going by the press keeps a drag that starts on a button and ends on the
    // picture from toggling the controls. Without an earlier press the click's own target counts.
    const start = pressed.current instanceof Element ? pressed.current : (target as Element);
    if (!tile.isFullScreenSlot || start.closest(INTERACTIVE) || demoSlotZoom.isZoomed(slot)) return;
    toggleControls();
  };

  const isShared = slot.isScreenSharingSlot;
  return (
    <PeerSlotProvider value={context}>
      {/* oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions -- only shows the room's own controls, which keys reach anyway */}
      <div
        ref={setRoot}
        id="peer-slot"
        data-testid="peer-slot"
        data-qa-username={peer.name ?? ''}
        className={styles.peerSlot}
        onMouseDown={({ target }) => (pressed.current = target)}
        onClick={onClick}
      >
        {isShared ? (
          <ScreenSharingSlotContent handleDoubleClick={toggleFullScreen} />
        ) : (
          <PeerSlotContent handleDoubleClick={toggleFullScreen} hasDynamicSlotPlaceHolder={tile.isPeerInDynamicSlot} />
        )}
      </div>
      {root && videoTrack && !videoTrack.paused && <AutomaticQualitySelector root={root} />}
    </PeerSlotProvider>
  );
});

/** A click that begins on one of these is not for the tile. */
const INTERACTIVE =
  'button, a[href], input, textarea, select, [role="button"], [data-demo-slot-zoom-gesture-ignore="true"]';
