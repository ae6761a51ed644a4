// Browsers slow the timers of a hidden page down, but not those of its workers.

interface TimerMessage {
  callbackId: number;
  /** Without it the timer is cancelled. */
  timeoutMs?: number;
}

const pending = new Map<number, ReturnType<typeof setTimeout>>();

globalThis.addEventListener('message', ({ data: { callbackId, timeoutMs } }: MessageEvent<TimerMessage>) => {
  if (timeoutMs === undefined) {
    clearTimeout(pending.get(callbackId));
    pending.delete(callbackId);
    return;
  }
  const fire = () => {
    pending.delete(callbackId);
    // oxlint-disable-next-line unicorn/require-post-message-target-origin -- a worker is no window
    globalThis.postMessage({ callbackId });
  };
  pending.set(callbackId, setTimeout(fire, timeoutMs));
});
