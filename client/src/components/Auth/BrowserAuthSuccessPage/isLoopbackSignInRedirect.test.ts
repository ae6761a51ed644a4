/*
 * Checks which addresses isLoopbackSignInRedirect accepts, with the setting off and then on.
 */
import { afterEach, expect, test } from 'vitest';
import { settings } from '../../../settings.ts';
import { isLoopbackSignInRedirect } from './isLoopbackSignInRedirect.ts';

const allow = (isLoopbackSignInAllowed: boolean) => Object.assign(settings, { isLoopbackSignInAllowed });
afterEach(() => allow(false));

test.each([
  ['http://127.0.0.1:5000/auth/signin?state=1', true],
  ['http://127.0.0.1:5000/auth/logout', false],
  ['http://me@127.0.0.1:5000/auth/signin', false],
  ['http://127.0.0.1.elsewhere.example/auth/signin', false],
  ['https://127.0.0.1/auth/signin', false],
  ['nonsense', false],
])('with a local service a sign-in goes back to %s: %s. With any other it never does', (address, expected) => {
  // Relies on the setting being off at the start of each row, which afterEach restores because
  // `settings` is one object shared by them all.
  expect(isLoopbackSignInRedirect(address)).toBe(false);
  allow(true);
  expect(isLoopbackSignInRedirect(address)).toBe(expected);
});
