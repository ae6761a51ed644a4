// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { PollForm } from '#modules/Polls/polls.ts';
import { useSecondsLeft } from './useSecondsLeft.ts';

// Tells React that updates here are wrapped in act; otherwise it warns about each of them.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('the time runs out, and whose clock is wrong can go on answering a poll that still runs', () => {
  // The poll below starts at 10:00:00 and lasts five minutes, so two seconds are left at this
  // moment.
  vi.useFakeTimers({ now: Date.parse('2026-01-01T10:04:58Z') });
  const poll = { autoStopDuration: 'fiveMinutes', startedAt: '2026-01-01T10:00:00Z' } as PollForm;
  let left: number | null = null;
  const Poll = () => {
    left = useSecondsLeft(poll, true);
    return null;
  };
  act(() => createRoot(document.createElement('div')).render(<Poll />));
  const after = (seconds: number) => {
    act(() => vi.advanceTimersByTime(seconds * 1000));
    return left;
  };
  // The calls run in order and add up to 1, 2, 11 and 12 seconds. The last one reaches -10, where
  // the grace ends and the hook gives null.
  expect([after(1), after(1), after(9), after(1)]).toEqual([1, 0, -9, null]);
});
