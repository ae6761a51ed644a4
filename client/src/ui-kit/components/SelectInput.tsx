/*
 * Shows the chosen option in a box and opens a list of options in a popup beside it. The value
 * belongs to the owner: a choice goes out through `onChange` and shows once it comes back as
 * `value`. Keys, clicks and typing all end in `open`, `search`, `close` or `choose`, which share
 * the open flag, the typed text and the active index. Focus stays on the combobox while the list
 * is open, so the active option is named by id, and losing focus closes the list.
 */
import { clsx } from 'clsx';
import ChevronDown from 'lucide-react/icons/chevron-down';
import {
  type CSSProperties,
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  type Ref,
  useId,
  useRef,
  useState,
} from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { Icon } from './Icon.tsx';
import { LoaderIcon } from './Loader.tsx';
import { Popup } from './Popup.tsx';
import styles from './SelectInput.module.css';
import { OptionContent, OptionList, type SelectOption } from './SelectOptions.tsx';

export interface SelectInputProps<Option extends SelectOption> {
  /**
   * Typed as both elements, because `isSearchable` decides whether an input or a button is drawn.
   */
  ref?: Ref<HTMLInputElement & HTMLButtonElement>;
  id?: string;
  options?: readonly Option[];
  value?: Option | null;
  onChange?(option: Option): void;
  placeholder?: ReactNode;
  variant?: 'small' | 'large';
  /** More styles for the parts. */
  inject?: Partial<Record<'container' | 'control' | 'menu' | 'option' | 'indicatorsContainer', CSSProperties>>;
  hasError?: boolean;
  isDisabled?: boolean;
  /** What is typed narrows the list. */
  isSearchable?: boolean;
  isLoading?: boolean;
  name?: string;
  required?: boolean;
  onFocus?(event: FocusEvent): void;
  onBlur?(event: FocusEvent): void;
  onOpen?(): void;
  /** Given, the list is not narrowed here: its owner searches. */
  onSearch?(text: string): void;
  /** The last options came into sight. */
  onReachEnd?(): void;
  /** A disabled box keeps its arrow. */
  keepsArrow?: boolean;
  'aria-label'?: string;
  'aria-labelledby'?: string;
  'aria-describedby'?: string;
}

