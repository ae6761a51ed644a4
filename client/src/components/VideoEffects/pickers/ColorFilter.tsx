/*
 * Ties a choice of colour filter and its strength to two fields of the effects form. The strength
 * is read from the actual values and unlocks the tiles, while the marked tile is the one whose
 * address equals the stored value. A click on a tile writes its address to both.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { getColorFilters } from '#modules/Effects/effectsAssets.ts';
import { EffectSlider } from '../RangeControl.tsx';
import { useEffectField } from '../useEffectField.ts';
import { VideoEffectSwitch } from '../VideoEffectSwitch.tsx';
import styles from './pickers.module.css';
import { PictureTile } from './PictureTile.tsx';
import { useStaticFilesBaseUrl } from './useStaticFilesBaseUrl.ts';

export const ColorFilter = observer(() => {
  const { t } = useTranslation();
  // Undefined and 0 both count as off: the tiles are then faint and inert, so they take neither
  // clicks nor focus.
  const { actualValue: power } = useEffectField<number>('colorFilter.power');
  const { storedValue, setValue } = useEffectField<string>('colorFilter.url');
  const baseUrl = useStaticFilesBaseUrl();
  // The address of the files is not known yet. This return must stay below the hooks, since React
  // needs the same ones on each render.
  if (baseUrl === null) return null;

  const title = t('admin.videoEffects.colorFilter');
  return (
    <VideoEffectSwitch title={title} fieldName={['colorFilter.power', 'colorFilter.url']}>
      <EffectSlider
        id="color-filter-power-range"
        label={t('admin.videoEffects.colorFilterLabel')}
        path="colorFilter.power"
      />
      <div className={`${styles.tiles} ${power ? '' : styles.faint}`} inert={!power}>
        {getColorFilters(baseUrl).map(({ url, thumbnail }, index) => (
          <PictureTile
            key={url}
            label={`${title} ${index + 1}`}
            picture={thumbnail}
            isCurrent={url === storedValue}
            onClick={() => setValue(url)}
          />
        ))}
      </div>
    </VideoEffectSwitch>
  );
});
