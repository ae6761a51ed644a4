import { CaptchaVendor } from '#modules/Auth/AuthApi.ts';
import { getLocalStorageItem } from '#shared/storage.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';

const providers = new Map<string, CaptchaVendor | null>([
  ['google', CaptchaVendor.Google],
  ['yandex', CaptchaVendor.Yandex],
  ['auto', CaptchaVendor.Google],
  ['none', null],
]);

/** Whose captcha the forms of this page use; null for none. A developer may choose another one. */
export function getCaptchaProvider(): CaptchaVendor | null {
  const ofAddress = getQueryParam('forcedCaptcha') ?? '';
  // Anybody can make up a link: a choice that does not exist must not keep people from signing in.
  if (providers.has(ofAddress)) return resolveCaptchaProvider(ofAddress);
  return resolveCaptchaProvider(getLocalStorageItem<string>('zk_forced_captcha') || 'auto');
}

export function resolveCaptchaProvider(type: string): CaptchaVendor | null {
  const provider = providers.get(type);
  if (provider === undefined) throw new Error(`Unknown captcha type: ${type}`);
  return provider;
}
