/*
 * Tells the person which letter to look for after a change of email or password was requested. It
 * reads from uiStore which of the two it was and picks the title and hint to match. The address is
 * taken from userStore and set in bold within the hint.
 */
import { observer } from 'mobx-react-lite';
import { MarkedText } from '#locales/MarkedText.tsx';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { toUnicodeEmail } from '#shared/unicodeEmail.ts';
import { ProfileDialogState } from '#modules/Ui/DialogState.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import styles from './AccountChange.module.css';

/** Sends the person to their letters. */
export const SuccessRequest = observer(() => {
  const { t } = useTranslation();
  const { userStore, uiStore } = useStores();
  // Every other state counts as the password case, so a further success state would need its own
  // branch here.
  const isEmail = uiStore.userProfileDialogState === ProfileDialogState.CHANGE_EMAIL_REQUEST_SUCCESS;
  return (
    <div className={styles.success}>
      <FigmaTypography size={uiStore.isMobileDeviceOrCompactView ? 'main-text-bold' : 'h2'}>
        {t(isEmail ? 'userProfile.changeEmail' : 'userProfile.changePassword')}
      </FigmaTypography>
      <FigmaTypography as="p" className={styles.text}>
        <MarkedText
          text={isEmail ? 'userProfile.changeEmailHint' : 'userProfile.changePasswordHint'}
          values={{ email: `<0>${toUnicodeEmail(userStore.email ?? '')}</0>` }}
          slot={inBold}
        />
      </FigmaTypography>
    </div>
  );
});

/**
 * Gets the text between the <0> marks. It may stand below its use, since it is read only when the
 * component renders.
 */
const inBold = (email: string) => <FigmaTypography size="main-text-bold">{email}</FigmaTypography>;
