import Copy from 'lucide-react/icons/copy';
import { type ReactNode, useCallback, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useTimeout } from '../hooks/useTimer.ts';
import { Icon } from './Icon.tsx';
import { IconButton } from './IconButton.tsx';
import styles from './InputCopyText.module.css';
import { NewInput, type NewInputProps } from './NewInput.tsx';

interface InputCopyTextProps extends Omit<NewInputProps, 'ref' | 'multiline'> {
  /** Tooltip of the copy button. */
  buttonHint?: ReactNode;
  onCopyText?(text: string): void;
  'data-stats'?: StatsId;
}

/** A field whose text a button copies; for a moment the field itself says so. */
export const InputCopyText = ({
  buttonHint,
  onCopyText,
  fullWidth,
  className = '',
  ...inputProps
}: InputCopyTextProps) => {
  const { id, value } = inputProps;
  const { t } = useTranslation();
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  /** What the word stands in front of. */
  const [covered, setCovered] = useState<{ text: string; type: string; readOnly: boolean } | null>(null);

  const word = t('common.copied');
  // On every drawing: one in between gives a field with a `value` its text back.
  useLayoutEffect(() => {
    if (covered) Object.assign(field.current!, { value: word, type: 'text', readOnly: true });
  });
  useLayoutEffect(() => {
    if (!covered) return;
    const element = field.current!;
    return () => {
      // The type first, or a password would be seen.
      element.type = covered.type;
      element.readOnly = covered.readOnly;
      if (element.value === word) element.value = covered.text;
    };
  }, [covered, word]);

  const [uncoverLater] = useTimeout(
    useCallback(() => setCovered(null), []),
    800,
  );

  const copy = async () => {
    const element = field.current;
    if (!element) return;
    const source = covered ?? { text: element.value, type: element.type, readOnly: element.readOnly };
    const text = covered && value !== undefined ? value : source.text;
    try {
      await navigator.clipboard.writeText(text);
    } catch {
      // Left to the person: the text is selected, ready to be copied.
      element.select();
      return;
    }
    if (!field.current) return;
    setCovered({ ...source, text });
    uncoverLater();
    onCopyText?.(text);
  };

  return (
    <div className={`${styles.row} ${fullWidth ? styles.fullWidth : ''} ${className}`}>
      <NewInput {...inputProps} ref={field} fullWidth={fullWidth} />
      <IconButton
        id={`${id ?? ''}-copy`}
        data-stats={inputProps['data-stats']}
        size="small"
        icon={<Icon of={Copy} />}
        aria-label={typeof buttonHint === 'string' ? buttonHint : t('common.copyLink')}
        tooltip={buttonHint}
        tooltipProps={{ placement: 'top' }}
        onClick={() => void copy()}
      />
    </div>
  );
};
