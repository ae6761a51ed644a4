/*
 * Connects the form with the sign-up run and turns a failure into a code the form can show.
 * Submitted values are joined with the subscription choice kept here and go to useSignUp, which
 * also gets the captcha's token function. Errors are read from the stores and not from the run
 * itself.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getApiErrorCode } from '#modules/Api/apiErrors.ts';
import { useCaptcha } from '../Captcha/useCaptcha.tsx';
import { SignUpFormStep1Main, type SignUpValues } from './SignUpFormStep1Main.tsx';
import { useSignUp } from './useSignUp.ts';

interface VortaxelSignUpFormProps {
  footer: ReactNode;
  setTitle(title: string): void;
}

export const VortaxelSignUpForm = observer(({ footer, setTitle }: VortaxelSignUpFormProps) => {
  const { userStore, authStore } = useStores();
  const [isEmailSubscriptionEnabled, setIsEmailSubscriptionEnabled] = useState(false);
  // True only after the latest try has failed; until then the stores' errors are ignored.
  const [hasTried, setTried] = useState(false);
  const { getCaptchaToken, captcha } = useCaptcha('register');
  const { isRunning, signUp } = useSignUp(getCaptchaToken);

  // The stores may still hold what went wrong elsewhere, or at the try before this one. A captcha may fail with null.
  const failure = userStore.error === undefined ? authStore.authError : userStore.error;
  const error = hasTried ? failure : undefined;
  const submit = async (values: SignUpValues) => {
    // Takes errorCode back to undefined, so the same failure twice in a row changes the prop again
    // and the email message reappears.
    setTried(false);
    await signUp({ ...values, isEmailSubscriptionEnabled }, () => setTried(true));
  };
  return (
    <>
      <SignUpFormStep1Main
        footer={footer}
        setTitle={setTitle}
        isSubmitDisabled={isRunning}
        errorCode={error === undefined ? undefined : getApiErrorCode(error)}
        isEmailSubscriptionEnabled={isEmailSubscriptionEnabled}
        setIsEmailSubscriptionEnabled={setIsEmailSubscriptionEnabled}
        onSubmit={submit}
      />
      {captcha}
    </>
  );
});
