import { observer } from 'mobx-react-lite';
import type { ChatUser } from '../../models/ChatUser.ts';
import { ChatUserRole } from '../../models/records.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import { ChatColor } from '../../theme/colors.ts';
import { MutedIcon } from '../../theme/icons.tsx';
import { UserAvatar } from '../../users/UserAvatar.tsx';
import styles from './UserMessageAuthor.module.css';

interface AuthorProps {
  user: ChatUser;
  /** Opens a conversation with them; absent where that is not allowed. */
  onClick?(): void;
}

/** The name beside it does the same for keys and screen readers. */
export const UserMessageAvatar = observer(({ user, onClick }: AuthorProps) => (
  // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions
  <div aria-hidden className={onClick && styles.clickable} onClick={onClick}>
    <UserAvatar user={user} />
  </div>
));

interface DisplayNameProps extends AuthorProps {
  own: boolean;
  /** The name is a link to a conversation of two. */
  directMessageConditions: boolean;
}

export const UserMessageDisplayName = observer(({ user, own, onClick, directMessageConditions }: DisplayNameProps) => {
  const { t } = useChatTexts();
  const name = <bdi className={styles.name}>{user.displayName}</bdi>;
  return (
    <div className={`${styles.author} ${own ? styles.own : ''}`}>
      {directMessageConditions ? (
        <button type="button" className={`${styles.link} ${styles.clickable}`} onClick={onClick}>
          {name}
        </button>
      ) : (
        name
      )}
      {user.isMuted && <MutedIcon style={{ color: ChatColor.SECONDARY_03 }} />}
      {user.role === ChatUserRole.Moderator && <span className={styles.badge}>{t('badge.role.admin')}</span>}
    </div>
  );
});
