/*
 * Switches a phone between pointing and typing on the other computer, and holds the text field
 * that the typing goes into. The mode belongs to the parent: a press only reports the wanted one,
 * and the field appears when the new mode comes back as a prop. Events of the field go straight to
 * the input handlers, which this component neither creates nor disposes of.
 */
import { clsx } from 'clsx';
import Keyboard from 'lucide-react/icons/keyboard';
import MousePointer2 from 'lucide-react/icons/mouse-pointer-2';
import { useTranslation } from '#locales/useTranslation.ts';
import { RemoteInputMode } from '#modules/RemoteControl/remoteInput.ts';
import type { TextFieldInput } from '#modules/RemoteControl/TextFieldInput.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import styles from './ScreenSharingButtons.module.css';

interface RemoteInputMenuProps {
  /** Hear what is typed into the field. */
  inputHandlers: TextFieldInput;
  /**
   * Needed for the wide layout too, which applies only together with the keyboard mode.
   */
  isCompact: boolean;
  selectedInputMode: RemoteInputMode;
  onInputModeChange(mode: RemoteInputMode): void;
}

/** On a phone: whether the fingers point or type on the other computer. */
export const RemoteInputMenu = (props: RemoteInputMenuProps) => {
  const { inputHandlers, isCompact, selectedInputMode, onInputModeChange } = props;
  const { t } = useTranslation();
  // The field is mounted only in this mode. Its button is a toggle: pressed again it returns to
  // the mouse, whereas the mouse button asks for the mouse whatever the mode is.
  const isKeyboard = selectedInputMode === RemoteInputMode.Keyboard;
  // The entries may be false, and clsx leaves those out. Compact with keyboard gives menu, compact
  // and wide; compact with mouse gives menu and compact; otherwise just menu.
  const classes = [styles.menu, isCompact && styles.compact, isCompact && isKeyboard && styles.wide];
  return (
    <div role="toolbar" className={clsx(classes)}>
      {isKeyboard && <RemoteTextField inputHandlers={inputHandlers} />}
      <IconButton
        id="remote-input-keyboard"
        aria-label={t('remoteControl.typeThere')}
        size="small"
        icon={<Icon of={Keyboard} />}
        isSelected={isKeyboard}
        onClick={() => onInputModeChange(isKeyboard ? RemoteInputMode.Mouse : RemoteInputMode.Keyboard)}
      />
      <IconButton
        id="remote-input-mouse"
        aria-label={t('remoteControl.pointThere')}
        size="small"
        icon={<Icon of={MousePointer2} />}
        isSelected={!isKeyboard}
        onClick={() => onInputModeChange(RemoteInputMode.Mouse)}
      />
    </div>
  );
};

/** It keeps the focus, and so the phone's keyboard, for as long as it is there. */
const RemoteTextField = ({ inputHandlers: input }: Pick<RemoteInputMenuProps, 'inputHandlers'>) => {
  const { t } = useTranslation();
  const { remoteDrawing } = useStores().roomStore;
  // On blur the field takes the focus straight back, so pressing elsewhere does not close the
  // phone's keyboard; leaving the keyboard mode does, because the field is then removed.
  // Correction, capitalization, completion and spell checking are off so that the browser does not
  // alter what is meant for the other computer. Composition events are passed on as well, since
  // many phone keyboards and input methods build text that way.
  return (
    <NewInput
      id="remote-input-value"
      ref={input.attach}
      aria-label={t('remoteControl.typeThere')}
      className={styles.field}
      showClearButton
      onClear={input.clearField}
      // oxlint-disable-next-line jsx-a11y/no-autofocus -- the person has just asked for the keyboard
      autoFocus
      enterKeyHint="enter"
      translate="no"
      autoCapitalize="off"
      autoComplete="off"
      autoCorrect="off"
      spellCheck={false}
      onFocus={() => remoteDrawing.setSlotAnnotationsPanelVisible(false)}
      onBlur={({ currentTarget }) => currentTarget.focus()}
      onKeyDown={input.handleKeyDown}
      onKeyUp={input.handleKeyUp}
      onInput={({ nativeEvent }) => input.handleInput(nativeEvent as InputEvent)}
      onCompositionStart={input.handleCompositionStart}
      onCompositionEnd={input.handleCompositionEnd}
    />
  );
};
