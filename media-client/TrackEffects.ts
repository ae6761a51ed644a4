import type { Kits } from './CapturedTrack.ts';
import { type EffectsSession, findEffectsKit } from './effectsKit.ts';

/** The effects on one camera. Every new capture of it gets them too. */
export class TrackEffects {
  private session?: EffectsSession;
  /** None while the picture goes out as it is. */
  private effects?: object;

  constructor(private readonly kits: Kits) {}

  get isProcessing() {
    return this.session !== undefined;
  }

  get loadProgress() {
    return this.session?.loadProgress ?? 1;
  }

  /** Those on the picture at once, where there is one. */
  async apply(effects: object) {
    this.effects = effects;
    try {
      await this.session?.apply(effects);
    } catch (error) {
      this.kits.effectsFailed('apply', error);
    }
  }

  /**
   * The picture to show of a capture. Without the kit it is the capture itself: whoever brings the kit into the page
   * applies the effects again.
   *
   * Fails when a picture that had its effects would go on without them. The one before it then stays as it is.
   */
  follow(capture: MediaStreamTrack): MediaStreamTrack {
    const wasProcessing = this.isProcessing;
    const kit = findEffectsKit();
    if (!this.effects || !kit?.isSupported) {
      this.stop();
      return capture;
    }
    let session: EffectsSession;
    try {
      session = kit.process(capture);
    } catch (error) {
      this.kits.effectsFailed('enable', error);
      if (wasProcessing) throw error;
      this.effects = undefined;
      return capture;
    }
    this.stop();
    this.session = session;
    void this.apply(this.effects);
    if (!wasProcessing) this.kits.effectsChanged(true);
    return this.session.track;
  }

  end() {
    this.effects = undefined;
    if (this.isProcessing) this.kits.effectsChanged(false);
    this.stop();
  }

  private stop() {
    this.session?.stop();
    this.session = undefined;
  }
}
