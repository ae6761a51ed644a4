import { when } from 'mobx';
import { useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';

/** Saves the password. Whoever was signed in is signed in again with it: the service ends the sessions of the old one. */
export function useNewPassword(getCaptchaToken: () => Promise<string>, onChanged: () => void) {
  const { userStore, authStore } = useStores();
  const [isRunning, setRunning] = useState(false);
  const [errorCode, setErrorCode] = useState<string>();

  const signInAgain = async (email: string, password: string) => {
    try {
      await authStore.endSession();
      await authStore.fetchClientAccessToken();
      await authStore.signIn(email, password, getCaptchaToken);
    } catch (error) {
      logger.error('Auth: Failed to sign in user', { case: 'ChangePasswordConfirm::onSubmit', error });
    }
  };

  const changePassword = async (password: string, confirmationToken: string) => {
    if (isRunning) return;
    setRunning(true);
    setErrorCode(undefined);
    // Who is quick with the form comes before their own profile, which the service gives only to the old session.
    await when(() => authStore.isTokenFetched && (!authStore.isUser || userStore.isUserInfoFetched));
    const { email } = userStore;
    await userStore.finishUpdateUserPassword(password, confirmationToken);
    if (userStore.passwordUpdatingError) {
      setErrorCode(userStore.passwordUpdatingError);
      setRunning(false);
      return;
    }
    // The password is changed whether or not this works; the main page asks whoever is signed out then to sign in.
    if (email) await signInAgain(email, password);
    onChanged();
  };

  return { isRunning, errorCode, changePassword };
}
