import {
  getKeyModifiers,
  getRemoteKeyName,
  isImeCompositionKey,
  type RemoteControlEvent,
  RemoteControlEventType,
  RemoteKeyName,
} from './remoteInput.ts';

type KeyEvent = Pick<KeyboardEvent, 'key' | 'keyCode' | 'shiftKey' | 'ctrlKey' | 'altKey' | 'metaKey'>;
type TextEvent = Partial<Pick<InputEvent, 'data' | 'inputType' | 'isComposing'>>;

interface TextFieldInputParams {
  send(event: RemoteControlEvent): void;
  /** Where the system tells each key of its keyboard, what arrives in the field says nothing new. */
  isTextFollowed: boolean;
}

/** Sends what is typed into a text field of a phone to another computer. */
export class TextFieldInput {
  private field: { value: string } | null = null;
  private isComposing = false;
  private pressedKey: number | undefined;
  /** Keys whose text was sent when it arrived in the field. */
  private readonly sentKeys = new Set<number>();

  constructor(private readonly params: TextFieldInputParams) {}

  readonly attach = (field: { value: string } | null) => {
    this.field = field;
    this.clearField();
  };

  readonly handleKeyDown = ({ keyCode }: Pick<KeyEvent, 'keyCode'>) => void (this.pressedKey = keyCode);

  readonly handleKeyUp = (event: KeyEvent) => {
    const { key, keyCode } = event;
    const isSent = this.sentKeys.delete(keyCode);
    // A key that was pressed for a composition, as the letter of an accent, comes with its text.
    const isTaken = this.params.isTextFollowed && this.pressedKey === COMPOSITION;
    if (isSent || isTaken || this.isComposing || isImeCompositionKey(event)) return;

    const name = getRemoteKeyName(keyCode);
    if (name === RemoteKeyName.RETURN || name === RemoteKeyName.ESCAPE) this.clearField();
    if (name) this.tap(name, getKeyModifiers(event));
    else if (key && key !== 'Unidentified') this.type(key);
  };

  readonly handleInput = ({ data, inputType, isComposing }: TextEvent) => {
    if (!this.params.isTextFollowed || this.isComposing || isComposing) return;
    if (inputType === 'insertCompositionText') return;
    const deletion = deletions[inputType ?? ''];
    if (data) this.type(data);
    else if (deletion) {
      this.tap(deletion);
      if (this.field && this.field.value.length < blanks.length) this.clearField();
    } else return;
    if (this.pressedKey !== undefined) this.sentKeys.add(this.pressedKey);
  };

  readonly handleCompositionStart = () => void (this.isComposing = true);

  readonly handleCompositionEnd = ({ data }: Pick<TextEvent, 'data'>) => {
    this.isComposing = false;
    if (data) this.type(data);
    this.clearField();
  };

  readonly clearField = () => {
    if (this.field) this.field.value = this.params.isTextFollowed ? blanks : '';
  };

  private type(text: string) {
    this.params.send({ type: RemoteControlEventType.TypeText, payload: { text } });
  }

  private tap(key: RemoteKeyName, modifiers?: ReturnType<typeof getKeyModifiers>) {
    this.params.send({ type: RemoteControlEventType.KeyTap, payload: { key, ...(modifiers && { modifiers }) } });
  }
}

/** By this code browsers call every key that they leave to the keyboard's own program. */
const COMPOSITION = 229;

/** Keyboards on the screen of an Android phone tell of no deletion where nothing stands. */
const blanks = ' '.repeat(10);

const deletions: Readonly<Record<string, RemoteKeyName | undefined>> = {
  deleteContentBackward: RemoteKeyName.BACKSPACE,
  deleteContentForward: RemoteKeyName.DELETE,
};
