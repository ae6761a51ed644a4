/*
 * Collects the name and, where the event's join settings enable them, an email and a phone number.
 * Each change is validated by react-hook-form, and submit runs only when all shown fields pass. It
 * first stores the details in the participant's info, then reports the attempt for webinar guests,
 * and last hands the trimmed name to the caller. The button stays locked until the caller's
 * promise settles.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useForm } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import type { JoinField } from '#modules/Api/records.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { getInitialPhone } from '#modules/Branding/getInitialPhone.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isValidEmail } from '#shared/email.ts';
import { getCurrentLanguage } from '#shared/language.ts';
import { getValidPhone } from '#shared/names.ts';
import { qosReporter } from '#modules/Telemetry/QosReporter.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Input } from '#ui-kit/components/Input.tsx';
import { InputMessage } from '#ui-kit/components/InputMessage.tsx';
import { InputPhone } from '#ui-kit/components/InputPhone.tsx';
import { MAX_NAME_LENGTH, MIN_NAME_LENGTH } from '../../../JoinForm/JoinSteps/UserNameForm/checkUserName.ts';
import styles from './Form.module.css';

interface FormProps {
  name: string;
  /** Ends with the attempt to join. */
  onComplete(name: string): Promise<void>;
}

/**
 * All three keys exist even where the event asks for no contacts, so a value alone does not tell
 * whether its field was shown; submit looks at the settings for that.
 */
interface Fields {
  userName: string;
  email: string;
  phone: string;
}

/** The name, and the contacts that the event asks for. */
export const Form = observer(({ name, onComplete }: FormProps) => {
  const { t } = useTranslation();
  const { eventStore, participantStore } = useStores();
  const { participantInfo } = participantStore;
  // A field that is missing and one that is switched off both come out as undefined, and the rest
  // of the form treats them alike.
  const find = (slug: JoinField['slug']) =>
    eventStore.joinSettings.fields.find((field) => field.slug === slug && field.enabled);
  const emailField = find('email');
  const phoneField = find('phone');
  const { phoneDefaultCountry } = getBrandConfig();

  // Default values are taken when the form is first set up; later changes in the stores do not
  // overwrite what is being typed. A name from the parent wins over the stored one, and a default
  // name leaves the input empty.
  const { control, register, handleSubmit, getValues, formState } = useForm<Fields>({
    mode: 'onChange',
    defaultValues: {
      userName: name || (participantInfo.isDefaultName ? '' : participantInfo.username),
      email: emailField ? participantInfo.email : '',
      phone: getInitialPhone(phoneField && participantInfo.phone),
    },
  });
  const { errors, isSubmitting } = formState;
  useEffect(() => void qosReporter.reportParticipantNameInputNavigation(), []);

  // The two contacts differ when the setting is left out: an email is then required, a phone
  // number is not.
  const isEmailRequired = emailField?.required !== false;
  const isPhoneRequired = phoneField?.required === true;
  // Returns true or the message to show. The minimum counts the trimmed text, the maximum the text
  // as typed. A name of three spaces passes the first check as it is not empty, but counts as 0
  // characters in the second.
  const checkName = (text: string) => {
    if (!text) return t('auth.usernameIsRequired');
    if (text.trim().length < MIN_NAME_LENGTH) return t('auth.usernameMinLength', { value: MIN_NAME_LENGTH });
    return text.length <= MAX_NAME_LENGTH || t('auth.usernameMaxLength', { value: MAX_NAME_LENGTH });
  };
  const checkEmail = (text: string) => {
    // An empty optional email must be let through here, before the format check could reject it.
    if (!text) return isEmailRequired ? t('auth.emailIsRequired') : true;
    return isValidEmail(text) || t('auth.emailMustBeAValid');
  };

  const submit = async () => {
    const { userName, email, phone } = getValues();
    const trimmedName = userName.trim();
    // Only a webinar's host learns who came. A field that is not shown has nothing to say; an emptied one has.
    const contacts = eventStore.isWebinar && { email: emailField && email, phone: phoneField && getValidPhone(phone) };
    // Outside a webinar contacts is false, and spreading false adds nothing, so only the name is
    // set. In a webinar a hidden email gives undefined, while a shown one that was emptied gives
    // an empty string.
    participantInfo.setInfo({ username: trimmedName, ...contacts });
    // Reported before the wait below, so that an attempt counts even if joining fails. Moderators
    // are left out.
    if (eventStore.isWebinar && !participantStore.canModerateSpace) qosReporter.reportRoomJoinAttempt();
    // Must be awaited: isSubmitting stays true until this settles, which keeps the button disabled
    // against a second join.
    await onComplete(trimmedName);
  };

  return (
    <form className={styles.form} noValidate onSubmit={(event) => void handleSubmit(submit)(event)}>
      <Input
        id="username"
        fullWidth
        label={t('join.step1.field')}
        placeholder={t('join.step1.labelRequired')}
        required
        autoComplete="name"
        hasError={Boolean(errors.userName)}
        className={styles.field}
        {...register('userName', { validate: checkName })}
      >
        <InputMessage>{errors.userName?.message}</InputMessage>
      </Input>
      {emailField && (
        <Input
          id="email"
          type="email"
          fullWidth
          label={t<string>(emailField.title)}
          placeholder={t('auth.enterYourEmail')}
          required={emailField.required}
          autoComplete="email"
          hasError={Boolean(errors.email)}
          className={styles.field}
          {...register('email', { validate: checkEmail })}
        >
          <InputMessage>{errors.email?.message}</InputMessage>
        </Input>
      )}
      {phoneField && (
        <InputPhone
          id="phone"
          name="phone"
          control={control}
          fullWidth
          autoComplete="tel"
          label={t<string>(phoneField.title)}
          placeholder={t('auth.enterYourPhone')}
          defaultCountry={phoneDefaultCountry}
          currentLanguage={getCurrentLanguage()}
          required={isPhoneRequired}
          requiredFailedMessage={t('auth.phoneIsRequired')}
          validationFailedMessage={t('auth.phoneMustBeAValid')}
          hasError={Boolean(errors.phone)}
          className={styles.field}
        >
          <InputMessage>{errors.phone?.message}</InputMessage>
        </InputPhone>
      )}
      <IconButton
        type="submit"
        id="continue"
        size="large"
        variant="primary"
        fullWidth
        text={t('common.continue')}
        loading={isSubmitting}
        disabled={isSubmitting}
      />
    </form>
  );
});
