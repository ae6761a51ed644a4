/*
 * Holds the table that ties address patterns to pages, and the wrappers that stand between a
 * visitor and a page. `Routes` searches the table from the top, takes the first row that fits and
 * hands that row alone to the router. The elements are created once, when the module is evaluated,
 * but creating an element does not run its component, so a page's chunk can wait until its row is
 * drawn. Where wrappers are nested, the check of the account is outermost.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Navigate, useLocation } from 'react-router';
import { lazyWithRetry } from '#modules/Chunks/lazyWithRetry.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isVortaxelDomain } from '#shared/deployment.ts';
import { AppRoute } from '#shared/routes.ts';
import { hasQueryParam } from '#shared/urlQueryService.ts';
import { ThemeId } from '#ui-kit/constants.ts';
import { GuestOnly } from '../../Auth/GuestOnly.tsx';
import { MobileOnly } from '../../Auth/MobileOnly.tsx';
import { UserOnly } from '../../Auth/UserOnly.tsx';
import { CaptchaProvider } from '../../Auth/Captcha/CaptchaProvider.tsx';
import { ThemeProvider } from '../../Themes/ThemeProvider.tsx';
import { RootPage } from './RootPage.tsx';

export interface PageRow {
  path: string;
  /** Longer paths fit too. */
  isPrefix?: boolean;
  /**
   * The same element serves every visit. State belongs to the mounted component, so it starts anew
   * when the page is mounted again.
   */
  element: ReactNode;
}

// Every page is a chunk of its own, loaded when somebody first opens it.
const AllowPage = lazyWithRetry(() => import('../AllowPage/AllowPage.tsx'));
const BrowserAuthSuccessPage = lazyWithRetry(
  () => import('../../Auth/BrowserAuthSuccessPage/BrowserAuthSuccessPage.tsx'),
);
const Canary = lazyWithRetry(() => import('../Canary/Canary.tsx'));
const ChangeEmailConfirm = lazyWithRetry(() => import('../../Auth/ChangeEmailConfirm/ChangeEmailConfirm.tsx'));
const ChangePasswordConfirm = lazyWithRetry(() => import('../../Auth/ChangePasswordConfirm/ChangePasswordConfirm.tsx'));
const ChatEventPopup = lazyWithRetry(() => import('../../Event/ChatEventPopup/ChatEventPopup.tsx'));
const ChatPopup = lazyWithRetry(() => import('../../Room/ChatPopup/ChatPopup.tsx'));
export const EndCallPage = lazyWithRetry(() => import('../../EndCallPage/EndCallPage.tsx'));
const ErrorTestPage = lazyWithRetry(() => import('../ErrorTestPage/ErrorTestPage.tsx'));
/**
 * Three rows draw this component. The one for the preview passes `isPreview` and asks for an
 * account; the other two do neither.
 */
const LazyEvent = lazyWithRetry(() => import('../../Event/Event.tsx'));
const FreeCallPage = lazyWithRetry(() => import('../../FreeCallPage/FreeCallPage.tsx'));
const InvitePage = lazyWithRetry(() => import('../../Invite/InvitePage.tsx'));
const Logout = lazyWithRetry(() => import('../../Auth/Logout/Logout.tsx'));
/**
 * Exported because `Routes` also draws it without the table, for any path, when the page is opened
 * on the host of the mobile apps.
 */
