// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { PlaybackEditorStore } from '#modules/Event/PlaybackEditorStore.ts';
import { PlaybackEditorProvider } from './editorContext.ts';
import { EditorTabs } from './EditorTabs.tsx';

// The contents of the first two tabs draw nothing, so that these tests rest on the tab headers and
// the settings alone.
vi.mock('./Content/PlaybackContent.tsx', () => ({ PlaybackContent: () => null }));
vi.mock('./Schedule/PlaybackSchedule.tsx', () => ({ PlaybackSchedule: () => null }));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

// The columns after the name are `isFetched`, `hasPlaybackEvents` and the text of the tab. Title
// and badge are read as one string, hence "ScheduleNot added" without a space.
test.each([
  ['showings are still asked for', false, false, 'Schedule'],
  ['there is none', true, false, 'ScheduleNot added'],
  ['there are some', true, true, 'Schedule'],
])('the tab of the schedule while %s', (_, isFetched, hasPlaybackEvents, expected) => {
  // Has content, so the badge of the content tab stays out of play.
  const editor = {
    playback: { id: 'P' },
    hasPlaybackContent: true,
    hasPlaybackEvents,
    playbackEvents: { store: { isFetched } },
  };
  const page = document.createElement('div');
  const root = createRoot(page);
  act(() =>
    root.render(
      <PlaybackEditorProvider value={editor as unknown as PlaybackEditorStore}>
        <EditorTabs id="elsewhere" />
      </PlaybackEditorProvider>,
    ),
  );
  expect(page.querySelector('[role=tab]')!.textContent).toBe(expected);
  act(() => root.unmount());
});

test('a name that is still being saved is there when its tab is opened again', async () => {
  // Never settles, so the save is still under way when the tab is opened again.
  const updatePlayback = () => new Promise(() => {});
  const playbacksApi = {
    fetchPlayback: async () => ({ data: { id: 'P', name: 'Lecture' } }),
    fetchPlaybackTimeline: async () => ({ error: 'none' }),
    updatePlayback,
  };
  const editor = new PlaybackEditorStore({ spaceId: 'S', playbacksApi: playbacksApi as never, assetsApi: {} as never });
  await editor.editPlayback('P');
  // Both elements have to be in the document: the tabs find their panel by its id, and the lookups
  // below go through `document`.
  document.body.innerHTML = '<div id="root"></div><div id="panel"></div>';
  const root = createRoot(document.getElementById('root')!);
  act(() =>
    root.render(
      <PlaybackEditorProvider value={editor}>
        <EditorTabs id="panel" />
      </PlaybackEditorProvider>,
    ),
  );
  // The tabs come in the order schedule, content, settings; the middle one is skipped.
  const [schedule, , settings] = document.querySelectorAll<HTMLElement>('[role=tab]');
  const field = () => document.querySelector<HTMLInputElement>('#change-playback-name-input')!;
  act(() => settings!.click());
  // React keeps track of a value assigned to the input directly and would then take the event for
  // no change. The setter of the prototype goes round that tracking, so the `input` event below
  // reaches `onChange`.
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field(), 'Talk');
  act(() => void field().dispatchEvent(new Event('input', { bubbles: true })));
  act(() => schedule!.click());
  act(() => settings!.click());
  // The loaded name is "Lecture"; "Talk" can only come from the form that outlives the tab.
  expect(field().value).toBe('Talk');
  act(() => root.unmount());
});
