/*
 * Shows a form for a new password and, once the change has gone through, a redirect page in its
 * place. The `confirm` parameter of the address is the token that goes along with the password.
 * react-hook-form checks both fields, then `submit` passes the password to useNewPassword, which
 * calls onChanged at the end. That hook also holds isRunning and errorCode, which lock the form
 * and choose the message under the buttons.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { useNavigate, useSearchParams } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { ErrorCode } from '#modules/Api/errorCodes.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Frame } from '#ui-kit/components/Frame.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { InputMessage } from '#ui-kit/components/InputMessage.tsx';
import { getPasswordLengthRule } from '../AuthForm/accountRules.ts';
import inputStyles from '../AuthForm/FormInput.module.css';
import { PasswordInput } from '../AuthForm/PasswordInput.tsx';
import { useCaptcha } from '../Captcha/useCaptcha.tsx';
import { CustomHeader } from '../../PageLayout/Header/CustomHeader.tsx';
import { PageLayout } from '../../PageLayout/PageLayout.tsx';
import { PageTitle } from '../../PageLayout/PageTitle/PageTitle.tsx';
import { RedirectPage } from '../../PageLayout/RedirectPage/RedirectPage.tsx';
import styles from './ChangePasswordConfirm.module.css';
import { useNewPassword } from './useNewPassword.ts';

/** Where the letter about a new password leads. */
export default function ChangePasswordConfirm() {
  const { t } = useTranslation();
  const [isChanged, setChanged] = useState(false);
  // After a success useNewPassword leaves isRunning true, so the form stays locked until this page
  // takes its place.
  if (isChanged) return <RedirectPage waiting={false} title={t('userProfile.passwordChanged')} />;
  return <NewPasswordForm onChanged={() => setChanged(true)} />;
}

const NewPasswordForm = observer(({ onChanged }: { onChanged(): void }) => {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const confirmationToken = useSearchParams()[0].get('confirm');
  // The change of the password itself does not use the captcha: useNewPassword passes the getter
  // to signIn, for a person who was signed in before.
  const { getCaptchaToken, captcha } = useCaptcha('password_change');
  const { isRunning, errorCode, changePassword } = useNewPassword(getCaptchaToken, onChanged);

  // Checks on each change, so that messages appear while the person types and not only after a
  // first submit.
  const { register, handleSubmit, getValues, trigger, formState } = useForm({
    mode: 'onChange',
    defaultValues: { password: '', confirmation: '' },
  });
  // formState is a proxy that notes what is read during a render. Taking the three values here is
  // what makes the form render again when one of them changes.
  const { errors, isValid, isSubmitting } = formState;
  // Without a token there is nothing to submit, so the fields and the submit button are locked.
  // The cancel button looks at isRunning alone and still leads away from a dead link.
  const isLocked = !confirmationToken || isRunning;
  // A letter's link works once, and some mail programs cut it.
  const isLinkDead = !confirmationToken || errorCode === ErrorCode.CONFIRMATION_TOKEN_INVALID;
  // The second field serves only the comparison: the confirmation is not sent on. The check of the
  // token also narrows its type, since the parameter may be null.
  const submit = async ({ password }: { password: string }) => {
    if (confirmationToken) await changePassword(password, confirmationToken);
  };

  return (
    <PageLayout withBackground customHeader={<CustomHeader />}>
      <PageTitle title={t('userProfile.changePassword')} />
      <Frame title={t('userProfile.changePassword')}>
        <form className={styles.form} noValidate onSubmit={(event) => void handleSubmit(submit)(event)}>
          <PasswordInput
            id="new-password"
            label={t('userProfile.newPasswordLabel')}
            placeholder={t('userProfile.newPasswordPlaceholder')}
            autoComplete="new-password"
            hasError={Boolean(errors.password)}
            {...register('password', {
              required: t('userProfile.newPasswordRequired'),
              minLength: getPasswordLengthRule(),
              // The rule of the confirmation depends on this field but would not run when only
              // this field changes. With `abcdefgh` in both, adding an `i` here must mark the
              // confirmation as different at once. An empty confirmation is skipped, or it would
              // be called required before the person has got to it.
              onChange: () => getValues('confirmation') && void trigger('confirmation'),
            })}
            disabled={isLocked}
          >
            <InputMessage className={inputStyles.message}>{errors.password?.message}</InputMessage>
          </PasswordInput>
          <PasswordInput
            id="password-confirm-password-changing"
            label={t('userProfile.confirmPasswordLabel')}
            placeholder={t('userProfile.confirmPasswordPlaceholder')}
            autoComplete="new-password"
            hasError={Boolean(errors.confirmation)}
            {...register('confirmation', {
              required: t('userProfile.confirmPasswordRequired'),
              minLength: getPasswordLengthRule(),
              // getValues reads the password as it is now, without a render in between. True lets
              // the text pass; the translated string both refuses it and becomes the message.
              validate: (text) => text === getValues('password') || t('userProfile.passwordMismatch'),
            })}
            disabled={isLocked}
          >
            <InputMessage className={inputStyles.message}>{errors.confirmation?.message}</InputMessage>
          </PasswordInput>
          <div className={styles.buttons}>
            <IconButton
              id="cancel-change-password"
              text={t('common.cancel2')}
              disabled={isRunning}
              onClick={() => void navigate('/', { replace: true })}
            />
            <IconButton
              id="change-password"
              type="submit"
              variant="primary"
              text={t('common.submit')}
              loading={isRunning}
              disabled={isLocked || !isValid || isSubmitting}
              className={styles.wide}
            />
          </div>
          {(isLinkDead || errorCode) && (
            <FigmaTypography role="alert" center color="var(--zk-errorBase)">
              {t(isLinkDead ? 'errors.confirmationTokenInvalid.errorText' : 'errors.somethingWentWrong')}
            </FigmaTypography>
          )}
        </form>
        {captcha}
      </Frame>
    </PageLayout>
  );
});
