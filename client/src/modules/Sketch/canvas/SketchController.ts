import type { RefObject } from 'react';
import type { Primitive } from '../drawingModel.ts';
import type { DrawersCanvasState } from '../DrawersCanvasState.ts';
import type { DrawnStrokes, Padding, SketchCanvasView } from './SketchCanvasView.ts';

/** What others may do with a canvas on the page. */
export type SketchHandle = Pick<
  SketchCanvasView,
  | 'state'
  | 'clear'
  | 'reload'
  | 'undoDrawing'
  | 'redoDrawing'
  | 'paths'
  | 'tempPaths'
  | 'deleteDrawerPaths'
  | 'endStrokes'
  | 'capture'
  | 'getCanvasVersion'
  | 'getLabels'
>;

export interface DrawnPrimitive {
  drawerId: string;
  name: string;
  demoId?: string;
  primitive: Primitive;
}

/** What toolbars and remote drawers work with. While the canvas is not on the page, finished drawing can still come. */
export class SketchController {
  /** Holds the last capture. */
  readonly canvas = document.createElement('canvas');

  constructor(
    readonly state: DrawersCanvasState,
    readonly sketchRef: RefObject<SketchHandle | null>,
  ) {}

  get strokeColor() {
    return this.state.strokeColor;
  }
  get strokeWidth() {
    return this.state.strokeWidth;
  }
  setStrokeColor(color: string) {
    this.state.setStrokeColor(color);
  }

  undoDrawing(peerId: string) {
    this.sketchRef.current?.undoDrawing(peerId);
  }
  redoDrawing(peerId: string) {
    this.sketchRef.current?.redoDrawing(peerId);
  }
  canUndo(peerId: string) {
    return this.state.canUndo(peerId);
  }
  canRedo(peerId: string) {
    return this.state.canRedo(peerId);
  }

  clear() {
    this.sketchRef.current?.clear();
  }
  paths(strokes: DrawnStrokes) {
    if (this.sketchRef.current) this.sketchRef.current.paths(strokes);
    else this.state.onPathsHandler(strokes);
  }
  tempPaths(strokes: Pick<DrawnStrokes, 'drawerId' | 'paths'>) {
    this.sketchRef.current?.tempPaths(strokes);
  }
  deleteDrawerPaths(erasure: { drawerId: string; notThis?: boolean }) {
    this.sketchRef.current?.deleteDrawerPaths(erasure);
  }
  addPrimitive(drawn: DrawnPrimitive) {
    this.state.onPrimitiveHandler(drawn);
  }

  /**
   * Puts the drawing over a picture of the content, in that picture's own size. The padding is what lies around the
   * content on the canvas, in CSS pixels. False when there is nothing to capture.
   */
  captureCanvas(source: HTMLCanvasElement, padding: Padding): boolean {
    return this.sketchRef.current?.capture(source, padding, this.canvas) ?? false;
  }
}
