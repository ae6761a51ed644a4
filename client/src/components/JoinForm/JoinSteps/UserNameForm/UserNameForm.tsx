/*
 * Collects the name and the contacts, validates them with react-hook-form as they are typed, and
 * starts the join. The first values come from the participant's identity, and the settings of the
 * room decide which contacts are asked for and which are required. What is typed stays in the
 * form, with the name mirrored in the live preview, until submit writes it back to the identity
 * and only then calls the join.
 */
import { observer } from 'mobx-react-lite';
import { type FormEvent, useEffect, useEffectEvent } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import type { JoinField } from '#modules/Api/records.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { getInitialPhone } from '#modules/Branding/getInitialPhone.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isValidEmail } from '#shared/email.ts';
import { getCurrentLanguage } from '#shared/language.ts';
import { getValidPhone } from '#shared/names.ts';
import { qosReporter } from '#modules/Telemetry/QosReporter.ts';
import type { ParticipantIdentity } from '#modules/User/ParticipantIdentity.ts';
import { Input } from '#ui-kit/components/Input.tsx';
import { InputMessage } from '#ui-kit/components/InputMessage.tsx';
import { InputPhone } from '#ui-kit/components/InputPhone.tsx';
import { JoinButton } from '../../JoinButton.tsx';
import { useJoinContext } from '../../JoinContext.tsx';
import { useLivePreviewName } from '../../livePreviewName.ts';
import { useJoinClick } from '../../useJoinClick.ts';
import { checkUserName, MAX_NAME_LENGTH, MIN_NAME_LENGTH } from './checkUserName.ts';
import styles from './UserNameForm.module.css';

export interface UserNameFormProps {
  /**
   * Locks the name alone; the contacts can still be edited.
   */
  isParticipantInfoReadOnly: boolean;
  isCompact: boolean;
}

/**
 * All three are held whatever the room asks for; submit decides which of them reach the identity.
 */
interface Fields {
  userName: string;
  email: string;
  phone: string;
}

