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

/** Runs only the last of several calls, once they have paused for the given time. */
export function debounce<Args extends unknown[]>(run: (...args: Args) => void, milliseconds: number) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const debounced = (...args: Args) => {
    clearTimeout(timer);
    timer = setTimeout(() => run(...args), milliseconds);
  };
  return Object.assign(debounced, { cancel: () => clearTimeout(timer) });
}

/** Runs at once and then at most once in the given time: of the calls in between only the last one runs, at its end. */
export function throttle<Args extends unknown[]>(run: (...args: Args) => void, milliseconds: number) {
  let isResting = false;
  let latest: Args | undefined;
  const start = (args: Args) => {
    isResting = true;
    latest = undefined;
    setTimeout(() => {
      isResting = false;
      if (latest) start(latest);
    }, milliseconds);
    run(...args);
  };
  const throttled = (...args: Args) => {
    if (isResting) latest = args;
    else start(args);
  };
  /** Runs what still waits for its time. */
  const flush = () => {
    const args = latest;
    latest = undefined;
    if (args) run(...args);
  };
  return Object.assign(throttled, { cancel: () => void (latest = undefined), flush });
}

/** Runs once for all calls within the given time from the first of them, when that time is over. */
export function gather(run: () => void, milliseconds: number) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  return () => {
    timer ??= setTimeout(() => {
      timer = undefined;
      run();
    }, milliseconds);
  };
}
