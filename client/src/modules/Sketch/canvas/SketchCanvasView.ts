import { compareShallow, reaction, runInAction } from 'mobx';
import { FRACTIONS, projectPath, projectPoint } from '../contentChanges.ts';
import type { ContentPlace, DrawPath, Point } from '../drawingModel.ts';
import { type CanvasLabel, type CanvasOverlays, resolveCanvasLabels } from '../canvasLabels.ts';
import type { DrawersCanvasState } from '../DrawersCanvasState.ts';
import { toContentRect } from '../primitiveGeometry.ts';
import { UnifiedSketchRenderer } from '../UnifiedSketchRenderer.ts';
import { Brush, type BrushStroke, type StrokeStyle } from './Brush.ts';
import { fitToPixels } from './canvasInput.ts';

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
  measureContent(): ContentPlace | undefined;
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
/** Every frame draws them anew. */
const MAX_TEMP_POINTS = 5000;

/**
 * The living side of one canvas: the local stroke, the strokes and mice of others, and every frame. What is not finished
 * is kept in fractions of the content and so follows it.
 */
export class SketchCanvasView {
  private inputs!: SketchCanvasInputs;
  private canvas: HTMLCanvasElement | null = null;
  private readonly renderer = new UnifiedSketchRenderer();
  private readonly tempPathsOf = new Map<string, readonly DrawPath[]>();
  /** Strokes of remote drawers, by drawer and start, that ended with their page: what still comes of them is left out. */
  private readonly endedStrokes = new Set<string>();
  private readonly pointers = new Map<string, DrawerPointer & { time: number }>();
  private readonly brush = new Brush({
    measureContent: () => this.content,
    onPress: () => this.takeStyle(),
    onGrow: () => {
      this.version += 1;
      this.draw();
    },
    onFinish: (stroke) => this.commit(stroke),
    onDrop: () => this.change(),
    onHover: () => this.drawSoon(),
  });
  /** Of the stroke that is being drawn, from its start on. */
  private style!: StrokeStyle;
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
    const letGo = this.brush.follow(canvas);
    document.fonts.addEventListener('loadingdone', this.redrawTexts);
    const tick = setInterval(() => this.refreshOverlays(), OVERLAY_TICK_MS);
    this.draw();
    return () => {
      letGo();
      this.canvas = null;
      sizes.disconnect();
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
      () => this.drawSoon(),
    );
  }

  /** Changes with everything that is drawn here, finished or not; what is placed on the state alone it doesn't count. */
  getCanvasVersion() {
    return this.version;
  }

  /** The names beside what was drawn, as they are now. */
  getLabels(): readonly CanvasLabel[] {
    const { state, labelsVisible = true } = this.inputs;
    return labelsVisible ? resolveCanvasLabels(state.stack, (id, storedName) => this.getName(id, storedName)) : [];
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

  /** Another page is about to come. What is being drawn, and what remote drawers have not handed over, stays on this one. */
  endStrokes() {
    this.brush.finish();
    this.fitState();
    const { referenceRect } = this.state;
    if (!referenceRect) return;
    for (const [drawerId, pieces] of this.tempPathsOf) {
      const paths = joinPieces(pieces).map((path) => projectPath(path, FRACTIONS, referenceRect));
      this.state.onPathsHandler({ paths, drawerId, name: this.getName(drawerId, '') });
      for (const path of paths) this.endedStrokes.add(`${drawerId} ${path.startTimestamp}`);
    }
    this.tempPathsOf.clear();
    this.change();
  }

  /**
   * Finished strokes of a remote drawer, which replace all that was seen of them so far. The next one may have begun.
   * Without any the drawer takes back what they began last.
   */
  paths({ paths, ...drawer }: DrawnStrokes) {
    this.fitState();
    this.state.onPathsHandler({ ...drawer, paths: this.withoutEnded(drawer.drawerId, paths) });
    const begun = this.tempPathsOf.get(drawer.drawerId) ?? [];
    const last = paths.at(-1)?.startTimestamp;
    const isOpen = ({ startTimestamp }: DrawPath) =>
      last === undefined ? startTimestamp !== begun.at(-1)?.startTimestamp : startTimestamp > last;
    this.tempPathsOf.set(drawer.drawerId, begun.filter(isOpen));
    this.change();
  }

  /** The next pieces of what a remote drawer is drawing. */
  tempPaths({ drawerId, paths }: Pick<DrawnStrokes, 'drawerId' | 'paths'>) {
    const { content } = this;
    if (!content) return;
    const added = this.withoutEnded(drawerId, paths).map((path) => projectPath(path, content, FRACTIONS));
    this.tempPathsOf.set(drawerId, keepLastPoints([...(this.tempPathsOf.get(drawerId) ?? []), ...added]));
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
    const { content } = this;
    if (!content) return;
    this.pointers.set(pointer.drawerId, { ...projectPoint(pointer, content, FRACTIONS), time: Date.now() });
    this.drawSoon();
  }

  /** A font has come, and notes may have been drawn in another one until then. */
  private readonly redrawTexts = () => {
    this.renderer.repaintFinished();
    this.change();
  };

  private withoutEnded(drawerId: string, paths: readonly DrawPath[]) {
    return paths.filter(({ startTimestamp }) => !this.endedStrokes.has(`${drawerId} ${startTimestamp}`));
  }

  private get content(): ContentPlace | undefined {
    return this.inputs.measureContent() ?? this.state.referenceRect;
  }

  /** Stored strokes are measured by where the content was last. What joins them must find them where it is now. */
  private fitState() {
    const content = this.inputs.measureContent();
    if (content) this.state.syncGeometry(content);
  }

  private takeStyle() {
    // They lie over the upper part of what is drawn on.
    this.state.setIsPencilSettingsVisible(false);
    this.state.setIsEraserSettingsVisible(false);
    const { strokeWidth, strokeColor, isErasingMode: erase } = this.inputs;
    this.style = { strokeWidth: strokeWidth / (this.content?.imageWidth ?? 1), strokeColor, erase };
  }

  private commit(stroke: BrushStroke) {
    this.fitState();
    const { state, myPeerId, myPeerName } = this.inputs;
    if (myPeerId && myPeerName && state.referenceRect) {
      const path = projectPath(stroke.toPath(this.style, Date.now()), FRACTIONS, state.referenceRect);
      const strokes = { paths: [path], drawerId: myPeerId, name: myPeerName };
      state.onPathsHandler(strokes, { canEraseAnyPrimitive: true });
      this.version += 1;
    }
    this.draw();
  }

  private change() {
    this.version += 1;
    this.drawSoon();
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
    const { canvas, brush, content, inputs } = this;
    const pixelRatio = canvas && fitToPixels(canvas);
    if (!canvas || !pixelRatio) return undefined;

    const { strokeWidth: width, strokeColor: color, isErasingMode: erase } = inputs;
    const inProgress = [...this.tempPathsOf.values()].flat();
    if (brush.stroke) inProgress.push(brush.stroke.toPath(this.style));
    return {
      canvas,
      pixelRatio,
      contentRect: content && toContentRect(content),
      entries: inputs.state.activeEntries,
      tempPaths: content && inProgress.map((path) => projectPath(path, FRACTIONS, content)),
      overlays: this.getOverlays(),
      cursor: brush.cursor && inputs.isDrawingMode ? { ...brush.cursor, width, color, erase } : undefined,
    };
  }

  private getOverlays(): CanvasOverlays {
    const { content } = this;
    const pointers = [...this.pointers.values()].flatMap(({ drawerId, name, x, y }) =>
      content ? { ...projectPoint({ x, y }, FRACTIONS, content), text: this.getName(drawerId, name) } : [],
    );
    return { labels: this.getLabels(), pointers };
  }

  private getName(drawerId: string, storedName: string) {
    return this.inputs.getDrawerName?.(drawerId, storedName) ?? storedName ?? '';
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

/** Of what a drawer is drawing: the finished stroke brings the rest back. */
function keepLastPoints(paths: readonly DrawPath[]): readonly DrawPath[] {
  let count = 0;
  const tooMany = paths.findLastIndex((path) => (count += Math.max(1, path.paths.length)) > MAX_TEMP_POINTS);
  return paths.slice(tooMany + 1);
}

/** Each piece begins where the last one of its stroke ended. */
function joinPieces(pieces: readonly DrawPath[]): DrawPath[] {
  const strokes = new Map<number, DrawPath>();
  for (const piece of pieces) {
    const begun = strokes.get(piece.startTimestamp);
    strokes.set(piece.startTimestamp, begun ? { ...begun, paths: [...begun.paths, ...piece.paths] } : piece);
  }
  return [...strokes.values()];
}
