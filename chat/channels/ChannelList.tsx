/*
 * Lists channels as rows in two groups and moves the user on by setting a route. The list reads
 * both groups from the shared root, so it redraws when either changes. A row of the first group
 * only sets the route to `Channels/<id>`, while a row of the second must get its join request
 * through before the same route is set.
 */
import { observer } from 'mobx-react-lite';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { joinChannel } from '../api/channels.ts';
import type { Channel } from '../models/Channel.ts';
import type { Pub } from '../models/Chat.ts';
import { useChatRoot } from '../models/Root.ts';
import { ChatRoute } from '../models/UI.ts';
import { useChatTexts } from '../texts/ChatTexts.tsx';
import { previewOf } from '../texts/removedLinks.ts';
import { UserAvatar } from '../users/UserAvatar.tsx';
import styles from './ChannelsPage.module.css';
import { DayOfMessage } from './DayOfMessage.tsx';
import row from './rows.module.css';

/** The channels that somebody is in, then those that they may join. */
export const ChannelList = observer(() => {
  const { chat } = useChatRoot();
  return (
    <ul className={styles.list}>
      {chat.publicChannelsList.map((channel) => (
        <li key={channel.id}>
          <ChannelListRow channel={channel} />
        </li>
      ))}
      {chat.pubsList.map((pub) => (
        <li key={pub.id}>
          <PubRow pub={pub} />
        </li>
      ))}
    </ul>
  );
});

/**
 * The second line falls back to the "channel created" text whenever the preview comes out empty.
 * That covers a channel without a last message as well as one whose last message has no text.
 */
const ChannelListRow = observer(({ channel }: { channel: Channel }) => {
  const { ui } = useChatRoot();
  const { t } = useChatTexts();
  const { id, name, lastMessage } = channel;
  const lastText = previewOf(lastMessage?.text ?? '', t('settings.linkRemoved'));
  return (
    <button type="button" className={row.row} onClick={() => ui.setRoute(`${ChatRoute.Channels}/${id}`)}>
      {lastMessage?.user && <UserAvatar user={lastMessage.user} />}
      <span className={row.texts}>
        <span className={row.line}>
          <span className={row.name}>{name}</span>
          {lastMessage && <DayOfMessage time={lastMessage.time} />}
        </span>
        <span className={row.last}>{lastText || t('channelCreated')}</span>
      </span>
    </button>
  );
});

const PubRow = ({ pub: { id, name } }: { pub: Pub }) => {
  const root = useChatRoot();
  const { t } = useChatTexts();
  // The route is remembered before the request and compared after it. Somebody who has gone to
  // another page while the request ran stays there; only a user still on the same route is taken
  // into the channel. A failed join skips the route change too.
  const join = async () => {
    const { ui } = root;
    const { route } = ui;
    try {
      await joinChannel(root, id);
      if (ui.route === route) ui.setRoute(`${ChatRoute.Channels}/${id}`);
    } catch {
      // It is in the log; the list stays as it was.
    }
  };
  return (
    <div className={row.row}>
      <span className={row.name}>{name}</span>
      <IconButton size="small" text={t('join')} onClick={() => void join()} />
    </div>
  );
};
