import type { KeyModifierName } from '../bridge/types.ts';
import type { Runtime, RuntimeInput } from '../runtime/runtime.ts';

/**
 * How long a program gets to take a text from the clipboard. On Linux it fetches it from here, which a busy one delays,
 * and most of all the first time. Later it would take what the person themselves had copied.
 */
function pasteMs(platform: NodeJS.Platform, isFirst: boolean) {
  if (platform !== 'linux') return 120;
  return isFirst ? 1500 : 400;
}

/**
 * The person must be able to take their keyboard back in the middle of a text. What the programs have not worked off by
 * then still appears, so it comes no faster than they can take it.
 */
const charactersAtOnce = 10;
const betweenPiecesMs = 40;
/** A longer text is pasted. Programs take longer for each key the more they hold, and would stand still over it. */
const mostCharactersTyped = 2500;

interface RemoteKeyboardParams {
  runtime: Pick<Runtime, 'platform' | 'input' | 'clipboard'>;
  /** Somebody else's keys never reach the application itself. */
  isOwnWindowFocused(): boolean;
  /** The system has not taken what the operation gave it. */
  onRefused(operation: string, error: unknown): void;
}

/**
 * Types for somebody else. Characters that no key makes go by way of the clipboard; what comes meanwhile waits, so that
 * all of it arrives in its order. The system keeps a key pressed until it is released, whoever has gone since: this knows
 * which ones are down.
 */
export class RemoteKeyboard {
  /** Each key with the modifiers that came down with it. */
  private readonly keysDown = new Map<string, readonly KeyModifierName[]>();
  /** Its light is on where it was off, or the other way round. */
  private isCapsLockTurned = false;
  /** Texts to type, and other things to do with the keys. */
  private turns: (string | (() => void))[] = [];
  private isBusy = false;
  private hasPasted = false;

  constructor(private readonly params: RemoteKeyboardParams) {}

  press(key: string, modifiers: readonly KeyModifierName[]) {
    this.take('keyDown', (input) => {
      const broughtDown = this.broughtDownWith(key, modifiers);
      input.toggleKey(key, true, modifiers);
      if (!this.keysDown.has(key)) this.noteCapsLock(key);
      this.keysDown.set(key, broughtDown);
    });
  }

  /** Modifiers that are held for themselves stay down. */
  release(key: string, modifiers: readonly KeyModifierName[]) {
    const act = (input: RuntimeInput) => {
      const broughtDown = this.broughtDownWith(key, modifiers);
      this.keysDown.delete(key);
      input.toggleKey(key, false, broughtDown);
    };
    this.take('keyUp', act, () => this.keysDown.has(key));
  }

  tap(key: string, modifiers: readonly KeyModifierName[]) {
    this.take('keyTap', (input) => {
      input.tapKey(key, modifiers);
      this.noteCapsLock(key);
    });
  }

  type(text: string) {
    const last = this.turns.at(-1);
    if (typeof last === 'string') this.turns[this.turns.length - 1] = last + text;
    else if (text) this.turns.push(text);
    void this.work();
  }

  /** Leaves the keyboard as it was. Nothing of what was typed so far acts any more. */
  releaseAll() {
    this.turns = [];
    this.hasPasted = false;
    const keys = [...this.keysDown];
    this.keysDown.clear();
    for (const [key, modifiers] of keys) {
      this.inject('releaseAll', (input) => input.toggleKey(key, false, modifiers));
    }
    if (this.isCapsLockTurned) this.inject('releaseAll', (input) => input.tapKey('capslock', []));
    this.isCapsLockTurned = false;
  }

  private broughtDownWith(key: string, modifiers: readonly KeyModifierName[]) {
    return this.keysDown.get(key) ?? modifiers.filter((name) => name !== key && !this.keysDown.has(name));
  }

  private noteCapsLock(key: string) {
    if (key === 'capslock') this.isCapsLockTurned = !this.isCapsLockTurned;
  }

  private take(operation: string, act: (input: RuntimeInput) => void, isMeantAnyway = () => false) {
    this.turns.push(() => {
      if (isMeantAnyway() || !this.params.isOwnWindowFocused()) this.inject(operation, act);
    });
    void this.work();
  }

  /** Acts at once, unless a text is on its way. */
  private async work() {
    if (this.isBusy) return;
    this.isBusy = true;
    for (let turn = this.turns.shift(); turn !== undefined; turn = this.turns.shift()) {
      if (typeof turn !== 'string') turn();
      else if (mustBePasted(turn, this.params.runtime)) await this.paste(turn);
      else await this.typeWithKeys(turn);
    }
    this.isBusy = false;
  }

  private async typeWithKeys(text: string) {
    const { turns } = this;
    for (let start = 0; start < text.length; start += charactersAtOnce) {
      if (start) await wait(betweenPiecesMs);
      const hasEnded = turns !== this.turns;
      if (hasEnded || this.params.isOwnWindowFocused()) return;
      const piece = text.slice(start, start + charactersAtOnce);
      this.inject('typeText', (input) => {
        const type = () => (piece.length === 1 ? input.typeCharacter(piece.charCodeAt(0)) : input.typeText(piece));
        // There the keys are pressed that make it on this keyboard, with the modifiers that they need.
        if (this.params.runtime.platform === 'linux') this.withoutModifiers(input, type);
        else type();
      });
    }
  }

  /** The clipboard gets its own text back before anything else happens: the next keys may copy. */
  private async paste(text: string) {
    const { runtime, isOwnWindowFocused, onRefused } = this.params;
    const { clipboard, platform } = runtime;
    const { turns } = this;
    if (!runtime.input || isOwnWindowFocused()) return;
    try {
      const own = await clipboard.read();
      await clipboard.write(text);
      const hasEnded = turns !== this.turns;
      if (!hasEnded && !isOwnWindowFocused()) {
        this.inject('typeText', (input) => this.tapPaste(input, platform === 'darwin' ? 'command' : 'control'));
        const patience = pasteMs(platform, !this.hasPasted);
        this.hasPasted = true;
        await wait(patience);
      }
      await clipboard.write(own).catch(() => {});
    } catch (error) {
      onRefused('typeText', error);
    }
  }

  private tapPaste(input: RuntimeInput, modifier: KeyModifierName) {
    this.withoutModifiers(input, () => {
      if (input.hasLatinKeys) input.tapKey('v', [modifier]);
      else input.tapKey('insert', ['shift']);
    });
  }

  /** With a modifier held, a key would mean something else. */
  private withoutModifiers(input: RuntimeInput, act: () => void) {
    const held = modifiers.filter((name) => this.keysDown.has(name));
    for (const name of held) input.toggleKey(name, false, []);
    act();
    for (const name of held) input.toggleKey(name, true, []);
  }

  private inject(operation: string, act: (input: RuntimeInput) => void) {
    const { runtime, onRefused } = this.params;
    try {
      if (runtime.input) act(runtime.input);
    } catch (error) {
      onRefused(operation, error);
    }
  }
}

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

const modifiers = ['shift', 'control', 'alt', 'command'] as const;

/** On Linux only the characters of an English keyboard have keys, elsewhere all but joined, coloured and rare signs. */
function mustBePasted(text: string, { platform, input }: Pick<Runtime, 'platform' | 'input'>) {
  if (text.length > mostCharactersTyped) return true;
  if (platform !== 'linux') return /\u200D|\uFE0F|[\u{10000}-\u{10FFFF}]/u.test(text);
  return (input?.hasLatinKeys ? /[^\t\n -~]/ : /[^\s\d]/).test(text);
}
