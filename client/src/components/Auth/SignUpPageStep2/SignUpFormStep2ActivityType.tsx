/*
 * Asks what the account will be used for, with three ready answers and one in the person's own
 * words. At least one box must be ticked, and the box for an own answer also needs a text. These
 * rules read each other's fields, so a change of that box has to validate the others again. The
 * finished values go to the parent, which saves them.
 */
import type { ReactNode } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import { UseCase } from '#shared/accounts.ts';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { TextArea } from '#ui-kit/components/TextArea.tsx';
import styles from './SignUpPageStep2.module.css';

export interface ActivityValues {
  /**
   * The boxes share one field name, and with an array as the default react-hook-form collects the
   * values of the ticked ones here.
   */
  activityTypes: UseCase[];
  customActivityChecked: boolean;
  /**
   * Keeps its text when the box is unticked again, so readers must look at customActivityChecked
   * first.
   */
  customActivityType: string;
}

interface SignUpFormStep2ActivityTypeProps {
  /** Above the button. */
  error: ReactNode;
  /**
   * The returned promise keeps isSubmitting true until it settles, which blocks a second submit
   * meanwhile.
   */
  onSubmit(values: ActivityValues): Promise<void>;
}

const activities = [
  { value: UseCase.Meetings, text: 'auth.activityTypeForm.checkboxLabelMeetings' },
  { value: UseCase.Webinars, text: 'auth.activityTypeForm.checkboxLabelWebinars' },
  { value: UseCase.Consulting, text: 'auth.activityTypeForm.checkboxLabelConsulting' },
] as const;

export const SignUpFormStep2ActivityType = ({ error, onSubmit }: SignUpFormStep2ActivityTypeProps) => {
  const { t } = useTranslation();
  const { register, control, handleSubmit, trigger, setValue, formState } = useForm<ActivityValues>({
    mode: 'all',
    defaultValues: { activityTypes: [], customActivityChecked: false, customActivityType: '' },
  });
  const { isValid, isSubmitting } = formState;
  // Watched so that ticking the box renders the form again and the text area appears or goes.
  const isCustomChosen = useWatch({ control, name: 'customActivityChecked' });

  return (
    <form className={styles.form} noValidate onSubmit={(event) => void handleSubmit(onSubmit)(event)}>
      <FigmaTypography size="h3">{t('auth.activityTypeForm.title')}</FigmaTypography>
      <div className={styles.choices}>
        {activities.map(({ value, text }) => (
          <Checkbox
            key={value}
            id={value}
            value={value}
            label={t(text)}
            {...register('activityTypes', {
              // An empty list passes only if the custom box is ticked: [] with false fails, []
              // with true passes, and one ready answer is enough by itself.
              validate: (chosen, { customActivityChecked }) => customActivityChecked || chosen.length > 0,
            })}
          />
        ))}
        <Checkbox
          id="customActivityChecked"
          label={t('auth.activityTypeForm.checkboxLabelCustom')}
          {...register('customActivityChecked', {
            // A change runs the rule of the changed field. The two named here depend on this box,
            // so they are triggered by hand; otherwise their errors could remain from before.
            onChange: () => void trigger(['customActivityType', 'activityTypes']),
          })}
        />
      </div>
      {isCustomChosen && (
        <TextArea
          id="customActivityType"
          maxLength={225}
          clearable
          placeholder={t('auth.activityTypeForm.textareaCustomActivityPlaceholder')}
          aria-label={t('auth.activityTypeForm.checkboxLabelCustom')}
          onReset={() => setValue('customActivityType', '', { shouldValidate: true })}
          {...register('customActivityType', {
            // The field stays registered after its text area is gone, so an empty text must count
            // as valid while the box is not ticked. Otherwise a hidden field would block the
            // button.
            validate: (text, { customActivityChecked }) => !customActivityChecked || text !== '',
          })}
        />
      )}
      {error}
      <IconButton
        id="ui_signup_activity_type"
        type="submit"
        variant="primary"
        fullWidth
        text={t('common.submit')}
        loading={isSubmitting}
        disabled={isSubmitting || !isValid}
        className={styles.submit}
        data-stats="ui_signup_activity_type"
      />
    </form>
  );
};
