import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { fetchMessagesBefore, getPinnedMessages } from '../../api/messages.ts';
import type { HostEventBus } from '../../boundary.ts';
import type { Channel } from '../../models/Channel.ts';
import { ChannelType } from '../../models/records.ts';
import { type Root, useChatRoot } from '../../models/Root.ts';
import { FileDropZone } from '../Composer/FileDropZone.tsx';
import { MessageInput } from '../Composer/MessageInput.tsx';
import { MessageList } from '../Messages/MessageList.tsx';
import { SubHeader } from '../SubHeader.tsx';
import { ChannelHeader } from './ChannelHeader.tsx';
import { PinnedMessageBar } from './PinnedMessageBar.tsx';

/** One conversation: its messages and the way to write into it. */
export const ChannelPage = observer(() => {
  const root = useChatRoot();
  const { currentChannel: channel, auth, settings } = root;

  useEffect(() => (channel ? void load(root, channel) : undefined), [root, channel]);
  useEffect(() => (channel ? keepRead(root, channel) : undefined), [root, channel]);
  // It is still being joined.
  if (!channel) return <SubHeader onBack={() => root.ui.back()} />;

  const { isModerator } = auth;
  const canWrite = settings.showMessageInput && (isModerator || !channel.settings?.moderatorSendsMessagesOnly);
  return (
    <>
      <ChannelHeader currentChannel={channel} isModerator={isModerator} />
      <PinnedMessageBar />
      <FileDropZone>
        <MessageList key={channel.id} channelId={channel.id} />
        {canWrite && <MessageInput channelId={channel.id} isModerator={isModerator} />}
      </FileDropZone>
    </>
  );
});

/** The messages of a room came with it; those of a conversation of two come when it is first opened. */
async function load(root: Root, channel: Channel) {
  if (!channel.loaded && channel.type === ChannelType.Direct) await fetchMessagesBefore(root, channel.id);
  else if (!channel.loaded) channel.setLoaded(true);
  await getPinnedMessages(root, channel.id);
  channel.setLoaded(true);
}

/** Whoever opens the channel has read it, and so has whoever opens the chat on it. */
function keepRead(root: Root, channel: Channel) {
  const markRead = () => {
    channel.markRead();
    root.chat.sendUnreadMsgCount(root.totalUnreadMsgsCount);
  };
  markRead();
  return reaction(
    () => root.ui.isVisible,
    (isVisible) => {
      if (!isVisible) return;
      markRead();
      if (channel === root.initialChannel) listenForReset(root);
    },
    { fireImmediately: true },
  );
}

/** The client may tell that a channel was read elsewhere. One listener serves all channels and all starts. */
function listenForReset(root: Root) {
  const { chat } = root;
  if (!chat.hostEventBus || listenedTo.has(chat.hostEventBus)) return;
  listenedTo.add(chat.hostEventBus);
  chat.initResetUnreadMsgCountEventListener((read) => {
    // The other window has shown these.
    root.socket.applyQueuedMessages();
    const channel = read ? root.chat.channels.get(read.channelId) : root.initialChannel;
    channel?.markRead();
    root.chat.sendUnreadMsgCount(root.totalUnreadMsgsCount);
  });
}

const listenedTo = new WeakSet<HostEventBus>();
