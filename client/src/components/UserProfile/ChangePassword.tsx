/*
 * Requests the letter for a new password with a single button, as there is nothing to type. The
 * store sends the request and keeps the error, which this observer shows under the button. On
 * success the dialog moves to the page that SuccessRequest draws.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { ProfileDialogState } from '#modules/Ui/DialogState.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { useCaptcha } from '../Auth/Captcha/useCaptcha.tsx';
import styles from './AccountChange.module.css';

/** Has the service mail a link with which the person sets a new password. */
export const ChangePassword = observer(() => {
  const { t } = useTranslation();
  const { userStore, uiStore } = useStores();
  const { getCaptchaToken, captcha } = useCaptcha('requestChangePassword');

  // The captcha goes along as a function, so the store asks for a token when it needs one. A
  // failed result or an error in the store keeps the person here, where the button can be pressed
  // again.
  const requestLink = async () => {
    const isSent = await userStore.updateUserPassword({ getCaptcha: getCaptchaToken });
    if (!isSent || userStore.passwordUpdatingError) return;
    uiStore.setUserProfileDialogState(ProfileDialogState.CHANGE_PASSWORD_REQUEST_SUCCESS);
  };
  return (
    <div className={styles.form}>
      <IconButton
        id="request-change-password"
        variant="primary"
        fullWidth
        text={t('userProfile.resetPassword')}
        onClick={() => void requestLink()}
        data-stats="ui_profile_change_password_confirm"
      />
      {userStore.passwordUpdatingError && (
        <FigmaTypography role="alert" center color="var(--zk-errorBase)">
          {t('errors.somethingWentWrong')}
        </FigmaTypography>
      )}
      {captcha}
    </div>
  );
});
