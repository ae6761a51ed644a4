/*
 * Builds the header of the first-call page: a help link and the user button, with the profile
 * dialog beside them. The menu under the user button and this header never call each other. The
 * menu opens the profile in uiStore, and this observer sees the change and shows the dialog.
 */
import CircleQuestionMark from 'lucide-react/icons/circle-question-mark';
import { observer } from 'mobx-react-lite';
import { Suspense } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { lazyWithRetry } from '#modules/Chunks/lazyWithRetry.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { settings } from '../../settings.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { WithCSSTransition } from '#ui-kit/components/WithCSSTransition.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { CustomHeader } from '../PageLayout/Header/CustomHeader.tsx';
import { UserButton } from '../PageLayout/Header/UserButton.tsx';
import { UserJourneyUserMenu } from './UserJourneyUserMenu.tsx';

/**
 * The dialog's code is a chunk of its own, loaded when the dialog is first rendered.
 */
const UserProfileDialog = lazyWithRetry(() => import('../UserProfile/UserProfileDialog.tsx'));

/** Less than other pages offer: nothing leads away from the first call. */
export const UserJourneyHeader = observer(() => {
  const { t } = useTranslation();
  const { userStore, uiStore } = useStores();
  // One element serves both slots, so phones and desktops get the same controls.
  const controls = (
    <>
      <IconButton
        as="a"
        id="journey-help"
        subVariant="clear"
        icon={<Icon of={CircleQuestionMark} />}
        text={t('common.helpCenter')}
        hideTextBreakPoint={MediaQuery.WIDTH_640}
        href={settings.helpSite}
        target="_blank"
        rel="noreferrer"
      />
      <UserButton
        name={userStore.username}
        icon={userStore.image}
        isCompact={uiStore.isMobileDeviceOrCompactView}
        menu={UserJourneyUserMenu}
      />
    </>
  );
  // Suspense has no fallback, so nothing shows while the dialog's chunk loads. Without a boundary
  // here the wait would reach one further up, which could hide the header too.
  return (
    <>
      <CustomHeader mobileControlsSlot={controls} desktopControlsSlot={controls} />
      <Suspense>
        <WithCSSTransition inValue={uiStore.isUserProfileOpen}>
          <UserProfileDialog onClose={() => uiStore.closeUserProfile()} />
        </WithCSSTransition>
      </Suspense>
    </>
  );
});
