/*
 * Checks how records become points of a line and which labels stand below them. The reducer is run
 * through reduce, as in watchPulse, since it needs the index and the whole array to look at the
 * record before.
 */
import { expect, test } from 'vitest';
import { emptyPulseChartData, getTimeLabels, pulseRecordsReducer } from './pulseRecords.ts';

// After the gap of 90 seconds the last record is entered three times. One that comes 20 seconds
// after another fills no half minute and adds no point.
test.each([
  ['in step', [0, 30], [2, 3]],
  ['with a gap', [0, 30, 60, 150], [2, 3, 4, 5, 5, 5]],
  ['too close together', [0, 20], [2]],
])('records %s', (_, seconds, points) => {
  const records = seconds.map((second, index) => ({
    timestamp: new Date(second * 1000).toISOString(),
    participantsInRoom: index + 2,
    participantsWithActiveTab: 0,
    participantsWithActivities: 0,
  }));
  expect(records.reduce(pulseRecordsReducer, emptyPulseChartData).participantsTotal.data).toEqual(points);
});

test('labels are about six, at round minutes', () => {
  expect(getTimeLabels(2)).toEqual(['0', null, '1 min']);
  // Sixty points are 30 minutes; a sixth of that is a step of 5 minutes, which is a label on every
  // tenth point.
  const labels = getTimeLabels(60).flatMap((label, point) => (label ? [[point, label]] : []));
  expect(labels).toEqual([0, 5, 10, 15, 20, 25].map((minute) => [minute * 2, `${minute} min`]));
});
