/*
 * Shows the column in which a record is looked for: the search, a range of days, a checkbox for
 * published records and the list. The choices are not kept here; they go up through the callbacks
 * and come back as props. The records are read from the RoomRecordsStore by the observers, and a
 * loader replaces the list while rooms are loading. The list ends in a row that asks the store for
 * the next page as soon as it is mounted, until the store reports that all are fetched.
 */
import dayjs from 'dayjs';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RecordsQuery, RoomRecord, RoomRecordsStore } from '#modules/Record/RoomRecordsStore.ts';
import { formatDate } from '#shared/dates.ts';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { VirtualList } from '#ui-kit/components/VirtualList.tsx';
import { CalendarButton } from './CalendarButton.tsx';
import styles from './LeftPanel.module.css';
import { RecordListItem } from './RecordListItem.tsx';
import { SearchPanel } from './SearchPanel.tsx';

export interface DateRange {
  dateFrom: Date;
  dateTo: Date;
}

interface LeftPanelProps {
  cloudRecords: RoomRecordsStore;
  /**
   * Sent along with each request for a further page, so that it continues the same search; the
   * list adds the offset itself.
   */
  filters: Omit<RecordsQuery, 'recordId'>;
  selectedRecord?: RoomRecord;
  /**
   * Decides on both the checkbox above the list and the badges in its rows.
   */
  withPublishing: boolean;
  withRoomSelector?: boolean;
  disableControls: boolean;
  dateToLoad?: DateRange;
  onlyPublished: boolean;
  setDateToLoad(dates?: DateRange): void;
  setSearchText(text: string): void;
  setOnlyPublished(isSet: boolean): void;
  /**
   * Called without an id it clears the selection.
   */
  select(recordId?: string): void;
}

/** Finds a record. */
export const LeftPanel = observer((props: LeftPanelProps) => {
  const { cloudRecords, disableControls, dateToLoad, withPublishing, select } = props;
  const { t } = useTranslation();

  const chooseRoom = (alias: string) => {
    // The selected record belongs to the room shown so far, so it is let go before another room is
    // fetched. Choosing the same room again fetches it anew but keeps the selection.
    if (alias !== cloudRecords.room?.alias) select(undefined);
    void cloudRecords.fetchRoomByAlias(alias);
  };
  return (
    <section className={styles.panel}>
      <SearchPanel
        text={cloudRecords.room?.name}
        room={cloudRecords.room}
        withRoomSelector={props.withRoomSelector}
        disableControls={disableControls}
        setSearchText={props.setSearchText}
        onRoomSelect={chooseRoom}
      >
        <CalendarButton disabled={disableControls} dates={dateToLoad} setDates={props.setDateToLoad} />
      </SearchPanel>
      {dateToLoad && (
        <div className={styles.dates}>
          <FigmaTypography size="label-text-medium">{describeDates(dateToLoad)}</FigmaTypography>
          <IconButton
            id="close-dates"
            size="tiny"
            subVariant="clear"
            icon={<Icon of={X} size={16} />}
            aria-label={t('common.clear')}
            onClick={() => props.setDateToLoad(undefined)}
          />
        </div>
      )}
      {withPublishing && !disableControls && (
        <Checkbox
          id="only-published"
          label={t('records.onlyPublished')}
          checked={props.onlyPublished}
          onChange={({ target }) => props.setOnlyPublished(target.checked)}
        />
      )}
      <div className={styles.list}>{cloudRecords.isLoadingRooms ? <Loader centered /> : <RecordList {...props} />}</div>
    </section>
  );
});

/**
 * Turns the loaded records into rows of fixed height for VirtualList. Null or undefined records
 * draw nothing, while an empty list still gets the row that asks for more, unless all are fetched.
 */
const RecordList = observer(({ cloudRecords, filters, selectedRecord, withPublishing, select }: LeftPanelProps) => {
  const { records, isAllRecordsFetched } = cloudRecords;
  if (!records) return null;

  // A row is selected by identity, not by id: selectedRecord must be the very object that stands
  // in items.
  const rows = records.items.map((record) => ({
    key: record.id,
    height: 72,
    content: (
      <RecordListItem
        record={record}
        isSelected={record === selectedRecord}
        withPublishing={withPublishing}
        onClick={() => select(record.id)}
      />
    ),
  }));
  // The next page begins after the loaded ones: with 40 records the last row has the key more-40
  // and asks with offset 40, and with 80 it is a new row with the key more-80. An empty list gives
  // undefined instead of 0.
  const offset = records.items.length || undefined;
  const more = {
    // Another one for every page: it asks for the next when it comes into sight.
    key: `more-${offset}`,
    height: 40,
    content: <MoreRecords first={records.items[0]} load={() => void cloudRecords.fetchMore({ ...filters, offset })} />,
  };
  return <VirtualList rows={isAllRecordsFetched ? rows : [...rows, more]} />;
});

/** Asks again when the list begins anew, with a fresh `first` record: the page that was on its way is dropped then. */
const MoreRecords = ({ first, load }: { first?: RoomRecord; load(): void }) => {
  const { t } = useTranslation();
  // load is a new function on every drawing of the list. As an effect event it is called in its
  // latest form, with the current filters and offset, without making the effect run again. The
  // effect depends on first alone, which covers a new list of equal length, where the key of the
  // row stays the same.
  const loadNow = useEffectEvent(load);
  // oxlint-disable-next-line react/exhaustive-effect-dependencies -- again for every new list
  useEffect(() => loadNow(), [first]);
  return (
    <FigmaTypography center color="var(--zk-secondaryBase)">
      {t('common.loading')}
    </FigmaTypography>
  );
};

/**
 * A range within one calendar day is written as a single date, whatever its hours; a longer one as
 * two dates with a dash between them.
 */
function describeDates({ dateFrom, dateTo }: DateRange): string {
  const isOneDay = dayjs(dateFrom).isSame(dateTo, 'day');
  return (isOneDay ? [dateFrom] : [dateFrom, dateTo]).map(formatDate).join('\u00A0\u00A0—\u00A0\u00A0');
}
