import { useEffect, useEffectEvent, useState } from 'react';
import { isAnyEffectSet } from '#media-client/effectsKit.ts';
import { EffectsForm } from '#modules/Effects/EffectsForm.ts';
import { pickSetEffects } from '#modules/Effects/videoEffects.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { useEffectsModelsLoading } from './useEffectsModelsLoading.ts';

/** The choice of effects on a screen, which the preview follows. For components that observe. */
export function useVideoEffectsForm() {
  const { participantStore } = useStores();
  const { cameraPreviewTrack: preview } = participantStore;
  const [methods] = useState(() => new EffectsForm(participantStore.userSettings));
  const models = useEffectsModelsLoading();
  const { actualEffects } = methods;

  useEffect(() => {
    if (preview && !preview.isEffectsProcessing) void preview.enableEffects();
  }, [preview]);

  useEffect(() => {
    if (isAnyEffectSet(actualEffects)) void preview?.applyEffects(pickSetEffects(actualEffects));
    else void preview?.resetEffects();
  }, [preview, actualEffects]);

  // What was not applied is gone with the screen.
  const restore = useEffectEvent(() => {
    void participantStore.cameraPreviewTrack?.applyEffects(participantStore.userSettings.effects ?? {});
  });
  useEffect(() => () => restore(), []);

  return {
    methods,
    models,
    isSomeEffectsEnabled: methods.isSomeEffectsEnabled,
    // There is no form to send until the camera shows its picture and the effects are there.
    isSubmitDisabled: !methods.isDirty || !preview || !models.isReady,
    resetAllEffects: () => methods.reset(),
  };
}
