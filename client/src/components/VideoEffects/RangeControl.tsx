/*
 * Joins the switch of an effect with a slider for its strength. Both work on the same field of the
 * effects form, so the slider is on the screen only while the effect is on. EffectSlider takes a
 * path of its own and can be used apart from the switch.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { Slider } from '#ui-kit/components/Slider.tsx';
import { useEffectField } from './useEffectField.ts';
import { VideoEffectSwitch } from './VideoEffectSwitch.tsx';

interface RangeControlProps {
  id: string;
  /**
   * The name also forms the translation keys: "blur" gives "admin.videoEffects.blur" for the title
   * and "admin.videoEffects.blurLabel" for the slider.
   */
  fieldName: 'blur' | 'sharpness' | 'beautification' | 'colorCorrector' | 'lowLightEffect' | 'smartZoom';
  max?: number;
  'data-stats'?: StatsId;
}

/** An effect that has a strength and nothing else. */
export const RangeControl = observer(({ id, fieldName, max = 1, ...switchProps }: RangeControlProps) => {
  const { t } = useTranslation();
  return (
    <VideoEffectSwitch {...switchProps} id={id} title={t(`admin.videoEffects.${fieldName}`)} fieldName={[fieldName]}>
      <EffectSlider id={`${id}-range`} label={t(`admin.videoEffects.${fieldName}Label`)} path={fieldName} max={max} />
    </VideoEffectSwitch>
  );
});

interface EffectSliderProps {
  id: string;
  label: string;
  path: string;
  max?: number;
}

export const EffectSlider = observer(({ id, label, path, max = 1 }: EffectSliderProps) => {
  // A field without a value is drawn at 0.
  const { actualValue = 0, setActualValue } = useEffectField<number>(path);
  return (
    <Slider
      id={id}
      label={label}
      min={0}
      max={max}
      step={0.01}
      value={actualValue}
      onChange={({ target }) => setActualValue(target.valueAsNumber)}
    />
  );
});
