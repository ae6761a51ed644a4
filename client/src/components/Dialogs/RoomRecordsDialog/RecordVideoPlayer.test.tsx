// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { RoomRecord, RoomRecordsStore } from '#modules/Record/RoomRecordsStore.ts';
import { RecordVideoPlayer } from './RecordVideoPlayer.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('a recording whose address has ended goes on by a press, from the same place', async () => {
  const addresses = ['https://files.test/1', 'https://files.test/2', 'https://files.test/3'];
  // Each request takes the next address from the list, so the address in the player tells how many
  // times it has asked.
  const cloudRecords = { getDownloadRecordUrl: async () => addresses.shift() } as unknown as RoomRecordsStore;
  const page = document.createElement('div');
  const root = createRoot(page);
  act(() => root.render(<RecordVideoPlayer record={{ id: 'lecture' } as RoomRecord} cloudRecords={cloudRecords} />));
  const video = page.querySelector('video')!;
  // The async act lets the address arrive and the player be drawn again before the next check. A
  // press fails when there is no button, so the later presses also prove that the player has
  // dropped its lost address.
  const press = () => act(async () => page.querySelector('button')!.click());
  const tell = (event: string, isLoaded: boolean, currentTime: number) => {
    // The element's own readyState is read-only, so it is redefined, and configurable lets the
    // next call do that again. 1 means that the metadata has been read.
    Object.defineProperty(video, 'readyState', { value: isLoaded ? 1 : 0, configurable: true });
    video.currentTime = currentTime;
    act(() => void video.dispatchEvent(new Event(event)));
  };

  await press();
  expect(page.querySelector('button')).toBeNull();
  await video.play();
  tell('error', true, 70);
  expect(video.paused).toBe(true);
  await press();
  // The line is still lost.
  tell('error', false, 0);
  await press();
  // The second failure came at 0 and before any metadata, so it must not replace the 70 seconds
  // kept from the first one.
  tell('loadedmetadata', true, 0);
  expect([video.getAttribute('src'), video.currentTime]).toEqual(['https://files.test/3', 70]);
  act(() => root.unmount());
});
