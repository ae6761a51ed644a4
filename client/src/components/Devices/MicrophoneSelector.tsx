import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { DeviceSelect, type DeviceSelectorProps } from './DeviceSelect.tsx';
import { MicrophoneLevel } from './MicrophoneLevel.tsx';
import { NoiseSuppressionSwitcher } from './NoiseSuppressionSwitcher.tsx';
import { useDeviceSelector } from './useDeviceSelector.ts';

/** With the level of the microphone, so that one hears with one's eyes whether it is the right one. */
export const MicrophoneSelector = observer((props: DeviceSelectorProps) => {
  const { t } = useTranslation();
  const selector = useDeviceSelector('audio');
  return (
    <>
      <DeviceSelect {...props} id="microphone" label={t('common.microphone')} selector={selector} />
      <NoiseSuppressionSwitcher />
      {(!selector.isDevicesLoaded || selector.devicesList.length > 0) && <MicrophoneLevel />}
    </>
  );
});
