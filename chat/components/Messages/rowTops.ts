/** Of a row that was never drawn, in pixels. */
const guessedHeight = 56;

/** Where every row begins, and at the end where the last one stops. */
export function topsOf(keys: readonly string[], heights: ReadonlyMap<string, number>): number[] {
  const tops = [0];
  let top = 0;
  for (const key of keys) tops.push((top += heights.get(key) ?? guessedHeight));
  return tops;
}

/** The row at a height; the first or the last one beyond the ends. */
export function rowAt(tops: readonly number[], height: number): number {
  let [low, high] = [0, Math.max(0, tops.length - 2)];
  while (low < high) {
    const middle = (low + high + 1) >> 1;
    if (tops[middle]! <= height) low = middle;
    else high = middle - 1;
  }
  return low;
}
