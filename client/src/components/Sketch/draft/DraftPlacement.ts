import type { Size } from '#shared/containedPicture.ts';
import {
  isPalmBesidePen,
  isPalmSentAway,
  type PointerIdentity,
  pointOn,
  takeOverPens,
} from '#modules/Sketch/canvas/canvasInput.ts';
import type { Point } from '#modules/Sketch/drawingModel.ts';
import {
  clampDraftGeometry,
  createDraftGeometry,
  DRAFT_DRAG_THRESHOLD,
  type DraftGeometry,
  getDistance,
  scaleDraftGeometry,
} from './draftGeometry.ts';
import type { DraftState } from './draftStates.ts';
import type { DraftToolConfig } from './draftTools.ts';

interface Draft {
  tool: DraftToolConfig;
  geometry: DraftGeometry;
}

interface Press {
  tool: DraftToolConfig;
  pointer: PointerIdentity;
  start: Point;
  /** Where the pointer was seen last. */
  current: Point;
}

interface DraftPlacementInputs {
  /** An open draft belongs to the tool that was chosen for it. */
  activeTool: string;
  /** Null while nothing can be placed. */
  tool: DraftToolConfig | null;
  onCommit(state: DraftState): void;
  onDiscard?(): void;
}

/**
 * Makes a draft of a press on a surface, by a click or by dragging it out. The next press beside it places it for good;
 * Escape, or another tool, drops it. What somebody has written is placed with another tool too.
 */
export class DraftPlacement {
  /** Replaced on every change. */
  draft: Draft | null = null;
  private inputs!: DraftPlacementInputs;
  private surface: HTMLElement | null = null;
  private surfaceSize: Size | undefined;
  private press: Press | null = null;
  /** Touches the surface, or the box on it. */
  private pen: PointerIdentity | undefined;
  /** What the preview would place now. */
  private state: DraftState | null = null;
  private readonly listeners = new Set<() => void>();

  readonly subscribe = (listener: () => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };

  setInputs(inputs: DraftPlacementInputs) {
    const isOtherTool = this.inputs && this.inputs.activeTool !== inputs.activeTool;
    // While the old inputs are there: with another tool may come another canvas, where the note does not belong.
    if (isOtherTool && this.state?.type === 'textBox') this.placeDraft();
    this.inputs = inputs;
    if (!isOtherTool) return;
    // A press that has not made a draft yet ends unnoticed.
    if (this.draft) this.discardDraft();
    this.press = null;
  }

  /** Takes the presses on this element until the returned function is called. An open draft outlives that. */
  listen(surface: HTMLElement) {
    this.surface = surface;
    const ending = new AbortController();
    const { signal } = ending;
    for (const type of ['pointerdown', 'pointermove'] as const) {
      surface.addEventListener(type, this.keepPalmOut, { signal, capture: true });
    }
    takeOverPens(surface, signal);
    surface.addEventListener('pointerdown', this.handlePress, { signal });
    document.addEventListener('pointermove', this.handleMove, { signal });
    document.addEventListener('pointerup', this.handleRelease, { signal });
    document.addEventListener('pointercancel', this.handleRelease, { signal });
    document.addEventListener('keydown', ({ key }) => key === 'Escape' && this.discardDraft(), { signal });
    const sizes = new ResizeObserver(([entry]) => entry && this.handleResize(entry.contentRect));
    sizes.observe(surface);
    return () => {
      ending.abort();
      sizes.disconnect();
      this.surface = null;
      this.press = null;
      this.pen = undefined;
    };
  }

  /** Drops what is being placed. False when there was nothing. */
  readonly discardDraft = (): boolean => {
    if (!this.draft && !this.press) return false;
    this.forget();
    this.inputs.onDiscard?.();
    return true;
  };

  /** As it stands now. An empty one is dropped. */
  readonly placeDraft = () => {
    const { state } = this;
    this.forget();
    if (state) this.inputs.onCommit(state);
    else this.inputs.onDiscard?.();
  };

  readonly setState = (state: DraftState | null) => {
    this.state = state;
  };

  readonly setGeometry = (geometry: DraftGeometry) => {
    const { draft, surface } = this;
    if (!draft || !surface) return;
    const size = { width: surface.clientWidth, height: surface.clientHeight };
    this.setDraft({ ...draft, geometry: clampDraftGeometry(geometry, size) });
  };

  /** Neither the surface nor the box hears of it, and the text that is written keeps the keyboard. */
  private readonly keepPalmOut = (event: PointerEvent) => {
    if (this.pen && isPalmBesidePen(event, this.pen)) {
      event.stopPropagation();
      event.preventDefault();
    } else if (event.type === 'pointerdown' && event.pointerType === 'pen') this.pen = event;
  };

  private readonly handlePress = (event: PointerEvent) => {
    const { surface } = this;
    if (!surface || event.button !== 0 || !event.isPrimary || isDraftWidgetTarget(event.target)) return;
    // The palm was there before the pen: what it has drawn goes.
    if (this.press && isPalmBesidePen(this.press.pointer, event)) this.forget();
    const { draft } = this;
    if (draft || this.press) this.placeDraft();
    const { tool } = this.inputs;
    const { width, height } = surface.getBoundingClientRect();
    if (draft || !tool || !width || !height) return;

    event.preventDefault();
    const start = pointOn(surface, event);
    this.press = { tool, pointer: event, start, current: start };
    surface.setPointerCapture(event.pointerId);
  };

  private readonly handleMove = (event: PointerEvent) => {
    const { press, surface } = this;
    if (!press || !surface || event.pointerId !== press.pointer.pointerId) return;
    press.current = pointOn(surface, event);
    if (getDistance(press.start, press.current) >= DRAFT_DRAG_THRESHOLD) this.shape(press, surface);
  };

  private readonly handleRelease = (event: PointerEvent) => {
    const { press, surface } = this;
    if (event.pointerId === this.pen?.pointerId) this.pen = undefined;
    if (!press || !surface || event.pointerId !== press.pointer.pointerId) return;
    if (isPalmSentAway(event)) {
      this.forget();
      return;
    }
    // A cancelled pointer has no place of its own.
    if (event.type !== 'pointercancel') press.current = pointOn(surface, event);
    this.shape(press, surface);
    this.press = null;
  };

  private shape({ tool, start, current }: Press, surface: HTMLElement) {
    const { width, height } = surface.getBoundingClientRect();
    const geometry = createDraftGeometry(start, current, { ...tool, bounds: { width, height } });
    this.setDraft({ tool, geometry });
  }

  private forget() {
    this.press = null;
    this.state = null;
    this.setDraft(null);
  }

  private handleResize({ width, height }: Size) {
    if (width <= 0 || height <= 0) return;
    const { draft, press, surfaceSize: previous } = this;
    this.surfaceSize = { width, height };
    if (!previous || (previous.width === width && previous.height === height)) return;
    if (press) {
      const move = ({ x, y }: Point) => ({ x: (x * width) / previous.width, y: (y * height) / previous.height });
      press.start = move(press.start);
      press.current = move(press.current);
    }
    if (!draft) return;
    const { geometry, tool } = draft;
    this.setDraft({ tool, geometry: scaleDraftGeometry(geometry, previous, this.surfaceSize, tool.minSize) });
  }

  private setDraft(draft: Draft | null) {
    this.draft = draft;
    for (const listener of this.listeners) listener();
  }
}

/** The box takes its own presses. */
function isDraftWidgetTarget(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest('[data-draft-widget]') !== null;
}
