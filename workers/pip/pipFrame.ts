/** The width of every frame, in pixels. */
export const PIP_FRAME_WIDTH = 640;
/** The height of the own picture, and of the band with everybody else's. */
export const PIP_CELL_HEIGHT = 480;
/** Frames a second. */
export const PIP_FRAME_RATE = 12;

/** What one frame shows. It can be sent to a worker as it is, its pictures with it. */
export interface PipFrameData {
  /** The own camera. */
  mySlot: PipSlotRenderData | null;
  /** Who spoke last, when the grid has a tile for that. */
  dynamicSlot: PipSlotRenderData | null;
  /** The others. An empty entry keeps its place. */
  slots: (PipSlotRenderData | null)[];
  templateGrid: readonly PipGridCell[];
  /** There is only one band: the own picture, or everybody else's. */
  isSingleHeight: boolean;
  outputHeight: number;
}

export interface PipSlotRenderData {
  frame: PipPicture | null;
  slotId: string;
  peer: { name: string; peerId: string };
  transformParams: PipTransform;
}

export type PipPicture = HTMLVideoElement | VideoFrame | ImageBitmap;

/** How a picture is turned, in degrees, and mirrored. */
export interface PipTransform {
  videoIncline: number;
  videoFlipH: boolean;
  videoFlipV: boolean;
}

/** The place of a tile, in fractions of its band. */
export interface PipGridCell {
  /** Its number, from 1. */
  slotId: number;
  width: number;
  height: number;
  top: number;
  left: number;
}

export interface PipGridTemplate {
  /** How many videos it places. */
  size: number;
  grid: readonly PipGridCell[];
}

export type PipTemplates = ReadonlyMap<number, PipGridTemplate>;

/** Names of theme colours. */
export interface PipColorKeys {
  slot: { text: string; background: string; frameBackground: string };
  speaker: { iconColor: string };
  noCam: { text: string };
}

/** By their names, each a hash sign with six or eight hexadecimal digits. */
export type PipThemeColors = Readonly<Record<string, string>>;

export interface PipLogger {
  info(message: string, context?: Record<string, unknown>): void;
  warn(message: string, context?: Record<string, unknown>): void;
  error(message: string, context?: Record<string, unknown>): void;
}

export interface Size {
  width: number;
  height: number;
}
export interface Rectangle extends Size {
  x: number;
  y: number;
}

export function getSourceSize(source: PipPicture | OffscreenCanvas | HTMLCanvasElement): Size {
  if ('videoWidth' in source) return { width: source.videoWidth, height: source.videoHeight };
  if ('displayWidth' in source) return { width: source.displayWidth, height: source.displayHeight };
  return { width: source.width, height: source.height };
}
