/*
 * Shows direct conversations from the shared root and asks the back end for them on mount. The
 * request's result isn't read here: rows come from `directChannelsList`, and the component redraws
 * when that changes. Each row gets the other person, the name to show and a click handler from the
 * list, so the row itself doesn't touch the root.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { getDirectsList } from '../api/channels.ts';
import { readableFileName } from '../files.ts';
import type { Channel } from '../models/Channel.ts';
import type { ChatUser } from '../models/ChatUser.ts';
import { useChatRoot } from '../models/Root.ts';
import { ChatRoute } from '../models/UI.ts';
import { useChatTexts } from '../texts/ChatTexts.tsx';
import { previewOf } from '../texts/removedLinks.ts';
import { UserAvatar } from '../users/UserAvatar.tsx';
import styles from './ChannelsPage.module.css';
import { DayOfMessage } from './DayOfMessage.tsx';
import { getDirectChannelName, getDirectCompanion } from './directs.ts';
import row from './rows.module.css';

/** The direct conversations, the latest first. */
export const DirectList = observer(() => {
  const root = useChatRoot();
  const directs = root.chat.directChannelsList;
  const [isLoading, setIsLoading] = useState(true);

  // The ids as one string let the effect compare by value. A new array with the same ids in the
  // same order, say "4,7", starts no request, while an added conversation, "4,7,9", does.
  const knownIds = directs.map(({ id }) => id).join();
  useEffect(() => {
    // A failed request ends the loading state as well, so the skeleton gives way to an empty list
    // instead of staying for good.
    setIsLoading(true);
    void getDirectsList(root)
      .catch(() => {})
      .finally(() => setIsLoading(false));
  }, [root, knownIds]);

  // The skeleton appears only while there is nothing to show; a later request leaves the known
  // rows in place.
  if (isLoading && !directs.length) return <DirectListSkeleton />;
  return (
    <ul className={styles.list}>
      {directs
        .toSorted((a, b) => (b.lastMessage?.time ?? 0) - (a.lastMessage?.time ?? 0))
        .map((channel) => {
          // A conversation whose other member isn't known gets no row. Those without a message
          // count as time 0 and so come last, and `toSorted` leaves the shared array in its order.
          const companion = getDirectCompanion(root, channel.id);
          if (!companion) return null;
          return (
            <li key={channel.id}>
              <DirectListRow
                channel={channel}
                user={companion}
                directChannelName={getDirectChannelName(root, channel.id)}
                clickRowHandler={(id) => root.ui.setRoute(`${ChatRoute.Channels}/${id}`)}
              />
            </li>
          );
        })}
    </ul>
  );
});

interface DirectListRowProps {
  channel: Channel;
  /** The other one. */
  user: ChatUser;
  directChannelName: string;
  clickRowHandler(channelId: string): void;
}

/**
 * The second line takes the first that isn't empty: the text of the last message, the name of its
 * first file, the "channel created" text. The count needs a last message and at least one unread;
 * 99 is shown as it is, 100 as "99+".
 */
const DirectListRow = observer(({ channel, user, directChannelName, clickRowHandler }: DirectListRowProps) => {
  const { t } = useChatTexts();
  const { id, lastMessage, unreadMessagesCount: unread } = channel;
  const lastText = previewOf(lastMessage?.text ?? '', t('settings.linkRemoved'));
  const file = lastMessage?.attachments[0];
  return (
    <button type="button" className={row.row} onClick={() => clickRowHandler(id)}>
      <UserAvatar user={user} />
      <span className={row.texts}>
        <span className={row.line}>
          <span className={row.name}>{directChannelName}</span>
          {lastMessage && <DayOfMessage time={lastMessage.time} />}
        </span>
        <span className={row.line}>
          <span className={row.last}>{lastText || (file && readableFileName(file.name)) || t('channelCreated')}</span>
          {lastMessage && unread > 0 && <span className={row.count}>{unread > 99 ? '99+' : unread}</span>}
        </span>
      </span>
    </button>
  );
});

const DirectListSkeleton = () => (
  <div className={styles.list} aria-busy>
    {[1, 2, 3, 4].map((number) => (
      <div key={number} className={row.row}>
        <span className={row.circle} />
        <span className={row.bar} />
      </div>
    ))}
  </div>
);
