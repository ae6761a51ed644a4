// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { PlaybackEditorStore } from '#modules/Event/PlaybackEditorStore.ts';
import type { ListedPlaybackEvent } from '#modules/Event/PlaybackEventsListStore.ts';
import { PlaybackEditorProvider } from '../editorContext.ts';
import { PlaybackEventsListItem } from './PlaybackEventsListItem.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// React expects this global flag wherever `act` is used, and warns without it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

// Both rows start at 15:00 UTC on 1 March 2026, which is 10:00 AM in New York. Clocks there go
// forward on 8 March, so on 10 April the same UTC hour is 11:00 AM. The second row ended on 5
// March, so it has no next session.
test.each([
  ['in summer is shown an hour later', null, '11:00 AM'],
  ['that is over keeps its first time', new Date('2026-03-05T15:00Z'), '10:00 AM'],
])('what was planned in winter %s', (_, endDate, expected) => {
  // Months count from 0, so 3 is April. Only `Date` is faked, so real timers keep running.
  vi.useFakeTimers({ now: Date.UTC(2026, 3, 10), toFake: ['Date'] });
  const event = { id: 'E', startDate: new Date('2026-03-01T15:00Z'), endDate, timezone: 'America/New_York' };
  const page = document.createElement('div');
  const root = createRoot(page);
  act(() =>
    root.render(
      <PlaybackEditorProvider value={{} as PlaybackEditorStore}>
        <PlaybackEventsListItem event={{ ...event, recurrence: '0 15 * * *' } as ListedPlaybackEvent} />
      </PlaybackEditorProvider>,
    ),
  );
  // The match has to begin at the word Recurrent, so a time elsewhere in the card is not taken.
  expect(/Recurrent\D*(\d+:00 AM)/.exec(page.textContent)?.[1]).toBe(expected);
  act(() => root.unmount());
  vi.useRealTimers();
});
