import { type CSSProperties, type Ref, useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import {
  type DrawerPointer,
  type SketchCanvasInputs,
  SketchCanvasView,
} from '#modules/Sketch/canvas/SketchCanvasView.ts';
import type { SketchHandle } from '#modules/Sketch/canvas/SketchController.ts';

interface UnifiedSketchCanvasProps extends SketchCanvasInputs {
  ref?: Ref<SketchHandle>;
  style?: CSSProperties;
  /** Brings the mice of remote drawers. Without it they come from the desktop application, where there is one. */
  remoteController?: { setMouseMoveHandler(handler: (pointer: DrawerPointer) => void): void } | null;
}

/**
 * The canvas over shared content: all that is drawn there, and the pencil and eraser of the local drawer. Other tools work
 * on what lies below it.
 */
export const UnifiedSketchCanvas = ({ ref, style, remoteController, ...inputs }: UnifiedSketchCanvasProps) => {
  const [view] = useState(() => new SketchCanvasView());
  const canvas = useRef<HTMLCanvasElement>(null);
  const { state, isDrawingMode, isErasingMode } = inputs;

  useLayoutEffect(() => view.setInputs(inputs));
  useLayoutEffect(() => view.mount(canvas.current!), [view]);
  useEffect(() => view.follow(state), [view, state]);
  useImperativeHandle(ref, () => view, [view]);
  useEffect(() => {
    const movePointer = (pointer: DrawerPointer) => view.movePointer(pointer);
    if (!remoteController) return globalThis.sketchLayoutApi?.onMouseMove(movePointer);
    remoteController.setMouseMoveHandler(movePointer);
    return () => remoteController.setMouseMoveHandler(() => {});
  }, [view, remoteController]);

  const isFreehand = isDrawingMode || isErasingMode;
  return (
    <canvas
      ref={canvas}
      id="main-canvas"
      className="main-canvas"
      style={{ ...placement, ...style, ...(!isFreehand && { pointerEvents: 'none' }) }}
    />
  );
};

const placement: CSSProperties = {
  position: 'absolute',
  inset: 0,
  width: '100%',
  height: '100dvh',
  border: 'none',
  touchAction: 'none',
};
