import { reaction, when } from 'mobx';
import { useEffect } from 'react';
import { matchPath, useLocation } from 'react-router';
import { SpaceRole } from '#shared/roles.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppRoute } from '#shared/routes.ts';

/** The pages of accounts and spaces offer the support chat. Once it runs it stays on all others too. */
const routesWithChat = [
  AppRoute.Root,
  AppRoute.SignUp,
  AppRoute.SignUpStep2,
  AppRoute.SignIn,
  AppRoute.Logout,
  AppRoute.RecoverPassword,
  AppRoute.ChangeEmailConfirm,
  AppRoute.ChangePasswordConfirm,
  AppRoute.SpaceOnly,
  AppRoute.Space,
  AppRoute.Plans,
  AppRoute.MobileProfile,
  AppRoute.MobileProfilePlans,
  AppRoute.Playbacks,
  AppRoute.PlaybackSessions,
  AppRoute.PlaybackPreview,
  AppRoute.PlaybackEdit,
];

/** Starts the support chat and tells it whom it talks to and on which page they are. */
export function useSupportChatTracking() {
  const { rootStore, userStore, paymentStore, participantStore } = useStores();
  const { carrotQuest } = rootStore;
  const place = useLocation();
  const { pathname } = place;

  useEffect(() => {
    if (routesWithChat.some((route) => matchPath(route, pathname))) void carrotQuest.init();
  }, [carrotQuest, pathname]);

  useEffect(() => {
    // The path alone: queries hold one-time tokens and access links, which are nobody else's business.
    if (carrotQuest.isReady) carrotQuest.trackPageView(place.pathname);
  }, [carrotQuest, place]);

  useEffect(() => {
    const disposers = [
      reaction(
        () =>
          carrotQuest.isReady &&
          userStore.userInfo &&
          paymentStore.currentPlan && [userStore.userInfo, paymentStore.currentPlan],
        (known) => known && carrotQuest.updateUserInfo(),
        { fireImmediately: true },
      ),
      reaction(
        () => carrotQuest.isReady && participantStore.canModerateRoom,
        (canModerate) => canModerate && carrotQuest.updateUserSpaceRole(SpaceRole.Moderator),
        { fireImmediately: true },
      ),
      when(
        () => carrotQuest.isReady && Boolean(userStore.userInfo),
        () => carrotQuest.trackUserSignIn(),
      ),
      () => carrotQuest.dispose(),
    ];
    return () => disposers.forEach((dispose) => dispose());
  }, [carrotQuest, userStore, paymentStore, participantStore]);
}
