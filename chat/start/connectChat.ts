import { reaction } from 'mobx';
import { getDirectsList, getInitialData } from '../api/channels.ts';
import type { JoinScope } from '../boundary.ts';
import { chatErrorMessage, chatLogger, serializeFailure } from '../ChatLogger.ts';
import { isJoinError } from '../join/ChatJoinObserver.ts';
import type { Root } from '../models/Root.ts';
import { ChatRoute } from '../models/UI.ts';
import { syncCurrentChannelPolls } from '../polls/syncPolls.ts';
import { buildSocketOptions } from '../realtime/buildSocketOptions.ts';
import { resubscribe } from '../realtime/recovery.ts';
import { socketChannelOf } from '../realtime/socketChannels.ts';
import { chatSnackbars } from '../ChatSnackbars.ts';
import { openInitialRoute } from './openInitialRoute.ts';

/**
 * Keeps the realtime connection up and loads the chat with the first one of a join: `onReady` tells that its first
 * channel can be shown. Returns what ends it.
 */
export function connectChat(root: Root, onReady: () => void) {
  const pause = new ReconnectPause();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const connect = (options: Parameters<typeof buildSocketOptions>[0]) => {
    const scope = root.currentJoinScope;
    try {
      root.socket.connect(buildSocketOptions(options), root.ui.channelId, scope);
    } catch (error) {
      handleConnectFailure(root, scope, error);
    }
  };
  const stopConnecting = reaction(
    () => {
      const { isSocketConnected } = root.socket;
      const { socketUrl, socketTransportEndpoints, socketEmulationEndpoint } = root.settings;
      return { isSocketConnected, socketUrl, socketTransportEndpoints, socketEmulationEndpoint };
    },
    ({ isSocketConnected, ...socketSettings }) => {
      clearTimeout(timer);
      if (isSocketConnected) return pause.begin();
      const { socketUrl, socketTransportEndpoints } = socketSettings;
      if (!socketUrl && !socketTransportEndpoints.some(({ endpoint }) => endpoint)) return;
      const delay = pause.next();
      if (delay) timer = setTimeout(() => connect(socketSettings), delay);
      else connect(socketSettings);
    },
    { fireImmediately: true },
  );
  const stopLoading = reaction(
    () => root.socket.isSocketConnected,
    (isConnected) => {
      // After a join a new connection brings only what was missed.
      if (isConnected && root.currentJoinScope) void load(root, root.currentJoinScope, onReady);
    },
    { fireImmediately: true },
  );
  return () => {
    clearTimeout(timer);
    stopConnecting();
    stopLoading();
  };
}

/** How long a new connection waits after the end of the one before: longer each time when they don't last. */
class ReconnectPause {
  private connectedAt: number | undefined;
  private delay = 0;

  begin() {
    this.connectedAt = Date.now();
  }

  /** In ms. The first connection waits for nothing. */
  next() {
    if (this.connectedAt === undefined) return 0;
    const hasLasted = Date.now() - this.connectedAt > longestPause;
    this.delay = hasLasted || !this.delay ? shortestPause : Math.min(2 * this.delay, longestPause);
    return this.delay;
  }
}

const shortestPause = 500;
const longestPause = 30_000;

/** Votes may have changed while nobody looked. */
export function syncPollsOnSight(root: Root) {
  const stopWatching = reaction(
    () => root.ui.isVisible,
    (isVisible) => void (isVisible && syncCurrentChannelPolls(root, 'chat_visible')),
  );
  const handleVisibility = () => {
    if (document.visibilityState === 'visible') void syncCurrentChannelPolls(root, 'tab_visible');
  };
  document.addEventListener('visibilitychange', handleVisibility);
  return () => {
    stopWatching();
    document.removeEventListener('visibilitychange', handleVisibility);
  };
}

async function load(root: Root, scope: JoinScope, onReady: () => void) {
  chatLogger.info('Socket connected, start initialization', { channelId: root.currentChannel?.id });
  try {
    await getInitialData(root, scope);
    if (!root.isActiveJoinAttempt(scope)) return;
    await openInitialRoute(root, scope);
    if (!root.isActiveJoinAttempt(scope)) return;
    await getDirectsList(root);
    if (!root.isActiveJoinAttempt(scope)) return;
    hearEverything(root);
    goOnWithTalk(root);
    root.endHistory();
    onReady();
    chatLogger.info('Chat initial data is ready');
  } catch (error) {
    if (!root.isActiveJoinAttempt(scope)) return;
    const { joinObserver } = root.chat;
    chatSnackbars.show(chatErrorMessage(error));
    chatLogger.error('Failed to initialize chat', { case: 'isSocketConnected', error });
    joinObserver.emitInitError(isJoinError(error) ? error : joinObserver.createChatRuntimeInitError(error));
    root.scheduleJoinReset(scope);
  }
}

/** The connection lacks what others have brought this person into since its token was made. */
function hearEverything(root: Root) {
  const { chat, roomChannel } = root;
  for (const channel of [roomChannel, ...chat.directChannelsList]) {
    const socketChannel = channel && socketChannelOf(channel.id);
    if (socketChannel && !chat.joinObserver.isSubscribed(socketChannel)) void resubscribe(root, socketChannel, null);
  }
}

/** What somebody was writing to one person must not go to all because the line was lost. */
function goOnWithTalk({ chat, interruptedTalkId, ui }: Root) {
  // Other rooms and events have other talks.
  if (interruptedTalkId && chat.channels.has(interruptedTalkId)) {
    ui.setRoute(`${ChatRoute.Channels}/${interruptedTalkId}`);
  }
}

function handleConnectFailure(root: Root, scope: JoinScope | null, error: unknown) {
  if (scope && !root.isActiveJoinAttempt(scope)) return;
  const { joinObserver } = root.chat;
  if (scope) joinObserver.emitInitError(isJoinError(error) ? error : joinObserver.createSocketConnectInitError(error));
  chatLogger.info('Failed to connect to socket server', { error: serializeFailure(error) });
  chatSnackbars.show(chatErrorMessage(error));
}
