/*
 * Draws the sketch layer that covers the whole window and feeds it from three sides: the draft
 * tools, the messages of the host and the size of the window. One state object is shared by the
 * canvas, the controller and the hooks, and finished drafts enter it as primitives in the person's
 * name. The person's identity is asked for once after mounting, and the canvas appears only when
 * it has come.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { getCanvasContainPadding } from '#shared/containedPicture.ts';
import { SketchController, type SketchHandle } from '#modules/Sketch/canvas/SketchController.ts';
import { UnifiedSketchCanvas } from '#components/Sketch/UnifiedSketchCanvas.tsx';
import { ContainedDraftSurface } from '#components/Sketch/draft/ContainedDraftSurface.tsx';
import { useDraftTools } from '#components/Sketch/draft/useDraftTools.tsx';
import { DrawersCanvasState } from '#modules/Sketch/DrawersCanvasState.ts';
import { TEXT_BOX_FONT_FAMILY } from '#modules/Sketch/textLayout.ts';
import type { PeerInfo } from '#bridge/types.ts';
import { useFocusRequests } from './useFocusRequests.ts';
import { useHostMessages } from './useHostMessages.ts';

/**
 * The drawing over the shared screen: the person's own, with the tools of the sharing panel, and that of everybody who may
 * draw there. Nothing shows until it is known who the person is.
 */
export const SketchLayoutApp = observer(() => {
  // The initialiser runs on the first render only, so the state keeps its identity and the effects
  // that depend on it don't run again.
  const [state] = useState(() => new DrawersCanvasState());
  const [me, setMe] = useState<PeerInfo>();
  // State and not a ref: the draft tools need another render once the element exists, and it is
  // mounted only after the identity is known.
  const [surface, setSurface] = useState<HTMLElement | null>(null);
  const sketch = useRef<SketchHandle>(null);
  const [controller] = useState(() => new SketchController(state, sketch));
  const bounds = useWindowBounds(state, sketch);
  const requestFocus = useFocusRequests(state);

  const { peerId = '', peerName = '' } = me ?? {};
  const { activeTool, currentShape, strokeColor, strokeWidth } = state;
  const { draftWidget, draftToolControls, isDraftToolActive } = useDraftTools({
    surface,
    activeTool,
    currentShape,
    strokeColor,
    strokeWidth,
    onDraw: (primitive) => {
      state.addPrimitive({ id: peerId, name: peerName }, primitive);
      requestFocus(false);
    },
  });
  // Without draft controls there is nothing to discard, and the answer is false.
  useHostMessages(controller, { peerId, discardDraft: () => draftToolControls?.discardDraft() ?? false });

  useEffect(() => {
    globalThis.sketchLayoutApi?.getInitData().then(setMe, () => {
      // The window is being closed.
    });
  }, []);

  // This return has to stay below every hook, because React needs the same hooks in the same order
  // on each render. An empty name hides the drawing just as a missing id does.
  if (!peerId || !peerName) return null;
  return (
    <>
      <UnifiedSketchCanvas
        ref={sketch}
        state={state}
        myPeerId={peerId}
        myPeerName={peerName}
        strokeColor={strokeColor}
        strokeWidth={strokeWidth}
        isDrawingMode={state.isDrawingMode}
        isErasingMode={state.isErasingMode}
        measureContent={getFullscreenContainPadding}
      />
      <ContainedDraftSurface ref={setSurface} bounds={bounds} isActive={isDraftToolActive}>
        {draftWidget}
      </ContainedDraftSurface>
    </>
  );
});

/** The content is the whole screen. */
function getFullscreenContainPadding() {
  // Container and content get the same size, both read anew at each call, so the result fits the
  // window as it is at that moment.
  return getCanvasContainPadding(innerWidth, innerHeight, innerWidth, innerHeight);
}

/** Keeps the drawing in its place on the screen. */
function useWindowBounds(state: DrawersCanvasState, sketch: RefObject<SketchHandle | null>) {
  const [bounds, setBounds] = useState<{ x: number; y: number; width: number; height: number } | null>(null);
  // A layout effect measures before the browser paints, so the bounds are not null in the first
  // picture that is seen.
  useLayoutEffect(() => {
    const measure = () => {
      setBounds({ x: 0, y: 0, width: innerWidth, height: innerHeight });
      // The rectangle is stored before the reload, so that a redraw finds the new one. The action
      // is needed because this runs from an event listener, outside any MobX action.
      runInAction(() => (state.referenceRect = getFullscreenContainPadding()));
      sketch.current?.reload();
    };
    // A resize event comes only with a change, so the first size has to be taken by hand.
    measure();
    addEventListener('resize', measure);
    // Texts that were measured before their font was there are drawn anew.
    document.fonts.load(`16px ${TEXT_BOX_FONT_FAMILY}`).then(
      () => sketch.current?.reload(),
      () => {},
    );
    return () => removeEventListener('resize', measure);
  }, [state, sketch]);
  return bounds;
}
