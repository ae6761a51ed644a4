import { type RefObject, useEffect, useMemo } from 'react';
import type { DrawersCanvasState } from '#modules/Sketch/DrawersCanvasState.ts';
import { SketchController, type SketchHandle } from '#modules/Sketch/canvas/SketchController.ts';
import { SketchRemoteController } from '#modules/Sketch/canvas/SketchRemoteController.ts';

/**
 * The controller of a canvas. Given the element that holds the shared picture, remote drawers draw on the canvas too for
 * as long as the component is there.
 */
export function useSketchController(
  sketchRef: RefObject<SketchHandle | null>,
  state: DrawersCanvasState,
  content: Element | null = null,
) {
  const controller = useMemo(() => new SketchController(state, sketchRef), [state, sketchRef]);
  const remoteController = useMemo(
    () => content && new SketchRemoteController(controller, content),
    [controller, content],
  );
  useEffect(() => remoteController?.listen(), [remoteController]);
  return { controller, remoteController };
}
