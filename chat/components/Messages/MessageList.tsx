/*
 * Finds a channel by its id and draws its messages as rows of an `AnchoredList`, or a spinner
 * until they are loaded. When the reader nears the top, the list asks for older messages, and
 * `loadOlder` lets one request run at a time and waits longer after each failure. Events of the
 * chat scroll to the end or register a watch for a message. Through `ui` other components get the
 * size of the list and a way to jump to a row.
 */
import { clsx } from 'clsx';
import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ClipboardEvent, useEffect, useMemo, useRef } from 'react';
import { ErrorBoundary } from 'react-error-boundary';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { fetchMessagesBefore } from '../../api/messages.ts';
import { ChatEvent } from '../../boundary.ts';
import { chatEventEmitter } from '../../chatEvents.ts';
import { chatLogger } from '../../ChatLogger.ts';
import { reportChannelRendered } from '../../join/reportChannelRendered.ts';
import type { Channel } from '../../models/Channel.ts';
import { useChatRoot } from '../../models/Root.ts';
import { AnchoredList, type AnchoredListHandle } from './AnchoredList.tsx';
import { describeRow } from './describeRow.ts';
import styles from './MessageList.module.css';
import { MessageRow } from './MessageRow.tsx';
import { MessageWatches } from './MessageWatches.ts';

/** Shows the messages of a channel. */
export const MessageList = observer(({ channelId }: { channelId: string }) => {
  const { chat } = useChatRoot();
  const channel = chat.channels.get(channelId);
  return channel ? <Messages channel={channel} /> : 'Channel not found';
});

/**
 * Apart from `MessageList`, so that the hooks here can count on a channel.
 */
const Messages = observer(({ channel }: { channel: Channel }) => {
  const root = useChatRoot();
  const { ui } = root;
  const frame = useRef<HTMLDivElement>(null);
  const list = useRef<AnchoredListHandle>(null);
  const { sortedMessages, loaded, id: channelId } = channel;
  // Here, for the list below calls `renderRow` where nothing is observed.
  const { today } = ui;
  // The array must stay the same while the messages do: `AnchoredList` follows its keys, and may
  // scroll, whenever it gets a new one.
  const keys = useMemo(() => sortedMessages.map(({ id }) => String(id)), [sortedMessages]);

  useEffect(() => reportChannelRendered(root, channel), [root, channel]);
  useEffect(() => {
    if (loaded) chatLogger.info('Chat channel is loaded', { channelId });
  }, [loaded, channelId]);

  useEffect(() => {
    // Takes a function, not the array, so that each check sees the messages of that moment.
    // Watches still waiting are dropped when the channel changes or the list goes.
    const watches = new MessageWatches(() => channel.sortedMessages);
    const stop = reaction(
      () => channel.sortedMessages,
      () => watches.check(),
    );
    const handleEvent: Parameters<typeof chatEventEmitter.on<'app'>>[1] = ({ event, data }) => {
      if (event === ChatEvent.WatchMessage) watches.add(data);
      if (event === ChatEvent.MessageSent) list.current?.scrollToEnd();
    };
    chatEventEmitter.on('app', handleEvent);
    return () => {
      stop();
      chatEventEmitter.removeListener('app', handleEvent);
    };
  }, [channel]);

  useEffect(() => {
    // The handle is read at the time of the jump: while the spinner is shown there is no list, and
    // nothing happens.
    ui.setJumpToMessage((index) => list.current?.scrollToRow(index));
    const sizes = new ResizeObserver(([entry]) => ui.setMessageListDimensions(entry!.contentRect));
    sizes.observe(frame.current!);
    return () => sizes.disconnect();
  }, [ui]);

  // 'loading' also covers the wait before a retry, and 'none' means that nothing older is left.
  // Kept in a ref, for a change must count at once and needs no new drawing.
  const olderPages = useRef<'more' | 'loading' | 'none'>('more');
  const retryDelay = useRef(shortestRetryDelay);
  const retryTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(retryTimer.current), []);
  const loadOlder = async () => {
    if (olderPages.current !== 'more' || !channel.loaded) return;
    // Set before the first await, since the list calls again and again while the reader moves at
    // the top.
    olderPages.current = 'loading';
    const added = await fetchMessagesBefore(root, channelId, channel.messageNumbers[0]);
    // Undefined stands for a failed request; any other falsy answer says that there was nothing to
    // add.
    if (added !== undefined) {
      olderPages.current = added ? 'more' : 'none';
      retryDelay.current = shortestRetryDelay;
      return;
    }
    // Who waits at the top has nowhere to scroll, and would never ask again.
    retryTimer.current = setTimeout(() => {
      olderPages.current = 'more';
      if (list.current?.isAtStart()) void loadOlder();
    }, retryDelay.current);
    // Doubled after the timer has taken its delay: the waits are 2, 4, 8 and 16 seconds, then 30,
    // as 32 is over the limit. A success starts again at 2.
    retryDelay.current = Math.min(2 * retryDelay.current, longestRetryDelay);
  };

  return (
    <div
      ref={frame}
      id="message-list"
      data-qa="message-list"
      className={clsx(styles.list, ui.isMobile && styles.phone)}
      onCopy={copyWithoutLooks}
    >
      {loaded ? (
        <AnchoredList
          ref={list}
          keys={keys}
          onStartReached={() => void loadOlder()}
          renderRow={(index) => (
            <ErrorBoundary fallback={null} onError={reportFailedRow}>
              <MessageRow
                channelId={channelId}
                message={sortedMessages[index]!}
                index={index}
                {...describeRow(sortedMessages, index, today)}
              />
            </ErrorBoundary>
          )}
        />
      ) : (
        <Loader centered size={32} />
      )}
    </div>
  );
});

/** Colours and places would come along: white words on the white page of a letter, or over what stands there. */
function copyWithoutLooks(event: ClipboardEvent) {
  const text = String(getSelection());
  // What isn't taken over here the browser copies itself.
  if (!text) return;
  event.clipboardData.setData('text/plain', text);
  // Without this the browser would ignore the text set above and copy the selection in its own
  // way.
  event.preventDefault();
}

/**
 * A row that throws is drawn as nothing while the others stay, so the log is the only trace of it.
 */
const reportFailedRow = (error: unknown) => chatLogger.error('Failed to draw a message', { case: 'MessageRow', error });
const shortestRetryDelay = 2000;
const longestRetryDelay = 30_000;
