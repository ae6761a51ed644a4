/**
 * How long the participant has been away from the call, or from the wait for it, by the clock on the wall. A computer that
 * was asleep learns only after it has woken up that the line is gone, so the time is noted while it is there.
 */
export class Absence {
  /** The oldest first. They begin with the latest `watch`. */
  private notes: number[] = [];
  private timer: ReturnType<typeof setInterval> | undefined;
  private beganAt: number | undefined;
  /** When the latest line was lost. It may have been one on the way back. */
  private lostAt: number | undefined;

  /** The participant is there. */
  watch() {
    this.stop();
    this.lostAt = undefined;
    this.notes = [Date.now()];
    this.timer = setInterval(() => (this.notes = [...this.notes, Date.now()].slice(-KEPT_NOTES)), NOTE_INTERVAL_MS);
  }

  stop() {
    clearInterval(this.timer);
  }

  /** The loss of the line was noticed. Until the end of an absence further losses belong to it. */
  begin() {
    this.lostAt ??= this.lastCertainAt;
    this.beganAt ??= this.lostAt;
  }

  end() {
    this.beganAt = undefined;
    this.lostAt = undefined;
  }

  /** So long that the room may have another meeting by now. */
  get isLong(): boolean {
    return Date.now() - (this.beganAt ?? this.lastCertainAt) >= LONG_MS;
  }

  /** So long that the next guest may be received by now, or the next speaker be on the stage. */
  get isPastTurn(): boolean {
    return Date.now() - (this.lostAt ?? this.lastCertainAt) >= TURN_MS;
  }

  /** The latest notes may have been made by a computer that had just woken up, and had no line any more. */
  private get lastCertainAt(): number {
    const now = Date.now();
    return this.notes.findLast((notedAt) => now - notedAt >= UNCERTAIN_MS) ?? this.notes[0] ?? now;
  }
}

const NOTE_INTERVAL_MS = 5000;
const UNCERTAIN_MS = 30_000;
/** More than what is uncertain. */
const KEPT_NOTES = 10;
const LONG_MS = 120_000;
const TURN_MS = 600_000;
