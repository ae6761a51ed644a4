/*
 * Holds the forms for entering as a guest, signing in and signing up. Guest and AccountForm keep
 * the typed values and pass a request to Form, which draws the frame and lets one submit run at a
 * time. Signin and Signup are AccountForm with different texts and a different request. Failures
 * end in a snackbar, and the typed values stay for another try.
 */
import { type ReactNode, useRef, useState } from 'react';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { login, signup } from '../api/users.ts';
import { chatErrorMessage } from '../ChatLogger.ts';
import { chatSnackbars } from '../ChatSnackbars.ts';
import { useChatRoot } from '../models/Root.ts';
import { LabelledField } from './LabelledField.tsx';
import { useChatTexts } from '../texts/ChatTexts.tsx';
import styles from './forms.module.css';
import { randomGuestName } from './randomGuestName.ts';

const showFailure = (error: unknown) => chatSnackbars.show(chatErrorMessage(error));

/** Whoever gives no name gets one. */
export const Guest = () => {
  const root = useChatRoot();
  const { t } = useChatTexts();
  // An empty name is replaced only at submit, with a fresh draw each time, so a second try after a
  // failure may send another name.
  const [name, setName] = useState('');
  return (
    <Form
      title={t('loginAsGuest')}
      action={t('enterTheChat')}
      onSubmit={() => signup(root, name || randomGuestName()).catch(showFailure)}
    >
      <LabelledField label={t('name')} id="username" placeholder={t('enterYourName')} value={name} onChange={setName} />
    </Form>
  );
};

export const Signin = ({ onSignUp }: { onSignUp(): void }) => {
  const root = useChatRoot();
  const { t } = useChatTexts();
  return (
    <AccountForm
      title={t('signInTheChat')}
      question={t('dontHaveAccount')}
      otherWay={t('signUp')}
      onOtherWay={onSignUp}
      action={t('enterTheChat')}
      onSubmit={(name, password) => login(root, name, password)}
    />
  );
};

export const Signup = ({ onSignIn }: { onSignIn(): void }) => {
  const root = useChatRoot();
  const { t } = useChatTexts();
  return (
    <AccountForm
      title={t('signUpInTheChat')}
      question={t('alreadyHaveAccount')}
      otherWay={t('signIn')}
      onOtherWay={onSignIn}
      action={t('createAccount')}
      onSubmit={(name, password) => signup(root, name, password)}
    />
  );
};

interface AccountFormProps {
  title: string;
  question: string;
  otherWay: string;
  onOtherWay(): void;
  action: string;
  /**
   * May reject: AccountForm turns a rejection into a snackbar, so Signin and Signup pass their
   * requests on without a catch.
   */
  onSubmit(name: string, password: string): Promise<void>;
}

const AccountForm = ({ title, question, otherWay, onOtherWay, action, onSubmit }: AccountFormProps) => {
  const { t } = useChatTexts();
  const [name, setName] = useState('');
  const [password, setPassword] = useState('');
  // The lengths count every character, spaces too: "abc" with "123456" enables the button, "ab"
  // with the same password leaves it disabled.
  const isComplete = name.length >= 3 && password.length >= 6;
  return (
    <Form
      title={title}
      action={action}
      isDisabled={!isComplete}
      onSubmit={() => onSubmit(name, password).catch(showFailure)}
    >
      <p className={styles.question}>
        {question}{' '}
        <button type="button" className={styles.link} onClick={onOtherWay}>
          {otherWay}
        </button>
      </p>
      <LabelledField label={t('name')} id="username" placeholder={t('enterYourName')} value={name} onChange={setName} />
      <LabelledField
        label={t('password')}
        id="password"
        type="password"
        placeholder={t('enterPassword')}
        value={password}
        onChange={setPassword}
      />
    </Form>
  );
};

interface FormProps {
  title: string;
  action: string;
  isDisabled?: boolean;
  /**
   * Has to settle, since the form takes no other submit until then, and should handle its own
   * failure, because Form catches nothing.
   */
  onSubmit(): Promise<void>;
  children: ReactNode;
}

const Form = ({ title, action, isDisabled, onSubmit, children }: FormProps) => {
  // A ref changes at once, while state would show its new value only after a render, and a second
  // click could slip in before that.
  const isUnderWay = useRef(false);
  return (
    <form
      className={styles.form}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page anew.
        event.preventDefault();
        // A double click makes one person.
        if (isDisabled || isUnderWay.current) return;
        isUnderWay.current = true;
        // Runs after success and failure alike, so a failed try can be repeated.
        void onSubmit().finally(() => (isUnderWay.current = false));
      }}
    >
      <h2 className={styles.title}>{title}</h2>
      {children}
      <IconButton type="submit" variant="primary" size="large" fullWidth disabled={isDisabled} text={action} />
    </form>
  );
};
