import type { ChartData } from '#ui-kit/components/Chart.tsx';

/** How lively a call was in half a minute. */
export interface PulseRecord {
  timestamp: string;
  participantsInRoom: number;
  participantsWithActiveTab: number;
  participantsWithActivities: number;
}

interface PulseSeries {
  /** Gives the colour. */
  className: string;
  data: readonly number[];
}

export type PulseChartData = Record<
  'participantsTotal' | 'participantsWithActiveTab' | 'participantsWithActivities',
  PulseSeries
>;

export const PULSE_TIME_INTERVAL_IN_MS = 30_000;

export const emptyPulseChartData: PulseChartData = {
  participantsTotal: { className: 'total', data: [] },
  participantsWithActiveTab: { className: 'active-tab', data: [] },
  participantsWithActivities: { className: 'activities', data: [] },
};

/** One more point of each line. */
export function appendChartData(chart: PulseChartData, record: PulseRecord): PulseChartData {
  const { participantsTotal, participantsWithActiveTab, participantsWithActivities } = chart;
  return {
    participantsTotal: add(participantsTotal, record.participantsInRoom || 1),
    participantsWithActiveTab: add(participantsWithActiveTab, record.participantsWithActiveTab),
    participantsWithActivities: add(participantsWithActivities, record.participantsWithActivities),
  };
}

const add = (series: PulseSeries, value: number) => ({ ...series, data: [...series.data, value] });

/** Builds the lines from records in their order. A gap between two is filled with the later one. */
export function pulseRecordsReducer(
  chart: PulseChartData,
  record: PulseRecord,
  index: number,
  records: readonly PulseRecord[],
): PulseChartData {
  const previous = records[index - 1];
  const passedMs = previous ? Date.parse(record.timestamp) - Date.parse(previous.timestamp) : PULSE_TIME_INTERVAL_IN_MS;
  let filled = chart;
  for (let ms = PULSE_TIME_INTERVAL_IN_MS; ms <= passedMs; ms += PULSE_TIME_INTERVAL_IN_MS) {
    filled = appendChartData(filled, record);
  }
  return filled;
}

/** Below the points, two of which make a minute: at most about six labels. */
export function getTimeLabels(count: number): ChartData['labels'] {
  if (count < 3) return ['0', null, '1 min'];
  const wanted = Math.ceil(count / 2 / 6);
  const step = [1, 5, 10, 15, 30].find((minutes) => minutes >= wanted) ?? wanted;
  return Array.from({ length: count }, (_, point) => (point % (2 * step) === 0 ? `${point / 2} min` : null));
}
