/*
 * Builds validation rules for react-hook-form with translated messages. They are made by
 * functions, so the texts are looked up at each call and not when the module loads.
 */
import { t } from '#locales/i18n.ts';
import { MAX_PARTICIPANT_NAME_LENGTH, USERNAME_MIN_LENGTH } from '#shared/constants.ts';

/** The rules of a new account's name, which must say more than the e-mail address does. */
export const getAccountNameRules = (getEmail: () => string) => ({
  required: t('auth.usernameIsRequired'),
  minLength: { value: USERNAME_MIN_LENGTH, message: t('auth.usernameMinLength', { value: USERNAME_MIN_LENGTH }) },
  maxLength: {
    value: MAX_PARTICIPANT_NAME_LENGTH,
    message: t('auth.usernameMaxLength', { value: MAX_PARTICIPANT_NAME_LENGTH }),
  },
  // Counts again without outer spaces: " a " has three characters for minLength but one here. The
  // e-mail address is read at validation, so a later edit counts.
  validate(text: string): string | true {
    const name = text.trim();
    if (!name) return t('auth.usernameNotEmpty');
    if (name.length < USERNAME_MIN_LENGTH) return t('auth.usernameMinLength', { value: USERNAME_MIN_LENGTH });
    return name.toLowerCase() !== getEmail().toLowerCase() || t('auth.usernameNEEmail');
  },
});

const PASSWORD_MIN_LENGTH = 6;

export const getPasswordLengthRule = () => ({
  value: PASSWORD_MIN_LENGTH,
  message: t('auth.passwordMinLength', { value: PASSWORD_MIN_LENGTH }),
});
