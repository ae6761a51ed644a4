import { VIEW } from './PersonFinder.ts';

/** The outline is worked out for squares of four points. */
export const OUTLINE = { width: VIEW.width / 2, height: VIEW.height / 2 } as const;
const SQUARES = OUTLINE.width * OUTLINE.height;
/** The outline of an empty room. */
export const nobody = new Float32Array(SQUARES * 4);

/** So many squares around each one tell how the mask and the colours belong together. */
const RADIUS = 2;
/** Colours that differ less than this are one surface: the mask's edge isn't laid between them. */
const SAME_SURFACE = 0.0003;

/**
 * Lays the edges of a coarse mask along those of the picture. Around every square the share of a person is close to
 * r·red + g·green + b·blue + rest: the answer is these four numbers for each, with which a picture of any size gets a mask
 * as sharp as itself. He, Sun and Tang describe it as the guided filter.
 */
export function outlinePeople(picture: Uint8Array, mask: Float32Array): Float32Array {
  const means = spread(gatherProducts(picture, mask), PRODUCTS);
  const lines = new Float32Array(SQUARES * 4);
  for (let square = 0; square < SQUARES; square += 1) {
    const at = square * PRODUCTS;
    const [r, g, b, m] = [means[at]!, means[at + 1]!, means[at + 2]!, means[at + 3]!];
    // How the colours vary with each other: a table of nine, of which these are enough.
    const rr = means[at + 4]! - r * r + SAME_SURFACE;
    const rg = means[at + 5]! - r * g;
    const rb = means[at + 6]! - r * b;
    const gg = means[at + 7]! - g * g + SAME_SURFACE;
    const gb = means[at + 8]! - g * b;
    const bb = means[at + 9]! - b * b + SAME_SURFACE;
    // How the mask varies with each of them.
    const rm = means[at + 10]! - r * m;
    const gm = means[at + 11]! - g * m;
    const bm = means[at + 12]! - b * m;

    const [first, second, third] = [gg * bb - gb * gb, rb * gb - rg * bb, rg * gb - rb * gg];
    const determinant = rr * first + rg * second + rb * third;
    const mixed = rb * rg - rr * gb;
    const red = (first * rm + second * gm + third * bm) / determinant;
    const green = (second * rm + (rr * bb - rb * rb) * gm + mixed * bm) / determinant;
    const blue = (third * rm + mixed * gm + (rr * gg - rg * rg) * bm) / determinant;
    lines.set([red, green, blue, m - red * r - green * g - blue * b], square * 4);
  }
  return spread(lines, 4);
}

const PRODUCTS = 13;

/** For each square the means of its colours and its share of a person, and of what they give multiplied with each other. */
function gatherProducts(picture: Uint8Array, mask: Float32Array) {
  const products = new Float32Array(SQUARES * PRODUCTS);
  for (let y = 0; y < VIEW.height; y += 1) {
    for (let x = 0; x < VIEW.width; x += 1) {
      const point = y * VIEW.width + x;
      const at = ((y >> 1) * OUTLINE.width + (x >> 1)) * PRODUCTS;
      const r = picture[point * 4]! / 255;
      const g = picture[point * 4 + 1]! / 255;
      const b = picture[point * 4 + 2]! / 255;
      const m = mask[point]!;
      products[at]! += r / 4;
      products[at + 1]! += g / 4;
      products[at + 2]! += b / 4;
      products[at + 3]! += m / 4;
      products[at + 4]! += (r * r) / 4;
      products[at + 5]! += (r * g) / 4;
      products[at + 6]! += (r * b) / 4;
      products[at + 7]! += (g * g) / 4;
      products[at + 8]! += (g * b) / 4;
      products[at + 9]! += (b * b) / 4;
      products[at + 10]! += (r * m) / 4;
      products[at + 11]! += (g * m) / 4;
      products[at + 12]! += (b * m) / 4;
    }
  }
  return products;
}

/** Gives every square the means of all around it. */
function spread(values: Float32Array, perSquare: number) {
  const alongRows = spreadSteps(values, OUTLINE.height, OUTLINE.width, perSquare);
  return spreadSteps(alongRows, 1, OUTLINE.height, OUTLINE.width * perSquare);
}

/** The values are lines of steps, each of so many values. */
function spreadSteps(values: Float32Array, lines: number, steps: number, perStep: number) {
  const means = new Float32Array(values.length);
  const sums = new Float64Array(perStep);
  for (let line = 0; line < lines; line += 1) {
    const start = line * steps * perStep;
    sums.fill(0);
    for (let step = -RADIUS; step < steps; step += 1) {
      const [entering, leaving] = [step + RADIUS, step - RADIUS - 1];
      const count = Math.min(entering, steps - 1) - Math.max(leaving, -1);
      if (entering < steps) for (let i = 0; i < perStep; i += 1) sums[i]! += values[start + entering * perStep + i]!;
      if (leaving >= 0) for (let i = 0; i < perStep; i += 1) sums[i]! -= values[start + leaving * perStep + i]!;
      if (step >= 0) for (let i = 0; i < perStep; i += 1) means[start + step * perStep + i] = sums[i]! / count;
    }
  }
  return means;
}
