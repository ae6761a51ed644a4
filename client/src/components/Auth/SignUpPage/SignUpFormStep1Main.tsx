/*
 * Renders the first sign-up form and checks it as the person types, with react-hook-form holding
 * the values. The parent owns the submit action, the busy flag, the error code and the choice
 * about e-mail subscription, while the form owns its fields and their validity. Values go up
 * through onSubmit once the rules pass, and a failure comes back down as errorCode. An address
 * that is already registered turns into a message at the email field, and other codes show the
 * general error above the button.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import { MarkedText } from '#locales/MarkedText.tsx';
import { useTranslation } from '#locales/useTranslation.ts';
import { ErrorCode } from '#modules/Api/errorCodes.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { getInitialPhone } from '#modules/Branding/getInitialPhone.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isValidEmail } from '#shared/email.ts';
import { getCurrentLanguage } from '#shared/language.ts';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { InputMessage } from '#ui-kit/components/InputMessage.tsx';
import { InputPhone } from '#ui-kit/components/InputPhone.tsx';
import { getAccountNameRules, getPasswordLengthRule } from '../AuthForm/accountRules.ts';
import { UnknownFormError } from '../AuthForm/FormError.tsx';
import { FormInput } from '../AuthForm/FormInput.tsx';
import inputStyles from '../AuthForm/FormInput.module.css';
import { PasswordFormInput } from '../AuthForm/PasswordInput.tsx';
import { useFormField } from '../AuthForm/useFormField.ts';
import { isWhiteLabelIframe } from '../../Common/Visibility/Visibility.tsx';
import styles from './SignUpPage.module.css';

/**
 * What the form's own fields hold. The subscription choice is not among them: the parent keeps it
 * and adds it when the values are submitted.
 */
export interface SignUpValues {
  email: string;
  phone: string;
  username: string;
  password: string;
  /**
   * Must be true only where the two boxes are rendered. In a white-label iframe they are never
   * registered, so their required rules don't exist, both flags stay false and the form can still
   * become valid.
   */
  tosAgree: boolean;
  privacyAgree: boolean;
}

interface SignUpFormStep1MainProps {
  footer: ReactNode;
  isSubmitDisabled: boolean;
  /**
   * Undefined while there is nothing to show. It has to return to undefined between two tries, or
   * a second identical failure would not run the email effect again.
   */
  errorCode?: string;
  onSubmit(values: SignUpValues): Promise<void>;
  isEmailSubscriptionEnabled: boolean;
  setIsEmailSubscriptionEnabled(isEnabled: boolean): void;
  setTitle(title: string): void;
  children?: ReactNode;
}

