/*
 * Polls the analytics service for one call and reports a value and a chart through onChange. First
 * comes the quiet pulse, then load asks for the past of the call, again every half minute until
 * there are records. From then on loadLatest runs on an interval and adds at most one point a
 * time. Both hand their result to show, which keeps the latest record and the chart for the next
 * round.
 */
import type { AnalyticsApi } from '#modules/Telemetry/AnalyticsApi.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import {
  appendChartData,
  emptyPulseChartData,
  PULSE_TIME_INTERVAL_IN_MS,
  type PulseChartData,
  type PulseRecord,
  pulseRecordsReducer,
} from './pulseRecords.ts';

export interface Pulse {
  /** From 0 to 100. */
  pulseValue: number;
  pulseChartData: PulseChartData;
}

export const quietPulse: Pulse = { pulseValue: 0, pulseChartData: emptyPulseChartData };

interface WatchedCall {
  analytics: Pick<AnalyticsApi, 'getPulse'>;
  roomId: string;
  startedAt: string;
  onChange(pulse: Pulse): void;
}

/** Fetches what a running call has behind it, then every half minute what came. Ends with the returned function. */
export function watchPulse({ analytics, roomId, startedAt, onChange }: WatchedCall): () => void {
  // Holds the timeout of a retry first and the interval later. One clearTimeout ends either, as
  // the two kinds of timer share their ids in browsers.
  let timer: ReturnType<typeof setTimeout> | undefined;
  // Clearing the timer does not take back a request under way, so both loaders look at this after
  // their await.
  let isOver = false;
  let chart = emptyPulseChartData;
  let latest: PulseRecord | undefined;

  const show = (record: PulseRecord, pulseChartData: PulseChartData) => {
    latest = record;
    chart = pulseChartData;
    onChange({ pulseValue: calcPulseValue(record), pulseChartData });
  };

  const load = async () => {
    logger.debug('Getting call pulse data', context);
    // Begins two seconds early: a call started at 10:00:10 is asked for from 10:00:08.
    const timeFrom = new Date(Date.parse(startedAt) - 2000).toISOString();
    const query = { roomId, timeFrom, timeTo: getLatestSlot().timeFrom };
    // An answer without data, as after an error, counts as empty and leads to the retry below.
    const { data: records = [] } = await analytics.getPulse<PulseRecord[]>(query);
    if (isOver) return;
    const last = records.at(-1);
    if (!last) {
      logger.info('No pulse data exists yet. Will retry on next timeout iteration', context);
      timer = setTimeout(() => void load(), PULSE_TIME_INTERVAL_IN_MS);
      return;
    }
    logger.info('Initial call pulse data received', context);
    show(last, records.reduce(pulseRecordsReducer, emptyPulseChartData));
    logger.info('Starting pulse data polling', context);
    timer = setInterval(() => void loadLatest(), PULSE_TIME_INTERVAL_IN_MS);
  };

  const loadLatest = async () => {
    const { data, error } = await analytics.getPulse<PulseRecord[]>({ roomId, limit: 1, ...getLatestSlot() });
    // The lines go on level while the service does not answer.
    const record = error ? latest : data?.[0];
    // An empty answer without an error adds no point, and the chart stays as it is.
    if (!isOver && record) show(record, appendChartData(chart, record));
  };

  // Runs before the first request, so that values of an earlier call do not stay on the screen.
  onChange(quietPulse);
  void load();
  return () => {
    isOver = true;
    clearTimeout(timer);
  };
}

/** Taking part counts twice as much as looking on. */
export function calcPulseValue(record: Omit<PulseRecord, 'timestamp'>): number {
  const { participantsInRoom, participantsWithActiveTab, participantsWithActivities } = record;
  // With 10 people, 5 looking on and 1 taking part this is 0.7, which gives 70. The sum can exceed
  // the number of people, hence the limit of 100 below; an empty room is divided by 1.
  const share = (participantsWithActiveTab + 2 * participantsWithActivities) / (participantsInRoom || 1);
  return Math.min(100, Math.round(share * 100));
}

/** The last half minute of the clock that is over. */
function getLatestSlot() {
  // Rounds down to a full half minute of the clock: at 10:01:40 the end is 10:01:30 and the start
  // 10:01:00.
  const end = Math.floor(Date.now() / PULSE_TIME_INTERVAL_IN_MS) * PULSE_TIME_INTERVAL_IN_MS;
  return {
    timeFrom: new Date(end - PULSE_TIME_INTERVAL_IN_MS).toISOString(),
    timeTo: new Date(end).toISOString(),
  };
}

const context = { case: 'usePulse' };
