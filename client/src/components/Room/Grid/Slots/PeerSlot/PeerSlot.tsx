/*
 * Draws a participant's tile and shares its video track, audio track and peer with the parts below
 * through a context. The slot kind picks the content: a shared screen or a camera. The root
 * element is kept in state and handed down, so that parts which need the real DOM node get it
 * after the first mount. Clicks on the tile toggle the controls in full screen, and double clicks
 * are passed down as the full-screen switch.
 */
import { observer } from 'mobx-react-lite';
import { type MouseEvent, Suspense, useMemo, useRef, useState } from 'react';
import { lazyWithRetry } from '#modules/Chunks/lazyWithRetry.ts';
import { GESTURE_IGNORE_SELECTOR } from '#modules/Grid/DemoSlotZoomSession.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { PieceBoundary } from '../../../../ErrorBoundary/PieceBoundary.tsx';
import { useGridSlot } from '../../useGridSlot.ts';
import { PeerSlotContent } from './PeerSlotContent.tsx';
import { PeerSlotProvider } from './peerSlotContext.ts';
import styles from './PeerSlot.module.css';
import { ScreenSharingSlotContent } from './ScreenSharingSlotContent.tsx';
import { useMobileWebinarAutoFullScreen } from './useMobileWebinarAutoFullScreen.ts';
import { useSlotFullScreenControls } from './useSlotFullScreenControls.ts';
import { AutomaticQualitySelector } from './VideoTrack/AutomaticQualitySelector.tsx';

/**
 * Loaded on the first showing of the overlay, so it costs nothing until then. A lazy component
 * needs the Suspense around it below.
 */
const PeerDebugOverlay = lazyWithRetry(() => import('../../../../Debug/PeerDebugOverlay/PeerDebugOverlay.tsx'));

/** The tile of a participant: their camera, or what they show. */
export const PeerSlot = observer(() => {
  useMobileWebinarAutoFullScreen();
  const tile = useGridSlot();
  const { slot, peer } = tile;
  // The grid must put this component only around a peer slot with a peer. Past this line both are
  // taken as given.
  if (!slot.isPeerSlot() || !peer) throw new Error('PeerSlot: peer is not defined');

  const { roomStore, uiStore } = useStores();
  const { demoSlotZoom } = roomStore.grid.slots;
  const { toggleControls, toggleFullScreen } = useSlotFullScreenControls();
  const [root, setRoot] = useState<HTMLDivElement | null>(null);
  // Where the last mouse press began. When press and release fall on different elements, the
  // browser sends the click to their common ancestor, so the click's target alone doesn't tell.
  const pressed = useRef<EventTarget>(null);

  const { videoTrack } = slot;
  const audioTrack = peer.matchAudioTrackForVideo(slot.videoTrackLabel);
  // Memoized so that the context value changes only with one of its three parts; a new object on
  // each render would redraw all consumers.
  const context = useMemo(() => ({ videoTrack, audioTrack, peer }), [videoTrack, audioTrack, peer]);

  const onClick = ({ target, currentTarget }: MouseEvent) => {
    // What is clicked in a menu arrives here too.
    if (!currentTarget.contains(target as Node)) return;
    // Example: pressed on a zoom button, released over the picture. The click arrives with an
    // ancestor as target, but start is still the button, so the controls don't toggle. Before any
    // press the click's own target is used.
    const start = pressed.current instanceof Element ? pressed.current : (target as Element);
    // Only a click in full screen counts, on a picture that isn't magnified and outside the
    // elements marked to be ignored by gestures.
    if (!tile.isFullScreenSlot || start.closest(GESTURE_IGNORE_SELECTOR) || demoSlotZoom.isZoomed(slot)) return;
    toggleControls();
  };

  const isShared = slot.isScreenSharingSlot;
  // The quality selector is mounted only with a root and a video track that isn't paused. The
  // statistics overlay is left out on a camera tile whose participant is in the dynamic slot, and
  // it sits in its own boundary, apart from the rest of the tile.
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
          <ScreenSharingSlotContent handleDoubleClick={toggleFullScreen} root={root} />
        ) : (
          <PeerSlotContent
            handleDoubleClick={toggleFullScreen}
            root={root}
            hasDynamicSlotPlaceHolder={tile.isPeerInDynamicSlot}
          />
        )}
      </div>
      {root && videoTrack && !videoTrack.paused && <AutomaticQualitySelector root={root} />}
      {uiStore.isConnectionStatsOverlayVisible && (isShared || !tile.isPeerInDynamicSlot) && (
        <PieceBoundary isSilent piece="peer stats">
          <Suspense>
            <PeerDebugOverlay />
          </Suspense>
        </PieceBoundary>
      )}
    </PeerSlotProvider>
  );
});
