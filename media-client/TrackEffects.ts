import type { Kits } from './CapturedTrack.ts';
import { type EffectsKit, type EffectsSession, findEffectsKit } from './effectsKit.ts';
import { MediaClientError } from './types.ts';

/** The effects on one camera. Every new capture of it gets them too. */
export class TrackEffects {
  private session?: EffectsSession;
  /** The session that is beginning. A later one takes its place. */
  private beginning?: symbol;
  /** None while the picture goes out as it is. */
  private effects?: object;

  constructor(private readonly kits: Kits) {}

  get isProcessing() {
    return Boolean(this.session ?? this.beginning);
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
   * The picture to show of a capture, or none when a later capture has taken its place. Without the kit it is the capture
   * itself: whoever brings the kit into the page applies the effects again.
   *
   * Fails when the effects do not begin: the capture would show what they hide. The picture before it then stays as it is.
   */
  async follow(capture: MediaStreamTrack): Promise<MediaStreamTrack | undefined> {
    const kit = findEffectsKit();
    if (!this.effects || !kit) {
      this.stop();
      return capture;
    }
    const wasProcessing = this.session !== undefined;
    const beginning = Symbol('beginning');
    this.beginning = beginning;
    const [begun] = await Promise.allSettled([this.begin(kit, capture)]);
    const session = begun.status === 'fulfilled' ? begun.value : undefined;
    if (this.beginning !== beginning) {
      session?.stop();
      return this.beginning ? undefined : capture;
    }
    this.beginning = undefined;
    if (begun.status === 'rejected') {
      this.kits.effectsFailed('enable', begun.reason);
      throw new MediaClientError('effects_failed', String(begun.reason));
    }
    this.stop();
    if (!session) return capture;
    this.session = session;
    void this.apply(this.effects);
    if (!wasProcessing) this.kits.effectsChanged(true);
    return session.track;
  }

  end() {
    this.effects = undefined;
    this.beginning = undefined;
    if (this.session) this.kits.effectsChanged(false);
    this.stop();
  }

  private async begin(kit: EffectsKit, capture: MediaStreamTrack) {
    if (!(await kit.isSupported())) return undefined;
    return kit.process(capture, (reason) => this.kits.effectsFailed('enable', reason));
  }

  private stop() {
    this.session?.stop();
    this.session = undefined;
  }
}
