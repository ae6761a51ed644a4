import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { signup } from '../api/users.ts';
import { ChatLoading } from '../start/ChatLoading.tsx';
import { useChatRoot } from '../models/Root.ts';
import { ChatRoute } from '../models/UI.ts';
import { Auth } from './Auth.tsx';
import { randomGuestName } from './randomGuestName.ts';

/** Lets only people in whom the chat's back end knows. Inside the client everybody comes with a token. */
export const AuthGate = observer(({ children }: { children: ReactNode }) => {
  const root = useChatRoot();
  const { isAuthorized, isAnonymousAllowed } = root.auth;

  useEffect(() => {
    if (isAuthorized) return;
    // A failure is in the log; only another answer of the application changes anything.
    if (isAnonymousAllowed) signup(root, randomGuestName()).catch(() => {});
    else root.ui.setRoute(ChatRoute.Login);
  }, [root, isAuthorized, isAnonymousAllowed]);

  if (isAuthorized) return children;
  return isAnonymousAllowed ? <ChatLoading /> : <Auth />;
});
