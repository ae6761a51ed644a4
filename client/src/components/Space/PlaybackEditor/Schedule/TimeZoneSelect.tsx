/*
 * Offers the time zones of the shared `timeZonesStore` in a searchable select and reports the id
 * of the chosen one. It does not load them itself; `PlaybackSchedule` asks for the list.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { timeZonesStore } from '#modules/TimeZones/TimeZonesStore.ts';
import { Select } from '#ui-kit/components/Select.tsx';

interface TimeZoneSelectProps {
  timezone: string;
  onChange(timezone: string): void;
}

export const TimeZoneSelect = observer(({ timezone, onChange }: TimeZoneSelectProps) => {
  const { t } = useTranslation();
  // Undefined until there is a list. The selected value is then null, as it is for an id that the
  // list lacks.
  const options = timeZonesStore.timeZonesList?.map(({ id, titleWithOffset }) => ({
    value: id,
    label: titleWithOffset,
  }));
  return (
    <Select
      id="timezone"
      label={t('common.timeZone')}
      required
      isSearchable
      keepSpaceForError={false}
      isLoading={timeZonesStore.isBusy}
      options={options}
      value={options?.find(({ value }) => value === timezone) ?? null}
      onChange={({ value }) => onChange(value)}
    />
  );
});
