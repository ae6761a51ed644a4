/*
 * Puts together the page of one tab from its parts: tabs, a list, a create button, a footer and a
 * form. The tab comes from outside; settings and the moderator flag from the root decide which
 * parts appear. The page's own state is only whether the form is open.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { reportChannelRendered } from '../join/reportChannelRendered.ts';
import { useChatRoot } from '../models/Root.ts';
import { ChatRoute } from '../models/UI.ts';
import { useChatTexts } from '../texts/ChatTexts.tsx';
import { ChannelList } from './ChannelList.tsx';
import styles from './ChannelsPage.module.css';
import { ChannelTabs } from './ChannelTabs.tsx';
import { CreateChannelForm } from './CreateChannelForm.tsx';
import { DirectList } from './DirectList.tsx';
import { Footer } from './Footer.tsx';

export type ChannelTabType = typeof ChatRoute.Channels | typeof ChatRoute.Direct;

/** Channels to open and to join on one tab, direct conversations on the other. */
export const ChannelsPage = observer(({ channelTabType }: { channelTabType: ChannelTabType }) => {
  const root = useChatRoot();
  const { settings, auth, roomChannel } = root;
  const { t } = useChatTexts();
  // The form is mounted only while this is true, so a name typed into it is gone once it closes.
  const [isFormOpen, setIsFormOpen] = useState(false);
  const isDirect = channelTabType === ChatRoute.Direct;
  // A window may open on this page, and nobody there has seen the room's channel yet.
  useEffect(() => {
    // Runs on mount and again when the root gets a room channel or another one. Until there is
    // one, nothing is reported.
    if (roomChannel) reportChannelRendered(root, roomChannel);
  }, [root, roomChannel]);
  // Moderators get the tabs even where the header is switched off. The create button and the
  // footer belong to the channels tab alone.
  return (
    <div className={styles.page}>
      {(settings.displayHeader || auth.isModerator) && <ChannelTabs channelTabType={channelTabType} />}
      {isDirect ? <DirectList /> : <ChannelList />}
      {!isDirect && settings.createChannelAllowed && (
        <div className={styles.create}>
          <IconButton fullWidth text={t('createNewChannel')} onClick={() => setIsFormOpen(true)} />
        </div>
      )}
      {settings.displayFooter && !isDirect && <Footer />}
      {isFormOpen && <CreateChannelForm onClose={() => setIsFormOpen(false)} />}
    </div>
  );
});
