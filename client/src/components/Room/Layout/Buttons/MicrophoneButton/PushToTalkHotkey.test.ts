// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HotkeysManager } from '#modules/Hotkeys/HotkeysManager.ts';
import { AppState } from '#shared/busEvents.ts';
import { PushToTalkHotkey } from './PushToTalkHotkey.ts';

/**
 * Shared by all the tests, so the buttons registered with it have to be taken off again after
 * each.
 */
const hotkeys = new HotkeysManager();
const input = document.body.appendChild(document.createElement('input'));
const calls: string[] = [];
let buttons: PushToTalkHotkey[] = [];

/**
 * Both kinds of call go into one list under the button's name, so a test checks their order and
 * who heard them at once.
 */
const addButton = (name: string) =>
  buttons.push(new PushToTalkHotkey(hotkeys, (isRelease) => calls.push(`${name} ${isRelease ? 'off' : 'toggle'}`)));
const key = (type: 'keydown' | 'keyup', target: Element = document.body, repeat = false) =>
  target.dispatchEvent(new KeyboardEvent(type, { code: 'Space', key: ' ', bubbles: true, repeat }));

// A press stamped 0 would look like none, since the hotkey marks a key that is not held with 0.
beforeEach(() => {
  // Nobody presses a key in the moment in which the page opens.
  vi.useFakeTimers().advanceTimersByTime(1000);
  hotkeys.handleAppStateChange({ payload: AppState.RoomJoined } as never);
  addButton('bar');
});
// The static list of living hotkeys outlasts a test; disposing each button empties it.
afterEach(() => {
  for (const button of buttons) button.dispose();
  buttons = [];
  calls.length = 0;
  vi.useRealTimers();
});

// The limit is 1000 ms: 300 gives a toggle alone, 1500 an "off" too. A lost focus gives "off" even
// at 300.
test.each<[name: string, heldMs: number, letGo: () => unknown, expected: string[]]>([
  ['a tap', 300, () => key('keyup'), ['bar toggle']],
  ['a long press', 1500, () => key('keyup'), ['bar toggle', 'bar off']],
  ['released in a text field', 1500, () => key('keyup', input), ['bar toggle', 'bar off']],
  ['the window lost the focus', 300, () => window.dispatchEvent(new Event('blur')), ['bar toggle', 'bar off']],
  [
    'the button has gone',
    1500,
    () => {
      buttons.pop()!.dispose();
      key('keyup');
    },
    ['bar toggle', 'bar off'],
  ],
])('%s', (_, heldMs, letGo, expected) => {
  key('keydown');
  vi.advanceTimersByTime(heldMs);
  key('keydown', document.body, true);
  letGo();
  // The keyboard goes on repeating a key that is still down.
  key('keydown', document.body, true);
  // The press has already ended, so this second keyup must add nothing.
  key('keyup');
  expect(calls).toEqual(expected);
});

test('of two buttons one hears the key, and what is typed is for neither', () => {
  addButton('panel');
  // The press in the field is not taken, so the keyup 2000 ms later is no long release either.
  key('keydown', input);
  vi.advanceTimersByTime(2000);
  key('keyup');
  expect(calls).toEqual([]);

  key('keydown');
  key('keyup');
  // With "panel" gone, "bar" is the youngest again.
  buttons.pop()!.dispose();
  key('keydown');
  key('keyup');
  expect(calls).toEqual(['panel toggle', 'bar toggle']);
});
