/*
 * Holds the values the video effects begin with and narrows a settings record down to the effects
 * that count as set, by the test of isEffectSet.
 */
import { isEffectSet, type VideoEffectsSettings } from '#media-client/effectsKit.ts';

export type { FacePlace, VideoEffectsSettings } from '#media-client/effectsKit.ts';

/** Where every section starts that was never switched on. */
export const defaultStoredEffects: Readonly<VideoEffectsSettings> = Object.freeze({
  blur: 1,
  sharpness: 0.5,
  beautification: 0.5,
  background: '',
  backgroundColor: 0,
  layout: 'left-bottom',
  colorCorrector: 0.5,
  lowLightEffect: 0.5,
  smartZoom: 0.5,
  colorFilter: { url: '/esdk/filters/cs_1.cube', power: 0.5 },
  lowerThird: {
    type: 'lowerthird_1',
    options: { color: { primary: '#980000' }, text: { title: 'Title', subtitle: 'Subtitle' } },
  },
});

/** The effects that are on. */
export function pickSetEffects(effects: VideoEffectsSettings): VideoEffectsSettings {
  // Whatever isEffectSet refuses loses its key altogether, and the result is a new record, so the
  // one passed in stays as it was.
  return Object.fromEntries(Object.entries(effects).filter(([, effect]) => isEffectSet(effect)));
}
