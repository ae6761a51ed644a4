/*
 * Checks how reports by tab become rows by person: what is summed, merged or dropped. The tests
 * feed Attendance through add and take, then read the rows back from the spreadsheet it generates.
 */
import { expect, test, vi } from 'vitest';
import { readSpreadsheet } from '../http/spreadsheet.fixture.ts';
import { Attendance, type ChatPart } from './attendance.ts';

const rowsOf = (attendance: Attendance, ...chat: [chatOf?: () => ChatPart]) => {
  const { body } = attendance.download('call', '2027-03-01T10:00:00Z', '2027-03-01T11:00:00Z', ...chat);
  // Skips the start, the finish, an empty row and the headings.
  return readSpreadsheet(body as Buffer).slice(4);
};

test('everybody has one row, with the sums of what their pages reported', () => {
  const attendance = new Attendance();
  const anna = { userName: 'Anna', email: 'anna@example.org', phone: '+49 170 1234567' };
  attendance.add('tab 1', 'her browser', 'Anna');
  attendance.take('tab 1', anna);
  for (let period = 0; period < 6; period += 1) {
    attendance.take('tab 1', { ...anna, onlineDuration: 20, reactionsCount: 1, chatMessagesCount: 2 });
  }
  attendance.add('tab 2', 'her browser', 'Boris');
  attendance.take('tab 2', { userName: '=1+1', email: ['x'], phone: '\v<+49>', onlineDuration: Infinity });
  attendance.add('tab 3', 'another browser', 'Anna');
  // She comes back, and leaves no address this time.
  attendance.add('tab 4', 'her browser', 'Anna');
  // Browser and name match, and tab 1 was last seen before this one came, so both make one row: 6
  // * 20 + 60 = 180 seconds, 3 minutes.
  attendance.take('tab 4', { userName: 'Anna', phone: '', onlineDuration: 60 });
  attendance.take('tab 5', { userName: 'Nobody' });
  // Not a record, so it is ignored and the row keeps empty cells instead of zeros.
  attendance.take('tab 3', 'report');

  expect(rowsOf(attendance)).toEqual([
    ['Anna', 'anna@example.org', '+49 170 1234567', 3, 6, 12],
    ['=1+1', '', ' <+49>', 0, 0, 0],
    ['Anna', '', '', '', '', ''],
  ]);
  expect(attendance.size).toBe(3);
});

test('two tabs that are open at once are two rows', () => {
  vi.useFakeTimers({ now: 0 });
  const attendance = new Attendance();
  for (const tab of ['1', '2']) attendance.add(tab, 'browser', 'Anna');
  // Without this step the first tab would be last seen at 0, just when the second came, and the
  // two would merge.
  vi.advanceTimersByTime(20_000);
  for (const tab of ['1', '2']) attendance.take(tab, { onlineDuration: 60 });
  vi.useRealTimers();
  expect(rowsOf(attendance)).toEqual([1, 2].map(() => ['Anna', '', '', 1, 0, 0]));
});

test('who comes after somebody else by the same tab has a row of their own', () => {
  const attendance = new Attendance();
  attendance.add('tab', 'browser', 'Anna');
  const people = ['Anna', 'Boris'].map((userName) => ({ userName, email: `${userName}@example.org` }));
  for (const person of people)
    for (const onlineDuration of [0, 60]) attendance.take('tab', { ...person, onlineDuration });
  const chatOf = () => ({ displayName: 'Boris', messagesCount: 3 });
  // Boris took over the tab's entry, and Anna's moved behind it under a new key. They share a
  // browser, so only the first row gets the 3 chat messages.
  expect(rowsOf(attendance, chatOf)).toEqual([
    ['Boris', 'Boris@example.org', '', 1, 0, 3],
    ['Anna', 'Anna@example.org', '', 1, 0, 0],
  ]);
});

test('what a page reports long after the end does not count', () => {
  vi.useFakeTimers({ now: 0 });
  const attendance = new Attendance(60_000);
  attendance.add('tab', 'browser', 'Anna');
  // Reports count until 60 + 20 seconds, inclusive: four of 20 seconds make 80, rounded to 1
  // minute. All 90 would make 30.
  for (let period = 0; period < 90; period += 1) {
    vi.advanceTimersByTime(20_000);
    attendance.take('tab', { onlineDuration: 20 });
  }
  vi.useRealTimers();
  expect(rowsOf(attendance)).toEqual([['Anna', '', '', 1, 0, 0]]);
});
