import { useEffect, useEffectEvent, useState } from 'react';
import { isAnyEffectSet } from '#media-client/effectsKit.ts';
import { EffectsForm } from '#modules/Effects/EffectsForm.ts';
import { pickSetEffects } from '#modules/Effects/videoEffects.ts';
import { useStores } from '#modules/Root/StoresContext.ts';

/** The choice of effects on a screen, which the preview follows. For components that observe. */
export function useVideoEffectsForm() {
  const { participantStore } = useStores();
  const { cameraPreviewTrack: preview } = participantStore;
  const [methods] = useState(() => new EffectsForm(participantStore.userSettings));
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
    isSomeEffectsEnabled: methods.isSomeEffectsEnabled,
    // Until the camera shows its picture there is no form to send.
    isSubmitDisabled: !methods.isDirty || !preview,
    resetAllEffects: () => methods.reset(),
  };
}
