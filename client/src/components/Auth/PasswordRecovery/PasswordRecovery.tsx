/*
 * Takes an e-mail address, has userStore request the recovery link, and then shows a page that
 * names the address. RecoveryForm checks the input with react-hook-form and calls
 * updateUserPassword with the address and the captcha getter. When the store answers that the link
 * is sent, onSent lifts the address into `sentTo`, which swaps the form for the message. After a
 * failure the form stays open with an error under its buttons.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { useNavigate } from 'react-router';
import { MarkedText } from '#locales/MarkedText.tsx';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isValidEmail } from '#shared/email.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Frame } from '#ui-kit/components/Frame.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Input } from '#ui-kit/components/Input.tsx';
import { InputMessage } from '#ui-kit/components/InputMessage.tsx';
import inputStyles from '../AuthForm/FormInput.module.css';
import { useCaptcha } from '../Captcha/useCaptcha.tsx';
import { CustomHeader } from '../../PageLayout/Header/CustomHeader.tsx';
import { PageLayout } from '../../PageLayout/PageLayout.tsx';
import { PageTitle } from '../../PageLayout/PageTitle/PageTitle.tsx';
import { RedirectPage } from '../../PageLayout/RedirectPage/RedirectPage.tsx';
import styles from './PasswordRecovery.module.css';

/** Has the service mail a link with which the person sets a new password. */
export default function PasswordRecovery() {
  const { t } = useTranslation();
  // One string is both the switch and the content: empty means that the form is shown. The form
  // cannot send an empty address, because its field is required.
  const [sentTo, setSentTo] = useState('');
  if (!sentTo) return <RecoveryForm onSent={setSentTo} />;
  return (
    <RedirectPage
      waiting={false}
      title={t('auth.passwordRecovery')}
      message={<MarkedText text="auth.checkYourEmail" values={{ email: `<0>${sentTo}</0>` }} slot={inBold} />}
    />
  );
}

/**
 * Stands outside the component, so MarkedText gets the same function on every render.
 */
const inBold = (email: string) => (
  <FigmaTypography size="main-text-bold" color="var(--zk-primary)">
    {email}
  </FigmaTypography>
);

const RecoveryForm = observer(({ onSent }: { onSent(email: string): void }) => {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const { userStore } = useStores();
  const { getCaptchaToken, captcha } = useCaptcha('requestRecoveryPassword');
  const [hasFailed, setFailed] = useState(false);
  // The field starts empty and is required, so isValid is false at first and the submit button
  // stays locked until a valid address is there.
  const { register, handleSubmit, formState } = useForm({ mode: 'onChange', defaultValues: { recoveryEmail: '' } });
  const { errors, isValid } = formState;
  // Comes from the store and not from local state, so it is `observer` that makes the buttons
  // follow the request.
  const isBusy = userStore.isPasswordUpdating;

  const requestLink = async ({ recoveryEmail: email }: { recoveryEmail: string }) => {
    // Hands over the getter and not a token, so the captcha is asked only when the store calls for
    // it, and a second attempt can get a token of its own.
    const change = { email, getCaptcha: getCaptchaToken, hasForgottenPassword: true };
    const isSent = await userStore.updateUserPassword(change);
    // The error and the answer are read apart: when no link was sent but the store holds no error,
    // the form stays open without a message. Setting the flag after every attempt also clears what
    // an earlier one left.
    setFailed(Boolean(userStore.passwordUpdatingError));
    // The field can still be edited while the request runs, so the address that was submitted is
    // passed on, not what the field holds by now.
    if (isSent) onSent(email);
  };

  return (
    <PageLayout withBackground customHeader={<CustomHeader />}>
      <PageTitle title={t('auth.passwordRecovery')} />
      <Frame title={t('auth.passwordRecovery')}>
        <form className={styles.form} noValidate onSubmit={(event) => void handleSubmit(requestLink)(event)}>
          <FigmaTypography as="p" center className={styles.hint}>
            {t('auth.hintForPasswordRecovery')}
          </FigmaTypography>
          <Input
            id="recovery-email"
            type="email"
            fullWidth
            label="E-mail"
            placeholder={t('auth.enterYourEmail')}
            autoComplete="email"
            hasError={Boolean(errors.recoveryEmail)}
            className={inputStyles.field}
            {...register('recoveryEmail', {
              required: t('auth.emailIsRequired'),
              // An empty field is caught by `required`, so this text is for input that is there
              // but malformed: for `abc` isValidEmail gives false, and `||` turns that into the
              // message.
              validate: (text) => isValidEmail(text) || t('auth.emailMustBeAValid'),
            })}
          >
            <InputMessage className={inputStyles.message}>{errors.recoveryEmail?.message}</InputMessage>
          </Input>
          <div className={styles.buttons}>
            <IconButton
              id="cancel-recover-password"
              text={t('common.cancel2')}
              disabled={isBusy}
              onClick={() => void navigate('/', { replace: true })}
            />
            <IconButton
              id="recover-password"
              type="submit"
              variant="primary"
              text={t('auth.getLink')}
              disabled={isBusy || !isValid}
              className={styles.wide}
            />
          </div>
          {hasFailed && (
            <FigmaTypography role="alert" center color="var(--zk-errorBase)">
              {t('errors.somethingWentWrong')}
            </FigmaTypography>
          )}
        </form>
        {captcha}
      </Frame>
    </PageLayout>
  );
});
