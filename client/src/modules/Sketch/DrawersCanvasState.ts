import { action, compareStructural, computed, observable, observableRef, observableShallow } from 'mobx';
import type { Size } from '#shared/containedPicture.ts';
import { randomUuid } from '#shared/identifiers.ts';
import { randomColor } from '#shared/names.ts';
import { isSameGeometry, projectEntry, projectPoint, rotateEntry } from './contentChanges.ts';
import {
  DRAFT_PRIMITIVE_TYPES,
  ERASER_COLOR,
  getErasedEntryIds,
  isPrimitiveEntry,
  Shape,
  type AnnotationTool,
  type ContentPlace,
  type DrawPath,
  type DrawerRecord,
  type DrawingEntry,
  type EraseEntry,
  type LabelAnchor,
  type PencilEntry,
  type Primitive,
  type PrimitiveEntry,
} from './drawingModel.ts';
import { createEraserStroke, isEntryHitByEraser } from './eraserHitTest.ts';
import { getEntryLabelAnchor, getLatestLabelAnchor, getPencilLabelAnchor } from './labelAnchors.ts';
import { toContentRect } from './primitiveGeometry.ts';

interface Drawer {
  id: string;
  name: string;
  /** What is drawn on. */
  demoId?: string;
}

/** The drawing on a page that is not open, as it was left. */
type LeftPage = Pick<DrawersCanvasState, 'stack' | 'referenceRect'> & { rotate: number };

/** So many points of a finished eraser stroke are tested at most, over all primitives: it must not hold up the page. */
const MAX_ERASER_TESTS = 5000;

/**
 * What the drawers of one canvas have drawn, with a history for each of them, and the tools of the local one. Where the
 * content has pages, each keeps its own drawing.
 */
export class DrawersCanvasState {
  @observable accessor activeTool: AnnotationTool = 'pointer';
  @observable accessor currentShape: Shape = Shape.Line;
  /** Empty until a colour is chosen. */
  @observable accessor strokeColor = '';
  @observable accessor penWidth = 8;
  @observable accessor eraseWidth = 16;
  /** The width of what is drawn next, in canvas pixels; it follows the tool from the first choice on. */
  @observable accessor strokeWidth = 16;
  /** 0 to 255. */
  @observable accessor opacity = 255;
  @observable accessor isDrawingMode = false;
  @observable accessor isErasingMode = false;
  @observable accessor isPencilSettingsVisible = false;
  @observable accessor isEraserSettingsVisible = false;

  /** Where the content lay when the stored strokes were last fitted to it. */
  @observableRef accessor referenceRect: ContentPlace | undefined;
  /** By drawer, in the order in which they first drew. Records are replaced, never changed. */
  @observableShallow accessor stack = new Map<string, DrawerRecord>();
  private openedPage = { index: 0, rotate: 0 };
  private readonly leftPages = new Map<number, LeftPage>();

  /** What is neither undone nor waiting to be redone, drawer by drawer. The list stays the same while its content does. */
  @computed({ keepAlive: true, equals: compareStructural })
  get activeEntries(): readonly DrawingEntry[] {
    return [...this.stack.values()].flatMap(getActiveEntriesOf);
  }

  /** The primitives that are seen, oldest first. */
  @computed({ keepAlive: true, equals: compareStructural })
  get drawingPrimitives(): readonly PrimitiveEntry[] {
    return this.drawnPrimitives.toSorted((one, other) => one.time - other.time);
  }

  /** Brings the drawing of a page that is shown now, or shown anew. Answers how the page was rotated when it was left. */
  @action openPage(index: number, rotate: number): number {
    const { openedPage: last, stack, referenceRect, leftPages } = this;
    this.openedPage = { index, rotate };
    if (index === last.index) return last.rotate;

    leftPages.set(last.index, { stack, referenceRect, rotate: last.rotate });
    const page = leftPages.get(index) ?? { stack: new Map(), referenceRect, rotate };
    leftPages.delete(index);
    this.stack = page.stack;
    this.referenceRect = page.referenceRect;
    return page.rotate;
  }

  /** Other content has come. The tools stay as they are. */
  @action clearPages() {
    this.stack.clear();
    this.leftPages.clear();
    this.openedPage = { index: 0, rotate: 0 };
  }

  hasDrawingOf(drawerId: string): boolean {
    return this.allStacks.some((stack) => Boolean(stack.get(drawerId)?.entries.length));
  }

  /** Takes away what the drawer drew on any page, or with `notThis` what everybody else did. */
  @action deleteFromAllPages({ drawerId, notThis }: { drawerId: string; notThis: boolean }) {
    for (const stack of this.allStacks) {
      for (const id of stack.keys()) if ((id === drawerId) !== notThis) stack.delete(id);
    }
  }

