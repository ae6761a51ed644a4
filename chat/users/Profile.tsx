/*
 * Edits the user's display name and avatar address on local copies and saves both at once through
 * the API. An effect fills the fields from the signed-in user in the store. After a successful
 * save the page goes back; after a failure it stays, with the typed text kept and a snackbar
 * shown.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { saveProfile } from '../api/users.ts';
import { chatErrorMessage } from '../ChatLogger.ts';
import { chatSnackbars } from '../ChatSnackbars.ts';
import { SubHeader } from '../components/SubHeader.tsx';
import { useChatRoot } from '../models/Root.ts';
import { LabelledField } from '../signIn/LabelledField.tsx';
import { useChatTexts } from '../texts/ChatTexts.tsx';
import styles from './users.module.css';

/** How others see the chat's user. */
export const Profile = observer(() => {
  const root = useChatRoot();
  const { t } = useChatTexts();
  const { me } = root.auth;
  const [displayName, setDisplayName] = useState('');
  const [avatarUrl, setAvatarUrl] = useState('');
  // The user may arrive after the first render, so the fields start empty and are filled then.
  // Another `me` object overwrites what has been typed; a change within the same object does not.
  useEffect(() => {
    setDisplayName(me?.displayName ?? '');
    setAvatarUrl(me?.avatarUrl ?? '');
  }, [me]);

  const save = async () => {
    const { ui } = root;
    // Remembered before the wait: whoever has moved on during the save must not be taken back from
    // the page they are on now.
    const { route } = ui;
    try {
      await saveProfile(root, displayName, avatarUrl);
      if (ui.route === route) ui.back();
    } catch (error) {
      chatSnackbars.show(chatErrorMessage(error));
    }
  };
  return (
    <div className={styles.page}>
      <SubHeader onBack={() => root.ui.back()}>
        <h2 className={styles.title}>{t('profile')}</h2>
      </SubHeader>
      <form
        className={styles.profile}
        onSubmit={(event) => {
          // Otherwise the browser would submit the form itself and load a new page.
          event.preventDefault();
          void save();
        }}
      >
        <LabelledField
          label={t('username')}
          id="username"
          placeholder={t('username')}
          value={displayName}
          onChange={setDisplayName}
        />
        <LabelledField
          label={t('avatar')}
          id="avatar"
          placeholder={t('avatarUrl')}
          value={avatarUrl}
          onChange={setAvatarUrl}
        />
        <div className={styles.bottom}>
          <IconButton type="submit" variant="primary" fullWidth text={t('save')} />
        </div>
      </form>
    </div>
  );
});
