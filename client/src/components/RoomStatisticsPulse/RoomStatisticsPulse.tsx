/*
 * Shows the pulse chart of one past call, whose room and times come from the address. The room is
 * looked up by its alias first, because the request needs its id. `usePulseOfCall` then asks for
 * the records and folds them into chart data. The page shows the chart, a failure with a retry
 * button, or a loader while there is neither.
 */
import { useEffect, useState } from 'react';
import { useParams } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { pelQuintAnalyticsApiClient } from '#modules/Telemetry/PelQuintAnalyticsApiClient.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { SpaceModeratorOnly } from '../Auth/SpaceModeratorOnly.tsx';
import { PageWithTitle } from '../PageLayout/PageWithTitle/PageWithTitle.tsx';
import { PulseChart } from '../PulseChart/PulseChart.tsx';
import {
  emptyPulseChartData,
  type PulseChartData,
  type PulseRecord,
  pulseRecordsReducer,
} from '../PulseChart/pulseRecords.ts';
import { useRoomByAlias } from '../RoomStatistics/useRoomByAlias.ts';
import styles from './RoomStatisticsPulse.module.css';

/** How lively a past call was. */
export default function RoomStatisticsPulse() {
  const { t } = useTranslation();
  const room = useRoomByAlias();
  const { data, isFailed, retry } = usePulseOfCall(room?.id);
  return (
    <SpaceModeratorOnly spaceId={room?.spaceId}>
      <PageWithTitle
        title={t('statistics.pulse')}
        backButtonId="statistics"
        backButtonStatsId="ui_pulse_back"
        spaceId={room?.spaceId}
      >
        <div className={styles.block}>
          {isFailed && (
            <div className={styles.failure}>
              {t('errors.somethingWentWrong')}
              <IconButton id="pulse-retry" text={t('common.refresh')} onClick={retry} />
            </div>
          )}
          {data && <PulseChart data={data} className={styles.chart} showMaxValuesInLegend canClose={false} />}
          {!data && !isFailed && <Loader size={48} centered />}
        </div>
      </PageWithTitle>
    </SpaceModeratorOnly>
  );
}

/**
 * Each answer remembers the attempt it belongs to. If attempt 1 brings no data, the numbers match
 * and the failure is shown. Retrying makes the attempt 2, which differs from the answer's 1, so
 * the loader returns and the effect asks again.
 */
function usePulseOfCall(roomId: string | undefined) {
  const { timeFrom, timeTo } = useParams();
  const [attempt, setAttempt] = useState(1);
  const [answer, setAnswer] = useState<{ attempt: number; data?: PulseChartData } | null>(null);
  useEffect(() => {
    if (!roomId) return;
    let isWanted = true;
    const query = { roomId, timeFrom, timeTo };
    void pelQuintAnalyticsApiClient.analytics.getPulse<PulseRecord[]>(query).then(({ data: records }) => {
      // No records at all leave `data` undefined, which counts as a failure. An empty list gives
      // the empty chart data instead, and the chart is drawn.
      if (isWanted) setAnswer({ attempt, data: records?.reduce(pulseRecordsReducer, emptyPulseChartData) });
    });
    return () => void (isWanted = false);
  }, [roomId, timeFrom, timeTo, attempt]);

  const data = answer?.data;
  return { data, isFailed: answer?.attempt === attempt && !data, retry: () => setAttempt(attempt + 1) };
}
