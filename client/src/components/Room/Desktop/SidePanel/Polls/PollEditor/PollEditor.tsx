/*
 * A controlled editor for a poll: the form lives with the parent, and here is kept just whether a
 * save is idle, running or failed. Each edit builds a new PollForm with the pure helpers of
 * pollForm.ts and goes up through onChange, then comes back down as value. Saving passes the
 * current form to onSave and locks the fields until its promise settles. Choosing another answer
 * type replaces the options with that type's preset, so choosing the current type again is ignored
 * and keeps what was written.
 */
import Settings from 'lucide-react/icons/settings';
import { type ComponentPropsWithRef, type CSSProperties, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { PollAnswerPreset, type PollForm } from '#modules/Polls/polls.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Select } from '#ui-kit/components/Select.tsx';
import { TextArea } from '#ui-kit/components/TextArea.tsx';
import styles from './PollEditor.module.css';
import {
  applyAnswerPreset,
  isPollSaveDisabled,
  MAX_POLL_QUESTION_LENGTH,
  pollPresetOptions,
  settleMultiselect,
} from './pollForm.ts';
import { PollFormAnswersEdit } from './PollFormAnswersEdit.tsx';

/**
 * The div's own onChange is left out because the editor reports a whole PollForm under that name
 * instead of a DOM event.
 */
interface PollEditorProps extends Omit<ComponentPropsWithRef<'div'>, 'onChange'> {
  value: PollForm;
  contentStyle?: CSSProperties;
  /** With every letter: what is written outlives the editor. */
  onChange(poll: PollForm): void;
  /**
   * Has to reject when saving fails, since a rejection is what brings up the error text.
   */
  onSave(poll: PollForm): Promise<void>;
  onOpenSettings(): void;
}

/** Where a moderator writes a poll. */
export const PollEditor = ({
  value,
  contentStyle,
  onChange,
  onSave,
  onOpenSettings,
  ...rootProps
}: PollEditorProps) => {
  const { t } = useTranslation();
  const [state, setState] = useState<'editing' | 'saving' | 'failed'>('editing');
  const isSaving = state === 'saving';
  // Settled on each render rather than when an option is removed. With two options and several
  // choices on, removing one sends up a single option with isMultiselect still true; the next
  // render turns it off and clears the marks. The parent gets the settled form with the next edit
  // or save.
  const poll = settleMultiselect(value);

  // An edit after a failed save also takes the error text away, as it speaks of a form that has
  // changed since.
  const change = (changed: PollForm) => {
    onChange(changed);
    setState('editing');
  };

  const save = async () => {
    setState('saving');
    try {
      await onSave(poll);
      setState('editing');
    } catch {
      setState('failed');
    }
  };

  // The key order of pollPresetOptions becomes the order in the menu.
  const presets = (Object.keys(pollPresetOptions) as PollAnswerPreset[]).map((preset) => ({
    value: preset,
    label: t(`polls.form.answerTypes.${preset}`),
  }));
  const { answerPreset, question } = poll;
  return (
    <div {...rootProps} className={styles.editor}>
      <div className={styles.header}>
        <div className={styles.save}>
          <IconButton
            id="poll-form-save"
            variant="primary"
            size="small"
            fullWidth
            text={t('polls.form.save')}
            loading={isSaving}
            disabled={isSaving || isPollSaveDisabled(poll)}
            onClick={() => void save()}
          />
          <FigmaTypography
            role="alert"
            size="label-text-medium"
            className={`${styles.error} ${state === 'failed' ? '' : styles.hidden}`}
          >
            {t('polls.form.saveError')}
          </FigmaTypography>
        </div>
        <IconButton
          id="poll-form-settings"
          size="small"
          aria-label={t('polls.settings.title')}
          icon={<Icon of={Settings} />}
          disabled={isSaving}
          onClick={onOpenSettings}
        />
      </div>
      <div className={styles.content} style={contentStyle}>
        <TextArea
          id="poll-form-question"
          label={t('polls.form.question')}
          placeholder={t('polls.form.questionPlaceholder')}
          maxLength={MAX_POLL_QUESTION_LENGTH}
          minHeight={80}
          disabled={isSaving}
          value={question}
          onChange={(event) => change({ ...poll, question: event.target.value })}
        />
        <Select
          id="poll-form-answer-type"
          label={t('polls.form.answerType')}
          placeholder={t('polls.form.answerTypePlaceholder')}
          variant="large"
          required
          keepSpaceForError={false}
          isDisabled={isSaving}
          options={presets}
          value={presets.find((preset) => preset.value === answerPreset) ?? null}
          onChange={(preset) => preset.value !== answerPreset && change(applyAnswerPreset(poll, preset.value))}
        />
        {answerPreset && answerPreset !== PollAnswerPreset.OpenEnded && (
          <PollFormAnswersEdit poll={poll} isDisabled={isSaving} onChange={change} />
        )}
      </div>
    </div>
  );
};
