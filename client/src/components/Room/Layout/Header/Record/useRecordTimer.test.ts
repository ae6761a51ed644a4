// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { act, createElement } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { formatRecordTime, useRecordTimer } from './useRecordTimer.ts';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

beforeEach(() => void vi.useFakeTimers({ now: 100_000 }));
afterEach(() => void vi.useRealTimers());

test.each([
  ['nothing has begun', undefined, 5000, 1000, '00:00:00'],
  ['the service has told no length yet', 90_000, 99, 5000, '00:00:10'],
  ['the service has told a length', 90_000, 100, 5000, '00:00:05'],
  ['the clock of the service is ahead', 101_000, undefined, 0, '00:00:00'],
])('%s', (_, startedAt, duration, ticks, expected) => {
  expect(formatRecordTime(startedAt, duration, ticks)).toBe(expected);
});

test('who begins to look later sees the same time, and a pause stops it', async () => {
  const recorder = observable({ isRecording: true, startedAt: 1, duration: 60_000, lastStatusUpdateAt: 85_000 });
  const recordStore = {
    cloudRoomRecorder: recorder,
    get isRecording() {
      return recorder.isRecording;
    },
  };
  const Time = observer(() => useRecordTimer(false));
  const stores = { recordStore, roomStore: {} } as never;
  const container = document.createElement('div');
  const root = createRoot(container);
  await act(async () => root.render(createElement(StoresContext, { value: stores }, createElement(Time))));
  expect(container.textContent).toBe('00:01:15');
  await act(() => vi.advanceTimersByTimeAsync(2000));
  expect(container.textContent).toBe('00:01:17');

  const pause = { isRecording: false, duration: 77_000, lastStatusUpdateAt: Date.now() };
  await act(async () => runInAction(() => Object.assign(recorder, pause)));
  await act(() => vi.advanceTimersByTimeAsync(5000));
  expect(container.textContent).toBe('00:01:17');
  await act(async () => root.unmount());
});
