import { compareShallow, reaction, runInAction } from 'mobx';
import type { ContainPadding, DrawPath, Point } from '../drawingModel.ts';
import { ERASER_COLOR } from '../drawingModel.ts';
import { EMPTY_OVERLAYS, resolveCanvasLabels, type CanvasOverlays } from '../canvasLabels.ts';
import type { DrawersCanvasState } from '../DrawersCanvasState.ts';
import { toContentRect } from '../primitiveGeometry.ts';
import { UnifiedSketchRenderer, type DraftStroke } from '../UnifiedSketchRenderer.ts';
import { fitToPixels, pointOn, samplesOf } from './canvasInput.ts';

/** What the canvas shows and with what the local drawer draws, in its CSS pixels. */
export interface SketchCanvasInputs {
  state: DrawersCanvasState;
  myPeerId: string;
  myPeerName: string;
  strokeColor: string;
  strokeWidth: number;
  /** The pencil or the eraser is in use. */
  isDrawingMode: boolean;
  isErasingMode: boolean;
  /** Where the content lies now, if that is known better than by the state. */
  measureContent(): ContainPadding | undefined;
  /** The name to show for a drawer; without one, the name under which they drew. */
  getDrawerName?(drawerId: string, storedName: string): string | undefined;
  /** Names beside what was drawn. */
  labelsVisible?: boolean;
}

export interface DrawnStrokes {
  drawerId: string;
  name: string;
  paths: readonly DrawPath[];
}

export interface DrawerPointer extends Point {
  drawerId: string;
  name: string;
}

/** What lies around the content on the canvas, in CSS pixels. */
export type Padding = Record<'left' | 'top' | 'right' | 'bottom', number>;

/** A mouse that has rested for so long is taken away. */
const POINTER_TTL = 30_000;
const OVERLAY_TICK_MS = 250;

/** The living side of one canvas: the local stroke, the strokes and mice of others, and every frame. */
export class SketchCanvasView {
  private inputs!: SketchCanvasInputs;
  private canvas: HTMLCanvasElement | null = null;
  private readonly renderer = new UnifiedSketchRenderer();
  private readonly tempPathsOf = new Map<string, readonly DrawPath[]>();
  private readonly pointers = new Map<string, DrawerPointer & { time: number }>();
  private draftStroke: DraftStroke | undefined;
  private cursor: Point | undefined;
  private shownOverlays = '';
  private pendingFrame: number | undefined;
  private version = 0;

  get state() {
    return this.inputs.state;
  }

  /** Takes what the component was given. Runs on every render. */
  setInputs(inputs: SketchCanvasInputs) {
    const isSame = this.inputs && compareShallow(this.inputs, inputs);
    this.inputs = inputs;
    if (!isSame) this.draw();
  }

  /** Draws on this element until the returned function is called. */
  mount(canvas: HTMLCanvasElement) {
    this.canvas = canvas;
    const sizes = new ResizeObserver(() => this.draw());
    sizes.observe(canvas);
    document.addEventListener('pointerup', this.release);
    document.addEventListener('pointercancel', this.release);
    document.fonts.addEventListener('loadingdone', this.redrawTexts);
    const tick = setInterval(() => this.refreshOverlays(), OVERLAY_TICK_MS);
    this.draw();
    return () => {
      this.canvas = null;
      sizes.disconnect();
      document.removeEventListener('pointerup', this.release);
      document.removeEventListener('pointercancel', this.release);
      document.fonts.removeEventListener('loadingdone', this.redrawTexts);
      clearInterval(tick);
      if (this.pendingFrame !== undefined) cancelAnimationFrame(this.pendingFrame);
      this.pendingFrame = undefined;
    };
  }

  /** Follows a drawing, whoever changes it, until the returned function is called. */
  follow(state: DrawersCanvasState) {
    return reaction(
      () => state.activeEntries,
      () => this.draw(),
    );
  }

  /** Changes with everything that is drawn here, finished or not; what is placed on the state alone it doesn't count. */
  getCanvasVersion() {
    return this.version;
  }

  clear() {
    runInAction(() => this.state.stack.clear());
    this.tempPathsOf.clear();
    this.change();
  }

  /** After the content has moved. */
  reload() {
    this.change();
  }

  undoDrawing(drawerId: string) {
    this.state.undo(drawerId);
    this.change();
  }

  redoDrawing(drawerId: string) {
    this.state.redo(drawerId);
    this.change();
  }

  /** Finished strokes of a remote drawer, which replace all that was seen of them so far. */
  paths(strokes: DrawnStrokes) {
    this.state.onPathsHandler(strokes);
    this.tempPathsOf.delete(strokes.drawerId);
    this.change();
  }

  /** The next pieces of what a remote drawer is drawing. */
  tempPaths({ drawerId, paths }: Pick<DrawnStrokes, 'drawerId' | 'paths'>) {
    this.tempPathsOf.set(drawerId, [...(this.tempPathsOf.get(drawerId) ?? []), ...paths]);
    this.change();
  }

  /** Takes away what the drawer drew, or with `notThis` what everybody else did. */
  deleteDrawerPaths({ drawerId, notThis }: { drawerId: string; notThis?: boolean }) {
    const isGone = (id: string) => (id === drawerId) !== Boolean(notThis);
    runInAction(() => {
      for (const id of this.state.stack.keys()) if (isGone(id)) this.state.stack.delete(id);
    });
    for (const id of this.tempPathsOf.keys()) if (isGone(id)) this.tempPathsOf.delete(id);
    this.change();
  }

