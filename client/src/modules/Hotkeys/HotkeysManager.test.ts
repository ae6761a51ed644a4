// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '../Bus/eventBus.ts';
import { AppEvent, AppState } from '#shared/busEvents.ts';
import { HotkeysManager, KeyModifier } from './HotkeysManager.ts';

let manager: HotkeysManager;
let fired: string[];

beforeEach(() => {
  // Before the manager is made, so that its timers are under the control of the test from the
  // start.
  vi.useFakeTimers();
  fired = [];
  document.body.innerHTML = '';
  manager = new HotkeysManager();
  eventBus.post(AppEvent.ChangeAppState, AppState.RoomJoined);

  // `fired` collects the names in the order in which the callbacks run, so the tests check order
  // and number alike.
  const on = (name: string, options: Parameters<typeof manager.registerHotkey>[1]) =>
    manager.registerHotkey(() => fired.push(name), options, AppState.RoomJoined);
  // Without `keyPress` a shortcut fires on release, without `modifiers` on the bare key.
  on('camera', { key: 'KeyC' });
  on('copy', { key: 'KeyC', modifiers: KeyModifier.Ctrl });
  // Modifiers are bit flags; joined with `|`, both must be held.
  on('debug', { key: 'KeyD', keyPress: 'keydown', modifiers: KeyModifier.Ctrl | KeyModifier.Alt });
  on('talk', { key: 'Space', keyPress: 'keydown' });
  on('mute', { key: 'Space' });
  on('next page', { key: 'ArrowRight', keyPress: 'keydown' });
  on('leave full screen', { key: 'Escape' });
});

afterEach(() => {
  // The bus outlives the test, and an old manager would go on hearing the states that later tests
  // post.
  eventBus.unregister(manager);
  manager.dispose();
  vi.useRealTimers();
});

/** Plays keys such as "+Ctrl +C -Ctrl -C" on an element; answers whether the last one was left to the browser. */
function play(keys: string, target: Element = document.body) {
  let isLeftToBrowser = true;
  const held = new Set<string>();
  for (const [sign, name] of keys.split(' ').map((key) => [key[0], key.slice(1)] as const)) {
    const isModifier = name === 'Ctrl' || name === 'Alt';
    // Updated before the event is made, as in a browser: the press of Ctrl already reports
    // `ctrlKey`, its release no longer does.
    if (sign === '+') held.add(name);
    else held.delete(name);
    const event = new KeyboardEvent(sign === '+' ? 'keydown' : 'keyup', {
      code: isModifier ? `${name}Left` : name.length > 1 ? name : `Key${name}`,
      key: name === 'Ctrl' ? 'Control' : name.toLowerCase(),
      ctrlKey: held.has('Ctrl'),
      altKey: held.has('Alt'),
      bubbles: true,
      cancelable: true,
    });
    // `dispatchEvent` returns false once a listener has called `preventDefault`. Each step
    // overwrites the answer, so just the last key counts.
    isLeftToBrowser = target.dispatchEvent(event);
  }
  return isLeftToBrowser;
}

function add(html: string) {
  document.body.insertAdjacentHTML('beforeend', html);
  return document.body.lastElementChild as HTMLElement;
}

// The modifiers held at the press decide, not those at the release: "+Ctrl +C -Ctrl -C" is still
// the copy shortcut, and "+C +Ctrl -C" still the bare key. A release without a press fires
// nothing, except for Escape.
test.each([
  ['a key alone', '+C -C', ['camera']],
  ['modifiers let go first', '+Ctrl +C -Ctrl -C', ['copy']],
  ['a modifier pressed after the key', '+C +Ctrl -C -Ctrl', ['camera']],
  ['on the press, with both modifiers', '+D -D +Ctrl +Alt +D -D', ['debug']],
  ['the space bar let go while another key is held', '+Space +Ctrl +X -Space -X', ['talk', 'mute']],
  ['a letter whose press the system kept for a shortcut of its own', '-C', []],
  ['the Escape whose press the browser kept to end full screen', '-Escape', ['leave full screen']],
])('%s: %s', (_, keys, expected) => {
  play(keys);
  expect(fired).toEqual(expected);
});

test('nothing fires outside a call', () => {
  eventBus.post(AppEvent.ChangeAppState, AppState.RoomLeft);
  play('+C -C');
  expect(fired).toEqual([]);
});

test.each([
  '<input>',
  '<textarea></textarea>',
  '<div contenteditable="true"></div>',
  '<button role="combobox"></button>',
])('nothing fires while typing in %s', (html) => {
  play('+C -C', add(html));
  expect(fired).toEqual([]);
});

