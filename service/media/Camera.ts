import { readFileSync } from 'node:fs';

/** What a recording is made with. */
export interface Camera {
  readonly type: string;
  /** The file of what was recorded so far, which lasts that long. */
  cut(lengthMs: number): Uint8Array;
  /** Called when it records no more though nobody has stopped it. */
  onBroken?: () => void;
  /** Waits until it records. Raises `NoCamera` where there is nothing to film with. */
  begin(): Promise<void>;
  pause(): Promise<void>;
  resume(): Promise<void>;
  /** Ends the recording. When that fails, the bytes lack its last moments. */
  stop(): Promise<void>;
  /** Ends a recording that nobody wants. */
  close(): Promise<void>;
}

export class NoCamera extends Error {}

/** Where no browser can film, every record has the same few seconds of video. */
export class Clip implements Camera {
  static readonly type = 'video/webm';
  readonly type = Clip.type;
  private timer?: NodeJS.Timeout;

  cut() {
    return readFileSync(new URL('../files/record.webm', import.meta.url));
  }

  async begin() {
    await new Promise((resolve) => (this.timer = setTimeout(resolve, arrivalMs)));
  }
  async pause() {}
  async resume() {}
  async stop() {}
  async close() {
    clearTimeout(this.timer);
  }
}

/** How long a recorder takes to come into the call. */
const arrivalMs = 1500;
