/** What the script of the effects kit puts into the page. */
export interface EffectsKit {
  /** Whether this browser can run it. */
  readonly isSupported: boolean;
  /** Begins to change a camera's picture. */
  process(camera: MediaStreamTrack): EffectsSession;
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

export const findEffectsKit = () => (globalThis as { tsvb?: EffectsKit }).tsvb;