/** A box that opens a list of options, one of which it shows. */
export function SelectInput<Option extends SelectOption>({
  ref,
  id,
  options = [],
  value,
  onChange,
  placeholder,
  variant = 'large',
  inject = {},
  hasError = false,
  isDisabled = false,
  isSearchable = true,
  isLoading = false,
  name,
  required,
  onFocus,
  onBlur,
  onOpen,
  onSearch,
  onReachEnd,
  keepsArrow = false,
  ...ariaProps
}: SelectInputProps<Option>) {
  const { t } = useTranslation();
  const generatedId = useId();
  // The list and its options need ids for the ARIA links even when the owner gives none.
  const baseId = id ?? generatedId;
  const control = useRef<HTMLDivElement>(null);

  const [isOpen, setOpen] = useState(false);
  const [query, setQuery] = useState('');
  // The index counts within `shown`, not `options`. `isByKey` is false only when the pointer has
  // set it.
  const [active, setActive] = useState({ index: 0, isByKey: true });
  // Measured at each opening and kept after closing, so that the popup has the same side and width
  // while it fades out.
  const [place, setPlace] = useState<ListPlace>();

  // Spaces alone don't narrow the list, and with `onSearch` the options are shown just as the
  // owner gives them.
  const isNarrowed = isSearchable && !onSearch && query.trim() !== '';
  const shown = isNarrowed ? options.filter(({ label }) => includesText(label, query)) : options;

  // Starts at the chosen option, or at the first one when nothing is chosen or the value is not
  // among the options.
  const open = (
    index = Math.max(
      options.findIndex((option) => option.value === value?.value),
      0,
    ),
  ) => {
    // A call while the list is open changes nothing, so each typed letter and a click on the box
    // with text in it can call this freely.
    if (isDisabled || isOpen) return;
    setPlace(placeList(control.current!));
    setActive({ index, isByKey: true });
    setOpen(true);
    onOpen?.();
  };

  const search = (text: string) => {
    setQuery(text);
    // The old index may lie beyond the end of the list that the new text leaves.
    setActive({ index: 0, isByKey: true });
    onSearch?.(text);
  };

  const close = () => {
    setOpen(false);
    // Reports the empty text to `onSearch` too, so that an owner who searches goes back to the
    // full list. Without typed text there is nothing to take back.
    if (query) search('');
  };

  const choose = (option: Option | undefined) => {
    // Enter in a list without matches arrives here with undefined. A disabled option can be
    // active, but choosing it leaves the list open.
    if (!option || option.isDisabled) return;
    close();
    onChange?.(option);
  };

  const findByStart = useTypeAhead(shown);
  const pressKey = (event: KeyboardEvent) => {
    const { key } = event;
    // Tab keeps its usual effect: the focus moves on, and the blur closes the list.
    if (event.ctrlKey || event.metaKey || key === 'Tab') return;

    const last = shown.length - 1;
    // The ends hold instead of wrapping: with 6 options, PageDown from 3 gives min(11, 5) = 5.
    // Home and End are left out for a search field, where they move the caret.
    const targets: Record<string, number> = {
      ArrowDown: Math.min(active.index + 1, last),
      ArrowUp: Math.max(active.index - 1, 0),
      PageDown: Math.min(active.index + 8, last),
      PageUp: Math.max(active.index - 8, 0),
      ...(!isSearchable && { Home: 0, End: last }),
    };
    // Named keys such as "Enter" are longer than one character, so this also covers digits and
    // signs.
    const isLetter = key.length === 1 && key !== ' ';
    // Once something is typed, a space belongs to the text.
    const isChoice = key === 'Enter' || (key === ' ' && !query);

    // On a closed list the first arrow only opens it at the chosen option; the target is not used.
    if (key in targets) {
      if (isOpen) setActive({ index: targets[key]!, isByKey: true });
      else open();
    } else if (isChoice) {
      if (isOpen) choose(shown[active.index]);
      else open();
    } else if (key === 'Escape' && isOpen) {
      close();
    } else if (isLetter && !isSearchable) {
      const found = findByStart(key, active.index);
      if (isOpen) setActive({ index: found, isByKey: true });
      else open(found);
    } else {
      // What is typed into the search is for the field alone, not for the page's shortcuts.
      if (isLetter) event.stopPropagation();
      return;
    }
    // Keeps a handled key from its other effects, such as Enter submitting a form or clicking the
    // button, and from the handlers of elements around the select.
    event.preventDefault();
    event.stopPropagation();
  };

  // Shared by the input and the button, so that both answer to the same keys and carry the same
  // ARIA state.
  const combobox = {
    ref,
    id,
    name,
    role: 'combobox',
    disabled: isDisabled,
    'aria-expanded': isOpen,
    'aria-haspopup': 'listbox',
    'aria-controls': `${baseId}-menu-list`,
    'aria-activedescendant': isOpen && shown.length ? `${baseId}-option-${active.index}` : undefined,
    'aria-invalid': hasError || undefined,
    'aria-required': required,
    ...ariaProps,
    onKeyDown: pressKey,
    onFocus,
    onBlur: (event: FocusEvent) => {
      close();
      onBlur?.(event);
    },
  } as const;

  // The input holds only the search text, so the chosen label is drawn separately and gives way as
  // soon as something is typed.
  const valueText = value ? (
    <div id={`${baseId}-value`} data-testid={`${id ?? ''}-single-value-${value.value}`} className={styles.value}>
      <OptionContent icon={value.icon}>{value.label}</OptionContent>
    </div>
  ) : (
    <div className={`${styles.value} ${styles.placeholder}`}>{placeholder}</div>
  );

  const look = [styles.control, variant === 'small' && styles.small, isOpen && styles.open, hasError && styles.error];
  return (
    <div className={styles.container} style={inject.container}>
      {/* oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions -- the combobox inside takes the keys */}
      <div
        ref={control}
        className={clsx(look)}
        style={inject.control}
        aria-disabled={isDisabled || undefined}
        onMouseDown={(event) => {
          // In an open search field a press may place the caret as usual.
          if (event.target instanceof HTMLInputElement && isOpen) return;
          // Otherwise a press on the arrow would take the focus from the combobox: the blur would
          // close the list, and the click that follows would open it again. The focus is therefore
          // set by hand.
          event.preventDefault();
          control.current!.querySelector<HTMLElement>('[role=combobox]')!.focus();
        }}
        onClick={() => (isOpen && !query ? close() : open())}
      >
        {isSearchable ? (
          <div className={styles.field}>
            {!query && valueText}
            <input
              {...combobox}
              type="text"
              autoComplete="off"
              aria-autocomplete="list"
              aria-describedby={ariaProps['aria-describedby'] ?? (value ? `${baseId}-value` : undefined)}
              className={styles.search}
              value={query}
              onChange={(event) => {
                // Opens first, as typing may begin on a closed list; `search` then sets the text
                // and the index.
                open(0);
                search(event.target.value);
              }}
            />
          </div>
        ) : (
          <button {...combobox} type="button" className={styles.field}>
            {valueText}
          </button>
        )}
        <span className={styles.indicators} style={inject.indicatorsContainer}>
          {isLoading && <LoaderIcon size={20} />}
          {(!isDisabled || keepsArrow) && (
            <span className="select-down-arrow-down-icon">
              <Icon of={ChevronDown} size={20} className={styles.arrow} />
            </span>
          )}
        </span>
      </div>
      <Popup
        isVisible={isOpen}
        anchor={control}
        alignment={place?.isAbove ? 'top-right' : 'left-bottom'}
        withBackdrop={false}
        style={{ width: place?.width }}
        // Clicks would bubble to the owners of a popup or label around the select.
        onClick={(event) => event.stopPropagation()}
        onMouseDown={(event) => event.preventDefault()}
      >
        <OptionList<Option>
          id={id}
          baseId={baseId}
          options={shown}
          selected={value?.value}
          active={active}
          maxHeight={place?.maxHeight}
          isLoading={isLoading}
          emptyText={t('common.nothingFound')}
          style={inject.menu}
          optionStyle={inject.option}
          onPoint={(index) => setActive({ index, isByKey: false })}
          onChoose={choose}
          onReachEnd={onReachEnd}
        />
      </Popup>
    </div>
  );
}

