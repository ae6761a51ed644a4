// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { PlaybackEditorStore } from '#modules/Event/PlaybackEditorStore.ts';
import { PlaybackEditorProvider } from './editorContext.ts';
import { EditorTabs } from './EditorTabs.tsx';

vi.mock('./Content/PlaybackContent.tsx', () => ({ PlaybackContent: () => null }));
vi.mock('./Schedule/PlaybackSchedule.tsx', () => ({ PlaybackSchedule: () => null }));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test.each([
  ['showings are still asked for', false, false, 'Schedule'],
  ['there is none', true, false, 'ScheduleNot added'],
  ['there are some', true, true, 'Schedule'],
])('the tab of the schedule while %s', (_, isFetched, hasPlaybackEvents, expected) => {
  const editor = { hasPlaybackContent: true, hasPlaybackEvents, playbackEvents: { store: { isFetched } } };
  const page = document.createElement('div');
  const root = createRoot(page);
  act(() =>
    root.render(
      <PlaybackEditorProvider value={editor as PlaybackEditorStore}>
        <EditorTabs id="elsewhere" />
      </PlaybackEditorProvider>,
    ),
  );
  expect(page.querySelector('[role=tab]')!.textContent).toBe(expected);
  act(() => root.unmount());
});