export const SignUpFormStep1Main = observer(
  ({
    footer,
    isSubmitDisabled,
    errorCode,
    onSubmit,
    isEmailSubscriptionEnabled,
    setIsEmailSubscriptionEnabled,
    setTitle,
    children,
  }: SignUpFormStep1MainProps) => {
    const { t } = useTranslation();
    const { authStore } = useStores();
    const { name, company, phoneDefaultCountry, urls } = getBrandConfig();
    // The configured name is a translation key, so it goes through t before it is put into the
    // title and the consent label.
    const brand = t<string>(name);
    // Mode 'all' validates on change and on blur, so validity is known before the first submit and
    // can drive the button.
    const form = useForm<SignUpValues>({
      mode: 'all',
      defaultValues: {
        email: '',
        phone: getInitialPhone(),
        username: '',
        password: '',
        tosAgree: false,
        privacyAgree: false,
      },
    });
    const { register, control, setError, handleSubmit } = form;
    // Reading isValid during the render is what subscribes this component to it. Without the read,
    // the button would not follow the validity.
    const { isValid } = form.formState;
    // Watching the phone renders the form again at each change of it. The last argument is true
    // for texts under five characters: '+449' has four and gives true, '+4497' has five and gives
    // false.
    const phone = useFormField(control, 'phone', useWatch({ control, name: 'phone' }).length < 5);

    // The title is the parent's state, so it is set in an effect and not while rendering. It is
    // set again when the translation function or the brand changes.
    useEffect(() => setTitle(t('auth.welcomeTo', { brand })), [t, brand, setTitle]);
    useEffect(() => {
      // The server's verdict is no rule of the field, so it is put there by hand. It lasts until
      // the field is validated again, which typing another address does.
      if (errorCode !== ErrorCode.ALREADY_REGISTERED) return;
      setError('email', { type: errorCode, message: t('auth.emailIsAlreadyTaken') });
    }, [errorCode, setError, t]);

    return (
      <form className={styles.form} noValidate onSubmit={(event) => void handleSubmit(onSubmit)(event)}>
        <FormInput
          form={form}
          name="email"
          id="email"
          type="email"
          label={t('auth.email')}
          placeholder={t('auth.enterYourEmail')}
          // What browsers keep with the password, and fill in at the sign-in.
          autoComplete="username"
          rules={{
            required: t('auth.emailIsRequired'),
            // A string returned from validate is the error message and true means valid. The
            // required rule is checked before this one, so an empty field gets its own message.
            validate: (text: string) => isValidEmail(text) || t('auth.emailMustBeAValid'),
          }}
        />
        <InputPhone
          id="phone"
          name="phone"
          control={control}
          fullWidth
          label={t('auth.phone')}
          placeholder={t('auth.enterYourPhone')}
          autoComplete="tel"
          defaultCountry={phoneDefaultCountry}
          currentLanguage={getCurrentLanguage()}
          required
          hideRequiredMark
          requiredFailedMessage={t('auth.phoneIsRequired')}
          validationFailedMessage={t('auth.phoneMustBeAValid')}
          hasError={phone.hasError}
          className={inputStyles.field}
          {...phone.focusHandlers}
        >
          <InputMessage isHint={phone.isHint} className={inputStyles.message}>
            {phone.message}
          </InputMessage>
        </InputPhone>
        <FormInput
          form={form}
          name="username"
          id="username"
          label={t('auth.enterYourName')}
          placeholder={t('auth.enterYourName')}
          autoComplete="name"
          rules={getAccountNameRules(() => form.getValues('email'))}
          isQuietFor={(text) => !text.trim()}
        />
        <PasswordFormInput
          form={form}
          name="password"
          id="password"
          label={t('auth.password')}
          placeholder={t('auth.createYourPassword')}
          autoComplete="new-password"
          rules={{ required: t('auth.passwordIsRequired'), minLength: getPasswordLengthRule() }}
        />
        {!isWhiteLabelIframe() && (
          <div className={styles.consents}>
            <Checkbox
              id="agree"
              label={t('auth.agree', { brand, company: t<string>(company) })}
              checked={isEmailSubscriptionEnabled}
              onChange={(event) => setIsEmailSubscriptionEnabled(event.target.checked)}
            />
            <Checkbox
              id="tos"
              label={<MarkedText text="auth.readAndAgreeTOS" slot={linkTo('tos-link', urls.agreement)} />}
              {...register('tosAgree', { required: true })}
            />
            <Checkbox
              id="privacy"
              label={<MarkedText text="auth.readAndAgreePrivacy" slot={linkTo('privacy-link', urls.privacy)} />}
              {...register('privacyAgree', { required: true })}
            />
          </div>
        )}
        {errorCode && errorCode !== ErrorCode.ALREADY_REGISTERED && <UnknownFormError />}
        {children}
        <IconButton
          id="register"
          type="submit"
          variant="primary"
          fullWidth
          text={t('common.registration')}
          loading={authStore.isLoading}
          disabled={isSubmitDisabled || !isValid}
          className={styles.submit}
        />
        {footer}
      </form>
    );
  },
);

/**
 * Takes the address first and the words later: the first call fixes id and address, and the
 * function it returns wraps the linked part of the translated sentence. The link opens a new tab,
 * so the half-filled form is kept, and noreferrer denies that tab both the referrer and a handle
 * on this window.
 */
const linkTo = (id: string, address: string) => (words: string) => (
  <a id={id} href={address} target="_blank" rel="noreferrer">
    {words}
  </a>
);
