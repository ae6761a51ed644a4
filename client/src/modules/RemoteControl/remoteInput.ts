import type { KeyModifierName, MouseButton } from '#bridge/types.ts';
import { isMacOS } from '#shared/clientInfo.ts';

/** What the controller does on the other computer, as the two clients name it to each other. */
export const RemoteControlEventType = {
  MouseMove: 'mousemove',
  MouseDown: 'mousedown',
  MouseUp: 'mouseup',
  MouseClick: 'mouseclick',
  DoubleClick: 'doubleclick',
  KeyDown: 'keydown',
  KeyUp: 'keyup',
  KeyTap: 'keytap',
  TypeText: 'typetext',
  Wheel: 'wheel',
} as const;
export type RemoteControlEventType = (typeof RemoteControlEventType)[keyof typeof RemoteControlEventType];

interface KeyPress {
  key?: string;
  /** The UTF-16 code unit of a typed character. */
  char?: number;
  modifiers?: KeyModifierName[];
}

interface Payloads {
  /** Fractions of the shared picture. */
  mousemove: { x: number; y: number };
  mousedown: { button: MouseButton };
  mouseup: { button: MouseButton };
  mouseclick: { button: MouseButton; location: { x: number; y: number }; isDblClick?: boolean };
  doubleclick: undefined;
  keydown: KeyPress;
  keyup: Omit<KeyPress, 'char'>;
  keytap: KeyPress;
  typetext: { text: string };
  wheel: { deltaX: number; deltaY: number };
}

export type RemoteControlEvent = {
  [Type in RemoteControlEventType]: Payloads[Type] extends undefined
    ? { type: Type; payload?: undefined }
    : { type: Type; payload: Payloads[Type] };
}[RemoteControlEventType];

export const RemoteKeyName = {
  BACKSPACE: 'backspace',
  DELETE: 'delete',
  RETURN: 'enter',
  TAB: 'tab',
  ESCAPE: 'escape',
  UP: 'up',
  DOWN: 'down',
  RIGHT: 'right',
  LEFT: 'left',
  HOME: 'home',
  END: 'end',
  PAGEUP: 'pageup',
  PAGEDOWN: 'pagedown',
  F1: 'f1',
  F2: 'f2',
  F3: 'f3',
  F4: 'f4',
  F5: 'f5',
  F6: 'f6',
  F7: 'f7',
  F8: 'f8',
  F9: 'f9',
  F10: 'f10',
  F11: 'f11',
  F12: 'f12',
  META: 'command',
  CMD_L: 'command',
  CMD_R: 'command',
  ALT: 'alt',
  CONTROL: 'control',
  SHIFT: 'shift',
  CAPS_LOCK: 'capslock',
  SPACE: 'space',
  PRINTSCREEN: 'printscreen',
  INSERT: 'insert',
} as const;
export type RemoteKeyName = (typeof RemoteKeyName)[keyof typeof RemoteKeyName];

const keyNames: Readonly<Record<number, RemoteKeyName>> = {
  8: RemoteKeyName.BACKSPACE,
  9: RemoteKeyName.TAB,
  13: RemoteKeyName.RETURN,
  16: RemoteKeyName.SHIFT,
  17: RemoteKeyName.CONTROL,
  18: RemoteKeyName.ALT,
  20: RemoteKeyName.CAPS_LOCK,
  27: RemoteKeyName.ESCAPE,
  32: RemoteKeyName.SPACE,
  33: RemoteKeyName.PAGEUP,
  34: RemoteKeyName.PAGEDOWN,
  35: RemoteKeyName.END,
  36: RemoteKeyName.HOME,
  37: RemoteKeyName.LEFT,
  38: RemoteKeyName.UP,
  39: RemoteKeyName.RIGHT,
  40: RemoteKeyName.DOWN,
  42: RemoteKeyName.PRINTSCREEN,
  44: RemoteKeyName.PRINTSCREEN,
  45: RemoteKeyName.INSERT,
  46: RemoteKeyName.DELETE,
  91: RemoteKeyName.CMD_L,
  92: RemoteKeyName.CMD_R,
  93: RemoteKeyName.CMD_R,
  112: RemoteKeyName.F1,
  113: RemoteKeyName.F2,
  114: RemoteKeyName.F3,
  115: RemoteKeyName.F4,
  116: RemoteKeyName.F5,
  117: RemoteKeyName.F6,
  118: RemoteKeyName.F7,
  119: RemoteKeyName.F8,
  120: RemoteKeyName.F9,
  121: RemoteKeyName.F10,
  122: RemoteKeyName.F11,
  123: RemoteKeyName.F12,
  124: RemoteKeyName.PRINTSCREEN,
  224: RemoteKeyName.META,
};

