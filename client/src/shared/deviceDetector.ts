import { UAParser } from 'ua-parser-js';

/** Tells phones and tablets from computers. */
export class DeviceDetection {
  /** By the user agent alone. */
  private readonly type = new UAParser(globalThis.navigator?.userAgent ?? '').getDevice().type;

  get hasTouchSupport(): boolean {
    return 'ontouchstart' in globalThis || (globalThis.navigator?.maxTouchPoints ?? 0) > 0;
  }

  /** Whether the browser can capture a screen. */
  get hasDisplayMedia(): boolean {
    return typeof globalThis.navigator?.mediaDevices?.getDisplayMedia === 'function';
  }

  /** A phone or tablet. Some tablets call themselves computers; touch without screen capture gives them away. */
  get isMobileDevice(): boolean {
    return this.isMobileByUserAgent || (this.hasTouchSupport && !this.hasDisplayMedia);
  }

  /** A phone or tablet that says so. */
  get isMobileByUserAgent(): boolean {
    return this.isSmartphone || this.type === 'tablet';
  }

  get isSmartphone(): boolean {
    return this.type === 'mobile';
  }

  get isTablet(): boolean {
    return this.isMobileDevice && !this.isSmartphone;
  }
}

export const deviceDetector = new DeviceDetection();

/** As they were when the page loaded. */
export const { isMobileDevice, isTablet, isSmartphone, hasDisplayMedia } = deviceDetector;
