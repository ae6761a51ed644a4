/** What the script of the effects kit puts into the page. */
export interface EffectsKit {
  /** Whether this browser can run it. */
  isSupported(): Promise<boolean>;
  /**
   * Begins to change a camera's picture. It answers soon, also while its models are on their way. `fail` hears once what
   * keeps people from being shown, as when the models don't come: what hides the room goes on alone.
   */
  process(camera: MediaStreamTrack, fail: (reason: unknown) => void): Promise<EffectsSession>;
}

export interface EffectsSession {
  /** The changed picture. Nothing is seen in it until the first effects are there: nobody sees the room before. */
  readonly track: MediaStreamTrack;
  /** How much of the kit's models is there, from 0 to 1. They are not waited for once it is known that they don't come. */
  readonly loadProgress: number;
  /** The record names every effect to show. */
  apply(effects: VideoEffectsSettings): Promise<void>;
  stop(): void;
}

/** What changes the own picture. A field without a value means that its effect is off. */
export interface VideoEffectsSettings {
  /** 0 to 2; the other strengths go from 0 to 1. */
  blur?: number;
  sharpness?: number;
  beautification?: number;
  /** Address of a picture or a video. Empty while none is chosen. */
  background?: string;
  /** Red, green and blue in one number. */
  backgroundColor?: number;
  layout?: FacePlace;
  colorCorrector?: number;
  lowLightEffect?: number;
  smartZoom?: number;
  colorFilter?: { url?: string; power?: number };
  lowerThird?: {
    type?: string;
    options?: { color?: { primary?: string }; text?: { title?: string; subtitle?: string } };
  };
}

/** As the person sees themselves: in a mirror. */
export type FacePlace = 'left-bottom' | 'center' | 'right-bottom';

/** Whether a record of effects names any to show. What has no value, or only parts without one, is off. */
export function isAnyEffectSet(effects: object | null | undefined): boolean {
  return Object.values(effects ?? {}).some(isEffectSet);
}

export function isEffectSet(effect: unknown): boolean {
  return typeof effect === 'object' ? isAnyEffectSet(effect) : effect !== undefined;
}

export const findEffectsKit = () => (globalThis as { tsvb?: EffectsKit }).tsvb;
