import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useState } from 'react';
import { ChatEvent, type ChatEventRecord, type ROZivuProps } from './boundary.ts';
import { chatEventEmitter } from './chatEvents.ts';
import { chatLogger } from './ChatLogger.ts';
import { ChatErrorBoundary } from './components/ChatErrorBoundary.tsx';
import { ChatShell } from './components/ChatShell.tsx';
import { isMobileDevice } from './device.ts';
import { useChatRoot } from './models/Root.ts';
import { OuterSnackbarContext } from './OuterSnackbarContext.ts';
import { ChatLoading } from './start/ChatLoading.tsx';
import { startChat } from './start/startChat.ts';
import { ChatLanguageContext } from './texts/ChatTexts.tsx';

/** The text chat. The client loads it on demand; `boundary.ts` says what passes between the two. */
export default function ROZivu(props: ROZivuProps) {
  const { channelId, appId, apiUrl, userToken, clientUniqueId, chatJoinAttemptId, debug } = props;
  const root = useChatRoot();
  useEffect(() => () => root.leave(), [root]);
  // With another one of these the chat begins anew.
  const key = JSON.stringify([channelId, appId, apiUrl, userToken, clientUniqueId, chatJoinAttemptId, debug]);
  return <StartedChat key={key} {...props} />;
}

const StartedChat = observer((props: ROZivuProps) => {
  const { ui } = useChatRoot();
  // In this order: nothing is told before somebody listens, and the end is told before nobody does.
  useEffect(() => () => chatLogger.info('Chat unmount'), []);
  useEventForwarding(props.onEvent);
  const isShellShown = useStart(props);
  useChangedProps(props, isShellShown);

  return (
    <ChatErrorBoundary>
      <ChatLanguageContext value={props.lang ?? ui.lang}>
        {isShellShown ? (
          <OuterSnackbarContext value={props.outerSnackbar}>
            <ChatShell theme={props.theme} />
          </OuterSnackbarContext>
        ) : (
          <ChatLoading textKey="loadingSettings" />
        )}
      </ChatLanguageContext>
    </ChatErrorBoundary>
  );
});

function useEventForwarding(onEvent: ROZivuProps['onEvent']) {
  const forward = useEffectEvent((record: ChatEventRecord) => {
    if (record.event !== ChatEvent.WatchMessage) onEvent?.(record);
  });
  useEffect(() => {
    const listener = (record: ChatEventRecord) => forward(record);
    chatEventEmitter.on('app', listener);
    return () => void chatEventEmitter.removeListener('app', listener);
  }, []);
}

/** Starts the chat, and again whenever it must begin anew. Answers whether the shell may show. */
function useStart(props: ROZivuProps) {
  const root = useChatRoot();
  const [isShellShown, setIsShellShown] = useState(false);
  const start = useEffectEvent(() => void startChat(root, props, setIsShellShown));

  useEffect(() => {
    start();
    const stopWatchingReset = reaction(
      () => root.toggleReset,
      () => start(),
    );
    const stopWatchingRole = reaction(
      () => ({ auth: root.auth, isModerator: root.auth.isModerator }),
      (now, before) => {
        // Every start brings a new record of the user, who is nobody yet: that is no lost role.
        if (now.auth === before.auth && before.isModerator && !now.isModerator) start();
      },
    );
    return () => {
      stopWatchingReset();
      stopWatchingRole();
    };
  }, [root]);
  return isShellShown;
}

/** What a running chat takes over without a new start. */
function useChangedProps(props: ROZivuProps, isShellShown: boolean) {
  const root = useChatRoot();
  const { isVisible = false, chatVisualState = 'hidden', setChannelStateGetter } = props;

  useEffect(() => root.ui.setIsVisible(isVisible), [root, isVisible]);

  useEffect(() => {
    chatLogger.info('Change chat visual state', { chatVisualState, isReady: isShellShown });
    if (isMobileDevice && isShellShown) root.ui.setChatVisualState(chatVisualState);
  }, [root, chatVisualState, isShellShown]);

  const { showCloseButton, showHeader, showMessageInput, showOpenInPopupButton, showPolls } = props;
  const { showImagesPreview, previewImageMaxSize } = props;
  useEffect(() => {
    const shown = { showCloseButton, showHeader, showMessageInput, showOpenInPopupButton, showPolls };
    root.settings.setHostFlags({ ...shown, showImagesPreview, previewImageMaxSize });
  }, [
    root,
    showCloseButton,
    showHeader,
    showMessageInput,
    showOpenInPopupButton,
    showPolls,
    showImagesPreview,
    previewImageMaxSize,
  ]);

  useEffect(
    () =>
      reaction(
        () => root.initialChannel,
        (channel) => channel?.setUnreadMessagesCount(0),
      ),
    [root],
  );

  useEffect(() => setChannelStateGetter?.(() => root.channelState), [root, setChannelStateGetter]);
}
