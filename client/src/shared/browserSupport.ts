/*
 * Decides whether calls can run in this browser and evens out a few media features that differ
 * between browsers. The support check takes its steps in order and the first obstacle is the
 * answer: refused browser, old Safari, then missing capabilities. The other helpers don't take
 * part in that check. Screen capture is looked up once, on import, while the functions look at the
 * browser on each call.
 */
import { getClientInfo, isDesktopApp, isSafari, isSafariOlderThan } from './clientInfo.ts';

export const BrowserSupport = {
  Supported: 'Supported',
  UnsupportedBrowser: 'UnsupportedBrowser',
  OldSafariBrowserVersion: 'OldSafariBrowserVersion',
  MissingCapabilities: 'MissingCapabilities',
} as const;
export type BrowserSupport = (typeof BrowserSupport)[keyof typeof BrowserSupport];

export const MIN_SAFARI_VERSION = '15.4';

/** Whether calls work here, with what stands in the way. */
export async function checkBrowserSupport(): Promise<BrowserSupportResult> {
  // Returns before the other checks, so the desktop application passes even where a capability is
  // missing.
  if (isDesktopApp()) return { result: BrowserSupport.Supported };

  const { browser, browserVersion } = getClientInfo();
  if (browsersWithoutCalls.includes(browser)) {
    return { result: BrowserSupport.UnsupportedBrowser, browser, browserVersion };
  }
  if (isSafariOlderThan(MIN_SAFARI_VERSION)) {
    return { result: BrowserSupport.OldSafariBrowserVersion, browser, browserVersion };
  }
  const missing = Object.keys(capabilities).filter((name) => !capabilities[name]!());
  if (missing.length > 0) return { result: BrowserSupport.MissingCapabilities, browser, browserVersion, missing };
  return { result: BrowserSupport.Supported };
}

/**
 * A supported result carries `result` alone; `missing` comes with MissingCapabilities and names
 * the keys of `capabilities` that failed.
 */
export interface BrowserSupportResult {
  result: BrowserSupport;
  browser?: string;
  browserVersion?: string;
  missing?: string[];
}

const browsersWithoutCalls = ['IE', 'IEMobile', 'Opera Mini'];

const capabilities: Record<string, () => boolean> = {
  RTCPeerConnection: () => 'RTCPeerConnection' in globalThis,
  WebSocket: () => 'WebSocket' in globalThis,
  getUserMedia: () => typeof navigator.mediaDevices?.getUserMedia === 'function',
};

export function isPictureInPictureSupported(): boolean {
  // Safari is judged by version alone: 17.4 gives false, 16.6 and 18.0 give true.
  if (isSafari()) return !getClientInfo().browserVersion.startsWith('17.');
  return document.pictureInPictureEnabled;
}

/** The browser's screen capture, or null where there is none. */
export const getDisplayMedia: MediaDevices['getDisplayMedia'] | null =
  globalThis.navigator?.mediaDevices?.getDisplayMedia?.bind(navigator.mediaDevices) ?? null;

export function createAudioContext(options?: AudioContextOptions): AudioContext | null {
  const { AudioContext, webkitAudioContext } = globalThis as {
    AudioContext?: typeof globalThis.AudioContext;
    webkitAudioContext?: typeof globalThis.AudioContext;
  };
  // Older Safari has the constructor under the prefixed name only.
  const Context = AudioContext ?? webkitAudioContext;
  return Context ? new Context(options) : null;
}

/** Whether a failure of a device says that the person or the browser did not allow it. */
export function isPermissionError(message: string | null | undefined): boolean {
  // "NotAllowedError" has no space, so "not allowed" would miss it. A null message gives false.
  return /permission|not allowed|context|notallowederror/i.test(message ?? '');
}
