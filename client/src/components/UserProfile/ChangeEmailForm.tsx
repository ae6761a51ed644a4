/*
 * Draws the form for a new email address and checks what is typed. The form's state belongs to
 * ChangeEmail, which passes it in, so that errors from the server can be put at the same field as
 * those found here. Submitting goes through handleSubmit, which calls onSubmit only when the
 * checks pass.
 */
import { observer } from 'mobx-react-lite';
import type { UseFormReturn } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isValidEmail } from '#shared/email.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Input } from '#ui-kit/components/Input.tsx';
import { InputMessage } from '#ui-kit/components/InputMessage.tsx';
import inputStyles from '../Auth/AuthForm/FormInput.module.css';
import styles from './AccountChange.module.css';

export interface ChangeEmailValues {
  currentEmail: string;
  newEmail: string;
}

interface ChangeEmailFormProps {
  /**
   * Must be the object of the owner's useForm; a second form made here would not see the errors
   * set by ChangeEmail.
   */
  useFormReturn: UseFormReturn<ChangeEmailValues>;
  onSubmit(values: ChangeEmailValues): Promise<void>;
  /**
   * Only for errors that belong to no field; a taken address arrives through the form's own
   * errors.
   */
  serverError?: string;
}

export const ChangeEmailForm = observer(({ useFormReturn, onSubmit, serverError }: ChangeEmailFormProps) => {
  const { t } = useTranslation();
  const { userStore } = useStores();
  const { register, handleSubmit, formState, getValues } = useFormReturn;
  const problem = formState.errors.newEmail?.message;
  // noValidate turns off the browser's own check of the email input, so only the translated
  // messages appear. The current address is read from the form's default values and is not
  // registered, as it can't be edited. The button is off while the store is sending, against a
  // second request.
  return (
    <form className={styles.form} noValidate onSubmit={(event) => void handleSubmit(onSubmit)(event)}>
      <Input
        id="current-email"
        fullWidth
        disabled
        label={t('userProfile.currentEmailLabel')}
        value={getValues('currentEmail')}
        className={inputStyles.field}
      />
      <Input
        id="new-email"
        type="email"
        fullWidth
        label={t('userProfile.newEmailLabel')}
        placeholder={t('userProfile.newEmailPlaceholder')}
        autoComplete="email"
        hasError={Boolean(problem)}
        className={inputStyles.field}
        {...register('newEmail', {
          required: t('userProfile.newEmailRequired'),
          // True passes, and a string is the error to show. An empty field fails "required" first
          // and gets that message instead.
          validate: (text) => isValidEmail(text) || t('auth.emailMustBeAValid'),
        })}
      >
        <InputMessage className={inputStyles.message}>{problem}</InputMessage>
      </Input>
      <IconButton
        id="change-email"
        type="submit"
        variant="primary"
        fullWidth
        text={t('common.submit')}
        disabled={userStore.isEmailUpdating}
        data-stats="ui_profile_change_email_confirm"
      />
      {serverError && (
        <FigmaTypography role="alert" center color="var(--zk-errorBase)">
          {serverError}
        </FigmaTypography>
      )}
    </form>
  );
});
