import { deviceDetector } from '#shared/deviceDetector.ts';

export const isPhoneDevice = deviceDetector.isSmartphone;
export const isTabletDevice = deviceDetector.isMobileByUserAgent && !isPhoneDevice;
const isTouchDevice = deviceDetector.hasTouchSupport;

/** A phone or tablet, as the client sees it, or any small screen with touch. */
export const isMobileDevice = deviceDetector.isMobileDevice || (isTouchDevice && isSmallScreen());

/** As the window stands now. */
export const isMobileOrTabletPortrait = () => isMobileDevice || (isTabletDevice && innerHeight > innerWidth);

function isSmallScreen(limit = 1024) {
  return Math.max(globalThis.innerWidth ?? Infinity, globalThis.innerHeight ?? Infinity) <= limit;
}
