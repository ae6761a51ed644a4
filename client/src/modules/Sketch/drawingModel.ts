import type { getCanvasContainPadding } from '#shared/containedPicture.ts';

/** Where the shared content lies inside its canvas, in canvas pixels. */
export type ContainPadding = ReturnType<typeof getCanvasContainPadding>;
export type ContentPlace = Pick<ContainPadding, 'imageWidth' | 'imageHeight' | 'offsetX' | 'offsetY'>;

export interface Point {
  x: number;
  y: number;
}

/**
 * One freehand stroke, ink or eraser. Positions and widths are CSS pixels of the canvas; between peers they are
 * fractions of the shared picture.
 */
export interface DrawPath {
  readonly paths: readonly Point[];
  readonly strokeWidth: number;
  readonly strokeColor: string;
  /** False for an eraser stroke. */
  readonly drawMode: boolean;
  readonly startTimestamp: number;
  readonly endTimestamp: number;
  /** The drawer, on strokes that came from a peer. */
  readonly groupId?: string;
}

/** Fractions of the content's width and height. */
export interface NormalizedBox {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** The corners at which a line starts and ends. Stored and sent to peers. */
export const DraftDirection = {
  TopLeftToBottomRight: 'topLeftToBottomRight',
  TopRightToBottomLeft: 'topRightToBottomLeft',
  BottomLeftToTopRight: 'bottomLeftToTopRight',
  BottomRightToTopLeft: 'bottomRightToTopLeft',
} as const;
export type DraftDirection = (typeof DraftDirection)[keyof typeof DraftDirection];

/** Stored and sent to peers. */
export const LineBoxArrowheads = { None: 'none', End: 'end', Both: 'both' } as const;
export type LineBoxArrowheads = (typeof LineBoxArrowheads)[keyof typeof LineBoxArrowheads];

export interface LineData extends NormalizedBox {
  readonly color: string;
  /** A fraction of the content's width. */
  readonly strokeWidth: number;
  readonly direction: DraftDirection;
  readonly arrowheads: LineBoxArrowheads;
}

export type FigureType = 'rectangle' | 'ellipse' | 'rhombus';

export interface FigureBoxData extends NormalizedBox {
  readonly figureType: FigureType;
  readonly strokeColor: string;
  /** A fraction of the content's width. */
  readonly strokeWidth: number;
  /** A figure with it is filled and has no outline. */
  readonly fillColor?: string;
}

/** A note. Turned by 90 or 270 degrees, its text runs along the height of the box. */
export interface TextBoxData extends NormalizedBox {
  /** As the editor broke them. */
  readonly lines: readonly string[];
  /** Like the line height, a fraction of the content's height. */
  readonly fontSize: number;
  readonly lineHeight: number;
  readonly color: string;
  readonly bgColor: string;
  /** Clockwise degrees: 0, 90, 180 or 270. */
  readonly rotation: number;
}

/** Something placed with a tool. It is stored relative to the content and so follows it wherever it lies. */
export type Primitive =
  | { readonly type: 'line'; readonly data: LineData }
  | { readonly type: 'figureBox'; readonly data: FigureBoxData }
  | { readonly type: 'textBox'; readonly data: TextBoxData };

/** What peers may send. */
export const DRAFT_PRIMITIVE_TYPES: readonly string[] = ['textBox', 'figureBox', 'line'] satisfies Primitive['type'][];

interface StoredEntry {
  readonly id: string;
  /** When this canvas stored it, by the local clock. */
  readonly time: number;
  /** The drawer's name at that moment. */
  readonly name: string;
}

export type PencilEntry = StoredEntry & { readonly type: 'pencil'; readonly data: { readonly path: DrawPath } };
/** Hides one primitive for as long as the entry is active. */
export type EraseEntry = StoredEntry & { readonly type: 'erase'; readonly data: { readonly targetId: string } };
export type PrimitiveEntry = StoredEntry &
  Primitive & {
    /** The drawer. */
    readonly groupId: string;
    /** What was drawn on. */
    readonly demoId?: string;
  };

/** One step of a drawer's history. It never changes: caches of the renderers are keyed by it. */
export type DrawingEntry = PencilEntry | EraseEntry | PrimitiveEntry;

/** Where a drawer's name goes, in canvas pixels. */
export interface LabelAnchor extends Readonly<Point> {
  /** `center` after a freehand stroke. */
  readonly align: 'left' | 'center' | 'right';
  readonly valign?: 'top' | 'bottom';
}

/** What one drawer did on a canvas. Every change makes a new record. */
export interface DrawerRecord {
  readonly entries: readonly DrawingEntry[];
  /** The last active entry, or -1; what follows can be redone. */
  readonly currentIndex: number;
  readonly name: string;
  readonly labelAnchor?: LabelAnchor;
}

export type AnnotationTool = 'pointer' | 'pencil' | 'eraser' | 'text' | 'shape';

/** What the shape tool places. */
export const Shape = {
  Line: 'line',
  ArrowSingle: 'arrowSingle',
  ArrowDouble: 'arrowDouble',
  Rhombus: 'rhombus',
  Circle: 'circle',
  CircleFill: 'circleFill',
  Square: 'square',
  SquareFill: 'squareFill',
} as const;
export type Shape = (typeof Shape)[keyof typeof Shape];

/** The colour of every eraser stroke, and of no ink. */
export const ERASER_COLOR = '#000000FF';

export function isPrimitiveEntry(entry: DrawingEntry): entry is PrimitiveEntry {
  return entry.type !== 'pencil' && entry.type !== 'erase';
}

/** The primitives that the erase entries among these hide. */
export function getErasedEntryIds(entries: readonly DrawingEntry[]): Set<string> {
  const ids = new Set<string>();
  for (const entry of entries) if (entry.type === 'erase') ids.add(entry.data.targetId);
  return ids;
}
