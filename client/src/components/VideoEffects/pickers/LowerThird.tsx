/*
 * Edits the texts, design and colour of a name plate, each bound to its own path below
 * `lowerThird` in the effects form. The two texts and the colour show and change the actual values
 * only, while the design is written to the stored values too. The plate as a whole is dropped from
 * the actual values when the switch goes off, or on mounting if it has no title.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { backgroundPresetColors } from '#modules/Effects/effectsAssets.ts';
import type { VideoEffectsSettings } from '#modules/Effects/videoEffects.ts';
import { Input } from '#ui-kit/components/Input.tsx';
import { SelectInput } from '#ui-kit/components/SelectInput.tsx';
import { useEffectField } from '../useEffectField.ts';
import { VideoEffectSwitch } from '../VideoEffectSwitch.tsx';
import styles from './pickers.module.css';

/**
 * The switch gets every path listed here as its fields, so a new entry also comes under the
 * switch.
 */
const paths = {
  title: 'lowerThird.options.text.title',
  subtitle: 'lowerThird.options.text.subtitle',
  type: 'lowerThird.type',
  color: 'lowerThird.options.color.primary',
};
const MAX_TEXT_LENGTH = 60;
/**
 * Each colour is also the React key of its option, so the presets must not repeat one of those
 * written here. A colour input takes the form `#rrggbb`.
 */
const suggestedColors = ['#f1f1f4', '#d4d5de', ...backgroundPresetColors, '#1d1d2c'];

/** A name plate in the lower part of the picture. */
export const LowerThird = observer(() => {
  const { t } = useTranslation();
  // The parent of all the paths above. Setting it to undefined removes the plate in one step
  // instead of field by field.
  const whole = useEffectField<VideoEffectsSettings['lowerThird']>('lowerThird');
  const title = useEffectField<string>(paths.title);
  const subtitle = useEffectField<string>(paths.subtitle);
  const type = useEffectField<string>(paths.type);
  const color = useEffectField<string>(paths.color);

  // A plate without a title is none.
  const clean = useEffectEvent(() => {
    // Only the actual value goes, the stored one stays. A plate that has just a type, say
    // `lowerthird_2`, is removed here.
    if (whole.actualValue && title.actualValue === undefined) whole.setActualValue(undefined);
  });
  // Runs on mounting and not while somebody types. The effect event lets it read the current
  // values without naming them as dependencies.
  useEffect(() => clean(), []);

  const name = t('admin.videoEffects.lowerThird');
  // The number 3 gives the value `lowerthird_3`, which goes into the form, and a label that ends
  // in `-3` after the translated name. A stored type outside of these five leaves the select
  // empty.
  const types = [1, 2, 3, 4, 5].map((number) => ({ value: `lowerthird_${number}`, label: `${name}-${number}` }));
  return (
    <VideoEffectSwitch
      title={name}
      fieldName={Object.values(paths)}
      onChange={(isOn) => !isOn && whole.setActualValue(undefined)}
    >
      <Input
        id="lower-third-title"
        label={t('admin.videoEffects.lowerThirdTitle')}
        maxLength={MAX_TEXT_LENGTH}
        fullWidth
        {...title.register()}
      />
      <Input
        id="lower-third-subtitle"
        label={t('admin.videoEffects.lowerThirdSubtitle')}
        maxLength={MAX_TEXT_LENGTH}
        fullWidth
        {...subtitle.register()}
      />
      <div className={styles.field}>
        <label htmlFor="lower-third-type">{t('admin.videoEffects.lowerThirdType')}</label>
        <SelectInput
          id="lower-third-type"
          options={types}
          value={types.find(({ value }) => value === type.storedValue) ?? null}
          onChange={({ value }) => type.setValue(value)}
        />
      </div>
      <Input
        id="lower-third-color"
        type="color"
        list="lower-third-colors"
        label={t('admin.videoEffects.lowerThirdColor')}
        fullWidth
        {...color.register()}
      />
      <datalist id="lower-third-colors">
        {suggestedColors.map((suggested) => (
          <option key={suggested}>{suggested}</option>
        ))}
      </datalist>
    </VideoEffectSwitch>
  );
});
