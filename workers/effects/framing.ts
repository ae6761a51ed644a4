import type { VideoEffectsSettings } from '../../media-client/effectsKit.ts';
import type { Rectangle } from '../pip/pipFrame.ts';
import { VIEW } from './PersonFinder.ts';

// Places are parts of the picture's width and height, from its top left corner.

export const wholePicture: Rectangle = { x: 0, y: 0, width: 1, height: 1 };

/** Lines with fewer points than these hold no person but a mistake of the model. */
const FEWEST_POINTS = 4;

/** Where people are, all of them together. */
export function findPeople(mask: Float32Array): Rectangle | undefined {
  const columns = new Uint16Array(VIEW.width);
  const rows = new Uint16Array(VIEW.height);
  for (const [point, share] of mask.entries()) {
    if (share < 0.5) continue;
    columns[point % VIEW.width]! += 1;
    rows[Math.floor(point / VIEW.width)]! += 1;
  }
  const isPerson = (points: number) => points >= FEWEST_POINTS;
  const [left, top] = [columns.findIndex(isPerson), rows.findIndex(isPerson)];
  if (left < 0 || top < 0) return undefined;
  return {
    x: left / VIEW.width,
    y: top / VIEW.height,
    width: (columns.findLastIndex(isPerson) + 1 - left) / VIEW.width,
    height: (rows.findLastIndex(isPerson) + 1 - top) / VIEW.height,
  };
}

/** How much smaller a person stands aside. */
const ASIDE_SCALE = 0.7;

/** In the camera's picture, which is no mirror, left and right change places. */
const asideMiddles = { 'left-bottom': 0.72, 'right-bottom': 0.28, center: undefined } as const;

/** The part of the camera's picture that fills the frame. It reaches beyond the picture where people stand aside. */
export function frameCamera(
  people: Rectangle,
  { smartZoom = 0, layout = 'center' }: Pick<VideoEffectsSettings, 'smartZoom' | 'layout'>,
): Rectangle {
  const near = mix(wholePicture, frameHeads(people), smartZoom);
  const middle = asideMiddles[layout];
  if (middle === undefined) return near;
  const size = near.width / ASIDE_SCALE;
  return {
    x: people.x + people.width / 2 - middle * size,
    y: near.y + near.height - size,
    width: size,
    height: size,
  };
}

/** Head and shoulders are about as high as the shoulders are wide. */
function frameHeads({ x, y, width }: Rectangle): Rectangle {
  const size = Math.min(Math.max(width * 1.25, 0.4), 1);
  const within = (start: number) => Math.min(Math.max(start, 0), 1 - size);
  return { x: within(x + width / 2 - size / 2), y: within(y - size * 0.12), width: size, height: size };
}

/** 0 answers the first record of numbers, 1 the second. */
export function mix<Numbers extends { [name in keyof Numbers]: number }>(from: Numbers, to: Numbers, part: number) {
  const entries = Object.entries(from) as [keyof Numbers, number][];
  return Object.fromEntries(entries.map(([name, value]) => [name, value + (to[name] - value) * part])) as Numbers;
}
