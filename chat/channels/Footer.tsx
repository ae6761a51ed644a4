/*
 * Offers two buttons that set a route in the shared `ui`, one for the profile and one for the
 * users.
 */
import User from 'lucide-react/icons/user';
import Users from 'lucide-react/icons/users';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { useChatRoot } from '../models/Root.ts';
import { ChatRoute } from '../models/UI.ts';
import { useChatTexts } from '../texts/ChatTexts.tsx';
import styles from './Footer.module.css';

/** The ways to one's own profile and to everybody else. */
export const Footer = () => {
  // The root is needed only for setting the route on a click. No state of the chat decides what is
  // drawn, so this component isn't an observer.
  const { ui } = useChatRoot();
  const { t } = useChatTexts();
  return (
    <nav className={styles.footer}>
      <IconButton
        fullWidth
        icon={<Icon of={User} />}
        text={t('profile')}
        onClick={() => ui.setRoute(ChatRoute.Profile)}
      />
      <IconButton fullWidth icon={<Icon of={Users} />} text={t('users')} onClick={() => ui.setRoute(ChatRoute.Users)} />
    </nav>
  );
};
