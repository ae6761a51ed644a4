/*
 * Writes the date of a record and its time range, which ends at stoppedAt, or at finishedAt when
 * stoppedAt is null or undefined.
 */
import type { ReactNode } from 'react';
import type { RoomRecord } from '#modules/Record/RoomRecordsStore.ts';
import { formatDate, formatTimeRange } from '#shared/dates.ts';

interface RecordDateFormatterProps {
  record: RoomRecord;
  /**
   * May be any node, for places where the bar between date and time does not suit.
   */
  separator?: ReactNode;
}

/** When the record was made; nothing for one that never began. */
export const RecordDateFormatter = ({
  record: { startedAt, stoppedAt, finishedAt },
  separator = '\u00A0\u00A0|\u00A0\u00A0',
}: RecordDateFormatterProps) =>
  startedAt && (
    <>
      {formatDate(startedAt)}
      {separator}
      {formatTimeRange(startedAt, stoppedAt ?? finishedAt)}
    </>
  );
