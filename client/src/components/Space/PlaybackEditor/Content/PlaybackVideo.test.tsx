// @vitest-environment happy-dom
import { observable } from 'mobx';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { PlaybackEditorStore } from '#modules/Event/PlaybackEditorStore.ts';
import { PlaybackEditorProvider } from '../editorContext.ts';
import { PlaybackVideo } from './PlaybackVideo.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// Tells React that act is in use here.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

/**
 * Expires counts seconds since 1970, hence the division of the milliseconds. The address holds for
 * 3600 seconds more.
 */
const inAnHour = Math.floor(Date.now() / 1000) + 3600;
const fresh = `https://files.test/video?Expires=${inAnHour}`;

/**
 * 1000 seconds after the start of 1970, so it has ended by any clock.
 */
const ended = 'https://files.test/video?Expires=1000';

// Columns are the name, the address at first, what a renewal answers and the address expected in
// use. A null answer means that the renewal failed.
test.each([
  ['an address that has ended is renewed', ended, fresh, fresh],
  ['a new one is taken though the clock is ahead of its end', ended, `${ended}&new`, `${ended}&new`],
  ['one that holds stays', `${fresh}&first`, fresh, `${fresh}&first`],
  ['that of an uploaded file has no end', 'https://files.test/upload', fresh, 'https://files.test/upload'],
  ['nothing is saved from an address that has ended and is not renewed', ended, null, ended],
])('for whoever plays or saves the video of an editor, %s', async (_, videoUrl, renewed, expected) => {
  // The download button is disabled without a desktopApi, so the stub both enables it and records
  // what would be saved.
  const desktopApi = { downloadFileByUrl: vi.fn(async () => undefined), onDownloadComplete: vi.fn() };
  vi.stubGlobal('desktopApi', desktopApi);
  // Builds a new editor for each press, so an address renewed by the preview is not there when the
  // download is tried. Returns the address of the video element, which matters to the preview
  // alone.
  const open = async (press: string) => {
    // Observable, so that the address written by fetchVideoUrl redraws the component.
    const editor = observable({ hasPlaybackContent: true, uploadProgress: null, videoUrl, fetchVideoUrl });
    async function fetchVideoUrl() {
      // A failed renewal leaves the old address in place, though the function still answers null.
      editor.videoUrl = renewed ?? videoUrl;
      return renewed;
    }
    const page = document.createElement('div');
    const root = createRoot(page);
    act(() =>
      root.render(
        <PlaybackEditorProvider value={editor as unknown as PlaybackEditorStore}>
          <PlaybackVideo />
        </PlaybackEditorProvider>,
      ),
    );
    // The asynchronous act waits for the promises started by the click, so the renewed address is
    // drawn before it is read.
    await act(async () => page.querySelector<HTMLButtonElement>(press)!.click());
    const address = page.querySelector('video')?.getAttribute('src');
    act(() => root.unmount());
    return address;
  };
  expect(await open('[aria-label=Preview]')).toBe(expected);
  await open('[aria-label=Download]');
  // Just the last row expects the ended address itself, and there nothing may be saved. In the
  // second row the new address has also ended by the clock, yet it differs from the first and is
  // saved once.
  const saved = expected === ended ? [] : [[expected]];
  expect(desktopApi.downloadFileByUrl.mock.calls).toEqual(saved);
});
