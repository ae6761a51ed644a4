import type { DrawPath, Point, Primitive } from '#modules/Sketch/drawingModel.ts';
import { DrawersCanvasState } from '#modules/Sketch/DrawersCanvasState.ts';
import { toContentRect } from '#modules/Sketch/primitiveGeometry.ts';
import { UnifiedSketchRenderer } from '#modules/Sketch/UnifiedSketchRenderer.ts';

/** A canvas of 400 x 300 whose content fills it, and its drawing. Runs in the page. */
function createSketch(pixelRatio = 1) {
  const canvas = document.createElement('canvas');
  canvas.width = 400 * pixelRatio;
  canvas.height = 300 * pixelRatio;
  const state = new DrawersCanvasState();
  const content = { scale: 1, imageWidth: 400, imageHeight: 300, offsetX: 0, offsetY: 0 };
  state.syncGeometry({ ...content, padLeft: 0, padRight: 0, padTop: 0, padBottom: 0 });
  const renderer = new UnifiedSketchRenderer();

  return {
    canvas,
    state,
    /** A finished stroke; as a remote drawer's it has their id. */
    stroke(points: Point[], fields: Partial<DrawPath> = {}, drawerId = 'me') {
      const times = { startTimestamp: Date.now(), endTimestamp: Date.now() };
      const ink = { strokeWidth: 20, strokeColor: '#ff0000', drawMode: true };
      const path = { paths: points, ...ink, ...times, groupId: drawerId === 'me' ? undefined : drawerId, ...fields };
      const canEraseAnyPrimitive = drawerId === 'me';
      state.onPathsHandler({ paths: [path], drawerId, name: drawerId }, { canEraseAnyPrimitive });
    },
    place(primitive: Primitive, drawerId = 'me') {
      state.onPrimitiveHandler({ drawerId, name: drawerId, primitive });
    },
    paint() {
      const contentRect = state.referenceRect && toContentRect(state.referenceRect);
      renderer.render({ canvas, pixelRatio, contentRect, entries: state.activeEntries });
    },
    /** As "#rrggbb", or nothing where the canvas is clear. */
    colorAt(x: number, y: number) {
      const [red, green, blue, alpha] = canvas
        .getContext('2d')!
        .getImageData(x * pixelRatio, y * pixelRatio, 1, 1).data;
      const color = [red, green, blue].map((part) => part!.toString(16).padStart(2, '0')).join('');
      return alpha ? `#${color}` : '';
    },
  };
}

declare global {
  // oxlint-disable-next-line no-var
  var createSketch: (pixelRatio?: number) => Sketch;
}
export type Sketch = ReturnType<typeof createSketch>;
globalThis.createSketch = createSketch;
