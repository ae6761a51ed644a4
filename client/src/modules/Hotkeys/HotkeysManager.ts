import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import { AppEvent, AppState } from '#shared/busEvents.ts';

/** Add them up for several: `KeyModifier.Ctrl | KeyModifier.Alt`. */
export const KeyModifier = { None: 0, Ctrl: 1, Alt: 2, Shift: 4, Meta: 8 } as const;

export interface HotkeyOptions {
  /** The code of the physical key, as `Hotkey` names it. */
  key: string;
  /** On release when absent. */
  keyPress?: 'keyup' | 'keydown';
  modifiers?: number;
}

export type HotkeyCallback = (event: KeyboardEvent) => void;

interface HotkeyRegistration {
  callback: HotkeyCallback;
  appState: AppState;
}

/** Whoever stops for longer has seen that their text field is gone. */
const TYPING_PAUSE_MS = 2000;

/** The keyboard shortcuts of the whole page. Each is live in one state of the application and never while typing. */
export class HotkeysManager {
  private appState: AppState | null = null;
  /** By key, kind of press and modifiers. */
  private readonly callbacks = new Map<string, HotkeyRegistration[]>();
  private hotkeysDisabled = false;
  /**
   * By key, the modifiers held when it went down. A release counts with these, so that Ctrl+C fires when Ctrl is let go
   * first, and never fires what C alone does.
   */
  private readonly latestKeyDownModifiers = new Map<string, number>();
  /** When somebody last wrote during a call, or what they wrote in went; 0 once they have moved on. */
  private typedAt = 0;
  private chatElement: HTMLElement | null = null;
  private hasChatInputBoxFocus = false;
  private readonly disposal = new AbortController();

  constructor() {
    const { signal } = this.disposal;
    globalThis.window?.addEventListener('keydown', this.handleOnKeyPress, { signal });
    globalThis.window?.addEventListener('keyup', this.handleOnKeyPress, { signal });
    globalThis.window?.addEventListener('keydown', this.handleSpaceKey, { capture: true, signal });
    // Firefox and Safari don't tell that a field which is removed loses the focus, so its keys count too: on their way
    // down, as the picture of a controlled computer keeps them.
    for (const type of ['keydown', 'focusout'] as const) {
      globalThis.window?.addEventListener(type, this.handleWriting, { capture: true, signal });
    }
    globalThis.window?.addEventListener('pointerup', this.handlePointerUp, { capture: true, signal });
    eventBus.register(this);
  }

  dispose() {
    this.stopWatchingChat();
    this.disposal.abort();
    this.callbacks.clear();
  }

  /** A callback counts once for the same keys, in the state that it was first registered for. */
  registerHotkey(callback: HotkeyCallback, options: HotkeyOptions, appState: AppState) {
    const hash = hashOf(options.key, options.keyPress ?? 'keyup', options.modifiers);
    const registrations = this.callbacks.get(hash) ?? [];
    if (registrations.some((registration) => registration.callback === callback)) return;
    this.callbacks.set(hash, [...registrations, { callback, appState }]);
  }

  unregisterHotkey(callback: HotkeyCallback) {
    for (const [hash, registrations] of this.callbacks) {
      this.callbacks.set(
        hash,
        registrations.filter((registration) => registration.callback !== callback),
      );
    }
  }

  /** A `ref` for a frame that people write in: the page hears neither its keys nor that it had them when it goes. */
  readonly watchFrame = (frame: HTMLElement | null) => () => {
    if (frame === document.activeElement) this.expectWriting();
  };

  /** What somebody may be writing in goes, and its keys come to the page. */
  expectWriting() {
    this.typedAt = Date.now();
  }

  disableHotkeys() {
    this.hotkeysDisabled = true;
  }

  /** Undoes any number of `disableHotkeys`. */
  enableHotkeys() {
    this.hotkeysDisabled = false;
  }

  @subscribe(AppEvent.ChangeAppState)
  handleAppStateChange({ payload }: BusEvent<typeof AppEvent.ChangeAppState>) {
    this.appState = payload;
  }

  @subscribe(AppState.ChatInitialized)
  handleChatInitialize({ payload: element }: BusEvent<typeof AppState.ChatInitialized>) {
    if (!element) return;
    this.stopWatchingChat();
    this.chatElement = element;
    element.addEventListener('focusin', this.handleChatFocusIn);
    element.addEventListener('focusout', this.handleChatFocusOut);
  }

