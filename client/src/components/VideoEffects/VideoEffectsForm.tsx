/*
 * Draws the sections of the effects and, on submit, carries the choice to the user's settings, the
 * preview and the camera. Without a preview track it draws nothing, and until the effects are
 * loaded a progress bar takes the place of the form. Sending goes in a fixed order: wait for the
 * upload, keep the settings, apply to the tracks, close the dialog or the panel.
 */
import { observer } from 'mobx-react-lite';
import type { ComponentPropsWithoutRef, FormEvent } from 'react';
import { useLocalFeatureToggle } from '#hooks/useLocalFeatureToggle.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { LocalFeatureToggles } from '#shared/ui.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { LinearProgress } from '#ui-kit/components/LinearProgress.tsx';
import { BackgroundPicker } from './pickers/BackgroundPicker.tsx';
import { ColorFilter } from './pickers/ColorFilter.tsx';
import { FacePosition } from './pickers/FacePosition.tsx';
import { LowerThird } from './pickers/LowerThird.tsx';
import { RangeControl } from './RangeControl.tsx';
import { useEffectsForm } from './useEffectField.ts';
import styles from './VideoEffectsForm.module.css';

interface VideoEffectsFormProps extends ComponentPropsWithoutRef<'form'> {
  isReady: boolean;
  /** Of what the effects need to load, in percent. */
  progress: number;
}

/** Every effect with its switch. Sending the form shows the choice to the others and keeps it for the next time. */
export const VideoEffectsForm = observer(({ isReady, progress, ...formProps }: VideoEffectsFormProps) => {
  const { t } = useTranslation();
  const { participantStore, uiStore } = useStores();
  const { cameraPreviewTrack, cameraTrack, userSettings } = participantStore;
  const form = useEffectsForm();
  const hasLowerThird = useLocalFeatureToggle(LocalFeatureToggles.ShowNRVideoEffects);
  // The early returns stay below the hooks, because React needs the same hooks to run on each
  // render.
  if (!cameraPreviewTrack) return null;

  if (!isReady) {
    return (
      <div className={styles.loading}>
        <FigmaTypography size="main-text-medium">{t('admin.videoEffects.loadingVideoEffectsEngine')}</FigmaTypography>
        <LinearProgress value={progress} />
      </div>
    );
  }

  const apply = async (event: FormEvent) => {
    event.preventDefault();
    // A file may still be uploading when the form is sent. The effects are read only after it, so
    // that they include what the upload has set; if it fails, neither the settings nor the tracks
    // are touched.
    await form.upload;
    const { actualEffects, storedEffects } = form;
    // The spread hands over a new object, so a field replaced in the form later does not change
    // the one given here. Nested objects are still shared.
    userSettings.setEffects({ ...actualEffects });
    userSettings.setStoredEffects({ ...storedEffects });
    // The preview is not waited for, but the camera is: a camera that is on and refuses the
    // effects throws, and the dialog stays open. Without a camera track closing follows at once.
    void cameraPreviewTrack.applyEffects(actualEffects);
    await cameraTrack?.applyEffects(actualEffects).catch((error: unknown) => {
      // A camera that is off may refuse them, and gets them when it goes on.
      if (!cameraTrack.isPaused) throw error;
    });
    // The same form serves the dialog and the side panel. The panel has only a toggle, so its
    // visibility is checked first; otherwise this would open a closed one.
    if (uiStore.isVideoEffectsDialogOpen) uiStore.setIsVideoEffectsDialogOpen(false);
    else if (uiStore.isEffectsPanelVisible) uiStore.toggleEffectsPanel();
  };

  // The id is what the apply button refers to. Blur alone is given a maximum of 2; the other
  // ranges end at the default of 1.
  return (
    <form {...formProps} id="video-effects-form" className={styles.form} onSubmit={(event) => void apply(event)}>
      <RangeControl id="blur" data-stats="ui_effects_enable_blur" fieldName="blur" max={2} />
      <RangeControl id="sharpness" fieldName="sharpness" />
      <RangeControl id="beautification" fieldName="beautification" />
      <BackgroundPicker />
      <FacePosition />
      <RangeControl id="color-corrector" fieldName="colorCorrector" />
      <RangeControl id="low-light" fieldName="lowLightEffect" />
      <RangeControl id="smart-zoom" fieldName="smartZoom" />
      <ColorFilter />
      {hasLowerThird && <LowerThird />}
    </form>
  );
});
