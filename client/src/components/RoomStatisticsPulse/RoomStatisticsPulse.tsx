import { useEffect, useEffectEvent, useState } from 'react';
import { useParams } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { pelQuintAnalyticsApiClient } from '#modules/Telemetry/PelQuintAnalyticsApiClient.ts';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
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
  const data = usePulseOfCall(room?.id);
  return (
    <SpaceModeratorOnly spaceId={room?.spaceId}>
      <PageWithTitle
        title={t('statistics.pulse')}
        backButtonId="statistics"
        backButtonStatsId="ui_pulse_back"
        spaceId={room?.spaceId}
      >
        <div className={styles.block}>
          {data ? (
            <PulseChart data={data} className={styles.chart} showMaxValuesInLegend canClose={false} />
          ) : (
            <Loader size={48} centered />
          )}
        </div>
      </PageWithTitle>
    </SpaceModeratorOnly>
  );
}

/** Null until the answer came. Without one the lines stay empty, and the person is told that this means nothing. */
function usePulseOfCall(roomId: string | undefined): PulseChartData | null {
  const { timeFrom, timeTo } = useParams();
  const { t } = useTranslation();
  const [data, setData] = useState<PulseChartData | null>(null);
  const take = useEffectEvent((records: PulseRecord[] | undefined) => {
    if (!records) showErrorToast(t('errors.somethingWentWrong'));
    setData((records ?? []).reduce(pulseRecordsReducer, emptyPulseChartData));
  });
  useEffect(() => {
    if (!roomId) return;
    let isWanted = true;
    const query = { roomId, timeFrom, timeTo };
    void pelQuintAnalyticsApiClient.analytics.getPulse<PulseRecord[]>(query).then(({ data: records }) => {
      if (isWanted) take(records);
    });
    return () => void (isWanted = false);
  }, [roomId, timeFrom, timeTo]);
  return data;
}
