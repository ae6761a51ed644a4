import { useCallback, useEffect, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getCaptchaProvider } from './captchaType.ts';
import { GoogleCaptcha } from './GoogleCaptcha.tsx';
import { YandexCaptcha } from './YandexCaptcha.tsx';

type GetToken = () => Promise<string>;

export interface CaptchaProps {
  initTokenGetter(getToken: GetToken): void;
  scenario?: CaptchaScenario;
}

/** What the person is about to do, for the statistics of the captcha. */
export type CaptchaScenario =
  | 'register'
  | 'requestRecoveryPassword'
  | 'requestChangeEmail'
  | 'requestChangePassword'
  | 'password_change';

/**
 * `getCaptchaToken` gives one token for one request; an empty one means that the person gave up. The form shows `captcha`
 * behind itself.
 */
export function useCaptcha(scenario: CaptchaScenario) {
  const { authStore, userStore } = useStores();
  const provider = getCaptchaProvider();
  useEffect(() => {
    authStore.setCaptchaProvider(provider);
    userStore.setCaptchaProvider(provider ?? undefined);
  }, [provider, authStore, userStore]);

  const [getToken, setGetToken] = useState<GetToken>(() => getDisabledToken);
  const initTokenGetter = useCallback((next: GetToken) => setGetToken(() => next), []);

  const props = { initTokenGetter, scenario };
  return {
    getCaptchaToken: provider ? getToken : getDisabledToken,
    captcha: provider && (provider === 'google' ? <GoogleCaptcha {...props} /> : <YandexCaptcha {...props} />),
  };
}

const getDisabledToken = async () => 'disabled';
