import { getCanvasContainPadding } from '#shared/containedPicture.ts';
import { EphemeralStroke } from '#modules/Sketch/canvas/EphemeralStroke.ts';
import { SketchCanvasView } from '#modules/Sketch/canvas/SketchCanvasView.ts';
import { FRACTIONS, projectPath } from '#modules/Sketch/contentChanges.ts';
import type { DrawPath, Point, Primitive } from '#modules/Sketch/drawingModel.ts';
import { DrawersCanvasState } from '#modules/Sketch/DrawersCanvasState.ts';
import { toContentRect } from '#modules/Sketch/primitiveGeometry.ts';
import { UnifiedSketchRenderer } from '#modules/Sketch/UnifiedSketchRenderer.ts';
import { getVisualLines } from '#components/Sketch/draft/getVisualLines.ts';

/** A canvas of 400 x 300 whose content fills it, and its drawing. Runs in the page. */
function createSketch(pixelRatio = 1) {
  const canvas = document.createElement('canvas');
  canvas.width = 400 * pixelRatio;
  canvas.height = 300 * pixelRatio;
  const state = new DrawersCanvasState();
  state.syncGeometry({ imageWidth: 400, imageHeight: 300, offsetX: 0, offsetY: 0 });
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
    /** How far the colours are from those of a canvas on which everything is painted anew, at the worst pixel. */
    getDeviation() {
      const { width, height } = canvas;
      const paper = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')!;
      const readAll = () => {
        paper.fillStyle = '#ffffff';
        paper.fillRect(0, 0, width, height);
        paper.drawImage(canvas, 0, 0);
        return paper.getImageData(0, 0, width, height).data;
      };
      this.paint();
      const changed = readAll();
      renderer.repaintFinished();
      this.paint();
      return readAll().reduce((worst, level, index) => Math.max(worst, Math.abs(level - changed[index]!)), 0);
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

/** A canvas that fills the window and shows a picture of 4 by 3, with a red pencil: of the one who shares, or a guest's. */
function mountCanvas(isGuest: boolean) {
  const canvas = document.createElement('canvas');
  Object.assign(canvas.style, { position: 'fixed', inset: 0, width: '100%', height: '100%', touchAction: 'none' });
  document.body.replaceChildren(canvas);
  const measureContent = () => getCanvasContainPadding(canvas.clientWidth, canvas.clientHeight, 4, 3);
  const state = new DrawersCanvasState();
  const ink = { strokeColor: '#ff0000', isErasingMode: false, erase: false, measureContent };
  const finished: DrawPath[] = [];

  if (isGuest) {
    const stroke = new EphemeralStroke();
    stroke.setInputs({
      ...ink,
      strokeWidth: 0.01,
      onPoint() {},
      onChange() {},
      onStroke: (path) => finished.push(path),
      onDrop() {},
    });
    stroke.mount(canvas);
  } else {
    const view = new SketchCanvasView();
    const me = { myPeerId: 'me', myPeerName: 'Me', isDrawingMode: true };
    view.setInputs({ ...ink, ...me, state, strokeWidth: measureContent().imageWidth / 100 });
    view.mount(canvas);
  }
  return {
    measureContent,
    /** The finished strokes, in fractions of the picture. */
    getStrokes: () => [
      ...finished,
      ...state.activeEntries.flatMap((entry) =>
        entry.type === 'pencil' ? [projectPath(entry.data.path, state.referenceRect!, FRACTIONS)] : [],
      ),
    ],
  };
}

/** The lines of a note that is so many characters wide. */
function wrapNote(text: string, width: number) {
  const note = document.createElement('div');
  note.textContent = text;
  Object.assign(note.style, { width: `${width}ch`, font: '16px monospace', whiteSpace: 'pre-wrap' });
  document.body.replaceChildren(note);
  return getVisualLines(text, note);
}

declare global {
  // oxlint-disable-next-line no-var
  var createSketch: (pixelRatio?: number) => Sketch;
  // oxlint-disable-next-line no-var
  var mountCanvas: (isGuest: boolean) => MountedCanvas;
  // oxlint-disable-next-line no-var
  var mounted: MountedCanvas;
  // oxlint-disable-next-line no-var
  var wrapNote: (text: string, width: number) => string[] | null;
}
type MountedCanvas = ReturnType<typeof mountCanvas>;
export type Sketch = ReturnType<typeof createSketch>;
globalThis.createSketch = createSketch;
globalThis.mountCanvas = mountCanvas;
globalThis.wrapNote = wrapNote;
