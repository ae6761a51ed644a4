/*
 * Fills the desktop header: the trail on the left and, on the right, a loader, the sign-in button
 * or the user's controls. What a user sees follows from the route, a feature flag, the current
 * plan and the space, all read from observed stores, so the buttons change as these load.
 * BasicHeader starts that loading.
 */
import MousePointerClick from 'lucide-react/icons/mouse-pointer-click';
import { observer } from 'mobx-react-lite';
import { Suspense } from 'react';
import { matchPath, useLocation } from 'react-router';
import { useFeatureFlag } from '#hooks/useFeatureFlag.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { lazyWithRetry } from '#modules/Chunks/lazyWithRetry.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppRoute } from '#shared/routes.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { AnalyticsButton } from './AnalyticsButton.tsx';
import { IntegrationButton, KnowledgeBaseButton, LogInButton } from './HeaderButtons.tsx';
import { DesktopHeaderLayout } from './HeaderLayout.tsx';
import { Navigation } from './Navigation.tsx';
import { PaymentPlansButton } from './PaymentPlansButton.tsx';
import { SettingsButton } from './SettingsButton.tsx';
import { UserButton } from './UserButton.tsx';

/**
 * Its code is fetched when the dialog is first rendered, which happens once IntegrationButton sets
 * the flag in uiStore.
 */
const IntegrationDialog = lazyWithRetry(() => import('../../Dialogs/Desktop/IntegrationDialog/IntegrationDialog.tsx'));

export const BasicHeaderDesktop = observer(({ isLoading }: { isLoading: boolean }) => {
  const { authStore } = useStores();
  // This only creates the element; UserControls doesn't mount while the loader stands in its
  // place.
  const controls = authStore.isUser ? <UserControls /> : <LogInButton />;
  return <DesktopHeaderLayout leftSlot={<Navigation />} controlsSlot={isLoading ? <Loader /> : controls} />;
});

/** On these pages people set up what other programs may do in their spaces. */
const integrationRoutes = [AppRoute.Root, AppRoute.Space, AppRoute.RoomStatistics];

const UserControls = observer(() => {
  const { t } = useTranslation();
  const { userStore, paymentStore, spaceStore, uiStore } = useStores();
  const { pathname } = useLocation();
  const isPlansPage = Boolean(matchPath(AppRoute.Plans, pathname));
  // The flag's hook stands before the && so that it runs on every render; the other way round, a
  // change of page would change the number of hooks.
  const isNewPlansPage = useFeatureFlag('vqTariffPageUpgrade') && isPlansPage;

  const { currentPlan } = paymentStore;
  // The plan must allow it, and the place must fit: the plans page counts only in its old form,
  // other pages only when listed. matchPath compares the whole pathname by default, so a longer
  // address than the pattern doesn't match.
  const hasIntegrations =
    Boolean(currentPlan?.features.apiAccess || currentPlan?.canUseIntegrations) &&
    (isPlansPage ? !isNewPlansPage : integrationRoutes.some((route) => matchPath(route, pathname)));
  // Until the plan is there, its alias is undefined.
  const isFree = currentPlan?.alias === getBrandConfig().freePlanAlias;
  // An owner with a paid plan and an active subscription gets no offer; once the subscription is
  // inactive, the offer appears. Someone who isn't the owner never gets it.
  const maySellPlan = spaceStore.isSpaceOwner && (isFree || !spaceStore.space?.isSubscriptionActive);

  return (
    <>
      {/* The plan decides what it says, and what comes between it and the others. */}
      {!isNewPlansPage && !paymentStore.isCurrentPlanComing && userStore.meta?.hasPrivilegedRoleInSpaces ? (
        <AnalyticsButton showPlanMismatchTooltip={!currentPlan?.features.extendedAnalytics} />
      ) : null}
      {hasIntegrations && <IntegrationButton />}
      {!isNewPlansPage && maySellPlan && (
        <PaymentPlansButton
          text={t('payment.selectPlan')}
          variant="primary"
          fullWidth={false}
          hideAtBreakpoint={MediaQuery.WIDTH_375}
          icon={<Icon of={MousePointerClick} />}
          data-stats="ui_rooms_plan_header"
          data-goal="buy_button_space"
        />
      )}
      {!isNewPlansPage && <KnowledgeBaseButton />}
      <SettingsButton />
      <UserButton name={userStore.username} icon={userStore.image} isCompact={uiStore.isCompact} />
      <Suspense>
        {uiStore.isIntegrationDialogOpen && (
          <IntegrationDialog onClose={() => uiStore.setIsIntegrationDialogOpen(false)} />
        )}
      </Suspense>
    </>
  );
});
