import type { HotkeysManager } from '#modules/Hotkeys/HotkeysManager.ts';
import { AppState } from '#shared/busEvents.ts';
import { Hotkey } from '#shared/ui.ts';

/** A shorter press is a switch; a longer one talks for as long as it lasts. */
const TAP_MAX_MS = 1000;

/**
 * The space bar as the key of the microphone. Of several on the page only the youngest hears it.
 *
 * A press counts where shortcuts do. Its release counts wherever it happens, in a text field or behind another window too:
 * nobody who has let the key go may still be heard.
 */
export class PushToTalkHotkey {
  private static readonly alive: PushToTalkHotkey[] = [];
  /** When the key that is held went down, which a busy page hears of late; 0 while none is. */
  private micActivationTime = 0;

  constructor(
    private readonly hotkeys: Pick<HotkeysManager, 'registerHotkey' | 'unregisterHotkey'>,
    /** Hears a press, and the release of a long one. */
    private readonly onToggle: (isRelease: boolean) => void,
  ) {
    PushToTalkHotkey.alive.push(this);
    hotkeys.registerHotkey(this.keyDownHandler, { key: Hotkey.Microphone, keyPress: 'keydown' }, AppState.RoomJoined);
  }

  /** A key that is still held keeps its meaning until it is released. */
  dispose() {
    this.hotkeys.unregisterHotkey(this.keyDownHandler);
    PushToTalkHotkey.alive.splice(PushToTalkHotkey.alive.indexOf(this), 1);
  }

  readonly keyDownHandler = ({ repeat, timeStamp }: Pick<KeyboardEvent, 'repeat' | 'timeStamp'>) => {
    if (repeat || this.micActivationTime || PushToTalkHotkey.alive.at(-1) !== this) return;
    this.micActivationTime = timeStamp;
    window.addEventListener('keyup', this.keyUpHandler, { capture: true });
    window.addEventListener('blur', this.letGo);
    this.onToggle(false);
  };

  readonly keyUpHandler = ({ code, timeStamp }: Pick<KeyboardEvent, 'code' | 'timeStamp'>) => {
    if (code === Hotkey.Microphone) this.release(timeStamp - this.micActivationTime > TAP_MAX_MS);
  };

  /** From now on the key counts as released, whenever that happens: the press may be a long one. */
  readonly letGo = () => {
    if (this.micActivationTime) this.release(true);
  };

  private release(isLong: boolean) {
    window.removeEventListener('keyup', this.keyUpHandler, { capture: true });
    window.removeEventListener('blur', this.letGo);
    this.micActivationTime = 0;
    if (isLong) this.onToggle(true);
  }
}
