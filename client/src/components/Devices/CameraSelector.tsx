/*
 * Joins the state of the video devices from useDeviceSelector to the common DeviceSelect, under a
 * fixed id and label that the caller's props cannot replace.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { DeviceSelect, type DeviceSelectorProps } from './DeviceSelect.tsx';
import { useDeviceSelector } from './useDeviceSelector.ts';

export const CameraSelector = observer((props: DeviceSelectorProps) => {
  const { t } = useTranslation();
  const selector = useDeviceSelector('video');
  return <DeviceSelect {...props} id="camera" label={t('common.camera')} selector={selector} />;
});
