import { observer } from 'mobx-react-lite';
import { type ReactNode, type Ref, useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { eventBus } from '#modules/Bus/eventBus.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppEvent, AppState } from '#shared/busEvents.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { LayoutSize } from '#ui-kit/constants.ts';
import { OnAirBanner } from '../../Room/OnAir/OnAirBanner.tsx';
import { ControlPanel } from '../../Room/Layout/ControlPanel/ControlPanel.tsx';
import { ChatMobile } from '../../Room/Mobile/ChatMobile.tsx';
import { Grid } from '../Grid/Grid.tsx';
import { JoinForm } from '../JoinForm/JoinForm.tsx';
import { useEventJoinHandler } from '../JoinForm/useEventJoinHandler.ts';
import { SharedComponents } from '../SharedComponents/SharedComponents.tsx';
import styles from './EventLayout.module.css';
import { useJoinErrorToasts } from './useJoinErrorToasts.tsx';
import { useStartCountdown } from './useStartCountdown.ts';

interface EventLayoutProps {
  /** The side panel. */
  children: ReactNode;
  ref?: Ref<HTMLDivElement>;
}

/** What stands on the page of an event: how long to wait, the form, and then the event itself. */
export const EventLayout = observer(({ children, ref }: EventLayoutProps) => {
  const { t } = useTranslation();
  const { eventStore, participantStore, uiStore } = useStores();
  const { isEventJoined, isJoinByAlias, isTimelineFetched, playbackEvent, timeline } = eventStore;
  const joinRoom = useEventJoinHandler();
  // Without a date a showing begins when somebody comes.
  const start = !isJoinByAlias && playbackEvent?.startDate ? playbackEvent.sessionStartDate : undefined;
  const countdown = useStartCountdown(start);
  useMovedStart(Boolean(countdown));
  useArrival();
  useJoinErrorToasts();
  useJoinByAlias(!isEventJoined && isJoinByAlias && isTimelineFetched, joinRoom);
  const [isClosingDialogOpen, closeDialog] = useClosingDialog();

  if (start && !isEventJoined && timeline?.duration) {
    if (countdown) return <Banner id="playback-not-ready-banner" title={countdown} hint={t('event.pleaseWait')} />;
    if (isPast(start, timeline.duration)) {
      const texts = { title: t('event.webinarIsOver'), hint: t('event.thankYouForParticipating') };
      return <Banner id="playback-finished-banner" {...texts} />;
    }
  }
  if (!isTimelineFetched) return null;
  if (!isEventJoined && !isJoinByAlias) return <JoinForm joinRoom={joinRoom} />;

  // The side panel has no place in a narrow window either.
  const hasChatSheet = deviceDetector.isMobileDevice || uiStore.isPhoneView;
  const hasSidePanel = !hasChatSheet && uiStore.isSidePanelVisible;
  const isSheetOpen = hasChatSheet && uiStore.isChatPanelVisible && !uiStore.isLandscape;
  const sidePanelWidth = LayoutSize.SIDE_PANEL_WIDTH + uiStore.gap;
  return (
    <div
      id="event-layout"
      ref={ref}
      className={styles.root}
      style={
        hasSidePanel
          ? {
              gridTemplateAreas: '"grid users" "controls controls"',
              gridTemplateColumns: `minmax(384px, 1fr) minmax(0, ${sidePanelWidth}px)`,
            }
          : undefined
      }
    >
      <div className={`${styles.column} ${isSheetOpen ? styles.aboveSheet : ''}`}>
        <Grid />
        {/* A chat that comes before its event never opens. */}
        {isEventJoined && hasChatSheet && !participantStore.isNoChat && <ChatMobile />}
      </div>
      {children}
      <ControlPanel />
      <SharedComponents />
      {isClosingDialogOpen && (
        <Dialog title={t('event.webinarIsOver')} onClose={closeDialog}>
          <FigmaTypography as="p" className={styles.thanks}>
            {t('event.thankYouForParticipating')}
          </FigmaTypography>
        </Dialog>
      )}
    </div>
  );
});

const Banner = ({ id, title, hint }: { id: string; title: string; hint: string }) => (
  <div id={id} className={styles.banner}>
    <OnAirBanner targetId={id} title={title} hint={hint} />
  </div>
);

const isPast = (start: Date, duration: number) => Date.now() > start.getTime() + duration;

/** The page may have been open for days: its showing is looked up when somebody comes back to it, and at its time. */
function useMovedStart(isWaiting: boolean) {
  const { eventStore } = useStores();
  useEffect(() => {
    const look = () => {
      if (!document.hidden) void eventStore.refreshSchedule();
    };
    if (!isWaiting) look();
    document.addEventListener('visibilitychange', look);
    return () => document.removeEventListener('visibilitychange', look);
  }, [eventStore, isWaiting]);
}

/** The shortcuts of a call work now, and the chat opens where there is room for it. */
function useArrival() {
  const { eventStore, uiStore } = useStores();
  const { isEventJoined } = eventStore;
  const arrive = useEffectEvent(() => {
    eventBus.post(AppEvent.ChangeAppState, AppState.RoomJoined);
    // On its side a phone or tablet would show nothing but the chat.
    const isCovered = deviceDetector.isMobileDevice && uiStore.isLandscape;
    if (!uiStore.isCompact && !isCovered && uiStore.isSidePanelHidden) uiStore.toggleChatPanel();
  });
  useEffect(() => {
    if (!isEventJoined) return;
    arrive();
    return () => eventBus.post(AppEvent.ChangeAppState, AppState.RoomLeft);
  }, [isEventJoined]);
}

/** Whoever has the link of a recording watches at once. A failure is not tried again. */
function useJoinByAlias(isReady: boolean, joinRoom: (userName: string) => Promise<void>) {
  const hasTried = useRef(false);
  const join = useEffectEvent(() => {
    if (hasTried.current) return;
    hasTried.current = true;
    void joinRoom('');
  });
  useEffect(() => {
    if (isReady) join();
  }, [isReady]);
}

/** Thanks those who watched to the end. */
function useClosingDialog() {
  const { eventFinished, isEventJoined, isJoinByAlias } = useStores().eventStore;
  const [isClosed, setClosed] = useState(false);
  const close = useCallback(() => setClosed(true), []);
  return [eventFinished && isEventJoined && !isJoinByAlias && !isClosed, close] as const;
}
