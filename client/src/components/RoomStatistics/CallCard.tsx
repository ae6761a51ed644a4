/*
 * Draws the card of one finished call, with its date, its times and the number of people, a link
 * to its pulse page and a button that fetches its report. The card only reads the call, while
 * `useReport` keeps the download state and does the request, the error toast, the tracking and the
 * saving. The button is disabled during a download, so one card asks for one report at a time.
 */
import Activity from 'lucide-react/icons/activity';
import { useState } from 'react';
import { Link } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { formatDate, formatTime } from '#shared/dates.ts';
import { getWordEnding } from '#shared/language.ts';
import { saveFile } from '#shared/page.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { DataCard } from '../DataList/DataCard.tsx';
import type { FinishedCall } from './RoomStatistics.tsx';
import styles from './RoomStatistics.module.css';

export const CallCard = ({ room, call }: { room: RoomInfo; call: FinishedCall }) => {
  const { t } = useTranslation();
  const { isDownloading, download } = useReport(room, call.id);
  // A call without a participant count is shown with 0, and the word after the number is chosen
  // for 0 too.
  const { startedAt, finishedAt, uniqueParticipantsCount: count = 0 } = call;
  const times = { date: formatDate(startedAt), startTime: formatTime(startedAt), endTime: formatTime(finishedAt) };

  return (
    <DataCard
      title={t('statistics.cardTitle', times)}
      subtitle={`${count} ${t('statistics.cardSubtitle', { participant: getWordEnding('participant', count) }).trim()}`}
      buttons={
        <>
          <IconButton
            as={Link}
            id="open-pulse"
            to={`/room/${room.alias}/statistics/pulse/${startedAt}/${finishedAt}`}
            icon={<Icon of={Activity} />}
            tooltip={t('pulse.tooltip')}
            data-stats="ui_stats_pulse_open"
          />
          <IconButton
            id="download-report"
            variant="primary"
            className={styles.download}
            text={`${t('common.download2')} .XLSX`}
            hideText={isDownloading}
            loading={isDownloading}
            disabled={isDownloading}
            onClick={() => void download()}
            data-stats="ui_stats_download"
          />
        </>
      }
    />
  );
};

function useReport({ spaceId, id, alias }: RoomInfo, callId: string) {
  const { t } = useTranslation();
  const { marketing } = useStores().rootStore.metrics;
  const [isDownloading, setDownloading] = useState(false);

  // The button is released before the answer is looked at, so an answer without data leaves it
  // ready for another try.
  const download = async () => {
    setDownloading(true);
    const { data } = await pelQuintApiClient.analytics.getReport(spaceId, id, callId);
    setDownloading(false);
    if (!data) {
      showErrorToast(t('errors.reportDownloadError'));
      return;
    }
    // Only a report that has arrived is counted as a download.
    marketing.trackRoomReportDownload(alias);
    // The fallback name serves when the answer has none, that is null or undefined.
    saveFile(new Blob([data.report], { type: SPREADSHEET }), data.filename ?? 'report.xlsx');
  };
  return { isDownloading, download };
}

/**
 * Standing below its use is fine: it is read when a download runs, long after the module was
 * evaluated.
 */
const SPREADSHEET = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
