/*
 * One editable answer: its number, a text field that grows with the text, and, where the poll has
 * right answers, a control to mark this one. The row stores nothing and reports text, mark and
 * removal to its parent, which owns the options. The mark is a checkbox when several may be right
 * and a radio button otherwise.
 */
import X from 'lucide-react/icons/x';
import { useLayoutEffect, useRef } from 'react';
import type { PollOptionDto } from '#chat/boundary.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Input } from '#ui-kit/components/Input.tsx';
import { RadioButton } from '#ui-kit/components/RadioButton.tsx';
import styles from './PollEditor.module.css';
import { MAX_POLL_OPTION_LENGTH } from './pollForm.ts';

interface PollOptionRowEditProps {
  /**
   * Counts from zero; the row shows and announces index + 1.
   */
  index: number;
  option: PollOptionDto;
  isMultiselect: boolean;
  /** Some of the answers are right: they can be marked. */
  withAnswer: boolean;
  isDisabled: boolean;
  isRemovable: boolean;
  onTextChange(text: string): void;
  onValidChange(isValid: boolean): void;
  onRemove(): void;
}

export const PollOptionRowEdit = ({
  index,
  option: { id, option, valid },
  isMultiselect,
  withAnswer,
  isDisabled,
  isRemovable,
  onTextChange,
  onValidChange,
  onRemove,
}: PollOptionRowEditProps) => {
  const { t } = useTranslation();
  const field = useGrowingField();
  // Built from the option's id and not from its position, so the ids of the remaining rows stay
  // the same when one above is removed.
  const fieldId = `poll-option-edit-${id}`;
  // Shared by checkbox and radio button. A missing valid counts as not marked. The radio button
  // reports nothing but true: the mark on the previously right answer is cleared by markOption,
  // not by an event from that row.
  const mark = { checked: Boolean(valid), disabled: isDisabled, 'aria-label': t('polls.settings.correctAnswer.title') };
  return (
    <li className={styles.option}>
      {withAnswer &&
        (isMultiselect ? (
          <Checkbox {...mark} id={`${fieldId}-valid`} onChange={(event) => onValidChange(event.target.checked)} />
        ) : (
          <RadioButton
            {...mark}
            data-testid={`${fieldId}-valid-radio`}
            name="poll-option-valid"
            value={id}
            onChange={() => onValidChange(true)}
          />
        ))}
      <Input
        id={fieldId}
        fullWidth
        inputElement="textarea"
        inputElementProps={{ ref: field, className: styles.optionText }}
        aria-label={`${t('polls.form.optionPlaceholder')} ${index + 1}`}
        placeholder={t('polls.form.optionPlaceholder')}
        maxLength={MAX_POLL_OPTION_LENGTH}
        disabled={isDisabled}
        value={option}
        onChange={(event) => onTextChange(event.target.value)}
        startInputElement={<span className={styles.number}>{index + 1}.</span>}
        endInputElement={
          isRemovable && (
            <IconButton
              id={`${fieldId}-remove`}
              size="tiny"
              aria-label={t('common.delete')}
              icon={<Icon of={X} size={16} />}
              disabled={isDisabled}
              className={styles.remove}
              onClick={onRemove}
            />
          )
        }
      />
    </li>
  );
};

/** One line high, and higher with its text. */
function useGrowingField() {
  // Must be attached to the field by the time of the first layout effect, which reads it without a
  // null check.
  const field = useRef<HTMLInputElement>(null);
  // Has no dependency list, so the height is measured again after every render, whatever changed
  // the text. As a layout effect it runs before the browser paints, and the collapsed height isn't
  // seen.
  useLayoutEffect(() => {
    const { style } = field.current!;
    // scrollHeight is never less than the element's own height, so without this the field would
    // grow but not shrink when text is deleted.
    style.height = '0';
    style.height = `${field.current!.scrollHeight}px`;
  });
  return field;
}
