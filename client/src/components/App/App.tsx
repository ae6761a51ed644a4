/*
 * Puts together what surrounds the routed page: hooks that run for the whole page, the desktop
 * updater, the title, the support button, notices and the features panel. `App` reads no store
 * itself. The parts that do are observers of their own, so a change in a store redraws the part
 * that read it and not the whole tree. `ErrorPage` wraps the routed page together with the
 * notices, while the hooks and the title stay outside it.
 */
import { observer } from 'mobx-react-lite';
import { Suspense } from 'react';
import { useCommonToast } from '#hooks/useCommonToast.ts';
import { useFeatureFlagAttributes } from '#hooks/useFeatureFlagAttributes.ts';
import { useJourneyVariantAssignment } from '#hooks/useJourneyVariantAssignment.ts';
import { useLocalFeatureToggle } from '#hooks/useLocalFeatureToggle.ts';
import { useUserJourneySessionDelay } from '#hooks/useUserJourneySessionDelay.ts';
import { lazyWithRetry } from '#modules/Chunks/lazyWithRetry.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { LocalFeatureToggles, ToastContainer } from '#shared/ui.ts';
import { CommonSnackbar } from '#ui-kit/components/Snackbar/CommonSnackbar.tsx';
import { SnackbarColumn } from '#ui-kit/components/Snackbar/SnackbarColumn.tsx';
import { StyledWaitingRoomSnackbarContainer } from '#ui-kit/components/Snackbar/SnackbarContainers.tsx';
import { ToastNotice } from '#ui-kit/components/Snackbar/ToastNotice.tsx';
import { TopCenterSnackbar } from '#ui-kit/components/Snackbar/TopCenterSnackbar.tsx';
import { Auth } from '../Auth/Auth.tsx';
import { DesktopAppUpdater } from '../Desktop/DesktopAppUpdater/DesktopAppUpdater.tsx';
import { ErrorPage } from '../ErrorPage/ErrorPage.tsx';
import { PageTitle } from '../PageLayout/PageTitle/PageTitle.tsx';
import { Routes } from './Routes/Routes.tsx';
import { SupportButton } from '../SupportButton/SupportButton.tsx';
import { ToastHelp } from '../ToastHelp/ToastHelp.tsx';
import { UnsupportedOS } from './UnsupportedOS/UnsupportedOS.tsx';
import { VortaxelOnly } from '../Common/Visibility/brands.tsx';
import { HiddenFromRecorder, NotWhiteLabelIFrame } from '../Common/Visibility/Visibility.tsx';
import { useAddressSwitches } from './useAddressSwitches.ts';
import { useClientPerformanceMonitor } from './useClientPerformanceMonitor.ts';
import { useDesktopHost } from './useDesktopHost.ts';
import { useLanguageSync } from './useLanguageSync.ts';
import { useLocalVideoConfig } from './useLocalVideoConfig.ts';
import { useServiceSwitches } from './useServiceSwitches.ts';
import { useTelemetryUser } from './useTelemetryUser.ts';
import { useWindowState } from './useWindowState.ts';

/**
 * A chunk of its own, which nobody needs to load before the panel is first drawn.
 */
const FeaturesPanel = lazyWithRetry(() => import('../Debug/FeaturesPanel/FeaturesPanel.tsx'));

/** The root of the application: what lies around and over every page. */
export const App = () => (
  <>
    <LifeOfThePage />
    <DesktopAppUpdater>
      <NotWhiteLabelIFrame>
        <PageTitle />
        <VortaxelOnly>
          <HiddenFromRecorder>
            <SupportButton isFloating />
          </HiddenFromRecorder>
        </VortaxelOnly>
      </NotWhiteLabelIFrame>
      <ErrorPage>
        <div className="App">
          <Auth>
            <Routes />
          </Auth>
          <HiddenFromRecorder>
            <Notices />
            <FeatureSwitches />
            <div id="poll-container" />
            <UnsupportedOS />
          </HiddenFromRecorder>
        </div>
      </ErrorPage>
    </DesktopAppUpdater>
  </>
);

/** What runs as long as the page does. It draws nothing, so that its changes draw nothing anew. */
const LifeOfThePage = observer(() => {
  // Whatever these hooks read from the stores while rendering is tracked by this observer, so
  // their changes run this component again and not `App`. As with all hooks, the calls must stay
  // unconditional and in a fixed order.
  useFeatureFlagAttributes();
  useTelemetryUser();
  useClientPerformanceMonitor();
  useLanguageSync();
  useLocalVideoConfig();
  useLocalFeatureToggle(LocalFeatureToggles.HidePeersWoVideo);
  useWindowState();
  useUserJourneySessionDelay();
  useJourneyVariantAssignment();
  useDesktopHost();
  useAddressSwitches();
  useServiceSwitches();
  return null;
});

/**
 * The boundary is local: while the chunk of the panel loads, only this spot is empty and the page
 * around it stays drawn. It has no fallback, so nothing marks the wait.
 */
const FeatureSwitches = observer(() => (
  <Suspense>{useStores().featureStore.isFeaturesToggleActivated && <FeaturesPanel />}</Suspense>
));

/** They keep clear of a room's bars. */
const Notices = observer(() => {
  const { roomStore, uiStore } = useStores();
  useCommonToast();
  const { isCompact, isSidePanelVisible, currentSidePanelWidth, gap } = uiStore;
  // The bars are gone only when a slot fills the screen and the controls are hidden as well. With
  // a full-screen slot and visible controls this is still true.
  const areBarsShown = !roomStore.isSlotFullScreenOpened || uiStore.isRoomFullScreenControlsVisible;
  // A room counts as shown when there are both a venue and a room id, the person has not left, and
  // the desktop app is not sharing. `Boolean` makes a plain flag of the first two, so that the
  // containers get true or false and not an id.
  const isRoomShown =
    Boolean(uiStore.venue && roomStore.id) && !uiStore.isRoomLeft && !uiStore.isDesktopAppSharingActive;
  // Both have to hold. In a room with a full-screen slot and hidden controls, `isRoomShown` is
  // true and `areBarsShown` is false, so the notices are told that there are no panels. On a page
  // without a room the result is false whatever the bars would be.
  const isPanelsShown = isRoomShown && areBarsShown;
  // Gathered once, so that the containers that also depend on the side panel and the gap get the
  // same values in one render.
  const roomAround = { isPanelsShown, isSidePanelVisible, currentSidePanelWidth, gap };
  return (
    <>
      <SnackbarColumn isPanelsShown={isPanelsShown}>
        <CommonSnackbar {...roomAround} />
        <ToastNotice isPanelsShown={isPanelsShown} isCompact={isCompact} />
        <ToastNotice
          containerId={ToastContainer.Action}
          position={deviceDetector.isMobileDevice ? 'bottom-left' : 'top-left'}
          isPanelsShown={isPanelsShown}
          limit={1}
        />
        <ToastNotice containerId={ToastContainer.Feedback} isPanelsShown={isPanelsShown} isCompact={isCompact} />
        <ToastHelp {...roomAround} />
      </SnackbarColumn>
      <TopCenterSnackbar isPanelsShown={isPanelsShown} isHidden={uiStore.isDesktopAppSharingActive} />
      <StyledWaitingRoomSnackbarContainer
        containerId={ToastContainer.WaitingRoom}
        position="top-right"
        limit={1}
        {...roomAround}
      />
    </>
  );
});
