interface Rect {
  left: number;
  top: number;
  right: number;
  bottom: number;
  width: number;
  height: number;
}
type Size = Pick<Rect, 'width' | 'height'>;
type Corner = Pick<Rect, 'right' | 'bottom'>;
type Point = Pick<Rect, 'left' | 'top'>;
/** What a position is computed from: an element, or whatever else knows its place. */
type Placed = Pick<Element, 'getBoundingClientRect'>;

/** Where a popup stands in the window, in pixels. What is absent is left to its styles. */
export type PopupPosition = Partial<Rect>;

/** Nudges to the right and down; negative ones go to the left and up. */
export interface AlignmentOptions {
  xOffset?: number;
  yOffset?: number;
}

/** Between the anchor and the popup. */
const GAP = 8;
/** "bottom" leaves this much more room under its anchor. */
const ROOM_BELOW = 100;

type Placement = (anchor: Rect, popup: Size, bounds: Corner) => Partial<Point>;

/** Beside an anchor. What an alignment leaves out is placed as by default: below the anchor, from its left edge on. */
const anchoredPlacements = {
  'center-bottom': (a, p) => ({ left: centred(a, p), top: a.top + a.height / 2 }),
  'left-top': (a, p) => ({ left: a.right - p.width, top: above(a, p) }),
  'left-center': (a, p) => ({ left: a.left - p.width - GAP, top: a.top - (p.height - a.height) / 2 }),
  bottom: (a, p, b) => ({
    left: Math.max(centred(a, p) + p.width > b.right ? a.right - p.width : centred(a, p), 0),
    top: a.bottom + GAP + ROOM_BELOW,
  }),
  left: (a, p) => ({ left: a.left - p.width, top: a.top }),
  'top-right': (a, p) => ({ left: a.left, top: above(a, p) > 0 ? above(a, p) : a.bottom + GAP }),
  'top-center': (a, p, b) => ({ left: Math.min(centred(a, p), b.right - p.width), top: above(a, p) }),
  'right-bottom': (a, p) => ({ left: a.right, top: a.bottom - p.height }),
  'left-bottom': (a, p, b) => ({
    left: a.left + p.width > b.right ? a.right - p.width : a.left,
    top: a.bottom + GAP,
  }),
  'left-bottom-button': (a, p) => ({ left: a.left - p.width - GAP, top: a.bottom - p.height }),
  'bottom-right': (a, p) => ({ left: a.right - p.width, top: a.bottom + GAP }),
  'screen-center': (a, p) => ({ left: (window.innerWidth - p.width) / 2, top: above(a, p) }),
  right: (a, p) => ({ left: Math.max(a.right - p.width, 0) }),
} satisfies Record<string, Placement>;

/** Without an anchor: at the edges or in the middle of the element that the popup is drawn into. */
const hostPlacements = {
  // Both sides at 0 and a width: the automatic margins centre the popup.
  top: (_, popup, offset) => ({ left: 0, right: 0, top: offset, width: popup.width }),
  bottom: (host, popup, offset) => ({
    left: 0,
    right: 0,
    top: host.height - popup.height - offset,
    width: popup.width,
  }),
  'left-bottom': (host, popup, offset) => ({
    left: offset,
    top: host.height - popup.height - offset,
    width: popup.width,
  }),
  center: (host, popup) => ({
    left: (host.width - popup.width) / 2,
    top: (host.height - popup.height) / 2,
    width: popup.width,
  }),
} satisfies Record<string, (host: Size, popup: Size, offset: number) => PopupPosition>;

export type PopupAlignment = keyof typeof anchoredPlacements | keyof typeof hostPlacements;

/** Beside the anchor and always within the bounds. An alignment that needs no anchor gives the default place. */
export function computeAnchoredPosition(
  anchor: Placed,
  alignment: PopupAlignment,
  popup: Size,
  bounds: Corner,
  { xOffset = 0, yOffset = 0 }: AlignmentOptions = {},
): Point {
  const a = anchor.getBoundingClientRect();
  const fitsBelow = a.bottom + popup.height <= bounds.bottom;
  const place: Placement | undefined = own(anchoredPlacements, alignment);
  const { left, top } = {
    left: a.left,
    top: fitsBelow ? a.bottom + GAP : bounds.bottom - popup.height - GAP,
    ...place?.(a, popup, bounds),
  };
  return {
    left: clampFromZero(left + xOffset, bounds.right - popup.width),
    top: clampFromZero(top + yOffset, bounds.bottom - popup.height),
  };
}

export function computePopupPosition({
  popup,
  anchor,
  alignment,
  alignmentOptions,
  snackbarOffset = 15,
}: {
  popup: (Placed & Pick<Element, 'parentElement'>) | null;
  anchor: Placed | null;
  alignment: PopupAlignment;
  alignmentOptions?: AlignmentOptions;
  /** Kept from the host's edges when there is no anchor. */
  snackbarOffset?: number;
}): PopupPosition | null {
  if (!popup) return null;
  const size = popup.getBoundingClientRect();
  if (anchor) return computeAnchoredPosition(anchor, alignment, size, visiblePage(), alignmentOptions);

  const host = popup.parentElement?.getBoundingClientRect();
  const place = own(hostPlacements, alignment);
  return host && place ? place(host, size, snackbarOffset) : null;
}

/** The window without its scrollbars: a page may be longer or shorter than that. */
function visiblePage(): Corner {
  const { clientWidth, clientHeight } = document.documentElement;
  return { right: clientWidth, bottom: clientHeight };
}

const own = <Table extends object>(table: Table, key: string): Table[keyof Table] | undefined =>
  Object.hasOwn(table, key) ? table[key as keyof Table] : undefined;

const centred = (anchor: Rect, popup: Size) => anchor.left + (anchor.width - popup.width) / 2;
const above = (anchor: Rect, popup: Size) => anchor.top - popup.height - GAP;
const clampFromZero = (value: number, max: number) => Math.max(Math.min(value, max), 0);
