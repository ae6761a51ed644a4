/*
 * Turns small tables of records, each row being id, template id, status and hour, into polls for
 * arrangePolls, then compares the ids of the resulting list, in order, and the run picked as
 * current.
 */
import { expect, test } from 'vitest';
import type { PollDto } from '#chat/boundary.ts';
import { arrangePolls } from './arrangePolls.ts';

/**
 * The hour is added to 10, so 9 becomes 19:00 and the text keeps two digits. stoppedAt is then
 * later than the shared createdAt and alone decides which activity is the latest.
 */
const poll = (id: number, templateId: number | null, status: PollDto['status'], hour: number): PollDto => ({
  id,
  templateId,
  status,
  question: '',
  options: [],
  createdAt: '2026-01-01T00:00:00Z',
  stoppedAt: `2026-01-01T${10 + hour}:00:00Z`,
});

test.each([
  ['nothing', [], []],
  [
    'what is done comes last, then the latest first',
    [
      [1, null, 'done', 9],
      [2, null, 'new', 1],
      [3, null, 'new', 2],
    ],
    [3, 2, 1],
  ],
  [
    'a template stands there as its latest run',
    [
      [1, null, 'new', 9],
      [2, 1, 'done', 1],
      [3, 1, 'done', 2],
    ],
    [3],
  ],
  [
    'a run that waits wins over a later one that is done',
    [
      [1, null, 'new', 0],
      [2, 1, 'done', 5],
      [3, 1, 'queued', 1],
    ],
    [3],
  ],
  [
    'the one that runs comes first, alone of its template',
    [
      [1, null, 'new', 0],
      [2, 1, 'done', 5],
      [3, 1, 'in_progress', 1],
      [4, null, 'new', 9],
    ],
    [3, 4],
  ],
  ['a run whose template is gone is no row', [[2, 1, 'done', 1]], []],
] as [string, [number, number | null, PollDto['status'], number][], number[]][])('%s', (_, records, expected) => {
  const { polls, current } = arrangePolls(records.map((fields) => poll(...fields)));
  expect(polls.map(({ id }) => id)).toEqual(expected);
  // Tables without a run in progress give undefined on both sides, as current is null there.
  expect(current?.id).toBe(records.find(([, , status]) => status === 'in_progress')?.[0]);
});