export const MobileAppPage = lazyWithRetry(() => import('../../MobileAppPage/MobileAppPage.tsx'));
const PasswordRecovery = lazyWithRetry(() => import('../../Auth/PasswordRecovery/PasswordRecovery.tsx'));
const PlansPageMobileApp = lazyWithRetry(() => import('../../PlansPage/MobileApp/PlansPageMobileApp.tsx'));
const PlansPageWrapper = lazyWithRetry(() => import('../../PlansPageWrapper/PlansPageWrapper.tsx'));
const PlaybackEditor = lazyWithRetry(() => import('../../Space/PlaybackEditor/PlaybackEditor.tsx'));
const PlaybackSessions = lazyWithRetry(() => import('../../Space/PlaybackSessions/PlaybackSessions.tsx'));
const PromoPlansPage = lazyWithRetry(() => import('../../PromoPlansPage/PromoPlansPage.tsx'));
const RoomPage = lazyWithRetry(() => import('../../RoomPage/RoomPage.tsx'));
const LazyRoomRecord = lazyWithRetry(() => import('../../RoomRecord/RoomRecord.tsx'));
const RoomStatistics = lazyWithRetry(() => import('../../RoomStatistics/RoomStatistics.tsx'));
const RoomStatisticsPulse = lazyWithRetry(() => import('../../RoomStatisticsPulse/RoomStatisticsPulse.tsx'));
const ScreenSharingTest = lazyWithRetry(() => import('../../Debug/ScreenSharingTest/ScreenSharingTest.tsx'));
const SignInPage = lazyWithRetry(() => import('../../Auth/SignInPage/SignInPage.tsx'));
const SignUpPage = lazyWithRetry(() => import('../../Auth/SignUpPage/SignUpPage.tsx'));
const SignUpPageStep2 = lazyWithRetry(() => import('../../Auth/SignUpPageStep2/SignUpPageStep2.tsx'));
/**
 * Three rows lead here, and `AppRoute.Space` is the only one of them that takes longer paths as
 * well.
 */
const Space = lazyWithRetry(() => import('../../Space/Space.tsx'));
const ThanksPage = lazyWithRetry(() => import('../../EndCallPage/ThanksPage/ThanksPage.tsx'));
const UserProfileMobileApp = lazyWithRetry(
  () => import('../../UserProfile/UserProfileMobileApp/UserProfileMobileApp.tsx'),
);

/** A link with a subscription code shows its page to people with an account too: the page takes the code up. */
const SignUpForGuests = observer(() => {
  const { authStore } = useStores();
  // The code counts only on a domain that passes `isVortaxelDomain`; elsewhere `trf` in the
  // address changes nothing here.
  const hasCode = isVortaxelDomain() && hasQueryParam('trf');
  // All three conditions must hold to get past `GuestOnly`. For a user with a code whose
  // `firstTimeSignIn` is set, the second one fails, and the page goes through `GuestOnly` as it
  // does for everybody else.
  if (authStore.isUser && !authStore.firstTimeSignIn && hasCode) return withCaptcha(<SignUpPage />);
  return <GuestOnly>{withCaptcha(<SignUpPage />)}</GuestOnly>;
});

/**
 * Sends an address with a space id on to a page whose address is given by `path`.
 */
const MovedTo = ({ path }: { path: string }) => {
  // The query, hash and state travel along, but the parameters of the old pattern do not:
  // `/space/7/plans?from=mail` keeps `?from=mail` and loses the 7.
  const { search, hash, state } = useLocation();
  // With `replace` the old address leaves the history; otherwise going back would land on it and
  // be sent forward again.
  return <Navigate replace to={{ pathname: path, search, hash }} state={state} />;
};

/**
 * These helpers are constants and must stay above `pages`, which calls them while the module is
 * being evaluated: a constant used before its own line throws. `developerPages` may stand below
 * the table because function declarations are hoisted.
 */
const withCaptcha = (page: ReactNode) => <CaptchaProvider>{page}</CaptchaProvider>;
const userOnly = (page: ReactNode) => <UserOnly>{page}</UserOnly>;
/**
 * `UserOnly` is on the outside, so the device is considered only once it lets its content be
 * drawn.
 */
const mobileUserOnly = (page: ReactNode) => userOnly(<MobileOnly>{page}</MobileOnly>);

