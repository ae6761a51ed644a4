// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { PlaybackEditorStore } from '#modules/Event/PlaybackEditorStore.ts';
import { PlaybackEventsListStore } from '#modules/Event/PlaybackEventsListStore.ts';
import { PlaybackEditorProvider } from '../editorContext.ts';
import { EditPlaybackEvent } from './EditPlaybackEvent.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// Tells React that updates run inside `act`, which it would otherwise warn about.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('a showing is made once, also when the module has done something else meanwhile', () => {
  // Never settles, so the first creation is still under way at the second press.
  const createPlaybackEvent = vi.fn(() => new Promise(() => {}));
  // The real store, so that the blank showing passed to the form below is made the way the store
  // makes it.
  const store = new PlaybackEventsListStore();
  store.setBlankPlaybackEventToEdit();
  // `isBusy` stays false throughout, as if the module were done with other work. What stops the
  // second press must therefore come from the component itself.
  const editor = { playback: { id: 'P' }, playbackEvents: { isBusy: false, store, createPlaybackEvent } };
  document.body.innerHTML = '<div id="root"></div>';
  const root = createRoot(document.getElementById('root')!);
  act(() =>
    root.render(
      <PlaybackEditorProvider value={editor as unknown as PlaybackEditorStore}>
        <EditPlaybackEvent playbackEvent={store.playbackEventToEdit!} onClose={async () => {}} />
      </PlaybackEditorProvider>,
    ),
  );
  // Looks up the button by its attribute, with the suffix that icon buttons add to their id, and
  // clicks it inside `act`, so the next press meets the updated page.
  const press = (id: string) => act(() => document.querySelector<HTMLElement>(`[id="${id}-icon-button"]`)!.click());
  press('constant');
  press('create-playback-event');
  press('create-playback-event');
  // Two presses, one call.
  expect(createPlaybackEvent).toHaveBeenCalledOnce();
  // What was changed now would not be saved.
  expect(document.querySelector('[inert] #create-playback-event-icon-button')).not.toBeNull();
  act(() => root.unmount());
});
