import Cookies from 'js-cookie';
import { UAParser } from 'ua-parser-js';
import { PRODUCT_KEY } from './constants.ts';
import { deviceDetector } from './deviceDetector.ts';

export interface ClientInfo {
  /** "desktop-app" in the desktop application, else "desktop", "mobile", "tablet" and the like. */
  deviceType: string;
  deviceModel: string;
  browser: string;
  browserVersion: string;
  /** The operating system: "Windows", "macOS", "Linux", "iOS", "Android" … */
  platform: string;
  platformVersion: string;
  userAgent: string;
}

/** What the client runs on. What the user agent does not tell is "unknown". */
export function getClientInfo(): ClientInfo {
  const { device, browser, os } = new UAParser(userAgent()).getResult();
  const system = {
    platform: systemNames[os.name ?? ''] ?? os.name ?? 'unknown',
    platformVersion: os.version ?? 'unknown',
    userAgent: userAgent() || 'unknown',
  };
  if (isDesktopApp()) {
    return {
      deviceType: 'desktop-app',
      deviceModel: 'unknown',
      browser: PRODUCT_KEY,
      browserVersion: getDesktopAppVersion() ?? 'unknown',
      ...system,
    };
  }
  return {
    deviceType: device.type ?? 'desktop',
    deviceModel: device.model ?? 'unknown',
    browser: browser.name ?? 'unknown',
    browserVersion: browser.version ?? 'unknown',
    ...system,
  };
}

/** Where the parser's name is not the one that we show and send. */
const systemNames: Record<string, string> = { 'Mac OS': 'macOS' };

/** Whether the page runs inside the desktop host, whose user agent holds the application's name and the shell's. */
export function isDesktopApp(): boolean {
  return /(vortaxel|skarnovetic)\/.*electron\//i.test(userAgent());
}

/** The version of the desktop application; nothing in a browser. */
export function getDesktopAppVersion(): string | undefined {
  return /(?:vortaxel|skarnovetic)\/(\d+\.\d+\.\d+).*electron\//i.exec(userAgent())?.[1];
}

/** Whether the page runs in a frame. */
export function isIframe(): boolean {
  if (typeof window === 'undefined') return false;
  return window !== window.parent || location.search.includes('iframe=1') || location !== window.parent.location;
}

export function isPageReload(): boolean {
  // The older of the two records is deprecated but the only one of some browsers.
  const legacy = (performance as { navigation?: { type: number } }).navigation;
  const entries = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return legacy?.type === 1 || entries.some(({ type }) => type === 'reload');
}

/** Tries one cookie of the kind that the session needs; inside a frame browsers may refuse it. */
export function areCookiesBlocked(): boolean {
  const name = 'checkCookiesDate';
  const now = String(Date.now());
  try {
    Cookies.set(name, now, { expires: 100, sameSite: 'None', secure: true });
    return Cookies.get(name) !== now;
  } catch {
    return true;
  }
}

const atStart = getClientInfo();
/** Safari on an iPad calls itself a Mac; no Mac has touch. */
export const isIOS = atStart.platform === 'iOS' || (atStart.platform === 'macOS' && deviceDetector.isMobileDevice);
export const isMacOS = atStart.platform === 'macOS';
export const isWindows = atStart.platform === 'Windows';
export const isAndroid = atStart.platform === 'Android';
export const isChrome = atStart.browser === 'Chrome';

export function isSafari(): boolean {
  return ['Safari', 'Mobile Safari'].includes(getClientInfo().browser);
}

/** Apple's engine: that of every browser on an iPhone, and on Macs of some that don't call themselves Safari. */
export function isWebKit(): boolean {
  return isSafari() || isIOS || Boolean(globalThis.navigator?.vendor?.startsWith('Apple'));
}

export function isMobileSafari(): boolean {
  return deviceDetector.isMobileDevice && isSafari();
}

export function isSafariOlderThan(version: string): boolean {
  return isSafari() && isVersionLower(getClientInfo().browserVersion, version);
}

// These read the raw text: inside the desktop application they still tell the engine.
export const isYandexBrowser = () => /yabrowser/i.test(userAgent());
export const isChromeUserAgent = () => /chrome/i.test(userAgent());
export const isHeadlessChrome = () => /headlesschrome/i.test(userAgent());

/** Whether the operating system is too old for calls, and from which version on it is not. */
export function getUnsupportedOSInfo(): UnsupportedOSInfo {
  const { platform, platformVersion } = getClientInfo();
  const minVersion = Object.hasOwn(minSystemVersions, platform) ? minSystemVersions[platform] : undefined;
  if (!minVersion || platformVersion === 'unknown') return { isUnSupportedOS: false };

  return {
    isUnSupportedOS: isVersionLower(platformVersion, minVersion),
    requirements: { os: platform, minVersion },
  };
}

export interface UnsupportedOSInfo {
  isUnSupportedOS: boolean;
  requirements?: { os: string; minVersion: string };
}

const minSystemVersions: Record<string, string> = { Android: '9', 'Android-x86': '9', iOS: '12.5.5' };

/** Compares three numbers. A part that is missing is never lower: 12.5 may well be 12.5.5. */
export function isVersionLower(version: string, than: string): boolean {
  const [a, b] = [version, than].map((text) => text.split('.').map(Number)) as [number[], number[]];
  for (const place of [0, 1, 2]) {
    const [left = Number.NaN, right = Number.NaN] = [a[place], b[place]];
    if (left !== right) return left < right;
  }
  return false;
}

function userAgent(): string {
  return globalThis.navigator?.userAgent ?? '';
}
