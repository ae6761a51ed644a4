import { useForm, useWatch } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import { PRODUCT_SITE_ORIGIN } from '#shared/constants.ts';
import { getCurrentLanguage } from '#shared/language.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { InputMessage } from '#ui-kit/components/InputMessage.tsx';
import { InputPhone } from '#ui-kit/components/InputPhone.tsx';
import { colors } from '#ui-kit/palettes.ts';
import styles from './PhoneForm.module.css';

interface PhoneFormProps {
  /** What the field holds at first. */
  phone: string;
  onSubmit(form: { phone: string }): Promise<void>;
}

/** Takes a phone number of the only country that the service calls so far. */
export const PhoneForm = ({ phone, onSubmit }: PhoneFormProps) => {
  const { t } = useTranslation();
  const { control, formState, handleSubmit } = useForm({ mode: 'onChange', defaultValues: { phone } });
  const isOfCountry = useWatch({ control, name: 'phone' }).startsWith('+7');
  const hasError = Boolean(formState.errors.phone) || !isOfCountry;
  const getLink = t('freeCall.getLink');

  return (
    <form className={styles.form} noValidate onSubmit={(event) => void handleSubmit(onSubmit)(event)}>
      <InputPhone
        id="temp-call-phone"
        name="phone"
        control={control}
        fullWidth
        required
        label={t('freeCall.phoneLabel')}
        placeholder={t('freeCall.phonePlaceholder')}
        autoComplete="tel"
        defaultCountry="RU"
        currentLanguage={getCurrentLanguage()}
        requiredFailedMessage={t('freeCall.phoneRequiredReason')}
        validationFailedMessage={t('freeCall.phoneInvalid')}
        hasError={hasError}
      >
        <InputMessage isHint={!hasError} style={{ padding: '6px 0 0', lineHeight: '18px' }}>
          {t(hasError ? 'freeCall.phoneInvalid' : 'freeCall.phoneRequiredReason')}
        </InputMessage>
      </InputPhone>
      <IconButton
        id="temp-call-get-link"
        type="submit"
        size="large"
        fullWidth
        className={styles.submit}
        text={getLink}
        disabled={!formState.isValid || !isOfCountry}
        data-stats="ui_temp_call_get_link"
      />
      <FigmaTypography as="p" size="label-text-medium" center color={colors.secondaryBase} className={styles.consent}>
        {t('freeCall.agreementIntro', { getLink })}{' '}
        <a href={`${PRODUCT_SITE_ORIGIN}/agreement`} target="_blank" rel="noreferrer">
          {t('freeCall.termsOfUse')}
        </a>{' '}
        {t('freeCall.and')}{' '}
        <a href={`${PRODUCT_SITE_ORIGIN}/privacy`} target="_blank" rel="noreferrer">
          {t('freeCall.privacyPolicy')}
        </a>
        .
      </FigmaTypography>
    </form>
  );
};
