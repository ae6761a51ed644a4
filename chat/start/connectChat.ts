import { reaction } from 'mobx';
import { getDirectsList, getInitialData } from '../api/channels.ts';
import type { JoinScope } from '../boundary.ts';
import { chatErrorMessage, chatLogger, serializeFailure } from '../ChatLogger.ts';
import { isJoinError } from '../join/ChatJoinObserver.ts';
import type { Root } from '../models/Root.ts';
import { syncCurrentChannelPolls } from '../polls/syncPolls.ts';
import { buildSocketOptions } from '../realtime/buildSocketOptions.ts';
import { chatSnackbars } from '../ChatSnackbars.ts';
import { openInitialRoute } from './openInitialRoute.ts';

/**
 * Keeps the realtime connection up and loads the chat with the first one of a join: `onReady` tells that its first
 * channel can be shown. Returns what ends it.
 */
export function connectChat(root: Root, onReady: () => void) {
  const stopConnecting = reaction(
    () => {
      const { isSocketConnected } = root.socket;
      const { socketUrl, socketTransportEndpoints, socketEmulationEndpoint } = root.settings;
      return { isSocketConnected, socketUrl, socketTransportEndpoints, socketEmulationEndpoint };
    },
    ({ isSocketConnected, ...socketSettings }) => {
      if (isSocketConnected || !socketSettings.socketUrl) return;
      const scope = root.currentJoinScope;
      try {
        root.socket.connect(buildSocketOptions(socketSettings), root.ui.channelId, scope);
      } catch (error) {
        handleConnectFailure(root, scope, error);
      }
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
    stopConnecting();
    stopLoading();
  };
}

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

function handleConnectFailure(root: Root, scope: JoinScope | null, error: unknown) {
  if (scope && !root.isActiveJoinAttempt(scope)) return;
  const { joinObserver } = root.chat;
  if (scope) joinObserver.emitInitError(isJoinError(error) ? error : joinObserver.createSocketConnectInitError(error));
  chatLogger.info('Failed to connect to socket server', { error: serializeFailure(error) });
  chatSnackbars.show(chatErrorMessage(error));
}
