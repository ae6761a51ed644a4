import { UAParser } from 'ua-parser-js';

const type = new UAParser(globalThis.navigator?.userAgent ?? '').getDevice().type;

export const isPhoneDevice = type === 'mobile';
export const isTabletDevice = type === 'tablet';
const isTouchDevice = 'ontouchstart' in globalThis || (globalThis.navigator?.maxTouchPoints ?? 0) > 0;

/** A phone or tablet. Some tablets call themselves computers; touch on a small screen gives them away. */
export const isMobileDevice = isPhoneDevice || isTabletDevice || (isTouchDevice && isSmallScreen());

/** As the window stands now. */
export const isMobileOrTabletPortrait = () => isMobileDevice || (isTabletDevice && innerHeight > innerWidth);

function isSmallScreen(limit = 1024) {
  return Math.max(globalThis.innerWidth ?? Infinity, globalThis.innerHeight ?? Infinity) <= limit;
}
