/** What the script of the effects kit puts into the page. */
export interface EffectsKit {
  /** Whether this browser can run it. */
  isSupported(): Promise<boolean>;
  /** Begins to change a camera's picture. It answers soon, also while its models are on their way. */
  process(camera: MediaStreamTrack): Promise<EffectsSession>;
}

export interface EffectsSession {
  /** The changed picture. Nothing is seen in it until the first effects are there: nobody sees the room before. */
  readonly track: MediaStreamTrack;
  /** How much of the kit's models is there, from 0 to 1. */
  readonly loadProgress: number;
  /** The record names every effect to show. */
  apply(effects: object): Promise<void>;
  stop(): void;
}

/** Whether a record of effects names any to show. What has no value, or only parts without one, is off. */
export function isAnyEffectSet(effects: object | null | undefined): boolean {
  return Object.values(effects ?? {}).some(isEffectSet);
}

export function isEffectSet(effect: unknown): boolean {
  return typeof effect === 'object' ? isAnyEffectSet(effect) : effect !== undefined;
}

export const findEffectsKit = () => (globalThis as { tsvb?: EffectsKit }).tsvb;
