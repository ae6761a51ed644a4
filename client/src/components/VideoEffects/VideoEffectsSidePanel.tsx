/*
 * Shows the picture, the transform buttons, the form and the footer one under another in a panel.
 * As in the dialog, the form's methods go down through the context and the apply button finds the
 * form by its id. The preview gets no instruction about unmounting, so by default it stops
 * together with the panel.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { ApplyEffectsButton, ResetEffectsButton } from './EffectsButtons.tsx';
import { EffectsCameraPreview } from './EffectsCameraPreview.tsx';
import { EffectsFormContext } from './useEffectField.ts';
import { useVideoEffectsForm } from './useVideoEffectsForm.ts';
import styles from './VideoEffects.module.css';
import { VideoEffectsForm } from './VideoEffectsForm.tsx';
import { VideoTransformControls } from './VideoTransformControls.tsx';

/** The effects beside the call. */
export const VideoEffectsSidePanel = observer(() => {
  const { uiStore } = useStores();
  const { methods, models, isSomeEffectsEnabled, isSubmitDisabled, resetAllEffects } = useVideoEffectsForm();
  // Nothing happens on mounting. The returned cleanup withdraws the intent to open the panel when
  // it goes away, so that the intent does not outlive it.
  useEffect(() => () => uiStore.setIntentToOpenEffectsPanel(false), [uiStore]);

  return (
    <EffectsFormContext value={methods}>
      <div className={styles.panelPicture}>
        <EffectsCameraPreview className={styles.panelFrame} />
        <VideoTransformControls buttonsSize="small" />
      </div>
      <div className={`${styles.list} ${styles.panelList}`}>
        <VideoEffectsForm {...models} />
      </div>
      <div className={styles.panelFooter}>
        {isSomeEffectsEnabled && models.isReady && (
          <ResetEffectsButton size="small" fullWidth onClick={resetAllEffects} />
        )}
        <ApplyEffectsButton size="small" fullWidth data-stats="ui_effects_settings_apply" disabled={isSubmitDisabled} />
      </div>
    </EffectsFormContext>
  );
});
