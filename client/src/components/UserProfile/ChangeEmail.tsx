/*
 * Runs the request for a new email address: it owns the form's state, sends the address with a
 * captcha and moves the dialog to its success page. ChangeEmailForm draws the fields and calls
 * submit with checked values. Errors come back through userStore and part ways here: a taken
 * address is shown at the field, anything else as a general message under the form.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useForm } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import { ErrorCode } from '#modules/Api/errorCodes.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { toUnicodeEmail } from '#shared/unicodeEmail.ts';
import { ProfileDialogState } from '#modules/Ui/DialogState.ts';
import { useCaptcha } from '../Auth/Captcha/useCaptcha.tsx';
import { ChangeEmailForm, type ChangeEmailValues } from './ChangeEmailForm.tsx';

/** Has the service mail a link that changes the address. */
export const ChangeEmail = observer(() => {
  const { t } = useTranslation();
  const { userStore, uiStore } = useStores();
  const { emailUpdatingError, email = '' } = userStore;
  const { getCaptchaToken, captcha } = useCaptcha('requestChangeEmail');
  const form = useForm<ChangeEmailValues>({
    mode: 'onChange',
    defaultValues: { currentEmail: toUnicodeEmail(email), newEmail: '' },
  });
  const { setError, clearErrors } = form;

  const isTaken = emailUpdatingError === ErrorCode.ALREADY_REGISTERED;
  // Copies the store's error into the form, where the field can show it. It runs again when the
  // translation changes, which renews the message.
  useEffect(() => {
    if (isTaken) setError('newEmail', { type: 'taken', message: t('auth.emailIsAlreadyTaken') });
    else clearErrors('newEmail');
  }, [isTaken, setError, clearErrors, t]);
  // The error lives in the store and would otherwise still be there when this page is opened
  // again.
  useEffect(() => () => userStore.clearEmailUpdatingError(), [userStore]);

  const submit = async ({ newEmail }: ChangeEmailValues) => {
    const isSent = await userStore.updateUserEmail(newEmail, getCaptchaToken);
    // Both the result and the store's error must be good before the success page replaces the
    // form.
    if (!isSent || userStore.emailUpdatingError) return;
    uiStore.setUserProfileDialogState(ProfileDialogState.CHANGE_EMAIL_REQUEST_SUCCESS);
  };
  return (
    <>
      <ChangeEmailForm
        useFormReturn={form}
        onSubmit={submit}
        serverError={emailUpdatingError && !isTaken ? t('errors.somethingWentWrong') : undefined}
      />
      {captcha}
    </>
  );
});
