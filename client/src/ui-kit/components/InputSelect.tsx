/*
 * Shows a text field with a drop-down and reports the chosen option to its parent, which owns the
 * selection. Two pieces of state drive it: whether it is open, and the typed text, which hides the
 * selected label while it isn't null. Clicks and typing open it; a choice, Enter, Escape, Tab or a
 * click outside closes it and drops the typed text. The drop-down's content gets the filtered
 * options along with the callbacks to choose or close.
 */
import ChevronDown from 'lucide-react/icons/chevron-down';
import { type KeyboardEvent, type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import { useClickOutside } from '../hooks/useClickOutside.ts';
import { Icon } from './Icon.tsx';
import { NewInput, type NewInputProps } from './NewInput.tsx';
import { NewPopup, type NewPopupProps } from './NewPopup.tsx';

export interface InputSelectDropdown<Option> {
  inputValue: string;
  options: readonly Option[];
  selected?: Option | null;
  selectOptionCallback(option: Option): void;
  /** Without a choice. */
  close(): void;
}

interface InputSelectProps<Option> extends Omit<NewInputProps, 'value' | 'onChange' | 'multiline' | 'onKeyDown'> {
  options: readonly Option[];
  selected?: Option | null;
  /** Shows only the options that the typed text is part of. */
  shouldFilter?: boolean;
  dropdownContent?(dropdown: InputSelectDropdown<Option>): ReactNode;
  popupProps?: Partial<NewPopupProps>;
  onSelectOption?(option: Option): void;
  /** The field was opened; it may begin with another text than the selected option's. */
  onInputFocus?(selected: Option | null | undefined, setText: (text: string) => void): void;
  onPressEnter?(text: string, options: readonly Option[]): void;
}

/** A field whose drop-down offers options, which can also be typed. What it shows while closed is the selected one. */
export function InputSelect<Option extends { label: string }>({
  options,
  selected,
  shouldFilter = true,
  dropdownContent,
  popupProps,
  onSelectOption,
  onInputFocus,
  onPressEnter,
  onClick,
  ...inputProps
}: InputSelectProps<Option>) {
  const frame = useRef<HTMLDivElement>(null);
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  const [isOpen, setOpen] = useState(false);
  /** Null while the text is the selected option's. */
  const [typed, setTyped] = useState<string | null>(null);
  const text = typed ?? selected?.label ?? '';

  // An emptied field holds '', which is not null, so it stays empty yet filters nothing: the whole
  // list is offered again.
  const shown = shouldFilter && typed ? options.filter(({ label }) => isSame(label, typed, 'part')) : options;

  const close = useCallback(() => {
    setOpen(false);
    setTyped(null);
  }, []);
  useClickOutside(frame, close, !isOpen);
  // Gives up focus on closing, so the next click starts afresh through `open`.
  useEffect(() => {
    if (!isOpen) field.current?.blur();
  }, [isOpen]);

  const open = () => {
    if (isOpen || inputProps.disabled) return;
    // Runs only on the step from closed to open; a text set here counts as typed and filters the
    // list.
    onInputFocus?.(selected, setTyped);
    field.current?.focus();
    setOpen(true);
  };
  // The new label appears only once the parent passes the option back as `selected`.
  const choose = (option: Option) => {
    close();
    onSelectOption?.(option);
  };
  const pressKey = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' && event.key !== 'Escape') {
      if (event.key === 'Tab') close();
      return;
    }
    event.stopPropagation();
    // Enter needs a whole label, in any case: with "Bern" and "Berlin", "ber" shows both but
    // chooses neither, while "bern" chooses Bern. Untouched text is the selected label, so Enter
    // can choose that option again.
    const match = event.key === 'Enter' && shown.find(({ label }) => isSame(label, text));
    // Hears of Enter before the choice or the closing, whether or not a label matched.
    if (event.key === 'Enter') onPressEnter?.(text, shown);
    if (match) choose(match);
    else close();
  };

  return (
    <>
      <NewInput
        autoComplete="off"
        aria-haspopup="menu"
        {...inputProps}
        ref={field}
        value={text}
        endInputElement={
          <>
            {inputProps.endInputElement}
            <Icon of={ChevronDown} size={16} />
          </>
        }
        inputContainerProps={{ ...inputProps.inputContainerProps, ref: frame, onClick: open }}
        onChange={(event) => {
          setTyped(event.target.value);
          // Reached by Tab, the field is focused but closed; typing opens it.
          setOpen(true);
        }}
        onKeyDown={pressKey}
        onClick={onClick}
      />
      {dropdownContent && (
        <NewPopup
          isVisible={isOpen}
          anchor={frame}
          alignment="bottom-right"
          withBackdrop={false}
          closeOnClick={false}
          {...popupProps}
        >
          {dropdownContent({ inputValue: typed ?? '', options: shown, selected, selectOptionCallback: choose, close })}
        </NewPopup>
      )}
    </>
  );
}

function isSame(label: string, text: string, how: 'whole' | 'part' = 'whole') {
  const [a, b] = [label.toLowerCase(), text.toLowerCase()];
  return how === 'part' ? a.includes(b) : a === b;
}
