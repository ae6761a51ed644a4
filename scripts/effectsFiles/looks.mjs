// @ts-check

/**
 * A look, as a colourist would set it. All numbers are 0 when left out, but `saturation` and the mixture of a black and
 * white picture.
 * @typedef {{ title: string, warmth?: number, tint?: number, contrast?: number, lift?: number, fade?: number,
 *   saturation?: number, shadows?: [string, number], lights?: [string, number], mixture?: [number, number, number],
 *   brightness?: number }} Look
 *   `warmth` and `tint` (towards magenta) balance the light; `lift` opens the shadows, `fade` takes off black and white as
 *   old prints do; `shadows` and `lights` are tones with their strength; `mixture` makes grey of red, green and blue.
 */

/** @type {Look[]} */
export const looks = [
  { title: 'Daylight', warmth: 0.04, contrast: 0.16, saturation: 1.12, lift: 0.04, brightness: 0.06 },
  { title: 'Warm room', warmth: 0.14, contrast: 0.08, saturation: 1.05, lights: ['#ffdca8', 0.16] },
  { title: 'Cool morning', warmth: -0.14, tint: 0.03, contrast: 0.08, saturation: 0.92, shadows: ['#3c5a78', 0.14] },
  { title: 'Film', warmth: 0.05, contrast: 0.24, fade: 0.06, shadows: ['#1e4a50', 0.24], lights: ['#ffe0ac', 0.2] },
  {
    title: 'Faded print',
    warmth: 0.07,
    tint: 0.04,
    contrast: -0.1,
    fade: 0.16,
    saturation: 0.78,
    lights: ['#ffe6c0', 0.2],
  },
  { title: 'Strong contrast', contrast: 0.6, saturation: 1.08 },
  { title: 'Teal and orange', warmth: 0.05, contrast: 0.2, shadows: ['#0c5f70', 0.5], lights: ['#ffb87a', 0.26] },
  {
    title: 'Golden hour',
    warmth: 0.2,
    contrast: 0.1,
    saturation: 1.1,
    shadows: ['#5a3428', 0.16],
    lights: ['#ffc462', 0.3],
  },
  { title: 'Moonlight', warmth: -0.2, contrast: 0.14, saturation: 0.6, brightness: -0.1, shadows: ['#16305e', 0.45] },
  { title: 'Pastel', tint: 0.03, contrast: -0.2, lift: 0.14, fade: 0.04, saturation: 0.85, brightness: 0.16 },
  { title: 'Rose', warmth: 0.05, tint: 0.08, contrast: 0.04, shadows: ['#5c3450', 0.2], lights: ['#ffc8cc', 0.24] },
  { title: 'Vivid', contrast: 0.2, saturation: 1.4, lift: 0.03, brightness: 0.04 },
  { title: 'Muted', warmth: 0.06, contrast: 0.04, fade: 0.04, saturation: 0.55, lights: ['#f4e6cc', 0.2] },
  { title: 'Silver', warmth: -0.04, contrast: 0.55, saturation: 0.25 },
  {
    title: 'Forest',
    warmth: 0.05,
    contrast: 0.12,
    saturation: 0.9,
    shadows: ['#1d4a34', 0.45],
    lights: ['#f6ecc0', 0.26],
  },
  {
    title: 'Sepia',
    contrast: 0.08,
    fade: 0.04,
    mixture: [0.4, 0.5, 0.1],
    shadows: ['#5c3416', 0.7],
    lights: ['#f5cf98', 0.9],
  },
  { title: 'Black and white', contrast: 0.14, mixture: [0.34, 0.56, 0.1] },
  {
    title: 'Black and white, soft',
    contrast: -0.2,
    lift: 0.12,
    fade: 0.06,
    brightness: 0.14,
    mixture: [0.62, 0.32, 0.06],
  },
  { title: 'Black and white, dramatic', contrast: 0.8, brightness: -0.06, mixture: [0.42, 0.5, 0.08] },
  {
    title: 'Black and white, cold',
    contrast: 0.2,
    mixture: [0.36, 0.54, 0.1],
    shadows: ['#1c3050', 0.6],
    lights: ['#d4e4fa', 0.6],
  },
];

const size = 17;
const parse = (/** @type {string} */ color) =>
  [1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16) / 255);
const getBrightness = (/** @type {number[]} */ [red = 0, green = 0, blue = 0]) =>
  0.2126 * red + 0.7152 * green + 0.0722 * blue;
const soften = (/** @type {number} */ from, /** @type {number} */ to, /** @type {number} */ value) => {
  const part = Math.min(Math.max((value - from) / (to - from), 0), 1);
  return part * part * (3 - 2 * part);
};

/** What becomes of a colour; all parts go from 0 to 1. */
export function grade(/** @type {Look} */ look, /** @type {number[]} */ color) {
  const { warmth = 0, tint = 0, contrast = 0, lift = 0, fade = 0, saturation = 1, brightness = 0, mixture } = look;
  // Only the middle moves: black and white stay what they are, and no gradient breaks off.
  const bend = (/** @type {number} */ value, /** @type {number} */ by) => value ** (2 ** -by);
  let result = color.map((part, channel) => bend(part, [warmth + tint / 2, -tint, tint / 2 - warmth][channel] ?? 0));
  if (mixture) {
    const grey = mixture.reduce((sum, share, channel) => sum + share * (result[channel] ?? 0), 0);
    result = [grey, grey, grey];
  }
  const grey = getBrightness(result);
  result = result.map((part) => {
    const colored = Math.min(Math.max(grey + (part - grey) * saturation, 0), 1);
    const curved = colored + contrast * (soften(0, 1, colored) - colored);
    return bend(curved, brightness * 2) + lift * 4 * curved * (1 - curved) ** 3;
  });
  const light = getBrightness(result);
  // Shadows on a face stay warm.
  const [red = 0, , blue = 0] = result;
  const tones = [
    { tone: look.shadows, part: (1 - soften(0, 0.7, light)) * (1 - 0.8 * soften(0.04, 0.25, red - blue)) },
    { tone: look.lights, part: soften(0.2, 1, light) },
  ];
  for (const { tone, part } of tones) {
    if (!tone) continue;
    const hue = parse(tone[0]);
    // The tone's colour, as bright as the picture is there.
    const shift = light / getBrightness(hue);
    result = result.map((value, channel) => value + tone[1] * part * ((hue[channel] ?? 0) * shift - value));
  }
  return result.map((part) => Math.min(Math.max(fade + part * (1 - fade * 1.6), 0), 1));
}

/** The look as a table for 17 steps of each colour, red first. */
export function toCube(/** @type {Look} */ look) {
  const rows = Array.from({ length: size ** 3 }, (_, index) => {
    const color = [index % size, Math.floor(index / size) % size, Math.floor(index / size ** 2)];
    return grade(
      look,
      color.map((part) => part / (size - 1)),
    )
      .map((part) => part.toFixed(4))
      .join(' ');
  });
  return [`TITLE "${look.title}"`, `LUT_3D_SIZE ${size}`, ...rows, ''].join('\n');
}