/** The name, and the contacts that the room asks for, under which somebody joins. */
export const UserNameForm = observer(({ isParticipantInfoReadOnly, isCompact }: UserNameFormProps) => {
  const { t } = useTranslation();
  const { participantStore, roomStore } = useStores();
  const { waitingRoom } = roomStore;
  const { participantInfo } = useJoinContext();
  const { handleJoinClick, disabled: isJoinBlocked } = useJoinClick();
  const { nameField, emailField, phoneField } = useJoinFields(participantInfo);
  const { phoneDefaultCountry } = getBrandConfig();

  // The library takes defaultValues at the first render, so a later change of the identity does
  // not reach the fields. With onChange, isValid follows every keystroke, and the join button with
  // it.
  const form = useForm<Fields>({ mode: 'onChange', defaultValues: getKnownFields(participantInfo) });
  const { control, register, trigger, getValues } = form;
  const { errors, isValid } = form.formState;
  const { setLivePreviewName } = useLivePreviewName();
  useTypedNameInPreview(useWatch({ control, name: 'userName' }), participantInfo);

  // The defaults differ: a name or phone is optional unless the settings say true, an email is
  // required unless they say false. Where no email is asked for, isEmailRequired is therefore
  // true, but without a registered input it holds nothing up.
  const isNameRequired = nameField?.required === true;
  const isEmailRequired = emailField?.required !== false;
  const isPhoneRequired = phoneField?.required === true;

  // Whoever comes with a value that will not do sees why at once, and so does whoever the rules change for.
  const checkKnownFields = useEffectEvent(() => {
    // Empty fields are filtered out, so a fresh form does not open with complaints about missing
    // values. The phone counts as filled only if getValidPhone returns something for it.
    const { phone, ...texts } = getValues();
    const values = { ...texts, phone: getValidPhone(phone) };
    void trigger((['userName', 'email', 'phone'] as const).filter((name) => values[name]));
  });
  // The effect event reads the current values without being a dependency, so the check runs on
  // mount and when a requirement changes, not with each keystroke.
  useEffect(() => checkKnownFields(), [isNameRequired, isEmailRequired, isPhoneRequired]);

  // The keys are the results of checkUserName, so a new result there needs a message here.
  const nameProblems = {
    required: t('auth.usernameIsRequired'),
    short: t('auth.usernameMinLength', { value: MIN_NAME_LENGTH }),
    long: t('auth.usernameMaxLength', { value: MAX_NAME_LENGTH }),
  };
  // The library takes true as valid and a string as the message to show.
  const checkName = (text: string) => {
    const problem = checkUserName(text, isNameRequired);
    return problem ? nameProblems[problem] : true;
  };
  const checkEmail = (text: string) => {
    // An empty address is settled before the format is looked at; otherwise an optional email
    // could not be left blank.
    if (!text) return isEmailRequired ? t('auth.emailIsRequired') : true;
    return isValidEmail(text) || t('auth.emailMustBeAValid');
  };

  // Without a wait in between: browsers let a page play sounds only right after a click.
  const submit = (event: FormEvent) => {
    event.preventDefault();
    // Relies on the validity that typing has kept up to date. The library's handleSubmit validates
    // asynchronously and would put a wait between the click and the join.
    if (!isValid || isJoinBlocked) return;
    const { userName, email, phone } = getValues();
    participantInfo.setInfo({
      username: userName.trim(),
      // A field that is not shown has nothing to say.
      email: emailField && email,
      phone: phoneField && getValidPhone(phone),
    });
    // Reads the name back from the identity, so it has to follow setInfo.
    setLivePreviewName(participantInfo.username, participantInfo.isDefaultName);
    if (!participantStore.canModerateRoom) qosReporter.reportRoomJoinAttempt();
    void handleJoinClick();
  };

  // The waiting room's verdict comes before the form's own error. It is not part of isValid, so it
  // does not disable the button, and typing in the field clears it.
  const emailProblem = waitingRoom.hasInvalidJoinEmail ? t('auth.emailMustBeAValid') : errors.email?.message;
  // noValidate keeps the browser's own messages away. The button's onClick is empty because the
  // join hangs on the form's submit, which gives the click and the Enter key the same path.
  return (
    <form className={`${styles.form} ${isCompact ? styles.compact : ''}`} noValidate onSubmit={submit}>
      <Input
        id="username"
        fullWidth
        label={t('join.step1.field')}
        placeholder={t(isNameRequired ? 'join.step1.labelRequired' : 'join.step1.label')}
        required={isNameRequired}
        disabled={isParticipantInfoReadOnly}
        autoComplete="name"
        hasError={Boolean(errors.userName)}
        className={styles.field}
        {...register('userName', { validate: checkName })}
      >
        <InputMessage style={messageStyle}>{errors.userName?.message}</InputMessage>
      </Input>
      {emailField && (
        <Input
          id="email"
          type="email"
          fullWidth
          label={t<string>(emailField.title || 'admin.classrooms.email')}
          placeholder={t('auth.enterYourEmail')}
          required={isEmailRequired}
          autoComplete="email"
          hasError={Boolean(emailProblem)}
          className={styles.field}
          {...register('email', { validate: checkEmail, onChange: () => waitingRoom.setHasInvalidJoinEmail(false) })}
        >
          <InputMessage style={messageStyle}>{emailProblem}</InputMessage>
        </Input>
      )}
      {phoneField && (
        <InputPhone
          id="phone"
          name="phone"
          control={control}
          fullWidth
          label={t<string>(phoneField.title || 'admin.classrooms.phone')}
          placeholder={t('auth.enterYourPhone')}
          defaultCountry={phoneDefaultCountry}
          currentLanguage={getCurrentLanguage()}
          required={isPhoneRequired}
          requiredFailedMessage={t('auth.phoneIsRequired')}
          validationFailedMessage={t('auth.phoneMustBeAValid')}
          hasError={Boolean(errors.phone)}
          className={styles.field}
        >
          <InputMessage style={messageStyle}>{errors.phone?.message}</InputMessage>
        </InputPhone>
      )}
      <JoinButton type="submit" fullWidth disabled={!isValid || isJoinBlocked} onClick={() => {}} />
    </form>
  );
});

/** A short line for a short message: the form does not jump when one comes. */
const messageStyle = { boxSizing: 'border-box', padding: '4px 0', lineHeight: '16px' } as const;

/** What the room asks this person for. Those who lead the call are only asked for their name. */
function useJoinFields({ fromUrl }: ParticipantIdentity) {
  const { participantStore, roomStore } = useStores();
  const isOrdinary = !participantStore.canModerateRoom && !participantStore.isSpeaker;
  // A field that is switched off counts as missing: an email entry with enabled false yields
  // undefined, and no input is drawn.
  const find = (slug: JoinField['slug']) =>
    roomStore.joinSettings?.fields.find((field) => field.slug === slug && field.enabled);
  // A contact that came with the URL is not asked for again. The name is looked up for everybody,
  // since its requirement also holds for those who lead.
  return {
    nameField: find('userName'),
    emailField: isOrdinary && !fromUrl.email ? find('email') : undefined,
    phoneField: isOrdinary && !fromUrl.phone ? find('phone') : undefined,
  };
}

/**
 * A default name is left out of the field, so the person sees the placeholder and does not submit
 * the default as a name of their own.
 */
function getKnownFields({ isDefaultName, username, email, phone }: ParticipantIdentity): Fields {
  return {
    userName: isDefaultName ? '' : username,
    email,
    phone: getInitialPhone(phone),
  };
}

function useTypedNameInPreview(text: string, participantInfo: ParticipantIdentity) {
  const { setLivePreviewName } = useLivePreviewName();
  useEffect(() => {
    // The preview does not wait for validation: "Al " shows as "Al", and a single letter shows
    // too. Clearing the field brings back the default name, marked as such by the second argument.
    if (text) setLivePreviewName(text.trim());
    else setLivePreviewName(participantInfo.getDefaultName().trim(), true);
  }, [text, participantInfo, setLivePreviewName]);
}
