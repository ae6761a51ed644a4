export function sleep(milliseconds: number): Promise<void> {
  return new Promise((resolve) => {
    setTimeout(resolve, milliseconds);
  });
}

/** Spreads what many clients do at the same moment. */
export async function runWithRandomDelay<Result>({
  maxDelayMs,
  callback,
}: {
  maxDelayMs: number;
  callback: () => Result | Promise<Result>;
}): Promise<Result> {
  await sleep(Math.floor(Math.random() * maxDelayMs));
  return callback();
}
