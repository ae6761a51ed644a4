import { isEffectSet } from '#media-client/effectsKit.ts';

/** What changes the own picture. A field without a value means that its effect is off. */
export interface VideoEffectsSettings {
  /** 0 to 2; the other strengths go from 0 to 1. */
  blur?: number;
  sharpness?: number;
  beautification?: number;
  /** Address of a picture or a video. */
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

export type FacePlace = 'left-bottom' | 'center' | 'right-bottom';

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
  return Object.fromEntries(Object.entries(effects).filter(([, effect]) => isEffectSet(effect)));
}
