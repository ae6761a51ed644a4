import type { KeyModifierName, MouseButton } from '#bridge/types.ts';
import { throttle } from '#shared/timing.ts';
import { getNormalizedVideoPoint } from './getNormalizedVideoPoint.ts';
import {
  getKeyModifiers,
  getMouseButtonName,
  getRemoteKeyName,
  getShortcutKeyName,
  isImeCompositionKey,
  isOptionSign,
  type RemoteControlEvent,
  RemoteControlEventType,
  RemoteKeyName,
} from './remoteInput.ts';

type KeyEvent = Pick<
  KeyboardEvent,
  'key' | 'keyCode' | 'shiftKey' | 'ctrlKey' | 'altKey' | 'metaKey' | 'preventDefault' | 'stopPropagation'
>;

interface SurfaceInputParams {
  send(event: RemoteControlEvent): void;
  /** The picture of the other computer. */
  getVideo(): HTMLVideoElement | null | undefined;
  isMobile: boolean;
}

/**
 * Turns what a person does over the picture of another computer into input for that computer. What this person no longer
 * holds is released there, also when the release comes to another place or never.
 */
export class SurfaceInput {
  /** The keys that are down there, by the code that comes again with their release: the character may have changed. */
  private readonly keysDown = new Map<number, string>();
  private readonly buttonsDown = new Set<MouseButton>();
  /** An accent waits for its letter. Meanwhile Chromium on Linux doesn't tell which keys are let go. */
  private isAccentOpen = false;
  private scrolled = { deltaX: 0, deltaY: 0 };
  private swipeStart: { x: number; y: number } | undefined;

  constructor(private readonly params: SurfaceInputParams) {}

  listen(surface: HTMLElement): () => void {
    const listening = new AbortController();
    const { signal } = listening;
    const on = <Name extends keyof HTMLElementEventMap>(
      name: Name,
      handle: (event: HTMLElementEventMap[Name]) => void,
    ) => surface.addEventListener(name, handle, { signal, passive: false });

    for (const name of ['mousemove', 'mousedown', 'wheel'] as const) on(name, this.releaseUntold);
    on('click', consume);
    on('dblclick', this.handleDoubleClick);
    on('mousedown', this.handleMouseDown);
    on('blur', this.releaseAll);
    const anywhere = { signal, capture: true };
    surface.ownerDocument.addEventListener('mouseup', this.handleMouseUp, anywhere);
    window.addEventListener('pagehide', this.releaseAll, anywhere);
    on('mousemove', this.handleMouseMove);
    on('wheel', this.handleWheel);
    if (this.params.isMobile) {
      on('touchstart', this.handleTouchStart);
      on('touchmove', this.handleTouchMove);
    } else {
      on('keydown', this.handleKeyDown);
      on('keypress', this.handleKeyPress);
      on('keyup', this.handleKeyUp);
    }
    return () => {
      listening.abort();
      this.releaseAll();
      for (const send of [this.sendMove, this.sendWheel, this.sendSwipe]) send.cancel();
    };
  }

  readonly handleKeyDown = (event: KeyEvent) => {
    if (isImeCompositionKey(event)) return;
    this.releaseUntold(event);
    const { key, keyCode } = event;
    const isMadeByOption = isOptionSign(event);
    const modifiers = getKeyModifiers(event).filter((modifier) => !isMadeByOption || modifier !== 'alt');
    const isShortcut = modifiers.some((modifier) => modifier !== 'shift');
    // What an accent and the next key make is told by `keypress` alone, which doesn't come for a consumed key.
    if (!isShortcut && (key === 'Dead' || (this.isAccentOpen && isMergedWithAccent(event)))) {
      event.stopPropagation();
      this.isAccentOpen = key === 'Dead';
      this.releaseUntold();
      return;
    }
    // Tab and the browser's own shortcuts are meant for the other computer too.
    consume(event);
    const isCharacter = !getRemoteKeyName(keyCode) && key.length === 1 && !isShortcut;
    const name = isCharacter ? undefined : (getRemoteKeyName(keyCode) ?? getShortcutKeyName(event));
    // A key that is held means something else once a modifier beside it has changed.
    if (this.keysDown.get(keyCode) !== name) this.releaseKey(keyCode, modifiers);

    if (name) {
      this.pressKey(keyCode, name, modifiers);
      if (!isModifier(name)) this.releaseUntold();
      return;
    }
    this.isAccentOpen = false;
    this.sendCharacter(key.charCodeAt(0), modifiers);
  };

  private readonly handleKeyPress = (event: KeyboardEvent) => {
    consume(event);
    // Its `key` may still be the one of the letter alone.
    this.sendCharacter(event.charCode, event.shiftKey ? ['shift'] : []);
  };

  readonly handleKeyUp = (event: KeyEvent) => {
    const { keyCode } = event;
    const modifiers = getKeyModifiers(event);
    // On macOS the release of a key is not told while Command is held.
    if (getRemoteKeyName(keyCode) === RemoteKeyName.META) {
      for (const [code, name] of this.keysDown) if (!isModifier(name)) this.releaseKey(code, modifiers);
    }
    this.releaseKey(keyCode, modifiers);
  };

  /** It travels in one piece, without a release. */
  private sendCharacter(char: number, modifiers: KeyModifierName[]) {
    this.releaseAlt();
    this.params.send({ type: RemoteControlEventType.KeyDown, payload: { char, modifiers } });
  }