  private stopWatchingChat() {
    this.chatElement?.removeEventListener('focusin', this.handleChatFocusIn);
    this.chatElement?.removeEventListener('focusout', this.handleChatFocusOut);
  }

  private readonly handleOnKeyPress = (event: KeyboardEvent) => {
    // Presses are followed even where no shortcut runs: the release may come after the focus has moved.
    const modifiers = this.modifiersFor(event);
    if (this.isTyping(event) || modifiers === undefined || this.hotkeysDisabled || isInDialog(event.target)) return;

    const registrations = this.callbacks.get(hashOf(event.code, event.type, modifiers)) ?? [];
    for (const { callback, appState } of registrations) if (appState === this.appState) callback(event);
  };

  /** Also while somebody writes on though a panel that opened, or a chat that began anew, took their field away. */
  private isTyping({ key, target }: KeyboardEvent) {
    if (isTextField(target)) return true;
    if (key === 'Tab') this.typedAt = 0;
    // Only keys that write: whoever has typed the number of a page goes on with the arrows.
    const isWritingOn = key.length === 1 && Date.now() - this.typedAt < TYPING_PAUSE_MS;
    if (isWritingOn) this.typedAt = Date.now();
    return isWritingOn;
  }
  private readonly handleWriting = ({ target }: Event) => {
    if (this.appState === AppState.RoomJoined && isTextField(target)) this.typedAt = Date.now();
  };
  /** A click takes the focus before it ends. */
  private readonly handlePointerUp = () => {
    this.typedAt = 0;
  };

  /** Nothing for the release of a key that writes when its press never came: Windows keeps that of its own shortcuts. */
  private modifiersFor(event: KeyboardEvent) {
    const held = heldModifiers(event);
    if (event.type === 'keydown') {
      if (!event.repeat) this.latestKeyDownModifiers.set(event.code, modifierKeys.has(event.key) ? 0 : held);
      return held;
    }
    // Browsers keep the press of the Escape that ends full screen.
    const unheard = event.key.length > 1 ? KeyModifier.None : undefined;
    const atPress = this.latestKeyDownModifiers.get(event.code) ?? unheard;
    this.latestKeyDownModifiers.delete(event.code);
    return atPress;
  }

  /** During a call the space bar is for talking and does not press the button that has the focus. */
  private readonly handleSpaceKey = (event: KeyboardEvent) => {
    const isOnButton = event.target instanceof HTMLButtonElement && !isInDialog(event.target);
    if (event.code === 'Space' && isOnButton && this.appState === AppState.RoomJoined) event.preventDefault();
  };

  private readonly handleChatFocusIn = ({ target }: FocusEvent) => {
    this.hasChatInputBoxFocus = isMessageInput(target);
    if (this.hasChatInputBoxFocus) this.enableHotkeys();
  };

  /** The message input is disabled while a message goes out; what is typed meanwhile is no shortcut. */
  private readonly handleChatFocusOut = ({ target }: FocusEvent) => {
    const isDisabled = Boolean((target as HTMLTextAreaElement | null)?.disabled);
    if (isMessageInput(target) && isDisabled && this.hasChatInputBoxFocus) this.disableHotkeys();
  };
}

export const hotkeysManager = new HotkeysManager();

const modifierKeys = new Set(['Control', 'Alt', 'Shift', 'Meta']);

function heldModifiers(event: KeyboardEvent): number {
  return (
    (event.ctrlKey ? KeyModifier.Ctrl : 0) |
    (event.altKey ? KeyModifier.Alt : 0) |
    (event.shiftKey ? KeyModifier.Shift : 0) |
    (event.metaKey ? KeyModifier.Meta : 0)
  );
}

function hashOf(key: string, keyPress: string, modifiers: number = KeyModifier.None) {
  return `${key}${keyPress}${modifiers || ''}`;
}

/** A select counts too, where letters find options, and the picture of a computer that this person controls. */
function isTextField(target: EventTarget | null) {
  if (!(target instanceof HTMLElement)) return false;
  return (
    /^(input|textarea)$/i.test(target.tagName) ||
    target.isContentEditable ||
    target.matches('[role=combobox], [role=application]')
  );
}

/** There keys do what they do in any dialog: the space bar presses "Cancel". */
function isInDialog(target: EventTarget | null) {
  return target instanceof HTMLElement && target.closest('dialog, [role=dialog]') !== null;
}

function isMessageInput(target: EventTarget | null) {
  return target instanceof HTMLElement && target.dataset.qa === 'input-message';
}
