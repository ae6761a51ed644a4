import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { measureShownCanvas } from '#modules/Sketch/canvas/measureShownCanvas.ts';
import type { SketchHandle } from '#modules/Sketch/canvas/SketchController.ts';
import { PieceBoundary } from '../../../../ErrorBoundary/PieceBoundary.tsx';
import { UnifiedSketchCanvas } from '../../../../Sketch/UnifiedSketchCanvas.tsx';
import { useSketchController } from '../../../../Sketch/useSketchController.ts';
import { ContainedDraftSurface } from '../../../../Sketch/draft/ContainedDraftSurface.tsx';
import { useContainedDraftBounds } from '../../../../Sketch/draft/useContainedDraftBounds.ts';
import { useDraftTools } from '../../../../Sketch/draft/useDraftTools.tsx';
import { useGridSlot } from '../../useGridSlot.ts';
import { PdfComposer } from './PdfComposer.ts';

/** Drawing on the own file, by this participant and by those who were let. To be observed. */
export function usePdfSketch() {
  const { participantStore, roomStore } = useStores();
  const { pdfTrackSharing } = participantStore;
  const { myPeer, peers, remoteDrawing } = roomStore;
  const { slotId } = useGridSlot().slot;
  const state = remoteDrawing.localSketchState;

  const [holder, setHolder] = useState<HTMLElement | null>(null);
  const [surface, setSurface] = useState<HTMLElement | null>(null);
  const [page, setPage] = useState<HTMLCanvasElement | null>(null);
  const sketch = useRef<SketchHandle>(null);
  const { controller, remoteController } = useSketchController(sketch, state, holder);
  const composer = useMemo(
    () => holder && new PdfComposer(pdfTrackSharing, controller, holder),
    [pdfTrackSharing, controller, holder],
  );
  useEffect(() => composer?.start(), [composer]);
  useEffect(() => remoteDrawing.attachPdfSketch(controller), [remoteDrawing, controller]);

  const bounds = useContainedDraftBounds(holder, page);
  const myId = myPeer?.peerId ?? '';
  const myName = participantStore.name;
  // The same ones every time: with others the canvas would be drawn anew.
  const measureContent = useCallback(() => measureShownCanvas(holder), [holder]);
  const getDrawerName = useCallback(
    (drawerId: string) => (drawerId === myId ? myName : peers.get(drawerId)?.name),
    [peers, myId, myName],
  );
  const { draftWidget, draftToolControls, placeDraft, isDraftToolActive } = useDraftTools({
    surface,
    activeTool: state.activeTool,
    currentShape: state.currentShape,
    strokeColor: state.strokeColor,
    strokeWidth: state.strokeWidth,
    onDraw: (primitive) => state.addPrimitive({ id: myId, name: myName, demoId: slotId }, primitive),
  });
  // What is being written on the last file has no place on another one.
  useEffect(
    () => pdfTrackSharing.addListener(() => void draftToolControls?.discardDraft()),
    [pdfTrackSharing, draftToolControls],
  );
  // The tile goes without the file when the connection is lost: what was being written stays on the page.
  useLayoutEffect(() => () => void (pdfTrackSharing.pdfFile && placeDraft()), [pdfTrackSharing, placeDraft]);

  const sketchLayers = (
    <>
      <PieceBoundary piece="canvas" resetKeys={[page]} isSilent>
        <UnifiedSketchCanvas
          ref={sketch}
          state={state}
          myPeerId={myId}
          myPeerName={myName}
          strokeColor={state.strokeColor}
          strokeWidth={state.strokeWidth}
          isDrawingMode={state.isDrawingMode}
          isErasingMode={state.isErasingMode}
          measureContent={measureContent}
          getDrawerName={getDrawerName}
          labelsVisible={pdfTrackSharing.toolLabelsVisible}
          remoteController={remoteController}
          style={{ height: '100%' }}
        />
      </PieceBoundary>
      <ContainedDraftSurface ref={setSurface} bounds={bounds} isActive={isDraftToolActive}>
        {draftWidget}
      </ContainedDraftSurface>
    </>
  );
  return {
    holder,
    setHolder,
    sketchLayers,
    controller,
    draftToolControls,
    /** Before the page is left: what is being drawn or written belongs to it. */
    finishDrawing() {
      sketch.current?.endStrokes();
      placeDraft();
    },
    isDrawing: state.isDrawingMode || isDraftToolActive,
    /** A page was drawn and stands in the holder. */
    showPage(shown: Parameters<PdfComposer['showPage']>[0]) {
      setPage(shown.picture);
      composer?.showPage(shown);
    },
  };
}
