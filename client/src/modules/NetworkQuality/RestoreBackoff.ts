/** How long a restriction lasts before it is lifted: longer each time when the trouble comes back soon after. */
export class RestoreBackoff {
  currentMs: number;
  private restoredAt: number | undefined;

  constructor(private readonly params: { baseMs: number; maxMs: number; escalationWindowMs: number }) {
    this.currentMs = params.baseMs;
  }

  onRestored(now: number) {
    this.restoredAt = now;
  }

  onEscalated(now: number) {
    const { baseMs, maxMs, escalationWindowMs } = this.params;
    const isBackSoon = this.restoredAt !== undefined && now - this.restoredAt < escalationWindowMs;
    this.currentMs = isBackSoon ? Math.min(this.currentMs * 2, maxMs) : baseMs;
    this.restoredAt = undefined;
  }

  reset() {
    this.currentMs = this.params.baseMs;
    this.restoredAt = undefined;
  }
}
