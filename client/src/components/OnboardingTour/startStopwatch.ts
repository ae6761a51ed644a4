/**
 * Measures elapsed time from its creation or last restart, by the system clock.
 */
export function startStopwatch() {
  let startedAt = Date.now();
  return {
    restart: () => void (startedAt = Date.now()),
    /** The nearest whole number. */
    getSeconds: () => Math.round((Date.now() - startedAt) / 1000),
  };
}
