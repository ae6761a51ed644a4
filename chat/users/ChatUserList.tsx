/*
 * Shows a page with the chat's users, narrowed by a search field, and a button on each row that
 * opens a direct conversation. The list comes from the chat store; the typed text and the opening
 * state of a row are local. A click runs from the row through UserSearch to openDirectWithUser,
 * and a failure ends there as a notice, so that the row just sees its promise settle.
 */
import User from 'lucide-react/icons/user';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { SubHeader } from '../components/SubHeader.tsx';
import { useErrorNotice } from '../components/useErrorNotice.ts';
import type { ChatUser } from '../models/ChatUser.ts';
import { useChatRoot } from '../models/Root.ts';
import { useChatTexts } from '../texts/ChatTexts.tsx';
import { ChatIconButton } from '../theme/ChatIconButton.tsx';
import { ChatTextField } from '../theme/ChatTextField.tsx';
import { ChatColor } from '../theme/colors.ts';
import { SearchIcon, SendOutlineIcon } from '../theme/icons.tsx';
import { openDirectWithUser } from './openDirectWithUser.ts';
import { UserAvatar } from './UserAvatar.tsx';
import styles from './users.module.css';

/** Everybody whom the chat knows. */
export const ChatUserList = observer(() => {
  const { ui, chat } = useChatRoot();
  const { t } = useChatTexts();
  return (
    <div className={styles.page}>
      <SubHeader onBack={() => ui.back()}>
        <h2 className={styles.title}>{t('userList')}</h2>
      </SubHeader>
      <UserSearch users={chat.userList} />
    </div>
  );
});

/**
 * The text is gone once the page unmounts. The number beside the field counts the users found, not
 * all of them.
 */
const UserSearch = observer(({ users }: { users: ChatUser[] }) => {
  const root = useChatRoot();
  const { t } = useChatTexts();
  const showError = useErrorNotice();
  const [text, setText] = useState('');
  // Upper and lower case differ: "ann" finds "Joanna" but not "Anna". An empty text is part of
  // every name, so at first the whole list shows.
  const found = users.filter(({ displayName }) => displayName.includes(text));
  return (
    <>
      <div className={styles.search}>
        <ChatTextField
          fullWidth
          placeholder={t('search')}
          value={text}
          onChange={setText}
          rightIcon={<SearchIcon fill={ChatColor.PRIMARY} />}
        />
        <span className={styles.count}>
          <Icon of={User} size={16} />
          {found.length}
        </span>
      </div>
      <ul className={styles.list}>
        {found.map((user) => (
          <UserRow
            key={user.id}
            user={user}
            displayDirect={root.settings.displayDirect}
            onOpenDirect={() => openDirectWithUser(root, user).catch(() => showError(t('directError')))}
          />
        ))}
      </ul>
    </>
  );
});

interface UserRowProps {
  user?: ChatUser;
  displayDirect: boolean;
  /**
   * Must not reject: the row only adds a finally, which would pass the rejection on unhandled.
   * UserSearch catches before it hands the promise over.
   */
  onOpenDirect(): Promise<void>;
}

const UserRow = observer(({ user, displayDirect, onOpenDirect }: UserRowProps) => {
  const { t } = useChatTexts();
  const [isOpening, setIsOpening] = useState(false);
  // Has to stay below the hooks, which React needs in the same order at each render.
  if (!user) return null;
  const open = () => {
    setIsOpening(true);
    // Success and failure both enable the button again.
    void onOpenDirect().finally(() => setIsOpening(false));
  };
  return (
    <li className={styles.user}>
      <UserAvatar user={user} />
      <span className={styles.name}>{user.displayName}</span>
      {displayDirect && (
        <ChatIconButton
          id="sendMessageBtn"
          variant="transparent"
          aria-label={t('send')}
          className={styles.write}
          disabled={isOpening}
          onClick={open}
        >
          {isOpening ? t('loading') : <SendOutlineIcon fill="currentColor" />}
        </ChatIconButton>
      )}
    </li>
  );
});
