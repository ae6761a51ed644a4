/*
 * Offers a plain colour as the background: a picker for a new one, then the colours picked
 * earlier, then the presets. The choice goes into the effects form, while the list of picked
 * colours lives in the user's settings. A colour and a file are held in two separate fields, and
 * choosing a colour empties the one for the file.
 */
import Plus from 'lucide-react/icons/plus';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { backgroundPresetColors, parseHexColor } from '#modules/Effects/effectsAssets.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { ColorPicker } from '#ui-kit/components/ColorPicker.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { useEffectField } from '../useEffectField.ts';
import styles from './pickers.module.css';

export const BackgroundColorPicker = observer(() => {
  const { t } = useTranslation();
  const { userSettings } = useStores().participantStore;
  const background = useEffectField<string>('background');
  const color = useEffectField<number>('backgroundColor');
  const picked = userSettings.backgroundBlurColors ?? [];

  // The swatches keep a colour as text, which also serves as their CSS, but the form holds a
  // number. That is why the text is parsed here and again for aria-pressed, where both sides must
  // be numbers.
  const choose = (text: string) => {
    background.reset();
    color.setValue(parseHexColor(text));
  };
  const takeNew = (text: string, resetPicker: () => void) => {
    resetPicker();
    // The newest comes first: with A and B in the list, picking C gives C, A, B. This is kept at
    // once, so the swatch remains even if the form is not sent.
    userSettings.setBackgroundBlurColors([text, ...picked]);
    choose(text);
  };

  const heading = t('admin.videoEffects.pickColor');
  return (
    <div className={styles.picker}>
      <FigmaTypography size="label-text-medium">{heading}</FigmaTypography>
      <div className={styles.swatches}>
        <ColorPicker aria-label={heading} icon={<Icon of={Plus} size={20} />} onSelect={takeNew} />
        {[...picked, ...backgroundPresetColors].map((text, index) => (
          <button
            // The same colour may have been picked twice.
            key={`${text}-${index}`}
            type="button"
            className={styles.swatch}
            style={{ background: text }}
            aria-label={text}
            aria-pressed={parseHexColor(text) === color.storedValue}
            onClick={() => choose(text)}
          />
        ))}
      </div>
    </div>
  );
});
