/*
 * Starts the chat of the current venue and draws it once there are a user token, a channel id and
 * an application id; until then a loader takes its place. The start waits for
 * useIsAfterFirstPicture and goes through chat.init, which receives the time limit and the
 * callbacks for success and failure. An error while drawing reaches the same onErrorHandle by way
 * of the error boundary. Nothing is retried here, so a parent that wants another attempt has to
 * mount the component anew.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentProps, Suspense, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useFeatureValue } from '#hooks/useFeatureFlag.ts';
import { useIsAfterFirstPicture } from '#hooks/useIsAfterFirstPicture.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { eventBus } from '#modules/Bus/eventBus.ts';
import { isChatPopup } from '#modules/Chat/chatWindows.ts';
import { hostEventBus } from '#modules/Chat/hostEventBus.ts';
import { lazyWithRetry } from '#modules/Chunks/lazyWithRetry.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppState } from '#shared/busEvents.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { getTabId } from '#shared/identifiers.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { settings } from '../../settings.ts';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { DelayedFallbackMessage } from '../Common/DelayedFallbackMessage/DelayedFallbackMessage.tsx';
import { ErrorBoundary } from '../ErrorBoundary/ErrorBoundary.tsx';
import { isWhiteLabelIframe } from '../Common/Visibility/Visibility.tsx';
import styles from './ChatEmbed.module.css';
import { chatSnackbars } from './chatToasts.tsx';

/**
 * Other props of a div land on the outer element. A className is added to the chat's own classes,
 * while ref and data-panel-name are set after the spread and win over what the caller passes.
 */
export interface ChatEmbedProps extends ComponentProps<'div'> {
  /** Out of view the chat goes on receiving and counts what is unread. */
  isVisible: boolean;
  /** The name that the person gets in the chat. */
  username?: string;
  /**
   * In milliseconds; handed to chat.init as the limit for opening.
   */
  errorTimeout: number;
  /** Called when the chat did not open in time, or can't be drawn. */
  onErrorHandle(error?: unknown): void;
}

/** One attempt to open the chat of the room or the event, and the chat once it is there. */
export const ChatEmbed = observer(
  ({ isVisible, username, errorTimeout, onErrorHandle, className = '', ...layoutProps }: ChatEmbedProps) => {
    const { t } = useTranslation();
    const { participantStore, rootStore, roomStore, uiStore, userStore } = useStores();
    const { chat, polls } = roomStore;
    // Read during rendering, where observer tracks it: the token decides, together with the ids of
    // the venue, whether the loader or the chat is drawn.
    const { chatUserToken } = chat;
    const { venue } = uiStore;
    // An event differs from a room in three places below: it passes no metrics to chat.init, it
    // gets no callback for the polls controller, and it has the chat use its legacy polls.
    const isEvent = Boolean(venue?.isEvent);
    const layout = useRef<HTMLDivElement>(null);
    const imagesPreview = useFeatureValue('chatImagesPreview');
    const excludedLinkPatterns = useFeatureValue('chatExcludedLinkPatterns');
    // Anew with every attempt: one that failed to load is not tried again at once.
    const [ROZivu] = useState(() => lazyWithRetry(() => import('#chat/ROZivu.tsx')));

    // Uses the props and stores of the latest render at the moment it runs, while the effect that
    // calls it depends on mayOpen alone. As ordinary dependencies, a new username or a handler
    // created anew by the parent's render would start the chat again.
    const open = useEffectEvent(() => {
      if (!venue?.hasChat) return;
      void chat.init({
        userName: username,
        timeoutInMs: errorTimeout,
        // The outer element is drawn around the loader as well as around the chat, so the
        // reference sent with the event does not depend on which of the two is shown.
        onReady: () => eventBus.post(AppState.ChatInitialized, layout.current),
        onError: onErrorHandle,
        customChatUserToken: venue.getChatUserToken,
        metrics: isEvent ? undefined : rootStore.metrics,
      });
    });
    const mayOpen = useIsAfterFirstPicture();
    // Runs on mount and when mayOpen changes, and starts nothing while it is false.
    useEffect(() => {
      if (mayOpen) open();
    }, [mayOpen]);

    // A popup is drawn without the close button, the polls and the offer of a further popup. It
    // also passes on the hostTabId from its query as the tab id and falls back to its own id when
    // the query has none.
    const isPopup = isChatPopup();
    const isPopupOffered = !isPopup && !isWhiteLabelIframe() && !deviceDetector.isMobileDevice;
    return (
      <div
        {...layoutProps}
        ref={layout}
        data-panel-name="chat"
        className={`${styles.layout} ${isVisible ? '' : styles.hidden} ${className}`}
      >
        {chatUserToken && venue?.chatChannelId && venue.chatApplicationId ? (
          <ErrorBoundary errorMessage={t('chat.displayChatFail')} onError={onErrorHandle}>
            <Suspense fallback={<DelayedFallbackMessage />}>
              <ROZivu
                isVisible={isVisible}
                appId={venue.chatApplicationId}
                apiUrl={settings.chatApiUrl}
                channelId={venue.chatChannelId}
                parentChannelId={venue.parentChatChannelId ?? undefined}
                userToken={chatUserToken}
                clientUniqueId={participantStore.clientUniqueId || undefined}
                tabId={(isPopup && getQueryParam('hostTabId')) || getTabId()}
                chatJoinAttemptId={chat.joinAttemptTracker.getCurrentAttemptId()}
                onEvent={chat.handleChatEvent}
                setChannelStateGetter={chat.setChatChannelStateGetter}
                hostEventBus={hostEventBus}
                outerSnackbar={chatSnackbars}
                lang={userStore.currentLanguage}
                chatVisualState={chat.chatViewToggleButtonState}
                directChatStartDateISOString={venue.startedAt}
                showCloseButton={!isPopup}
                showPolls={!isPopup}
                showOpenInPopupButton={isPopupOffered}
                showImagesPreview={imagesPreview.enabled}
                previewImageMaxSize={imagesPreview.maxImageSizeB}
                // Only the pages of the room and the event can open a link inside.
                excludedLinkPatterns={isPopup ? [] : [...excludedLinkPatterns]}
                pollsInitCallback={isEvent ? undefined : (controller) => polls.setPollsController(controller)}
                useLegacyPolls={isEvent}
              />
            </Suspense>
          </ErrorBoundary>
        ) : (
          <div className={styles.loading}>
            <Loader size={48} />
          </div>
        )}
      </div>
    );
  },
);
