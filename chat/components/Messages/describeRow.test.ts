/*
 * Checks the last row of short lists: whether it gets a day line and whether it repeats the
 * author. Both answers are joined into one word, with dashes in front for the day line, so that
 * each case reads as a single expectation.
 */
import { expect, test } from 'vitest';
import { MessageType } from '../../models/records.ts';
import { describeRow } from './describeRow.ts';

/**
 * Months count from zero, so this is noon on 10 May; day 10 in the cases is today and day 9 is
 * over.
 */
const now = new Date(2025, 4, 10, 12).getTime();
/**
 * A null user stands for a notice that belongs to nobody.
 */
const message = (day: number, hour: number, user: string | null, type: MessageType = MessageType.User) => ({
  type,
  time: new Date(2025, 4, day, hour).getTime(),
  user: user === null ? null : { id: user },
});

test.each([
  ['the first of a day that is over', [message(9, 8, 'anna')], '--- full'],
  ['the first of today', [message(10, 8, 'anna')], 'full'],
  ['the next of the same person', [message(10, 8, 'anna'), message(10, 9, 'anna')], 'short'],
  ['somebody else', [message(10, 8, 'anna'), message(10, 9, 'boris')], 'full'],
  ['a minute after midnight', [message(9, 23, 'anna'), message(10, 0, 'boris')], '--- full'],
  [
    'after a notice that opened the day',
    [message(9, 8, 'anna'), message(10, 8, null, MessageType.System), message(10, 9, 'anna')],
    '--- full',
  ],
  ['after a notice of their own coming', [message(10, 8, 'anna', MessageType.System), message(10, 9, 'anna')], 'full'],
])('%s', (_, messages, expected) => {
  const { short, showLineTime } = describeRow(messages, messages.length - 1, now);
  expect(`${showLineTime ? '--- ' : ''}${short ? 'short' : 'full'}`).toBe(expected);
});