  /** Stores finished strokes. A drawer's eraser hides that drawer's own primitives; the local one may hide any. */
  @action onPathsHandler(
    { paths, drawerId, name }: { paths: readonly DrawPath[]; drawerId: string; name: string },
    { canEraseAnyPrimitive = false } = {},
  ) {
    const erasers = paths.filter(({ drawMode }) => !drawMode);
    const erased = this.buildEraseEntries(erasers, name, canEraseAnyPrimitive ? undefined : drawerId);
    this.addStackEntries({
      drawer: { id: drawerId, name },
      entries: [...this.prepareDrawPathToStack(paths, name), ...erased],
      labelAnchor: getPencilLabelAnchor(paths),
    });
    this.refreshAnchorsOfErasedEntries();
  }

  /** Stores what a peer placed, if it is of a kind that peers may place. */
  @action onPrimitiveHandler({
    drawerId,
    name,
    demoId,
    primitive,
  }: {
    drawerId: string;
    name: string;
    demoId?: string;
    primitive?: Primitive;
  }) {
    if (!primitive || !DRAFT_PRIMITIVE_TYPES.includes(primitive.type)) return;
    this.addPrimitive({ id: drawerId, name, demoId }, primitive);
  }

  @action addPrimitive({ id, name, demoId }: Drawer, { type, data }: Primitive) {
    const entry = { ...stamp(name), groupId: id, demoId, type, data: { ...data } } as PrimitiveEntry;
    const labelAnchor = getEntryLabelAnchor(entry, this.referenceRect);
    this.addStackEntries({ drawer: { id, name }, entries: [entry], labelAnchor });
  }

  /** Appends to a drawer's history. What was undone is gone for good then. */
  @action addStackEntries({
    drawer,
    entries,
    labelAnchor,
  }: {
    drawer: Drawer;
    entries: readonly DrawingEntry[];
    labelAnchor?: LabelAnchor;
  }) {
    const record = this.stack.get(drawer.id);
    const kept = record ? [...getActiveEntriesOf(record), ...entries] : [...entries];
    this.stack.set(drawer.id, {
      entries: kept,
      currentIndex: kept.length - 1,
      name: record ? record.name : drawer.name,
      labelAnchor: labelAnchor ?? record?.labelAnchor,
    });
  }

  prepareDrawPathToStack(paths: readonly DrawPath[], name: string): PencilEntry[] {
    return paths.map((path) => ({ ...stamp(name), type: 'pencil', data: { path } }));
  }

  /** One for every primitive that the strokes touch: of anybody, or of the owner alone. */
  buildEraseEntries(erasers: readonly DrawPath[], name: string, ownerId?: string): EraseEntry[] {
    const strokes = erasers
      .filter(({ paths }) => paths.length > 0)
      .map(({ paths, strokeWidth }) => createEraserStroke(paths, strokeWidth / 2));
    if (!this.referenceRect || strokes.length === 0) return [];

    const contentRect = toContentRect(this.referenceRect);
    const targets = this.drawnPrimitives.filter(({ groupId }) => ownerId === undefined || groupId === ownerId);
    const maxTests = MAX_ERASER_TESTS / (targets.length * strokes.length);
    return targets
      .filter((entry) => isEntryHitByEraser(entry, contentRect, strokes, maxTests))
      .map(({ id }) => ({ ...stamp(name), type: 'erase', data: { targetId: id } }));
  }

  /** Moves names off what is no longer seen. */
  @action refreshAnchorsOfErasedEntries() {
    const erasedIds = getErasedEntryIds(this.activeEntries);
    if (erasedIds.size === 0) return;

    for (const [drawerId, record] of this.stack) {
      const active = getActiveEntriesOf(record);
      const visible = active.filter(({ id }) => !erasedIds.has(id));
      if (visible.length === active.length) continue;
      this.stack.set(drawerId, { ...record, labelAnchor: getLatestLabelAnchor(visible, this.referenceRect) });
    }
  }

  undo(drawerId: string) {
    this.onUndoRedoDrawerActionsHandler(1, drawerId);
  }

  redo(drawerId: string) {
    this.onUndoRedoDrawerActionsHandler(-1, drawerId);
  }

  /** Steps back, or forward when the count is negative. */
  @action onUndoRedoDrawerActionsHandler(count: number, drawerId: string) {
    const record = this.stack.get(drawerId);
    if (!record) return;
    const currentIndex = Math.min(Math.max(record.currentIndex - count, -1), record.entries.length - 1);
    if (currentIndex === record.currentIndex) return;

    const active = record.entries.slice(0, currentIndex + 1);
    const labelAnchor = getLatestLabelAnchor(active, this.referenceRect);
    this.stack.set(drawerId, { ...record, currentIndex, labelAnchor });
  }

