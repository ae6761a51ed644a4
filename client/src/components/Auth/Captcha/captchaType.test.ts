// @vitest-environment happy-dom
import { afterEach, expect, test } from 'vitest';
import { getCaptchaProvider } from './captchaType.ts';

afterEach(() => localStorage.clear());

// Stored values are JSON text, hence the inner quotes. The bare `yandex` in the last row is not
// JSON, and the choice falls back to 'auto', which is google. `constructor` would be found on a
// plain object but not in the Map, so the address is passed over.
test.each([
  ['', null, 'google'],
  ['?forcedCaptcha=auto', '"yandex"', 'google'],
  ['?forcedCaptcha=yandex', '"google"', 'yandex'],
  ['?forcedCaptcha=none', null, null],
  ['?forcedCaptcha=', '"yandex"', 'yandex'],
  ['?forcedCaptcha=0', '"yandex"', 'yandex'],
  ['?forcedCaptcha=constructor', null, 'google'],
  ['', 'yandex', 'google'],
])('the address %j and the stored %j choose %s', (query, stored, provider) => {
  history.replaceState(null, '', `/${query}`);
  if (stored) localStorage.setItem('zk_forced_captcha', stored);
  expect(getCaptchaProvider()).toBe(provider);
});

test('an unknown choice of a developer says so', () => {
  history.replaceState(null, '', '/');
  // Unlike in the address, an unknown word in the storage reaches resolveCaptchaProvider, which
  // throws.
  localStorage.setItem('zk_forced_captcha', '"constructor"');
  expect(getCaptchaProvider).toThrow('Unknown captcha type: constructor');
});
