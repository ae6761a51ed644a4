/*
 * Offers three places as buttons for the `layout` field; a click writes the actual and the stored
 * value, and the pressed button is the one that equals the stored value.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import type { FacePlace } from '#modules/Effects/videoEffects.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { useEffectField } from '../useEffectField.ts';
import { VideoEffectSwitch } from '../VideoEffectSwitch.tsx';
import styles from './pickers.module.css';

/**
 * Each place is at once the value in the form, the React key and the name of a class in the
 * stylesheet, so a new one needs a class too. `as const` keeps the strings as literal types, which
 * `setValue` needs for a `FacePlace`.
 */
const facePositionOptions = [
  { place: 'left-bottom', text: 'admin.videoEffects.faceLeft' },
  { place: 'center', text: 'admin.videoEffects.faceCenter' },
  { place: 'right-bottom', text: 'admin.videoEffects.faceRight' },
] as const;

/** Where the person stands before the background. */
export const FacePosition = observer(() => {
  const { t } = useTranslation();
  const { storedValue, setValue } = useEffectField<FacePlace>('layout');
  return (
    <VideoEffectSwitch title={t('admin.videoEffects.layout')} fieldName={['layout']}>
      <div className={styles.places}>
        {facePositionOptions.map(({ place, text }) => (
          <label key={place} className={styles.place}>
            <button
              type="button"
              className={`${styles.stage} ${styles[place]}`}
              aria-label={t(text)}
              aria-pressed={place === storedValue}
              onClick={() => setValue(place)}
            />
            <FigmaTypography size="label-text-medium">{t(text)}</FigmaTypography>
          </label>
        ))}
      </div>
    </VideoEffectSwitch>
  );
});