const includesText = (label: string, text: string) => label.toLowerCase().includes(text.trim().toLowerCase());

interface ListPlace {
  isAbove: boolean;
  width: number;
  maxHeight: number;
}

/** Below the control, or above it where there is more room. */
function placeList(control: Element): ListPlace {
  const { top, bottom, width } = control.getBoundingClientRect();
  const margin = 16;
  const below = window.innerHeight - bottom - margin;
  const above = top - margin;
  // With a window 800 high and a control from 660 to 700, below is 84 and above is 644, so the
  // list goes above, and its height is capped at 320.
  const isAbove = below < 200 && above > below;
  return { isAbove, width, maxHeight: Math.min(isAbove ? above : below, 320) };
}

/** Letters typed in quick succession find the next option that starts with them. */
function useTypeAhead(options: readonly SelectOption[]) {
  const typed = useRef({ text: '', time: 0 });
  return (letter: string, from: number) => {
    const time = performance.now();
    // A pause of 700 ms or more starts a new text: "b" and then "e" after 500 ms look for "be".
    const text = (time - typed.current.time < 700 ? typed.current.text : '') + letter.toLowerCase();
    typed.current = { text, time };

    // A single letter starts behind the current option, so that pressing it again after a pause
    // moves on to the next match. A longer text starts at the current one, which may still match:
    // "b" finds "Bern", and "be" stays there.
    const start = text.length > 1 ? from : from + 1;
    // Goes round once: with 5 options, one letter from 3 tries 4, 0, 1, 2, 3. Without a match the
    // index stays where it was.
    const order = options.map((_, step) => (start + step) % options.length);
    return order.find((index) => options[index]!.label.toLowerCase().startsWith(text)) ?? from;
  };
}
