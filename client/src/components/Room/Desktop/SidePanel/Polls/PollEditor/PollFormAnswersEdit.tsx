/*
 * Edits the options of a poll, the switch for choosing several and the switch for having right
 * answers. It holds no state: each handler derives a new PollForm from the poll it was given and
 * passes it to onChange, which brings the new form back as a prop. Anything that touches the marks
 * of right answers goes through setMultiselect or markOption, because these keep a single-choice
 * poll from having more than one. Plain text changes, additions and removals replace the options
 * list directly.
 */
import type { PollOptionDto } from '#chat/boundary.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import type { PollForm } from '#modules/Polls/polls.ts';
import { getWordEnding } from '#shared/language.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { HelpIconWithTooltip } from '#ui-kit/components/HelpIconWithTooltip.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import { colors } from '#ui-kit/palettes.ts';
import styles from './PollEditor.module.css';
import { createPollOption, markOption, MAX_POLL_OPTIONS, MIN_POLL_OPTIONS, setMultiselect } from './pollForm.ts';
import { PollOptionRowEdit } from './PollOptionRowEdit.tsx';

interface PollFormAnswersEditProps {
  poll: PollForm;
  isDisabled: boolean;
  onChange(poll: PollForm): void;
}

/** The answers that people may choose from, and which of them are right. */
export const PollFormAnswersEdit = ({ poll, isDisabled, onChange }: PollFormAnswersEditProps) => {
  const { t } = useTranslation();
  // Both flags may be absent from the form; the defaults keep the toggles controlled, with a real
  // boolean from the first render.
  const { options, isMultiselect = false, withAnswer = false } = poll;
  // Counts down from 8: three options leave 5 to add. The same number picks the word form in the
  // footer.
  const remainingCount = MAX_POLL_OPTIONS - options.length;
  // Compared with <= so that a poll which already has more options than the limit can't grow
  // either.
  const isAddDisabled = isDisabled || remainingCount <= 0;
  // True from two options on. It guards both the multiselect toggle and the remove buttons, so the
  // last option can't be removed here.
  const isSeveral = options.length > MIN_POLL_OPTIONS;

  // Takes the complete new list and leaves the other fields as they are. Rows find their option by
  // object identity, so callers must copy the option they change and pass the others on untouched.
  // An option added blank keeps the poll from being saved until it has text, since
  // isPollSaveDisabled rejects answers made of blanks.
  const setOptions = (changed: PollOptionDto[]) => onChange({ ...poll, options: changed });
  return (
    <div className={styles.answers}>
      <div className={styles.toggle}>
        <Toggle
          id="poll-form-multiselect"
          label={t('polls.form.multiselect')}
          checked={isMultiselect}
          disabled={isDisabled || !isSeveral}
          onChange={(event) => onChange(setMultiselect(poll, event.target.checked))}
        />
        <HelpIconWithTooltip icon="questionOutline" message={t('polls.form.multiselectHint')} />
      </div>
      <div className={styles.toggle}>
        <Toggle
          id="poll-form-with-answer"
          label={t('polls.form.withAnswer')}
          checked={withAnswer}
          disabled={isDisabled}
          onChange={(event) => onChange({ ...poll, withAnswer: event.target.checked })}
        />
        <HelpIconWithTooltip icon="questionOutline" message={t('polls.form.withAnswerHint')} />
      </div>
      <ol className={styles.options}>
        {options.map((option, index) => (
          <PollOptionRowEdit
            key={option.id}
            index={index}
            option={option}
            isMultiselect={isMultiselect}
            withAnswer={withAnswer}
            isDisabled={isDisabled}
            isRemovable={isSeveral}
            onTextChange={(text) => setOptions(options.map((one) => (one === option ? { ...one, option: text } : one)))}
            onValidChange={(isValid) => onChange(markOption(poll, option.id, isValid))}
            onRemove={() => setOptions(options.filter((one) => one !== option))}
          />
        ))}
      </ol>
      <div className={styles.footer}>
        <FigmaTypography size="label-text-medium">
          {t('polls.form.remainingOptions', {
            remainingCount,
            pollOption: getWordEnding('pollOption', remainingCount),
          })}
        </FigmaTypography>
        <IconButton
          id="poll-form-add-option"
          subVariant="link"
          size="small"
          text={t('polls.form.addOption')}
          textColor={isAddDisabled ? colors.secondary03 : undefined}
          disabled={isAddDisabled}
          onClick={() => setOptions([...options, createPollOption('')])}
        />
      </div>
    </div>
  );
};
