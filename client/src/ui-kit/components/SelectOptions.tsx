import { type CSSProperties, type ReactNode, useLayoutEffect, useRef } from 'react';
import { LoaderIcon } from './Loader.tsx';
import styles from './SelectOptions.module.css';

export interface SelectOption {
  value: string | number;
  label: string;
  icon?: ReactNode;
  isDisabled?: boolean;
}

interface OptionListProps<Option> {
  id?: string;
  baseId: string;
  options: readonly Option[];
  selected?: SelectOption['value'];
  /** The option that the keys stand on, or the pointer. */
  active: { index: number; isByKey: boolean };
  maxHeight?: number;
  isLoading: boolean;
  emptyText: string;
  style?: CSSProperties;
  optionStyle?: CSSProperties;
  onPoint(index: number): void;
  onChoose(option: Option): void;
  onReachEnd?(): void;
}

/** The open list of a select. The select keeps the focus and takes the keys. */
export function OptionList<Option extends SelectOption>({
  id = '',
  baseId,
  options,
  selected,
  active,
  maxHeight,
  isLoading,
  emptyText,
  style,
  optionStyle,
  onPoint,
  onChoose,
  onReachEnd,
}: OptionListProps<Option>) {
  const list = useRef<HTMLDivElement>(null);

  const reportEnd = () => {
    const { scrollTop, clientHeight, scrollHeight } = list.current!;
    if (scrollTop + clientHeight >= scrollHeight - 80) onReachEnd?.();
  };
  // A first page may be too short to be scrolled.
  // oxlint-disable-next-line react/exhaustive-deps -- only new options change the height
  useLayoutEffect(reportEnd, [options.length]);

  useLayoutEffect(() => {
    if (active.isByKey) scrollTo(list.current!, active.index);
  }, [active]);

  return (
    <div className={styles.menu} style={style} data-testid={`${id}-menu`}>
      <div
        ref={list}
        // oxlint-disable-next-line jsx-a11y/prefer-tag-over-role -- the platform's list shows no icons and loads no pages
        role="listbox"
        id={`${baseId}-menu-list`}
        data-testid={`${id}-menu-list`}
        className={styles.list}
        style={{ maxHeight }}
        onScroll={reportEnd}
      >
        {options.map((option, index) => (
          // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/interactive-supports-focus -- the select has the focus and takes the keys
          <div
            key={option.value}
            // oxlint-disable-next-line jsx-a11y/prefer-tag-over-role -- goes with the list
            role="option"
            id={`${baseId}-option-${index}`}
            data-testid={`${id}-option-value-${option.value}`}
            data-value={option.value === '' ? undefined : option.value}
            // Safari's screen reader speaks of the selected option, whatever the keys reach.
            aria-selected={index === active.index}
            aria-current={option.value === selected || undefined}
            aria-disabled={option.isDisabled || undefined}
            className={`${styles.option} ${index === active.index ? styles.active : ''}`}
            style={optionStyle}
            onMouseMove={() => index !== active.index && onPoint(index)}
            onClick={() => onChoose(option)}
          >
            <OptionContent icon={option.icon}>{option.label}</OptionContent>
          </div>
        ))}
        {isLoading && (
          <div className={styles.notice}>
            <LoaderIcon size={20} />
          </div>
        )}
        {!isLoading && !options.length && <div className={styles.notice}>{emptyText}</div>}
      </div>
    </div>
  );
}

export const OptionContent = ({ icon, children }: { icon?: ReactNode; children: ReactNode }) => (
  <span className={styles.content}>
    {icon}
    <span className={styles.text}>{children}</span>
  </span>
);

function scrollTo(list: HTMLElement, index: number) {
  const option = list.children[index] as HTMLElement | undefined;
  if (!option) return;
  const { offsetTop, offsetHeight } = option;
  const highest = offsetTop + offsetHeight - list.clientHeight;
  list.scrollTop = Math.min(Math.max(list.scrollTop, highest), offsetTop);
}
