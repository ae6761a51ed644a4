/*
 * Starts the client in the page: error reporting and telemetry come first, so that they are set up
 * before the first render, then React draws into the `root` element. The import on this line stays
 * on top because modules are evaluated in the order of their imports.
 */
import '#shared/missingMethods.ts';
import { getDebugName, onReactionError } from 'mobx';
import { createRoot } from 'react-dom/client';
import { BrowserRouter } from 'react-router';
import { App } from '#components/App/App.tsx';
import { DesktopBoardWrapper } from '#components/Desktop/DesktopBoardWrapper/DesktopBoardWrapper.tsx';
import { ErrorBoundary } from '#components/ErrorBoundary/ErrorBoundary.tsx';
import { ThemeProvider } from '#components/Themes/ThemeProvider.tsx';
import { isDesktopApp, isIframe } from '#shared/clientInfo.ts';
import { refuseStrayDrops } from '#shared/page.ts';
import { AppRoute } from '#shared/routes.ts';
import { ErrorTracker } from '#modules/Telemetry/ErrorTracker.ts';
import { featureFlags } from '#modules/Telemetry/featureFlags.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { TelemetryCollector } from '#modules/Telemetry/TelemetryCollector.ts';
import { ConfirmDialogProvider } from '#ui-kit/components/ConfirmDialog.tsx';
import { ThemeId } from '#ui-kit/constants.ts';

// MobX catches what a reaction throws instead of passing it to the code that changed the state;
// the debug name tells which reaction it was.
onReactionError((error, reaction) => {
  logger.error(`DebugInfo: Reaction error in '${getDebugName(reaction)}'`, { error });
});
ErrorTracker.init();
TelemetryCollector.init(featureFlags.getFlagValue('ignoreErrorsFaro'));
refuseStrayDrops();

/**
 * All three must hold: the same path in an ordinary tab gets the whole app, while the board's
 * frame is drawn without router, theme or error boundary.
 */
const isBoardFrame = isIframe() && isDesktopApp() && location.pathname === AppRoute.IframeWrapper;
createRoot(document.getElementById('root')!).render(
  isBoardFrame ? (
    <DesktopBoardWrapper />
  ) : (
    <ThemeProvider current={ThemeId.auto}>
      <ErrorBoundary>
        <ConfirmDialogProvider>
          <BrowserRouter useTransitions={false}>
            <App />
          </BrowserRouter>
        </ConfirmDialogProvider>
      </ErrorBoundary>
    </ThemeProvider>
  ),
);

void unregisterServiceWorker();

/** An older client left one behind in some browsers. */
async function unregisterServiceWorker() {
  try {
    // `ready` stays pending when no worker is registered, so nothing may wait for this function.
    // Where service workers are not available, both `?.` turn it into a no-op.
    await (await navigator.serviceWorker?.ready)?.unregister();
  } catch (error) {
    console.error((error as Error).message);
  }
}