  canUndo(drawerId: string): boolean {
    const record = this.stack.get(drawerId);
    return record !== undefined && record.currentIndex >= 0;
  }

  canRedo(drawerId: string): boolean {
    const record = this.stack.get(drawerId);
    return record !== undefined && record.currentIndex < record.entries.length - 1;
  }

  /** Takes over where the content lies now. True when the strokes moved with it: the canvas must then be redrawn. */
  @action syncGeometry(content: ContentPlace): boolean {
    if (content.imageWidth <= 0 || content.imageHeight <= 0) return false;
    if (!this.referenceRect) {
      this.referenceRect = content;
      return false;
    }
    if (isSameGeometry(this.referenceRect, content)) return false;

    this.reprojectStack(this.referenceRect, content);
    this.referenceRect = content;
    return true;
  }

  /** Moves all strokes and names, undone ones too, from one place of the content to another. */
  @action reprojectStack(from: ContentPlace, to: ContentPlace) {
    if (Math.min(from.imageWidth, from.imageHeight, to.imageWidth, to.imageHeight) <= 0) return;

    for (const [drawerId, record] of this.stack) {
      this.stack.set(drawerId, {
        ...record,
        entries: record.entries.map((entry) => projectEntry(entry, from, to)),
        labelAnchor: record.labelAnchor && projectPoint(record.labelAnchor, from, to),
      });
    }
  }

  /** Turns the primitives a quarter clockwise with their content, which had this size before. */
  @action applyRotation(size: Size) {
    if (size.width <= 0 || size.height <= 0) return;

    for (const [drawerId, record] of this.stack) {
      const turned = { ...record, entries: record.entries.map((entry) => rotateEntry(entry, size)) };
      const labelAnchor = getLatestLabelAnchor(getActiveEntriesOf(turned), this.referenceRect);
      this.stack.set(drawerId, { ...turned, labelAnchor });
    }
  }

  @action setStrokeColor(color: string) {
    this.strokeColor = color === ERASER_COLOR ? '#010101FF' : color;
  }

  @action setActiveTool(tool: AnnotationTool) {
    this.activeTool = tool;
    this.applyActiveTool();
  }

  @action setPenWidth(width: number) {
    this.penWidth = width;
    this.applyActiveTool();
  }

  @action setEraseWidth(width: number) {
    this.eraseWidth = width;
    this.applyActiveTool();
  }

  @action applyActiveTool() {
    this.isErasingMode = this.activeTool === 'eraser';
    this.isDrawingMode = this.isErasingMode || this.activeTool === 'pencil';
    this.strokeWidth = this.isErasingMode ? this.eraseWidth : this.penWidth;
  }

  @action setOpacity(opacity: number) {
    this.opacity = opacity;
  }

  @action setCurrentShape(shape: Shape) {
    this.currentShape = shape;
  }

  @action setIsPencilSettingsVisible(isVisible: boolean) {
    this.isPencilSettingsVisible = isVisible;
  }

  @action setIsEraserSettingsVisible(isVisible: boolean) {
    this.isEraserSettingsVisible = isVisible;
  }

  toggleIsPencilSettingsVisible() {
    this.setIsPencilSettingsVisible(!this.isPencilSettingsVisible);
  }

  toggleIsEraserSettingsVisible() {
    this.setIsEraserSettingsVisible(!this.isEraserSettingsVisible);
  }

  @action openAnnotationsPanel() {
    if (!this.strokeColor) this.setStrokeColor(randomColor());
    this.setActiveTool('pencil');
    this.isPencilSettingsVisible = true;
    this.isEraserSettingsVisible = false;
  }

  @action closeAnnotationsPanel() {
    this.setActiveTool('pointer');
    this.isPencilSettingsVisible = false;
    this.isEraserSettingsVisible = false;
  }

  private get allStacks() {
    return [this.stack, ...[...this.leftPages.values()].map(({ stack }) => stack)];
  }

  /** In the order of the history, which is also the order in which an eraser hides them. */
  private get drawnPrimitives(): PrimitiveEntry[] {
    const erasedIds = getErasedEntryIds(this.activeEntries);
    return this.activeEntries.filter(isPrimitiveEntry).filter(({ id }) => !erasedIds.has(id));
  }
}

function getActiveEntriesOf({ entries, currentIndex }: DrawerRecord): readonly DrawingEntry[] {
  return entries.slice(0, currentIndex + 1);
}

function stamp(name: string) {
  return { id: randomUuid(), time: Date.now(), name };
}
