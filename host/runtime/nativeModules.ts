import { execFileSync } from 'node:child_process';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import type { KeyModifierName, MouseButton } from '../bridge/types.ts';
import type { Point, ProgramWindow, Rectangle, RuntimeInput } from './runtime.ts';

/**
 * What no shell offers by itself: the system's input and its list of windows. Both shells use the same native modules,
 * which lie beside the program for every system that has a build of them.
 */
export class NativeModules {
  private readonly loaded = new Map<string, unknown>();

  constructor(
    private readonly resourcesFolder: string,
    private readonly notSupported: (what: string) => void,
  ) {}

  get input(): RuntimeInput | undefined {
    return this.load('input', inputOf, 'moving the mouse and pressing keys for somebody else');
  }

  findProgramWindow(id: number): ProgramWindow | undefined {
    const windows = this.load('windows', (native: WindowModule) => native, 'finding the windows of other programs');
    const found = windows?.openWindows().find((window) => window.id === id);
    if (!found) return undefined;
    const { x, y, width, height } = found.position;
    return { title: found.title, bounds: { x, y, width, height } };
  }

  private load<Module, Use>(name: string, use: (native: Module) => Use, purpose: string): Use | undefined {
    if (!this.loaded.has(name)) {
      try {
        const file = join(this.resourcesFolder, 'out', 'native', `${name}.${process.platform}-${process.arch}.node`);
        this.loaded.set(name, use(createRequire(import.meta.url)(file) as Module));
      } catch {
        this.loaded.set(name, undefined);
        this.notSupported(purpose);
      }
    }
    return this.loaded.get(name) as Use | undefined;
  }
}

/** As much of the modules as is used. Their calls act at once. */
interface WindowModule {
  openWindows(): { id: number; title: string; position: Rectangle }[];
}

interface InputModule {
  /** Linux only. */
  setXDisplayName?(name: string): void;
  setMouseDelay(milliseconds: number): void;
  getMousePos(): Point;
  /** On Windows a place is found by the size of the whole desktop, which it measures only once by itself. */
  updateScreenMetrics(): void;
  moveMouse(x: number, y: number): void;
  dragMouse(x: number, y: number): void;
  mouseToggle(state: 'down' | 'up', button: MouseButton): void;
  mouseClick(button: MouseButton, isDouble: boolean): void;
  scrollMouse(x: number, y: number): void;
  keyToggle(key: string, state: 'down' | 'up', modifiers: readonly KeyModifierName[]): void;
  keyTap(key: string, modifiers: readonly KeyModifierName[]): void;
  unicodeTap(codeUnit: number): void;
  /** With no characters a minute it makes no pause between them. */
  typeStringDelayed(text: string, charactersPerMinute: number): void;
}

function inputOf(native: InputModule): RuntimeInput {
  // Else each step of the pointer holds the whole application up.
  native.setMouseDelay(0);
  // By itself it acts on the first display, whichever the application stands on.
  if (process.env['DISPLAY']) native.setXDisplayName?.(process.env['DISPLAY']);
  const [stepsLeft, stepsUp] = [stepCounter(), stepCounter()];
  /** Displays may have come, gone or changed since the last one. */
  const onPresentDesktop = (move: (x: number, y: number) => void, { x, y }: Point) => {
    native.updateScreenMetrics();
    move(x, y);
  };
  return {
    get hasLatinKeys() {
      return hasLatinKeys();
    },
    pointer: () => native.getMousePos(),
    movePointer: (point) => onPresentDesktop(native.moveMouse, point),
    dragPointer: (point) => onPresentDesktop(native.dragMouse, point),
    toggleButton: (button, isDown) => native.mouseToggle(isDown ? 'down' : 'up', button),
    click: (button, isDouble) => native.mouseClick(button, isDouble),
    scroll: (deltaX, deltaY) => native.scrollMouse(stepsLeft(deltaX), stepsUp(deltaY)),
    toggleKey: (key, isDown, modifiers) => native.keyToggle(checked(key), isDown ? 'down' : 'up', modifiers),
    tapKey: (key, modifiers) => native.keyTap(checked(key), modifiers),
    typeCharacter: (codeUnit) => native.unicodeTap(codeUnit),
    typeText: (text) => native.typeStringDelayed(text, 0),
  };
}

/** On Linux the module ends the whole program at a key that it does not find, as Caps Lock always and F14 mostly. */
function checked(key: string) {
  const isMissing = process.platform === 'linux' && (key === 'capslock' || (/^\D$/.test(key) && !hasLatinKeys()));
  if (isMissing || !keyNames.test(key)) throw new Error('This key is not there');
  return key;
}

/** How long a look at the keyboard holds: the person may change its layout. */
const keyboardMs = 5000;
let seenKeyboard = { at: -Infinity, hasLatinKeys: true };

function hasLatinKeys() {
  if (process.platform === 'linux' && performance.now() - seenKeyboard.at > keyboardMs) {
    const keyboard = describeKeyboard();
    seenKeyboard = { at: performance.now(), hasLatinKeys: !keyboard || /\[ *a, *A\b/.test(keyboard) };
  }
  return seenKeyboard.hasLatinKeys;
}

/** What each key makes. The display server itself needs this program, so it is there. */
function describeKeyboard() {
  const words = ['-w0', '-xkb', process.env['DISPLAY'] ?? ':0', '-'];
  try {
    return execFileSync('xkbcomp', words, { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'], timeout: 1000 });
  } catch {
    return undefined;
  }
}

const keyNames =
  /^(.|backspace|delete|enter|tab|escape|up|down|right|left|home|end|pageup|pagedown|f[1-9]|f1[0-2]|command|alt|control|shift|capslock|space|printscreen|insert)$/;

/** Of a browser's wheel. The module counts notches on Linux, 120 to a notch on Windows, and pixels on macOS. */
const pixelsPerStep = { linux: 100, win32: 100 / 120 }[process.platform as string] ?? 1;

/** Browsers count down and right as plus, the module up and left. What is too little for a step waits for more of it. */
function stepCounter() {
  let rest = 0;
  return (pixels: number) => {
    rest -= pixels / pixelsPerStep;
    const steps = Math.round(rest);
    rest -= steps;
    return steps;
  };
}