/** The order counts: of several rows that fit an address the first one shows its page. */
export const pages: readonly PageRow[] = [
  ...developerPages(),
  { path: AppRoute.Root, element: userOnly(<RootPage />) },
  { path: AppRoute.SignUp, element: <SignUpForGuests /> },
  { path: AppRoute.SignUpStep2, element: userOnly(<SignUpPageStep2 />) },
  {
    path: AppRoute.SignIn,
    element: <GuestOnly>{withCaptcha(<SignInPage />)}</GuestOnly>,
  },
  { path: AppRoute.BrowserAuthSuccess, element: userOnly(<BrowserAuthSuccessPage />) },
  { path: AppRoute.Logout, element: userOnly(<Logout />) },
  { path: AppRoute.RecoverPassword, isPrefix: true, element: withCaptcha(<PasswordRecovery />) },
  { path: AppRoute.Room, element: <RoomPage /> },
  { path: AppRoute.RoomStatistics, element: <RoomStatistics /> },
  { path: AppRoute.RoomStatisticsPulse, element: <RoomStatisticsPulse /> },
  { path: AppRoute.RoomRecord, isPrefix: true, element: <LazyRoomRecord /> },
  { path: '/space/:spaceId/plans', element: <MovedTo path={AppRoute.Plans} /> },
  { path: AppRoute.Plans, element: userOnly(<PlansPageWrapper />) },
  { path: '/space/:spaceId/mobile-profile', element: <MovedTo path={AppRoute.MobileProfile} /> },
  { path: '/space/:spaceId/mobile-profile/plans', element: <MovedTo path={AppRoute.MobileProfilePlans} /> },
  { path: AppRoute.MobileProfile, element: mobileUserOnly(<UserProfileMobileApp />) },
  { path: AppRoute.MobileProfilePlans, element: mobileUserOnly(<PlansPageMobileApp />) },
  { path: AppRoute.PromoPlans, element: userOnly(<PromoPlansPage />) },
  { path: AppRoute.Playbacks, element: userOnly(<Space />) },
  { path: AppRoute.Event, element: <LazyEvent /> },
  { path: AppRoute.PlaybackSessions, element: userOnly(<PlaybackSessions />) },
  { path: AppRoute.PlaybackPreview, element: userOnly(<LazyEvent isPreview />) },
  { path: AppRoute.PlaybackEdit, element: userOnly(<PlaybackEditor />) },
  { path: AppRoute.Space, isPrefix: true, element: userOnly(<Space />) },
  { path: AppRoute.SpaceOnly, element: <Navigate replace to="/" /> },
  { path: AppRoute.RoomRecords, element: userOnly(<Space />) },
  { path: AppRoute.Invite, isPrefix: true, element: userOnly(<InvitePage />) },
  { path: AppRoute.ChangeEmailConfirm, isPrefix: true, element: userOnly(<ChangeEmailConfirm />) },
  { path: AppRoute.ChangePasswordConfirm, isPrefix: true, element: withCaptcha(<ChangePasswordConfirm />) },
  { path: AppRoute.SafariStorageAccess, element: <AllowPage /> },
  { path: AppRoute.Thanks, element: <ThanksPage /> },
  { path: AppRoute.ChatEventPopup, element: <ChatEventPopup /> },
  { path: AppRoute.ChatPopup, element: <ChatPopup /> },
  { path: AppRoute.ChatPlaybackPreviewPopup, element: <ChatEventPopup /> },
  { path: AppRoute.ToolsScreenSharingTest, element: <ScreenSharingTest /> },
  {
    path: AppRoute.FreeCall,
    element: (
      <ThemeProvider current={ThemeId.light}>
        <FreeCallPage />
      </ThemeProvider>
    ),
  },
  { path: AppRoute.RoomRecordPLay, element: <LazyEvent /> },
  { path: AppRoute.Canary, element: <Canary /> },
  { path: AppRoute.EndCall, element: <EndCallPage /> },
  { path: '/error', element: <ErrorTestPage /> },
  { path: '/app', isPrefix: true, element: <MobileAppPage /> },
];

/** Not part of what people get. */
function developerPages(): PageRow[] {
  // In production the list is empty and its spread adds no row to the table. The check comes
  // before `lazyWithRetry`, so the lazy component is not even created there.
  if (import.meta.env.MODE === 'production') return [];
  // The module exports `KitPage` by name, while a lazy component is taken from `default`, hence
  // the small object around it.
  const KitPage = lazyWithRetry(async () => ({ default: (await import('../../Debug/KitPage/KitPage.tsx')).KitPage }));
  // These rows are spread in at the top of the table, so no later pattern can claim `/kit` first.
  return [{ path: '/kit', element: <KitPage /> }];
}
