/*
 * Offers the ways in that the application's auth mode allows and opens the form for the chosen one
 * in a drawer. One state value names the open form, so no two drawers are open together, and the
 * forms for signing in and signing up lead to each other by setting it. A closed drawer renders
 * nothing, so closing or switching drops what was typed.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { AuthMode } from '../models/ChatAppSettings.ts';
import { useChatRoot } from '../models/Root.ts';
import { useChatTexts } from '../texts/ChatTexts.tsx';
import { ActionBlock } from './ActionBlock.tsx';
import styles from './Auth.module.css';
import { Drawer } from './Drawer.tsx';
import { Guest, Signin, Signup } from './forms.tsx';

type Way = 'guest' | 'signIn' | 'signUp';

/** What each mode offers: the main way in first, the others as links below it. */
const offers: Record<AuthMode, Way[]> = {
  [AuthMode.Mode1]: ['signIn'],
  [AuthMode.Mode2]: ['guest', 'signIn'],
  [AuthMode.Mode3]: [],
  [AuthMode.Mode4]: ['guest', 'signIn'],
  [AuthMode.Mode5]: ['signUp', 'signIn'],
  [AuthMode.Mode6]: ['guest', 'signUp', 'signIn'],
  [AuthMode.Mode7]: ['signUp', 'signIn'],
  [AuthMode.Mode8]: ['guest', 'signUp', 'signIn'],
};

const textKeys = { guest: 'loginAsGuest', signIn: 'signIn', signUp: 'createAccount' } as const;

/** The ways into a chat on a page of its own. */
export const Auth = observer(() => {
  const { t } = useChatTexts();
  const [opened, setOpened] = useState<Way | null>(null);
  // In Mode6 main is 'guest' and the links are 'signUp' and 'signIn'. In Mode3 main is undefined,
  // and neither a button nor a link is drawn.
  const [main, ...others] = offers[useChatRoot().settings.authMode];
  const close = () => setOpened(null);

  const links = others.map((way, index) => {
    const text = t(textKeys[way]);
    // The end of a sentence: "Create an account or sign in".
    return { text: index > 0 ? text.toLowerCase() : text, onClick: () => setOpened(way) };
  });
  return (
    <div className={styles.auth}>
      {main && <ActionBlock text={t(textKeys[main])} onClick={() => setOpened(main)} links={links} />}
      <Drawer open={opened === 'signUp'} onClose={close}>
        <Signup onSignIn={() => setOpened('signIn')} />
      </Drawer>
      <Drawer open={opened === 'signIn'} onClose={close}>
        <Signin onSignUp={() => setOpened('signUp')} />
      </Drawer>
      <Drawer open={opened === 'guest'} onClose={close}>
        <Guest />
      </Drawer>
    </div>
  );
});
