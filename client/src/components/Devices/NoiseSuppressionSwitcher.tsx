/*
 * Draws the toggle for noise suppression, with its state kept in the effects SDK, so that each
 * place that shows it agrees.
 */
import { observer } from 'mobx-react-lite';
import type { ComponentProps } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Toggle } from '#ui-kit/components/Toggle.tsx';

/** Nothing where noise can't be suppressed. */
export const NoiseSuppressionSwitcher = observer((toggleProps: ComponentProps<typeof Toggle>) => {
  const { t } = useTranslation();
  const { participantStore, roomStore } = useStores();
  const { effectsSDK } = roomStore;
  const { isDenosierEnabled, isDenoiserInitializing } = effectsSDK;
  // Stands below the hooks, whose order must not change between renders.
  if (!participantStore.isNoiseSuppressionAvailable) return null;

  // The caller's props come last and so win over the ones set here, as with the label's position
  // in the microphone menu.
  return (
    <Toggle
      id="toggle-noise-suppression"
      data-stats="ui_room_devices_noise_suppression"
      label={t('deviceSettings.noiseSuppression')}
      checked={isDenosierEnabled}
      disabled={isDenoiserInitializing || participantStore.isEnableVideoLock}
      onChange={() => effectsSDK.setDenoiserState(!isDenosierEnabled)}
      {...toggleProps}
    />
  );
});
