/*
 * Lets this participant place notes and shapes over the picture of another's tile, and sends what
 * is drawn through the drawing input for that tile. The hook gives back two pieces for different
 * places: the surface to lay over the picture and the controls for the toolbar. Both hang on one
 * check of whether this participant draws on exactly this track.
 */
import { useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { ContainedDraftSurface } from '../../../../../Sketch/draft/ContainedDraftSurface.tsx';
import { useContainedDraftBounds } from '../../../../../Sketch/draft/useContainedDraftBounds.ts';
import { useDraftTools } from '../../../../../Sketch/draft/useDraftTools.tsx';
import { usePeerSlotContext } from '../peerSlotContext.ts';
import styles from './drafts.module.css';
import { useRemoteDrawingInput } from './useRemoteDrawingInput.ts';
import { useVideoSize } from './useVideoSize.ts';

/** Places notes and shapes on another's demonstration: the surface for it, and what its toolbar needs. To be observed. */
export function useRemoteDrafts(root: HTMLElement | null) {
  const { remoteDrawing } = useStores().roomStore;
  const { peer, videoTrack } = usePeerSlotContext();
  const input = useRemoteDrawingInput(root);
  // State instead of refs: when an element mounts, the component renders again and the hooks below
  // get it. Until then both are null.
  const [container, setContainer] = useState<HTMLElement | null>(null);
  const [surface, setSurface] = useState<HTMLElement | null>(null);
  const bounds = useContainedDraftBounds(container, useVideoSize(root));

  const isMine = remoteDrawing.isMeDrawingOn(peer.peerId, videoTrack?.peerTrack.consumer.producerId);
  // The pen width is a fraction of the picture's width: 0.005 on bounds 800 wide gives 4. Without
  // bounds it is 0.
  const { draftWidget, draftToolControls, isDraftToolActive } = useDraftTools({
    surface,
    activeTool: isMine ? remoteDrawing.activeTool : 'pointer',
    currentShape: remoteDrawing.currentShape,
    strokeColor: remoteDrawing.strokeColor,
    strokeWidth: remoteDrawing.penWidth * (bounds?.width ?? 0),
    onDraw: (primitive) => input.drawPrimitive(primitive),
  });
  const draftSurface = isMine && (
    <div ref={setContainer} className={styles.drafts}>
      <ContainedDraftSurface
        ref={setSurface}
        bounds={bounds}
        isActive={isDraftToolActive}
        onPointerMove={({ clientX, clientY }) => input.movePointer(clientX, clientY)}
      >
        {draftWidget}
      </ContainedDraftSurface>
    </div>
  );
  return { draftSurface, draftToolControls };
}
