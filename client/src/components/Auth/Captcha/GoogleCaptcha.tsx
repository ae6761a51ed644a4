/*
 * Registers a token getter that asks the client from the context, or answers 'not-ready' while
 * there is none.
 */
import { use, useEffect } from 'react';
import { GoogleCaptchaContext } from './CaptchaProvider.tsx';
import type { CaptchaProps } from './useCaptcha.tsx';

/** Needs a `CaptchaProvider` around it, and shows nothing itself. */
export const GoogleCaptcha = ({ initTokenGetter, scenario }: CaptchaProps) => {
  const execute = use(GoogleCaptchaContext);
  // Runs again when the client arrives, which replaces the getter that answers 'not-ready'.
  useEffect(
    () => initTokenGetter(async () => (execute ? execute(scenario ?? '') : 'not-ready')),
    [execute, initTokenGetter, scenario],
  );
  return null;
};
