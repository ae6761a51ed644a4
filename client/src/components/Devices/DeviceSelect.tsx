/*
 * Draws a select for devices of one kind from the state that useDeviceSelector gives, and sends a
 * new choice back through changeDevice. It keeps nothing itself, so the value shown is whatever
 * the selector says is current.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { Select } from '#ui-kit/components/Select.tsx';
import type { useDeviceSelector } from './useDeviceSelector.ts';

export interface DeviceSelectorProps {
  /** The line of the error text stays where it is when there is none. */
  keepSpaceForError?: boolean;
}

interface DeviceSelectProps extends DeviceSelectorProps {
  id: string;
  label: string;
  /**
   * Taken from the hook's return type, so the two cannot drift apart.
   */
  selector: ReturnType<typeof useDeviceSelector>;
}

/** The choice among devices of one kind. */
export const DeviceSelect = ({ selector, ...selectProps }: DeviceSelectProps) => {
  const { t } = useTranslation();
  // Busy and locked both show as loading, and a current id that is not in the list shows as no
  // choice.
  const { devicesList, currentDeviceId, isDevicesLoaded, isBusy, isLocked } = selector;
  // An empty list counts only after loading, so the text about no device does not flash up before
  // that.
  const isEmpty = isDevicesLoaded && !devicesList.length;
  return (
    <Select
      {...selectProps}
      data-stats={selector.statsName}
      options={devicesList}
      value={devicesList.find(({ value }) => value === currentDeviceId) ?? null}
      onChange={({ value }) => void selector.changeDevice(value)}
      isDisabled={selector.isDisabled}
      isLoading={!isDevicesLoaded || isBusy || isLocked}
      {...(isEmpty && { placeholder: t('errors.noAvailableDevice') })}
      errorText={selector.deviceError ? t('deviceSettings.deviceSelectError') : undefined}
    />
  );
};
