import { UAParser } from 'ua-parser-js';
import { deviceDetector } from '#shared/deviceDetector.ts';

const type = new UAParser(globalThis.navigator?.userAgent ?? '').getDevice().type;

export const isPhoneDevice = type === 'mobile';
export const isTabletDevice = type === 'tablet';
const isTouchDevice = 'ontouchstart' in globalThis || (globalThis.navigator?.maxTouchPoints ?? 0) > 0;

/** A phone or tablet, as the client sees it, or any small screen with touch. */
export const isMobileDevice = deviceDetector.isMobileDevice || (isTouchDevice && isSmallScreen());

/** As the window stands now. */
export const isMobileOrTabletPortrait = () => isMobileDevice || (isTabletDevice && innerHeight > innerWidth);

function isSmallScreen(limit = 1024) {
  return Math.max(globalThis.innerWidth ?? Infinity, globalThis.innerHeight ?? Infinity) <= limit;
}
