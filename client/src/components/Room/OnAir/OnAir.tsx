import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getSessionStorageItem, removeSessionStorageItem, setSessionStorageItem } from '#shared/storage.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { useTimeout } from '#ui-kit/hooks/useTimer.ts';
import { dismissToast, showActionToast } from '#ui-kit/toasts.tsx';
import { ContinueAsSpeakerOrModerator } from './ContinueAsSpeakerOrModerator.tsx';
import styles from './OnAir.module.css';
import { OnAirBanner, OnAirText } from './OnAirBanner.tsx';

/** Fills the empty stage of a webinar, and asks its hosts whether they want to be seen. */
export const OnAir = observer(({ targetId }: { targetId?: string }) =>
  useStores().roomStore.isWebinar ? <OnAirMain targetId={targetId} /> : null,
);

type Answer = 'speaker' | 'moderator';

const OnAirMain = observer(({ targetId }: { targetId?: string }) => {
  const { t } = useTranslation();
  const { participantStore, roomStore, uiStore } = useStores();
  const { isWebinarHost } = participantStore;
  const { isRoomJoined, myPeer, usersPeerOnScreenInWebinarReachedLimit: isStageFull } = roomStore;
  const { hasSlots } = roomStore.grid.slots.pagination.page;
  const isReady = useIsReady(isWebinarHost);
  const isStacked = uiStore.isMobileDeviceOrCompactView;

  const isOnStage = myPeer?.appData.isOutOfScreen === false;
  // Whoever leaves the stage knows of it.
  const [wasOnStage, setWasOnStage] = useState(false);
  if (isOnStage && !wasOnStage) setWasOnStage(true);
  const staysOffKey = `${STAYS_OFF_KEY}_${roomStore.id}`;
  useEffect(() => {
    if (isOnStage) removeSessionStorageItem(staysOffKey);
  }, [isOnStage, staysOffKey]);

  const [answer, setAnswer] = useState<Answer | null>(null);
  const [wasTaken, setWasTaken] = useState(hasSlots);
  if (wasTaken !== hasSlots) {
    setWasTaken(hasSlots);
    // Who is left with an empty stage is asked again.
    if (!hasSlots) setAnswer(null);
  }

  const goOnStage = async () =>
    Boolean(myPeer && (await roomStore.roomCall?.moderation.setIsPeerOutOfScreen(myPeer, false)));
  const choose = async (choice: Answer) => {
    setAnswer(choice);
    if (choice === 'speaker') {
      if (!(await goOnStage())) setAnswer(null);
      return;
    }
    setSessionStorageItem(staysOffKey, 1);
    // A colleague who puts them on the stage later would show them unawares.
    void participantStore.disableVideo();
  };

  // Who was lost on the stage comes back to it, whatever they would answer meanwhile.
  const isReturning = roomStore.roomCall?.comeback.isReturningToStage;
  const canBeAsked = isWebinarHost && isReady && !isStageFull && !isReturning;
  // A colleague may have put them on the stage meanwhile.
  const isAllowed = canBeAsked && hasSlots && !isOnStage;
  useSpeakerChoiceToast({
    isWanted: isAllowed && !answer && !wasOnStage && !getSessionStorageItem(staysOffKey),
    isAllowed,
    choose,
  });

  if (hasSlots || !isRoomJoined) return null;
  if (!isWebinarHost) {
    return <OnAirBanner targetId={targetId} title={t('room.onAir.guest.wait')} hint={t('room.onAir.guest.waitHint')} />;
  }
  if (!canBeAsked || answer === 'speaker') return null;

  const [title, hint] = answer
    ? [t('room.onAir.moderator.banner.waiting'), t('room.onAir.moderator.banner.waitingHint')]
    : [t('room.onAir.moderator.banner.notReady'), t('room.onAir.moderator.banner.notReadyHint')];
  return (
    <OnAirBanner targetId={targetId} title={title} hint={hint}>
      {!answer && (
        <>
          <OnAirText title={title} hint={hint} />
          <div className={`${styles.buttons} ${isStacked ? styles.stacked : ''}`}>
            <IconButton
              id="continue-as-speaker"
              variant="primary"
              text={t('room.onAir.moderator.banner.speakerButton')}
              fullWidth={isStacked}
              onClick={() => void choose('speaker')}
            />
            <IconButton
              id="continue-as-moderator"
              text={t('room.onAir.moderator.banner.moderatorButton')}
              fullWidth={isStacked}
              onClick={() => void choose('moderator')}
            />
          </div>
        </>
      )}
    </OnAirBanner>
  );
});

/** Session storage, with the id of a room: this host has chosen not to be seen there. */
const STAYS_OFF_KEY = 'zk_continue_as_answered';
const TOAST_ID = 'continue-as-speaker-or-moderator';

/** The tiles of those who are there already need a moment to come. */
function useIsReady(isWebinarHost: boolean) {
  const [isReady, setIsReady] = useState(false);
  const [start, stop] = useTimeout(
    useCallback(() => setIsReady(true), []),
    2000,
  );
  useEffect(() => {
    if (isWebinarHost) start();
    return stop;
  }, [isWebinarHost, start, stop]);
  return isReady;
}

interface SpeakerChoice {
  isWanted: boolean;
  /** When it ends, so does a question that nobody answered. */
  isAllowed: boolean;
  choose(choice: Answer): Promise<void>;
}

/** Asks once. */
function useSpeakerChoiceToast({ isWanted, isAllowed, choose }: SpeakerChoice) {
  const wasAsked = useRef(false);
  const chooseNow = useEffectEvent(choose);
  const ask = useEffectEvent(() => {
    if (wasAsked.current) return;
    wasAsked.current = true;
    const answerWith = (choice: Answer) => () => {
      // An answer that fails is asked for anew.
      wasAsked.current = false;
      void chooseNow(choice);
    };
    showActionToast(
      <ContinueAsSpeakerOrModerator
        closeToast={() => dismissToast(TOAST_ID)}
        continueAsSpeaker={answerWith('speaker')}
        continueAsModerator={answerWith('moderator')}
      />,
      { toastId: TOAST_ID, draggable: false, closeButton: true },
    );
  });
  useEffect(() => {
    if (isWanted) ask();
  }, [isWanted]);
  useEffect(() => {
    if (isAllowed) return () => dismissToast(TOAST_ID);
  }, [isAllowed]);
}
