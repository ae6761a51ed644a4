import type { Emitter } from './Emitter.ts';
import { SoundCleaner } from './SoundCleaner.ts';
import type { MediaClientEvents } from './types.ts';

const startTimeoutMs = 30_000;

/** Keeps the noise out of one microphone. Until that works, and whenever it doesn't, the sound goes out as it is. */
export class NoiseSuppression {
  private isWanted = false;
  private isHeard = false;
  private cleaner?: SoundCleaner;
  /** The start that is under way. */
  private starting?: symbol;

  constructor(
    private readonly observer: Pick<Emitter<MediaClientEvents>, 'emit'>,
    /** What goes out has to be asked for again. */
    private readonly soundChanged: () => Promise<void>,
  ) {}

  /** What goes out of a capture. */
  follow(capture: MediaStreamTrack): MediaStreamTrack {
    this.cleaner?.listenTo(capture);
    return this.cleaner?.isRunning ? this.cleaner.track : capture;
  }

  setWanted(isWanted: boolean) {
    this.isWanted = isWanted;
    return this.settle();
  }

  /** Whether anybody can hear the microphone: the work would be for nothing. */
  setHeard(isHeard: boolean) {
    this.isHeard = isHeard;
    return this.settle();
  }

  private settle() {
    return this.isWanted && this.isHeard ? this.start() : this.stop();
  }

  private async start() {
    if (this.starting || this.cleaner) return;
    const start = Symbol('start');
    this.starting = start;
    this.observer.emit('denoiser-initializing', true);
    const timer = setTimeout(() => {
      if (this.starting === start) this.fail(new Error('The noise suppression did not start in time'));
    }, startTimeoutMs);
    try {
      const cleaner = await SoundCleaner.start({
        runningChanged: () => this.tell(),
        brokeDown: (error) => this.fail(error),
      });
      if (this.starting !== start) return cleaner?.stop();
      this.endStart();
      this.cleaner = cleaner;
      if (!cleaner) this.observer.emit('denoiser-fallback');
      else await this.soundChanged();
    } catch (error) {
      if (this.starting === start) this.fail(error);
    } finally {
      clearTimeout(timer);
    }
  }

  /** Nobody misses anything: the sound as it is goes out before the clean one ends. */
  private async stop() {
    this.endStart();
    const { cleaner } = this;
    if (!cleaner) return;
    this.cleaner = undefined;
    await this.soundChanged();
    cleaner.stop();
  }

  private endStart() {
    if (!this.starting) return;
    this.starting = undefined;
    this.observer.emit('denoiser-initializing', false);
  }

  private tell() {
    void this.soundChanged();
    if (this.cleaner?.isRunning) this.observer.emit('denoiser-enabled');
  }

  private fail(error: unknown) {
    void this.stop();
    this.observer.emit('denoiser-failed', { error });
  }
}
