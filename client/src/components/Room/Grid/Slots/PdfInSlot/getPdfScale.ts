/** Of the buttons and texts around a page, by the width of the tile in pixels. */
export function getPdfScale(width: number): number {
  return 1 - (2 * steps.filter((step) => width <= step).length) / 75;
}

const steps = [489, 479, 468, 457, 447, 436, 425, 415, 404, 393, 383, 372, 361, 351, 340];