  /** Puts the drawing with the names on it, but without mice and brush, over a picture of the content. */
  capture(source: HTMLCanvasElement, { left, top, right, bottom }: Padding, target: HTMLCanvasElement): boolean {
    const frame = this.getFrame();
    const context = target.getContext('2d');
    if (!frame || !context) return false;
    // Also the same size clears it.
    target.width = source.width;
    target.height = source.height;
    context.drawImage(source, 0, 0);

    const { clientWidth, clientHeight } = frame.canvas;
    context.scale(target.width / (clientWidth - left - right), target.height / (clientHeight - top - bottom));
    context.translate(-left, -top);
    const overlays = { labels: frame.overlays.labels, pointers: [] };
    this.renderer.paint(context, { ...frame, overlays, cursor: undefined });
    return true;
  }

  movePointer(pointer: DrawerPointer) {
    this.pointers.set(pointer.drawerId, { ...pointer, time: Date.now() });
    this.drawSoon();
  }

  readonly press = (event: PointerEvent) => {
    if (!this.canvas || (event.pointerType === 'mouse' && event.button !== 0)) return;
    if (this.draftStroke) this.commit();
    // They lie over the upper part of what is drawn on.
    this.state.setIsPencilSettingsVisible(false);
    this.state.setIsEraserSettingsVisible(false);
    const { strokeWidth, strokeColor, isErasingMode: erase } = this.inputs;
    this.cursor = pointOn(this.canvas, event);
    this.draftStroke = { points: [this.cursor], strokeWidth, strokeColor, erase, startTimestamp: Date.now() };
    this.change();
  };

  readonly move = (event: PointerEvent) => {
    const { canvas, draftStroke } = this;
    if (!canvas) return;
    this.cursor = pointOn(canvas, event);
    if (!draftStroke) {
      this.drawSoon();
      return;
    }
    draftStroke.points.push(...samplesOf(event).map((sample) => pointOn(canvas, sample)));
    this.change();
  };

  /** An open stroke goes on when the pointer comes back. */
  readonly leave = () => {
    this.cursor = undefined;
    this.drawSoon();
  };

  private readonly release = () => {
    if (this.draftStroke) this.commit();
    else if (this.cursor) this.leave();
  };

  /** A font has come, and notes may have been drawn in another one until then. */
  private readonly redrawTexts = () => {
    this.renderer.repaintFinished();
    this.change();
  };

  private commit() {
    const { draftStroke } = this;
    const { state, myPeerId, myPeerName } = this.inputs;
    this.draftStroke = undefined;
    if (!draftStroke) return;
    if (myPeerId && myPeerName) {
      const { points, erase, strokeColor, ...stroke } = draftStroke;
      const color = erase ? ERASER_COLOR : strokeColor;
      const path = { ...stroke, paths: points, strokeColor: color, drawMode: !erase, endTimestamp: Date.now() };
      const strokes = { paths: [path], drawerId: myPeerId, name: myPeerName };
      state.onPathsHandler(strokes, { canEraseAnyPrimitive: true });
      this.version += 1;
    }
    this.draw();
  }

  private change() {
    this.version += 1;
    this.draw();
  }

  private drawSoon() {
    this.pendingFrame ??= requestAnimationFrame(() => {
      this.pendingFrame = undefined;
      this.draw();
    });
  }

  private draw() {
    const frame = this.getFrame();
    if (frame) this.renderer.render(frame);
  }

  /** All that is to be seen now; nothing while there is nothing to draw on. */
  private getFrame() {
    const { canvas, cursor, draftStroke, inputs } = this;
    const pixelRatio = canvas && fitToPixels(canvas);
    if (!canvas || !pixelRatio) return undefined;

    const { strokeWidth: width, strokeColor: color, isErasingMode: erase } = inputs;
    const content = inputs.measureContent() ?? inputs.state.referenceRect;
    return {
      canvas,
      pixelRatio,
      contentRect: content && toContentRect(content),
      entries: inputs.state.activeEntries,
      tempPaths: [...this.tempPathsOf.values()].flat(),
      draftStroke,
      overlays: this.getOverlays(),
      cursor: cursor && inputs.isDrawingMode ? { ...cursor, width, color, erase } : undefined,
    };
  }

  private getOverlays(): CanvasOverlays {
    const { state, labelsVisible = true, getDrawerName } = this.inputs;
    const nameOf = (drawerId: string, storedName: string) => getDrawerName?.(drawerId, storedName) ?? storedName ?? '';
    return {
      labels: labelsVisible ? resolveCanvasLabels(state.stack, nameOf) : EMPTY_OVERLAYS.labels,
      pointers: [...this.pointers.values()].map(({ drawerId, name, x, y }) => ({ x, y, text: nameOf(drawerId, name) })),
    };
  }

  /** People are renamed, and their mice go, without anything being drawn. */
  private refreshOverlays() {
    for (const { drawerId, time } of this.pointers.values()) {
      if (Date.now() - time > POINTER_TTL) this.pointers.delete(drawerId);
    }
    const overlays = JSON.stringify(this.getOverlays());
    if (overlays === this.shownOverlays) return;
    this.shownOverlays = overlays;
    this.draw();
  }
}
