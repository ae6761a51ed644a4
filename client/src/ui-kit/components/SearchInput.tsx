import Search from 'lucide-react/icons/search';
import X from 'lucide-react/icons/x';
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { Icon } from './Icon.tsx';
import { IconButton } from './IconButton.tsx';
import { NewInput, type NewInputProps } from './NewInput.tsx';
import styles from './SearchInput.module.css';

interface SearchInputProps extends Omit<NewInputProps, 'value' | 'onChange' | 'multiline'> {
  /** Shown in place of the field while the search is closed. */
  children?: ReactNode;
  /** After the button that opens and closes the search. */
  buttons?: ReactNode;
  /** The search follows every change of it. */
  isOpen?: boolean;
  /** Leaves the button out. */
  canClose?: boolean;
  /** Of the button. */
  buttonProps?: { 'data-stats'?: StatsId };
  onOpen?(): void;
  onClose?(): void;
  /** Hears the text once the person has paused. */
  onSearch?(text: string): void;
}

const SEARCH_DELAY_MS = 300;

/** A field for a search that opens in place of a heading. */
export const SearchInput = ({
  children,
  buttons,
  isOpen = false,
  canClose = true,
  buttonProps,
  onOpen,
  onClose,
  onSearch,
  variant = 'medium',
  disabled,
  className = '',
  ...inputProps
}: SearchInputProps) => {
  const { t } = useTranslation();
  const [state, setState] = useState({ given: isOpen, isShown: isOpen });
  const search = useSearch(onSearch);
  if (state.given !== isOpen) {
    setState({ given: isOpen, isShown: isOpen });
    search(null);
  }
  const { isShown } = state;
  const toggle = () => {
    search(null);
    setState({ ...state, isShown: !isShown });
    if (isShown) onClose?.();
    else onOpen?.();
  };

  const label = t(isShown ? 'common.close' : 'common.search');
  return (
    <div className={`${styles.row} ${className}`}>
      {isShown ? (
        <NewInput
          // oxlint-disable-next-line jsx-a11y/no-autofocus -- the person has opened it; one that is always there waits
          autoFocus={canClose}
          fullWidth
          placeholder={t('common.search')}
          {...inputProps}
          variant={variant}
          disabled={disabled}
          startInputElement={<Icon of={Search} size={20} className={styles.icon} />}
          onChange={(event) => search(event.target.value)}
        />
      ) : (
        children
      )}
      {canClose && (
        <IconButton
          id="search"
          size={variant === 'large' ? 'large' : 'small'}
          icon={<Icon of={isShown ? X : Search} />}
          disabled={disabled}
          tooltip={label}
          {...buttonProps}
          onClick={toggle}
        />
      )}
      {buttons}
    </div>
  );
};

/** Reports the last of several changes, to whoever listens then. Null takes it back. */
function useSearch(onSearch: SearchInputProps['onSearch']) {
  const [text, setText] = useState<string | null>(null);
  const report = useEffectEvent((typed: string) => onSearch?.(typed));
  useEffect(() => {
    if (text === null) return;
    const timer = setTimeout(() => report(text), SEARCH_DELAY_MS);
    return () => clearTimeout(timer);
  }, [text]);
  return setText;
}