  /**
   * Option of a Mac is Alt there, and AltGr, as browsers on Windows tell of it, is Control and Alt. Held there, they would
   * turn the sign that they make into a shortcut.
   */
  private releaseAlt() {
    if (!this.keysDown.has(ALT)) return;
    // Alt that is let go alone opens the menu of a program on Windows.
    if (!this.keysDown.has(CONTROL)) this.pressKey(CONTROL, RemoteKeyName.CONTROL, []);
    for (const keyCode of [ALT, CONTROL]) this.releaseKey(keyCode, []);
  }

  private pressKey(keyCode: number, key: string, held: KeyModifierName[]) {
    this.keysDown.set(keyCode, key);
    // What was let go for a sign would come down again with Shift, and turn the next sign into a shortcut.
    const down = [...this.keysDown.values()];
    const modifiers = isModifier(key) ? held.filter((name) => down.includes(name)) : held;
    this.params.send({ type: RemoteControlEventType.KeyDown, payload: { key, modifiers } });
  }

  private releaseKey(keyCode: number, modifiers: KeyModifierName[]) {
    const key = this.keysDown.get(keyCode);
    if (!key) return;
    this.keysDown.delete(keyCode);
    this.params.send({ type: RemoteControlEventType.KeyUp, payload: { key, modifiers } });
  }

  /** While an accent waits, nothing stays down but the modifiers that the event, if any, says to be held. */
  private readonly releaseUntold = (event?: KeyEvent | MouseEvent) => {
    if (!this.isAccentOpen) return;
    const held: string[] = event ? getKeyModifiers(event) : [];
    if (!held.includes('alt')) this.releaseAlt();
    for (const [keyCode, name] of this.keysDown) if (!held.includes(name)) this.releaseKey(keyCode, []);
  };

  private readonly releaseAll = () => {
    for (const keyCode of this.keysDown.keys()) this.releaseKey(keyCode, []);
    for (const button of this.buttonsDown) this.releaseButton(button);
  };

  private readonly handleDoubleClick = (event: MouseEvent) => {
    consume(event);
    this.params.send({ type: RemoteControlEventType.DoubleClick });
  };

  private readonly handleMouseDown = (event: MouseEvent) => {
    const button = getMouseButtonName(event.button);
    // A button acts where the pointer is. A move that came after the press would drag something along.
    this.sendMove.flush();
    // A finger may tap again before its late release.
    this.releaseButton(button);
    this.buttonsDown.add(button);
    this.params.send({ type: RemoteControlEventType.MouseDown, payload: { button } });
  };

  private readonly handleMouseUp = (event: MouseEvent) => {
    const button = getMouseButtonName(event.button);
    if (!this.buttonsDown.has(button)) return;
    this.sendMove.flush();
    // A finger's press and release come at once, which is too short for some programs.
    if (this.params.isMobile) setTimeout(() => this.releaseButton(button), INTERVAL_MS);
    else this.releaseButton(button);
  };

  private releaseButton(button: MouseButton) {
    if (!this.buttonsDown.delete(button)) return;
    this.params.send({ type: RemoteControlEventType.MouseUp, payload: { button } });
  }

  private readonly handleMouseMove = ({ clientX, clientY }: MouseEvent) => this.sendMove(clientX, clientY);

  private readonly handleWheel = (event: WheelEvent) => {
    consume(event);
    this.scrolled.deltaX += event.deltaX;
    this.scrolled.deltaY += event.deltaY;
    this.sendWheel();
  };

  private readonly handleTouchStart = ({ touches }: TouchEvent) => {
    const [finger, another] = touches;
    this.swipeStart = finger && !another ? { x: finger.clientX, y: finger.clientY } : undefined;
  };

  private readonly handleTouchMove = (event: TouchEvent) => {
    const [finger] = event.touches;
    if (!this.swipeStart || !finger) return;
    event.preventDefault();
    // The picture follows the finger: up scrolls down.
    this.sendSwipe(this.swipeStart.x - finger.clientX, this.swipeStart.y - finger.clientY);
  };

  private readonly sendMove = throttle((clientX: number, clientY: number) => {
    const video = this.params.getVideo();
    // Before its first frame nothing can be pointed at.
    if (!video?.videoWidth || !video.videoHeight) return;
    const payload = getNormalizedVideoPoint(clientX, clientY, video);
    this.params.send({ type: RemoteControlEventType.MouseMove, payload });
  }, INTERVAL_MS);

  private readonly sendWheel = throttle(() => {
    const { deltaX, deltaY } = this.scrolled;
    this.scrolled = { deltaX: 0, deltaY: 0 };
    this.scroll(deltaX, deltaY);
  }, INTERVAL_MS);
  private readonly sendSwipe = throttle((deltaX: number, deltaY: number) => this.scroll(deltaX, deltaY), INTERVAL_MS);

  private scroll(deltaX: number, deltaY: number) {
    this.params.send({ type: RemoteControlEventType.Wheel, payload: { deltaX, deltaY } });
  }
}

const INTERVAL_MS = 100;

const CONTROL = 17;
const ALT = 18;

const isModifier = (key: string) => ['shift', 'control', 'alt', 'command'].includes(key);

/**
 * A key whose own name is the whole sign already ("ê") needs no `keypress`. Where no such sign exists, some browsers name
 * the key by both ("^t").
 */
function isMergedWithAccent({ key, keyCode }: KeyEvent) {
  if (key.length === 1) return key === key.normalize('NFD');
  return key.length === 2 && !getRemoteKeyName(keyCode);
}

function consume(event: Pick<Event, 'preventDefault' | 'stopPropagation'>) {
  event.preventDefault();
  event.stopPropagation();
}
