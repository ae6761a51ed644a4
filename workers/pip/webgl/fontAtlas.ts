import type { Rectangle } from '../pipFrame.ts';
import atlas from './golosTextBold.json';

/** How large the letters are in the atlas. All measures here are in its pixels. */
export const ATLAS_FONT_PX = atlas.size;
export const ATLAS_IMAGE_PX = atlas.imageSize;

/** Where each letter of a text stands from the start of its line. A letter that the atlas lacks is a gap. */
export function layOutLetters(text: string): PlacedLetter[] {
  let pen = 0;
  let previous: number | undefined;
  return Array.from(text, (letter) => {
    const code = letter.codePointAt(0)!;
    const glyph = glyphs.get(code) ?? space;
    pen += (previous !== undefined && kernings.get(`${previous}_${code}`)) || 0;
    previous = code;
    const placed = { glyph, x: pen + glyph.xoffset, y: glyph.yoffset };
    pen += glyph.xadvance;
    return placed;
  });
}

/** The box around the ink of a text. */
export function measureText(letters: readonly PlacedLetter[]): Rectangle {
  const inked = letters.filter(({ glyph }) => glyph.width > 0);
  if (inked.length === 0) return { x: 0, y: 0, width: 0, height: 0 };
  const { margin } = atlas;
  const x = Math.min(...inked.map((letter) => letter.x)) + margin;
  const y = Math.min(...inked.map((letter) => letter.y)) + margin;
  const right = Math.max(...inked.map((letter) => letter.x + letter.glyph.width)) - margin;
  const bottom = Math.max(...inked.map((letter) => letter.y + letter.glyph.height)) - margin;
  return { x, y, width: right - x, height: bottom - y };
}

export interface PlacedLetter {
  glyph: Glyph;
  x: number;
  y: number;
}

/** A letter's place in the atlas, and how it stands on its line. */
interface Glyph extends Rectangle {
  xoffset: number;
  yoffset: number;
  xadvance: number;
}

const glyphs = new Map<number, Glyph>(
  atlas.glyphs.map(([code, x, y, width, height, xoffset, yoffset, xadvance]) => [
    code!,
    { x: x!, y: y!, width: width!, height: height!, xoffset: xoffset!, yoffset: yoffset!, xadvance: xadvance! },
  ]),
);
const space = glyphs.get(' '.codePointAt(0)!)!;
const kernings = new Map(atlas.kernings.map(([first, second, amount]) => [`${first}_${second}`, amount!]));
