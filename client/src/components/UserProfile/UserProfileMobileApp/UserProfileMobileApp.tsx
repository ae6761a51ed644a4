/*
 * Shows the profile as a page with a header above the body. Which page of the profile is open is
 * kept in uiStore, not here: the header picks its title and back button by that state, and the
 * back button writes PROFILE_DATA into it. ProfileStates gets no props and stands inside
 * CaptchaProvider, so whatever it draws can use the captcha context.
 */
import ArrowLeft from 'lucide-react/icons/arrow-left';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { ProfileDialogState } from '#modules/Ui/DialogState.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { CaptchaProvider } from '../../Auth/Captcha/CaptchaProvider.tsx';
import { ProfileStates } from '../ProfileStates.tsx';
import { canGoBack, profileTitles } from '../profileTitles.ts';
import styles from './UserProfileMobileApp.module.css';

/** The profile as the phone applications show it: a page of its own. */
export default function UserProfileMobileApp() {
  return (
    <main className={styles.page}>
      <UserProfileContent />
    </main>
  );
}

/**
 * The observer is this inner part, so a change of state redraws the header and the body but not
 * the page around them.
 */
const UserProfileContent = observer(() => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  const { userProfileDialogState: state } = uiStore;
  // Undefined for the two success pages, where no heading is drawn. canGoBack is false for them
  // too, so their header stays empty.
  const titleKey = profileTitles[state];
  return (
    <div className={styles.content}>
      <header className={styles.header}>
        {canGoBack(state) && (
          <IconButton
            id="back"
            size="small"
            subVariant="clear"
            icon={<Icon of={ArrowLeft} />}
            aria-label={t('common.back')}
            className={styles.back}
            onClick={() => uiStore.setUserProfileDialogState(ProfileDialogState.PROFILE_DATA)}
          />
        )}
        {titleKey && (
          <FigmaTypography size="h2" as="h1" center className={styles.title}>
            {t(titleKey)}
          </FigmaTypography>
        )}
      </header>
      <CaptchaProvider>
        <ProfileStates />
      </CaptchaProvider>
    </div>
  );
});
