import { observer } from 'mobx-react-lite';
import type { ComponentProps } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';

/** Nothing where noise can't be suppressed. */
export const NoiseSuppressionSwitcher = observer((toggleProps: ComponentProps<typeof Toggle>) => {
  const { t } = useTranslation();
  const { participantStore, roomStore } = useStores();
  const { effectsSDK } = roomStore;
  const { isDenosierEnabled, isDenoiserInitializing } = effectsSDK;
  if (!participantStore.isNoiseSuppressionAvailable) return null;

  const toggle = async () => {
    effectsSDK.setDenoiserInitializing(true);
    try {
      effectsSDK.setDenoiserState(!isDenosierEnabled);
      if (isDenosierEnabled) await participantStore.disableMicNoiseSuppression();
      else await participantStore.enableMicNoiseSuppression();
    } catch {
      showErrorToast(t('room.microphone.noiseSuppressionError'), { toastId: 'audio-effects-error' });
    } finally {
      effectsSDK.setDenoiserInitializing(false);
    }
  };

  return (
    <Toggle
      id="toggle-noise-suppression"
      data-stats="ui_room_devices_noise_suppression"
      label={t('deviceSettings.noiseSuppression')}
      checked={isDenosierEnabled}
      disabled={isDenoiserInitializing || participantStore.isEnableVideoLock}
      onChange={() => void toggle()}
      {...toggleProps}
    />
  );
});
