// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { logger } from '../Telemetry/logger.ts';
import { getNormalizedVideoPoint } from './getNormalizedVideoPoint.ts';
import { passInputToHost } from './passInputToHost.ts';
import type { RemoteControlEvent } from './remoteInput.ts';
import { SurfaceInput } from './SurfaceInput.ts';
import { TextFieldInput } from './TextFieldInput.ts';

/**
 * `vi.mock` is moved above the imports, so the state that its factory refers to has to be hoisted
 * with it.
 */
const system = vi.hoisted(() => ({ isMacOS: false }));
vi.mock('#shared/clientInfo.ts', async (original) => ({
  ...(await original<object>()),
  // A getter reads the flag anew at each access. A test can thus change the system after the
  // modules have been loaded, while the other exports stay the real ones.
  get isMacOS() {
    return system.isMacOS;
  },
}));

afterEach(() => {
  system.isMacOS = false;
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

// The last column tells the outcome: a list is the one call that the host gets, a string is the
// name in the warning about missing fields, and `null` means that there is no call and the warning
// isn't compared. Values of a wrong type, such as `'0.5'` for a number, are expected to count as
// missing, while 0 is expected to pass.
test.each([
  ['mousemove', { x: 0, y: 0 }, ['mouseMove', 0, 0]],
  ['mousemove', { x: 0.5 }, 'MouseMove'],
  ['mousemove', { x: '0.5', y: [] }, 'MouseMove'],
  ['keytap', { key: { a: 1 }, char: -1 }, 'KeyTap'],
  ['typetext', null, 'TypeText'],
  ['mousedown', { button: 'right' }, ['mouseDown', 'right']],
  ['mouseup', {}, 'MouseUp'],
  [
    'mouseclick',
    { button: 'left', location: { x: 0, y: 1 } },
    ['mouseClick', { button: 'left', location: { x: 0, y: 1 }, isDblClick: false }],
  ],
  ['mouseclick', { button: 'left' }, 'MouseClick'],
  ['doubleclick', undefined, ['mouseDoubleClick']],
  ['keydown', { char: 65, modifiers: ['shift'] }, ['keyDown', { char: 65, modifiers: ['shift'] }]],
  ['keyup', { char: 65 }, 'KeyUp'],
  ['keytap', { key: 'enter' }, ['keyTap', { key: 'enter', modifiers: [] }]],
  ['typetext', { text: '' }, 'TypeText'],
  ['wheel', { deltaX: 0, deltaY: -3 }, ['mouseWheel', 0, -3]],
  ['constructor', {}, null],
])('the host gets %s %o', (type, payload, expected) => {
  const warn = vi.spyOn(logger, 'warn').mockReturnValue(undefined);
  const calls: unknown[] = [];
  // The proxy answers whatever method is asked for with a recorder, so a call to the wrong method
  // would show up by its name. The call is recorded before the promise is returned, so the test
  // has nothing to await.
  const record =
    (_: object, name: string) =>
    (...args: unknown[]) =>
      Promise.resolve(calls.push([name, ...args]));
  vi.stubGlobal('desktopRemoteControlApi', new Proxy({}, { get: record }));
  passInputToHost({ type, payload });

  expect(calls).toEqual(Array.isArray(expected) ? [expected] : []);
  if (typeof expected === 'string') {
    expect(warn.mock.calls[0]![0]).toBe(`Remote control: ${expected} event missing required fields`);
  }
});

/**
 * The picture is 16:9 and its element starts at (100, 50). At 1600 by 900 it fills the element; at
 * 800 by 800 it is 450 high, with a bar of 175 above and below.
 */
const video = (width: number, height: number) =>
  ({
    videoWidth: 1600,
    videoHeight: 900,
    getBoundingClientRect: () => ({ left: 100, top: 50, width, height }),
  }) as HTMLVideoElement;

// For the middle, (500 - 100) / 800 and (450 - 50 - 175) / 450 both give 0.5. The other two points
// come out negative on one axis and are held at 0.
test.each([
  ['in the middle', 500, 450, { x: 0.5, y: 0.5 }],
  ['on the bar above', 500, 60, { x: 0.5, y: 0 }],
  ['left of the picture', 0, 450, { x: 0, y: 0.5 }],
])('a point %s', (_, x, y, expected) => {
  expect(getNormalizedVideoPoint(x, y, video(800, 800))).toEqual(expected);
});

/**
 * The two empty methods let a handler be called directly, without a real event. Modifiers that
 * aren't given are `undefined` and count as not held.
 */
const key = (key: string, keyCode: number, held = {}) =>
  ({ key, keyCode, ...held, preventDefault() {}, stopPropagation() {} }) as KeyboardEvent;

/** What the other computer is told, in short, of what happens on the surface, `fire` included. */
function startSurface({ isMobile = false } = {}) {
  const sent: string[] = [];
  // The values of the payload are joined by spaces, so an empty list of modifiers leaves a space
  // at the end, as in "keyup alt ". The expected strings depend on it.
  const send = ({ type, payload = {} }: RemoteControlEvent) => sent.push([type, ...Object.values(payload)].join(' '));
  const input = new SurfaceInput({ send, getVideo: () => video(1600, 900), isMobile });
  const surface = document.body.appendChild(document.createElement('div'));
  const stop = input.listen(surface);
  // The fields are laid over a plain event, which has no `key`, `button` or `clientX` of its own.
  // The surface stands in the body, so an event on it also passes the listener on the document.
  const fire = (type: string, fields: object = {}, target: EventTarget = surface) =>
    target.dispatchEvent(Object.assign(new Event(type, { bubbles: true }), fields));
  return { sent, fire, stop };
}

// Unlike the tests on a surface, this one calls the handlers directly and compares the whole
// payload. That also shows which field carries the key: `char` for a character, `key` for a named
// key or a shortcut. The code 229 belongs to an input method and sends nothing.
test('a character travels in one piece, named keys and shortcuts as press and release', () => {
  const sent: string[] = [];
  const send = ({ type, payload }: RemoteControlEvent) => sent.push(`${type} ${JSON.stringify(payload)}`);
  const input = new SurfaceInput({ send, getVideo: () => null, isMobile: false });
  const press = (event: KeyboardEvent) => {
    input.handleKeyDown(event);
    input.handleKeyUp(event);
  };
  press(key('A', 65, { shiftKey: true }));
  press(key(' ', 32));
  press(key('c', 67, { ctrlKey: true }));
  press(key('Unidentified', 229));
  // Shift is let go before the letter: it must not stay held there.
  input.handleKeyDown(key('B', 66, { shiftKey: true }));
  press(key('Shift', 16));
  // The character was never noted as being down, so its release sends nothing, although the key
  // now calls itself "b" instead of "B".
  input.handleKeyUp(key('b', 66));
  expect(sent).toEqual([
    'keydown {"char":65,"modifiers":["shift"]}',
    'keydown {"key":"space","modifiers":[]}',
    'keyup {"key":"space","modifiers":[]}',
    'keydown {"key":"c","modifiers":["control"]}',
    'keyup {"key":"c","modifiers":["control"]}',
    'keydown {"char":66,"modifiers":["shift"]}',
    'keydown {"key":"shift","modifiers":[]}',
    'keyup {"key":"shift","modifiers":[]}',
  ]);
});

test('a sign that AltGr makes on Windows is no shortcut there', () => {
  const { sent, fire } = startSurface();
  fire('keydown', key('Control', 17, { ctrlKey: true }));
  fire('keydown', key('AltGraph', 18, { ctrlKey: true, altKey: true }));
  // What the setup sent is dropped, so that only the effect of the signs is compared.
  sent.length = 0;
  // The first sign lets go of Alt and Control before it is sent. For the second they are already
  // up, and their own releases at the end find nothing to let go of.
  fire('keydown', key('@', 81));
  fire('keydown', key('€', 69));
  fire('keyup', key('Control', 17));
  fire('keyup', key('AltGraph', 18));
  expect(sent).toEqual(['keyup alt ', 'keyup control ', 'keydown 64 ', 'keydown 8364 ']);
});

const accent = key('Dead', 219);
const shift = { shiftKey: true };

// Each row gives the keys pressed, the signs that the browser would then tell by `keypress`, and
// what is sent. In the row for "ë", the accent releases the space bar and Shift at once, because
// their own releases may not be told while it waits. In the row for Alt+E, Alt makes the accent
// key a shortcut, so no accent is opened and the next "e" is an ordinary character, 101.
test.each([
  ['"ê"', [accent, key('e', 69)], ['ê'], ['keydown 234 ']],
  ['"Ê"', [accent, key('Shift', 16, shift), key('E', 69, shift)], ['Ê'], ['keydown shift shift', 'keydown 202 shift']],
  ['"ê" of a browser that names the key so', [accent, key('ê', 69)], ['ê'], ['keydown 234 ']],
  ['a quotation mark, made with the space bar', [accent, key(' ', 32)], ["'"], ['keydown 39 ']],
  ['two signs that make none together', [accent, key('t', 84)], ['^', 't'], ['keydown 94 ', 'keydown 116 ']],
  [
    'two signs, by which the browser names the key',
    [accent, key('^t', 84)],
    ['^', 't'],
    ['keydown 94 ', 'keydown 116 '],
  ],
  ['Ctrl+C behind an accent', [accent, key('c', 67, { ctrlKey: true })], [], ['keydown c control', 'keyup c ']],
  ['F1 behind an accent', [accent, key('F1', 112)], [], ['keydown f1 ', 'keyup f1 ']],
  [
    '"ë", made with Shift while the space bar was still down',
    [key(' ', 32), key('Shift', 16, shift), key('Dead', 219, shift), key('e', 69)],
    ['ë'],
    ['keydown space ', 'keydown shift shift', 'keyup space ', 'keyup shift ', 'keydown 235 '],
  ],
  [
    '"ê" after Shift was pressed in vain',
    [accent, key('Shift', 16, shift), key('e', 69)],
    ['ê'],
    ['keydown shift shift', 'keyup shift ', 'keydown 234 '],
  ],
  [
    'Alt+E of a Mac',
    [key('Dead', 69, { altKey: true }), key('e', 69)],
    [],
    ['keydown e alt', 'keyup e ', 'keydown 101 '],
  ],
  [
    'an accent made with AltGr, which is still held',
    [key('Control', 17), key('AltGraph', 18), key('Dead', 50), key('n', 78)],
    ['ñ'],
    ['keydown control ', 'keydown alt ', 'keyup alt ', 'keyup control ', 'keydown 241 '],
  ],
])('an accent arrives with its letter: %s', (_, keys, signs, expected) => {
  const { sent, fire } = startSurface();
  const preventDefault = vi.fn();
  for (const pressed of keys) {
    // Clearing before each key leaves only the calls of the last one, which decide whether
    // `keypress` follows.
    preventDefault.mockClear();
    fire('keydown', { ...pressed, preventDefault });
  }
  // Browsers tell the signs of the last key only if it was left to them.
  if (!preventDefault.mock.calls.length)
    for (const sign of signs) fire('keypress', { ...keys.at(-1), charCode: sign.charCodeAt(0) });
  expect(sent).toEqual(expected);
});

/**
 * Control isn't held in these cases, so it is pressed first: Alt would otherwise be let go alone,
 * which opens a menu on Windows.
 */
const letGoOfAlt = ['keydown control ', 'keyup alt ', 'keyup control '];

// The second column says whether the system is macOS. For a sign, Alt is let go before it is
// typed, and the later release of Alt adds nothing. For a shortcut, Alt stays down until its own
// release, which is therefore the last thing sent. The dash keeps "shift" among its modifiers;
// only "alt" is taken out.
test.each([
  ['"@" of a German keyboard', true, key('@', 76, { altKey: true }), [...letGoOfAlt, 'keydown 64 ']],
  ['"€", which lies on a letter too', true, key('€', 69, { altKey: true }), [...letGoOfAlt, 'keydown 8364 ']],
  [
    'a long dash, made with Shift',
    true,
    key('—', 189, { altKey: true, shiftKey: true }),
    [...letGoOfAlt, 'keydown 8212 shift'],
  ],
  ['Alt+F', true, key('ƒ', 70, { altKey: true }), ['keydown f alt', 'keyup f ', 'keyup alt ']],
  ['Alt+D', true, key('∂', 68, { altKey: true }), ['keydown d alt', 'keyup d ', 'keyup alt ']],
  ['Alt and space', true, key('\u00A0', 32, { altKey: true }), ['keydown space alt', 'keyup space ', 'keyup alt ']],
  ['Alt and minus of Windows', false, key('-', 189, { altKey: true }), ['keydown - alt', 'keyup - ', 'keyup alt ']],
])('what Option makes on a Mac is typed, and shortcuts stay shortcuts: %s', (_, isMacOS, pressed, expected) => {
  system.isMacOS = isMacOS;
  const { sent, fire } = startSurface();
  fire('keydown', key('Alt', 18, { altKey: true }));
  sent.length = 0;
  fire('keydown', pressed);
  fire('keyup', key(pressed.key, pressed.keyCode));
  fire('keyup', key('Alt', 18));
  expect(sent).toEqual(expected);
});

// Option is physically down all the time, but the first sign has released Alt on the other side.
// When Shift is pressed, "alt" must therefore be missing from its modifiers, or Alt would come
// down again and turn the backslash, 92, into a shortcut. The release of Shift passes on the
// modifiers as the event tells them, which is why "alt" appears there.
test('Option stays down for several signs, also for those that need Shift', () => {
  system.isMacOS = true;
  const { sent, fire } = startSurface();
  const option = { altKey: true };
  const both = { altKey: true, shiftKey: true };
  fire('keydown', key('Alt', 18, option));
  sent.length = 0;
  fire('keydown', key('[', 53, option));
  fire('keydown', key('Shift', 16, both));
  fire('keydown', key('\\', 55, both));
  fire('keyup', key('Shift', 16, option));
  fire('keydown', key(']', 54, option));
  expect(sent).toEqual([
    ...letGoOfAlt,
    'keydown 91 ',
    'keydown shift shift',
    'keydown 92 shift',
    'keyup shift alt',
    'keydown 93 ',
  ]);
});

const control = { ctrlKey: true };
const command = { metaKey: true };

// The rows give the keys pressed, the keys released and the name to look for. On macOS only the
// release of Command is told, and it has to release "c" as well. In the last row the second "c"
// comes without Control: it releases the shortcut first and is then sent as the character 99,
// which isn't counted under the name.
test.each([
  ['minus', [key('-', 189, control)], [key('-', 189, control)], '-'],
  ['the Russian "с", released without Control', [key('с', 67, control)], [key('с', 67)], 'c'],
  ['the Russian "ю"', [key('ю', 190, control)], [key('ю', 190)], '.'],
  ['a shifted digit', [key('!', 49, { ...control, shiftKey: true })], [key('1', 49)], '1'],
  ['on macOS, which tells of Command only', [key('Meta', 91, command), key('c', 67, command)], [key('Meta', 91)], 'c'],
  ['a key that still types once Control is up', [key('c', 67, control), key('c', 67)], [key('c', 67)], 'c'],
])('a shortcut releases what it pressed: %s', (_, pressed, released, name) => {
  const { sent, fire } = startSurface();
  for (const event of pressed) fire('keydown', event);
  for (const event of released) fire('keyup', event);
  // The space after the name keeps "c" from also matching a longer name that begins with it.
  const about = (type: string) => sent.filter((event) => event.startsWith(`${type} ${name} `)).length;
  expect([about('keydown'), about('keyup')]).toEqual([1, 1]);
});

test.each([
  ['the focus goes', (fire: ReturnType<typeof startSurface>['fire']) => fire('blur')],
  ['the page goes', (fire: ReturnType<typeof startSurface>['fire']) => fire('pagehide', {}, window)],
  ['control ends', (_: unknown, stop: () => void) => stop()],
])('nothing stays pressed there when %s', (_, end) => {
  const { sent, fire, stop } = startSurface();
  fire('keydown', key('Shift', 16, { shiftKey: true }));
  fire('mousedown', { button: 0 });
  sent.length = 0;
  end(fire, stop);
  // What comes later says nothing new.
  fire('keyup', key('Shift', 16));
  // After `blur` or `pagehide` the listeners still run, but nothing is noted as held any more.
  // After `stop` they are gone. Either way, a second release must not be sent.
  fire('mouseup', { button: 0 });
  expect(sent).toEqual(['keyup shift ', 'mouseup left']);
});

// The element begins at 100 and is 1600 wide, so 100 gives 0, 900 gives 0.5 and 1300 gives 0.75.
// The first move goes out at once; the one to 500 is replaced by the one to 900 before the
// interval ends. Press and release each flush the waiting move, so it comes before them. The
// second `mouseup` finds the button already up.
test('a button is pressed where the pointer has come to, however fast it moved, and released anywhere', () => {
  const { sent, fire, stop } = startSurface();
  for (const clientX of [100, 500, 900]) fire('mousemove', { clientX, clientY: 500 });
  fire('mousedown', { button: 0 });
  fire('mousemove', { clientX: 1300, clientY: 500 });
  fire('mouseup', { button: 0 }, document.body);
  fire('mouseup', { button: 0 }, document.body);
  stop();
  expect(sent).toEqual([
    'mousemove 0 0.5',
    'mousemove 0.5 0.5',
    'mousedown left',
    'mousemove 0.75 0.5',
    'mouseup left',
  ]);
});

test('a tap on a phone lands where the finger was, and lasts long enough', () => {
  // The clock has to be replaced before the surface is used, so that the delayed release runs on
  // fake time.
  vi.useFakeTimers();
  const { sent, fire, stop } = startSurface({ isMobile: true });
  // As browsers tell of it.
  for (const type of ['mousemove', 'mousedown', 'mouseup']) fire(type, { button: 0, clientX: 900, clientY: 500 });
  expect(sent).toEqual(['mousemove 0.5 0.5', 'mousedown left']);
  // The release is delayed by 100 ms on a phone; until then only the move and the press have been
  // sent.
  vi.advanceTimersByTime(100);
  expect(sent.at(-1)).toBe('mouseup left');
  stop();
  vi.useRealTimers();
});

// The first turn is sent at once and sets the sum back to zero. The other three fall within the
// interval and go out together as 300, so no distance is lost.
test('fast turns of the wheel add up', () => {
  vi.useFakeTimers();
  const { sent, fire, stop } = startSurface();
  for (let turn = 0; turn < 4; turn++) fire('wheel', { deltaX: 0, deltaY: 100 });
  vi.advanceTimersByTime(100);
  expect(sent).toEqual(['wheel 0 100', 'wheel 0 300']);
  stop();
  vi.useRealTimers();
});

test('what a phone types arrives once, by whichever event tells of it', () => {
  const sent: unknown[] = [];
  // The first value of the payload is the text of typed text or the name of a tapped key, so both
  // can stand in one list.
  const send = ({ payload }: RemoteControlEvent) => sent.push(Object.values(payload!)[0]);
  const input = new TextFieldInput({ send, isTextFollowed: true });
  const field = { value: 'text' };
  input.attach(field);

  // A real keyboard, two keys overlapping.
  input.handleKeyDown(key('a', 65));
  input.handleInput({ data: 'a', inputType: 'insertText' });
  input.handleKeyDown(key('b', 66));
  input.handleInput({ data: 'b', inputType: 'insertText' });
  // The text of "a" was sent when it arrived in the field and was noted under the key pressed
  // last, 65. Its release takes that note away and sends nothing, even though "b" has been pressed
  // since.
  input.handleKeyUp(key('a', 65));
  input.handleKeyUp(key('b', 66));
  // The keyboard on the screen: a word is composed, then a letter deleted.
  input.handleCompositionStart();
  input.handleInput({ data: 'wor', inputType: 'insertCompositionText' });
  input.handleCompositionEnd({ data: 'word' });
  input.handleKeyDown(key('Unidentified', 229));
  input.handleInput({ data: null, inputType: 'deleteContentBackward' });
  input.handleKeyUp(key('Unidentified', 229));
  // A real keyboard of a tablet again: an accent, then its letter.
  input.handleKeyDown(key('Process', 229));
  input.handleCompositionStart();
  // The release names the accent key itself, 219, not 229. It is left out because the key pressed
  // last was 229, whose text comes with the composition.
  input.handleKeyUp(key('Dead', 219));
  input.handleKeyDown(key('Process', 229));
  input.handleCompositionEnd({ data: 'ê' });
  // The composition is over by now, so only the remembered 229 keeps this release from typing an
  // "e" after the "ê".
  input.handleKeyUp(key('e', 69));
  expect(sent).toEqual(['a', 'b', 'word', 'backspace', 'ê']);

  field.value += 'text';
  input.handleKeyDown(key('Enter', 13));
  input.handleKeyUp(key('Enter', 13));
  // Enter clears the field by filling it with blanks again, so the value is trimmed before it is
  // compared.
  expect([sent.at(-1), field.value.trim()]).toEqual(['enter', '']);
});

test.each([
  ['Android, which tells of no deletion in an empty field', true, 10],
  ['iPhones, which tell of each key', false, 0],
])('there is always something to delete on %s', (_, isTextFollowed, blanks) => {
  const send = vi.fn();
  const input = new TextFieldInput({ send, isTextFollowed });
  const field = { value: '' };
  input.attach(field);
  const full = ' '.repeat(blanks);
  expect(field.value).toBe(full);
  input.handleCompositionEnd({ data: 'word' });
  expect(field.value).toBe(full);
  // Takes away one blank, as a deletion would. The nine that are left are fewer than ten, so the
  // field is filled up again; the empty field of the other case stays empty.
  field.value = field.value.slice(1);
  input.handleInput({ data: null, inputType: 'deleteContentBackward' });
  expect(field.value).toBe(full);
  const sent = send.mock.calls.map(([{ payload }]) => Object.values(payload)[0]);
  // A finished composition is sent in both cases. The deletion is sent from the field only where
  // text is followed; elsewhere the release of the key would tell of it.
  expect(sent).toEqual(isTextFollowed ? ['word', 'backspace'] : ['word']);
});
