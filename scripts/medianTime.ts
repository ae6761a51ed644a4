/** How long one run takes in milliseconds: the median of many, after a few to warm up. */
export async function medianTime(run: () => unknown, times = 51): Promise<number> {
  const durations: number[] = [];
  for (let round = -5; round < times; round += 1) {
    const start = performance.now();
    await run();
    if (round >= 0) durations.push(performance.now() - start);
  }
  return median(durations);
}

export function median(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!;
}