/** Keys that type a character have no name. */
export function getRemoteKeyName(keyCode: number): RemoteKeyName | undefined {
  return keyNames[keyCode];
}

/**
 * The key of a shortcut goes by its place where its character is of another script: Ctrl+C is the key "с" of a Russian
 * keyboard.
 */
export function getShortcutKeyName({ key, keyCode }: Pick<KeyboardEvent, 'key' | 'keyCode'>): string {
  const isLetterOrDigit = /^[0-9A-Z]$/.test(String.fromCharCode(keyCode));
  if (isLetterOrDigit) return String.fromCharCode(keyCode).toLowerCase();
  const isTypedThere = key.length > 1 || key <= '~';
  return isTypedThere ? key.toLocaleLowerCase() : (signKeys[keyCode] ?? key);
}

const signKeys: Readonly<Record<number, string>> = {
  186: ';',
  187: '=',
  188: ',',
  189: '-',
  190: '.',
  191: '/',
  192: '`',
  219: '[',
  220: '\\',
  221: ']',
  222: "'",
};

/** A key that only adds to a character which is still being composed. */
export function isImeCompositionKey({ keyCode, key }: Pick<KeyboardEvent, 'keyCode' | 'key'>): boolean {
  return keyCode === 229 && key === 'Unidentified';
}

/**
 * Whether the key typed what Option makes on a Mac, as "@" on a German keyboard. The rare signs on its letters don't count:
 * who presses Option and D, which is "∂" there, wants Alt+D.
 */
export function isOptionSign({ key, keyCode, altKey, ctrlKey, metaKey }: KeyPressed): boolean {
  if (!isMacOS || !altKey || ctrlKey || metaKey) return false;
  const isSign = /^[^\p{L}\p{N}\s]$/u.test(key);
  const isOnLetter = /^[A-Z]$/.test(String.fromCharCode(keyCode));
  return isSign && (!isOnLetter || /[!-~€]/.test(key));
}

type KeyPressed = HeldKeys & Pick<KeyboardEvent, 'key' | 'keyCode'>;
type HeldKeys = Pick<KeyboardEvent, 'shiftKey' | 'ctrlKey' | 'altKey' | 'metaKey'>;

export function getKeyModifiers({ shiftKey, ctrlKey, altKey, metaKey }: HeldKeys): KeyModifierName[] {
  const held = { shift: shiftKey, control: ctrlKey, alt: altKey, command: metaKey };
  return modifierNames.filter((name) => held[name]);
}

const modifierNames = ['shift', 'control', 'alt', 'command'] as const;

export function getMouseButtonName(button: number): MouseButton {
  return (['left', 'middle', 'right'] as const)[button] ?? 'left';
}

/** What fingers do on a phone while they control another computer. */
export const RemoteInputMode = { Keyboard: 'keyboard', Mouse: 'mouse' } as const;
export type RemoteInputMode = (typeof RemoteInputMode)[keyof typeof RemoteInputMode];

/** Why control can't be taken, or that it can. */
export function getTakeControlTooltipKey(isControlled: boolean, isAvailable: boolean, hasSeveralDemos: boolean) {
  if (hasSeveralDemos) return 'remoteControl.moreThanOneDemoWarn';
  if (isControlled) return 'remoteControl.alreadyControlled';
  return isAvailable ? 'remoteControl.takeDemoControl' : 'remoteControl.unsupportedPlatform';
}
