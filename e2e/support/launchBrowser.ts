import { chromium, type LaunchOptions } from 'playwright-core';
import { findChromium } from '../../scripts/chromium.mjs';

/** A camera and a microphone that are always there and never ask. */
export const fakeDevices = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'];

/** Chromium takes only the last such list, so what its driver switches off for its own sake is named here again. */
const unwantedFeatures = [
  // Every new window would load pages for its own address bar, which costs more than starting the client.
  'InitialWebUI',
  'PreloadTopChromeWebUI',
  'WebUIOmniboxAimPopup',
  'WebUIOmniboxFullPopup',
  'WebUIOmniboxPopup',
  'WebUIReloadButton',
  // The driver's.
  'AimEnabled',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable',
  'HttpsUpgrades',
  'LensOverlay',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PaintHolding',
  'PreconnectToSearch',
  'SuppressFullscreenFromUnfocusedView',
  'ThirdPartyStoragePartitioning',
];

/** The browser of the checks and of the bench. */
export function launchBrowser(switches: string[] = [], options: Pick<LaunchOptions, 'headless' | 'env'> = {}) {
  return chromium.launch({
    ...options,
    executablePath: findChromium(),
    args: [`--disable-features=${unwantedFeatures.join(',')}`, ...switches],
  });
}