test.each([
  ['writes on', () => {}, []],
  ['turns pages', () => play('+ArrowRight'), ['next page']],
  ['has stopped', () => vi.advanceTimersByTime(2000), ['camera']],
  ['clicks elsewhere', () => document.body.dispatchEvent(new Event('pointerup', { bubbles: true })), ['camera']],
])('letters for a text field that has gone fire nothing: the person %s', (_, moveOn, expected) => {
  // The event alone tells the manager that the field was left; the element stays in the document,
  // but the keys now go to the body.
  add('<textarea></textarea>').dispatchEvent(new FocusEvent('focusout', { bubbles: true }));
  for (let letter = 0; letter < 3; letter += 1) {
    // Three rounds of 1500 ms make 4500 ms in all, yet nothing fires, because each letter starts
    // the wait anew. A pause of 2000 ms ends it. Turning a page fires its own shortcut but does
    // not end the wait.
    vi.advanceTimersByTime(1500);
    play('+C -C');
  }
  moveOn();
  play('+C -C');
  expect(fired).toEqual(expected);
});

test.each([
  ['a field of whose end the browser says nothing', '<textarea></textarea>'],
  ['the picture of a controlled computer, which keeps its keys', '<div role="application"></div>'],
])('letters for %s fire nothing once it has gone', (_, html) => {
  const place = add(html);
  // Keeps the press from bubbling past the element, while the release still bubbles. No `focusout`
  // is sent either, so neither event tells the document that typing went on here.
  place.addEventListener('keydown', (event) => event.stopPropagation());
  play('+C -C', place);
  place.remove();
  play('+C -C');
  expect(fired).toEqual([]);
});

test('letters for a frame that has gone fire nothing, unless the person had left it', () => {
  const frame = add('<iframe></iframe>');
  const leave = manager.watchFrame(frame);
  // The frame has no focus at this point, so leaving it holds nothing back. After `frame.focus()`
  // below, the same call does, and the list stays at one entry.
  leave();
  play('+C -C');
  expect(fired).toEqual(['camera']);
  frame.focus();
  leave();
  play('+C -C');
  expect(fired).toEqual(['camera']);
});

test('the name that is typed before a call stops no shortcut in it', () => {
  eventBus.post(AppEvent.ChangeAppState, AppState.RoomNavigate);
  add('<input>').dispatchEvent(new FocusEvent('focusout', { bubbles: true }));
  eventBus.post(AppEvent.ChangeAppState, AppState.RoomJoined);
  // Played without any pause after the field was left: what happened before the call must not
  // start the wait.
  play('+C -C');
  expect(fired).toEqual(['camera']);
});

test('the space bar on a focused button talks during a call, and presses the button elsewhere and in dialogs', () => {
  const button = add('<button></button>');
  // False means that the manager took the key, so the browser will not press the button.
  expect(play('+Space', button)).toBe(false);
  expect(fired).toEqual(['talk']);
  const cancel = add('<dialog open><button></button></dialog>').firstElementChild!;
  // In a dialog the letter must not fire either, hence "+C -C" first: the list below still holds
  // the one "talk" from before.
  expect(play('+C -C +Space', cancel)).toBe(true);
  const closeSheet = add('<div role="dialog"><button></button></div>').firstElementChild!;
  expect(play('+C -C +Space', closeSheet)).toBe(true);
  expect(fired).toEqual(['talk']);
  eventBus.post(AppEvent.ChangeAppState, AppState.RoomLeft);
  expect(play('+Space', button)).toBe(true);
});

test('a callback counts once for a key and is gone with one call', () => {
  const callback = () => fired.push('again');
  manager.registerHotkey(callback, { key: 'KeyP' }, AppState.RoomJoined);
  // The same key once more, as `keyup` is the default. P and R therefore fire once each, which
  // makes two entries and not three.
  manager.registerHotkey(callback, { key: 'KeyP', keyPress: 'keyup' }, AppState.RoomJoined);
  manager.registerHotkey(callback, { key: 'KeyR' }, AppState.RoomJoined);
  play('+P -P +R -R');
  expect(fired).toEqual(['again', 'again']);
  // Takes the callback without a key and drops it for P and R at once, so the count stays at two.
  manager.unregisterHotkey(callback);
  play('+P -P +R -R');
  expect(fired).toHaveLength(2);
});

test('shortcuts rest while a sent message keeps the message input disabled', () => {
  const chat = add('<div><textarea data-qa="input-message"></textarea></div>');
  const input = chat.firstElementChild as HTMLTextAreaElement;
  eventBus.post(AppState.ChatInitialized, chat);
  const focus = (type: string) => input.dispatchEvent(new FocusEvent(type, { bubbles: true }));

  focus('focusin');
  input.disabled = true;
  focus('focusout');
  // The pause that ends the wait after an ordinary field is not enough here: the input lost its
  // focus by being disabled, and shortcuts rest until focus comes back to it.
  vi.advanceTimersByTime(2000);
  play('+C -C');
  expect(fired).toEqual([]);
  focus('focusin');
  play('+C -C');
  expect(fired).toEqual(['camera']);
});
