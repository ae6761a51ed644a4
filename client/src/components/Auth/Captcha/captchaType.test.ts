// @vitest-environment happy-dom
import { afterEach, expect, test } from 'vitest';
import { getCaptchaProvider } from './captchaType.ts';

afterEach(() => localStorage.clear());

test.each([
  ['', null, 'google'],
  ['?forcedCaptcha=auto', '"yandex"', 'google'],
  ['?forcedCaptcha=yandex', '"google"', 'yandex'],
  ['?forcedCaptcha=none', null, null],
  ['?forcedCaptcha=', '"yandex"', 'yandex'],
  ['', 'yandex', 'google'],
])('the address %j and the stored %j choose %s', (query, stored, provider) => {
  history.replaceState(null, '', `/${query}`);
  if (stored) localStorage.setItem('zk_forced_captcha', stored);
  expect(getCaptchaProvider()).toBe(provider);
});

test('an unknown choice says so', () => {
  history.replaceState(null, '', '/?forcedCaptcha=constructor');
  expect(getCaptchaProvider).toThrow('Unknown captcha type: constructor');
});
