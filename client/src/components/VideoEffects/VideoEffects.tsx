/*
 * Lays out the choice of effects: the camera picture, the buttons that turn it, the form and a
 * footer to reset or apply. The form's methods are made here and passed down through the context,
 * so that every switch, slider and picker below edits the same form. The apply button stands
 * outside the form element and reaches it by its id.
 */
import Info from 'lucide-react/icons/info';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { ApplyEffectsButton, ResetEffectsButton } from './EffectsButtons.tsx';
import { EffectsCameraPreview } from './EffectsCameraPreview.tsx';

import { EffectsFormContext } from './useEffectField.ts';
import { useVideoEffectsForm } from './useVideoEffectsForm.ts';
import styles from './VideoEffects.module.css';
import { VideoEffectsForm } from './VideoEffectsForm.tsx';
import { VideoTransformControls } from './VideoTransformControls.tsx';

/**
 * Whether the preview belongs to this component is settled at the first render and then kept in
 * state. The preview started below may itself fill cameraPreviewTrack, and asking again later
 * would take it for the one of the screen behind.
 */
export const VideoEffects = observer(({ applyEffectsStatsId }: { applyEffectsStatsId: StatsId }) => {
  const { t } = useTranslation();
  const { participantStore, uiStore } = useStores();
  // Moves the transform buttons: on a wide screen they stand under the picture beside the hint, on
  // a narrow one above the list and without the hint.
  const isNarrow = useMediaQuery(MediaQuery.WIDTH_960);
  // The screen behind the dialog may be showing the camera.
  const [isOwnPreview] = useState(() => !participantStore.cameraPreviewTrack);
  // The models are spread into the form, which shows its progress bar until isReady; the reset
  // button waits for the same flag.
  const { methods, models, isSomeEffectsEnabled, isSubmitDisabled, resetAllEffects } = useVideoEffectsForm();

  // Held upright, a phone has the apply button across the whole footer and no reset button.
  const isUprightPhone = isMobileDevice && !uiStore.isLandscape;
  const size = isMobileDevice ? 'small' : 'large';
  return (
    <EffectsFormContext value={methods}>
      <div className={styles.columns}>
        <div className={styles.picture}>
          <EffectsCameraPreview stopCameraPreviewOnUnmount={isOwnPreview} className={styles.frame} />
          {!isNarrow && (
            <div className={styles.underPicture}>
              <Icon of={Info} size={20} />
              <FigmaTypography size="label-text-medium" className={styles.hint}>
                {t('admin.videoEffects.applyHint')}
              </FigmaTypography>
              <VideoTransformControls />
            </div>
          )}
        </div>
        <div className={styles.choices}>
          {isNarrow && <VideoTransformControls buttonsSize={size} />}
          <div className={styles.list}>
            <VideoEffectsForm {...models} />
          </div>
        </div>
      </div>
      <div className={styles.footer}>
        {isSomeEffectsEnabled && models.isReady && !isUprightPhone && (
          <ResetEffectsButton size={size} onClick={resetAllEffects} />
        )}
        <ApplyEffectsButton
          size={size}
          data-stats={applyEffectsStatsId}
          data-goal="visual_effects_callsettings"
          fullWidth={isUprightPhone}
          disabled={isSubmitDisabled}
        />
      </div>
    </EffectsFormContext>
  );
});
