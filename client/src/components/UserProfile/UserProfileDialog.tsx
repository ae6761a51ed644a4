import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { ProfileDialogState } from '#modules/Ui/DialogState.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import X from 'lucide-react/icons/x';
import { CaptchaProvider } from '../Auth/Captcha/CaptchaProvider.tsx';
import { ProfileStates } from './ProfileStates.tsx';
import { canGoBack, profileTitles } from './profileTitles.ts';
import styles from './UserProfileDialog.module.css';

/** Where people see and change how they appear and how they sign in. */
const UserProfileDialog = observer(({ onClose }: { onClose(): void }) => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  const { userProfileDialogState: state, isMobileDeviceOrCompactView: isCompact } = uiStore;
  const titleKey = profileTitles[state];

  const goBack = () => {
    if (state === ProfileDialogState.PROFILE_DATA) onClose();
    else uiStore.setUserProfileDialogState(ProfileDialogState.PROFILE_DATA);
  };
  return (
    <Dialog
      title={titleKey ? t(titleKey) : isCompact && <CloseRow onClose={onClose} />}
      isCompact={isCompact}
      hasBackButton={isCompact ? Boolean(titleKey) : canGoBack(state)}
      backButtonId="user-profile-back"
      backButtonHandler={goBack}
      isUseClickOutsideDisabled
      onClose={onClose}
      // Not taken away while a picture is cut: the name that was typed and the picture would go with it.
      className={uiStore.isUserProfileVisible ? '' : styles.hidden}
    >
      <div className={`${styles.content} ${isCompact ? styles.compact : ''}`}>
        <CaptchaProvider>
          <ProfileStates />
        </CaptchaProvider>
      </div>
    </Dialog>
  );
});

export default UserProfileDialog;

/** A page on a phone has no close button of its own. */
const CloseRow = ({ onClose }: { onClose(): void }) => {
  const { t } = useTranslation();
  return (
    <div className={styles.closeRow}>
      <IconButton
        id="dialog-close"
        size="small"
        subVariant="clear"
        icon={<Icon of={X} />}
        aria-label={t('common.close')}
        onClick={onClose}
      />
    </div>
  );
};
