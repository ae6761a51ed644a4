// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { eventBus } from '../Bus/eventBus.ts';
import { hotkeysManager } from '../Hotkeys/HotkeysManager.ts';
import { AppEvent, AppState } from '#shared/busEvents.ts';
import { ChatStore } from './ChatStore.ts';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));

test.each([
  ['is in the page fire shortcuts', true, 1],
  ['writes there fire nothing', false, 0],
])('when the window of the chat closes, letters of somebody who %s', (_, isInPage, expected) => {
  const turnOnCamera = vi.fn();
  eventBus.post(AppEvent.ChangeAppState, AppState.RoomJoined);
  hotkeysManager.registerHotkey(turnOnCamera, { key: 'KeyC' }, AppState.RoomJoined);
  // An `EventTarget`, because the watcher listens for `pagehide` on the popup. `closed` stays
  // false, so the periodic check does not take the window for closed.
  const popup = Object.assign(new EventTarget(), { closed: false, close: vi.fn() });
  vi.spyOn(window, 'open').mockReturnValue(popup as never);
  // Without focus in the page, closing the popup calls `hotkeysManager.expectWriting()` first,
  // which is what the second row relies on.
  vi.spyOn(document, 'hasFocus').mockReturnValue(isInPage);
  const rootStore = { uiStore: { venue: { chatPath: '/chat' } } };
  const chat = new ChatStore({ rootStore } as never, {} as never, {} as never, {} as never);

  chat.openInPopupWindow();
  chat.closeChatInPopupWindow();
  expect(popup.close).toHaveBeenCalled();
  // A full key press has both events, and the first row expects one call for the pair.
  for (const type of ['keydown', 'keyup']) {
    document.body.dispatchEvent(new KeyboardEvent(type, { code: 'KeyC', key: 'c', bubbles: true }));
  }
  expect(turnOnCamera).toHaveBeenCalledTimes(expected);
  // Both rows share the manager, so the shortcut has to go before the next row registers the same
  // key.
  hotkeysManager.unregisterHotkey(turnOnCamera);
  chat.dispose();
});
