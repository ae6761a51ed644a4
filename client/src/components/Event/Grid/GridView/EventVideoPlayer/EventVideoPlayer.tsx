/*
 * Plays an event's recorded video, in a Kinescope player or in a plain video element. The plain
 * element is shared by watch tracking and by the hooks that renew its address and keep its place.
 * A play event checks the address first and seeks afterwards. A renewed address arrives through
 * the store as a new src, and once its metadata has loaded, place and playback are taken up again.
 * A delayed check puts a large play button over a video that stands still.
 */
import Play from 'lucide-react/icons/play';
import { observer } from 'mobx-react-lite';
import { type ComponentProps, useCallback, useEffect, useRef, useState } from 'react';
import { useMatch } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { isMediaUrlExpired } from '#modules/Event/mediaUrlExpiry.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppRoute } from '#shared/routes.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { useTimeout } from '#ui-kit/hooks/useTimer.ts';
import { KinescopePlayer } from '../../../../KinescopePlayer/KinescopePlayer.tsx';
import styles from './EventVideoPlayer.module.css';
import { useFilmPlace } from './useFilmPlace.ts';
import { useMediaUrlRefresh } from './useMediaUrlRefresh.ts';
import { useRecordWatchTracking } from './useRecordWatchTracking.ts';

/**
 * GridView looks the element up by this id for picture-in-picture, so the two must stay in step.
 */
export const VIDEO_PLAYER_ID = 'video-player';

/** The recorded session, which everybody watches at the same place. */
export const EventVideoPlayer = observer((props: ComponentProps<'video'>) => {
  const { isKinescopeVideo, mediaUrl } = useStores().eventStore;
  const isRecordPage = Boolean(useMatch(AppRoute.RoomRecordPLay));
  // Called ahead of the branch because hooks must run in the same order at each render.
  const { setVideoElement } = useRecordWatchTracking();
  if (!isKinescopeVideo) return <OwnPlayer {...props} setVideoElement={setVideoElement} />;
  const place = isRecordPage ? 'room-record-play-page' : 'autowebinar';
  return <KinescopePlayer autoPlay iframeOnly={false} url={mediaUrl} controls={isRecordPage} place={place} />;
});

const PROMPT_DELAY_MS = 2000;

interface OwnPlayerProps extends ComponentProps<'video'> {
  setVideoElement(element: HTMLVideoElement | null): void;
}

const OwnPlayer = observer(({ setVideoElement, ...props }: OwnPlayerProps) => {
  const { t } = useTranslation();
  const { eventStore, participantStore } = useStores();
  const { autowebinar, isJoinByAlias, isWebinar, joinResult, mediaUrl } = eventStore;
  // Decides more than the browser's buttons: handlePlay lets those with controls keep their own
  // place and moves the others at each play.
  const hasControls = !isWebinar || participantStore.canModerateSpace;

  const video = useRef<HTMLVideoElement>(null);
  // Kept stable on purpose: React calls a new ref callback with null and then with the element,
  // which would detach and attach the tracker at each render.
  const takeElement = useCallback(
    (element: HTMLVideoElement | null) => {
      video.current = element;
      setVideoElement(element);
    },
    [setVideoElement],
  );
  const filmPlace = useFilmPlace();
  const { refreshPlayerMediaUrl, followTime, restore, handleError } = useMediaUrlRefresh(video, filmPlace);

  const [isPromptShown, setPromptShown] = useState(false);
  // Reads the element when the timer fires, not when it was started, so a pause that has ended by
  // then shows nothing. For a video paused at 40 s with its data loaded, the button appears only
  // if the viewer has no controls.
  const showPrompt = useCallback(() => {
    if (!video.current) return;
    const { ended, error, paused, played, readyState } = video.current;
    // Browsers that play nothing by themselves wait for a click, and so does a video that could not be loaded.
    const isUntouched = played.length === 0 || readyState === HTMLMediaElement.HAVE_NOTHING;
    // Calls, headsets and media keys stop the video of those too who have no controls to start it again.
    const isStopped = !hasControls && !ended && !error;
    setPromptShown(paused && (isUntouched || isStopped));
  }, [hasControls]);
  const [startPromptTimer] = useTimeout(showPrompt, PROMPT_DELAY_MS);
  useEffect(() => startPromptTimer(), [startPromptTimer]);
  const watchForStop = () => {
    if (!hasControls) startPromptTimer();
  };

  const isFirstPlay = useRef(true);
  // Breaks a loop: after a failed renewal the play() below fires another play event, which would
  // pause and ask again. The flag lets that one event through and is then cleared, so a later play
  // may try once more.
  const isRenewalTried = useRef(false);
  const handlePlay = async () => {
    const element = video.current!;
    setPromptShown(false);
    // From here on the person decides; a new address must not start a paused video.
    element.autoplay = false;
    if (isMediaUrlExpired(mediaUrl) && !isRenewalTried.current) {
      element.pause();
      // The element is paused by now and would be remembered as one not to resume, hence the
      // explicit true. On success restore() starts it again, which brings control back to this
      // handler with the new address.
      if (await refreshPlayerMediaUrl(true)) return;
      isRenewalTried.current = true;
      void element.play().catch(() => undefined);
      return;
    }
    isRenewalTried.current = false;
    // A published record begins when its viewer does.
    if (isJoinByAlias && !isWebinar) return;
    // Without controls each play seeks, so whoever was stopped rejoins the others. With a start at
    // 10:00:00, playing at 10:01:30 seeks to 90 s, and resuming at 10:02:00 seeks to 120 s. A
    // start still ahead gives 0.
    if (!isFirstPlay.current && hasControls) return;
    isFirstPlay.current = false;
    // Passed as a function because on iOS the seek may wait for canplay; the place is then worked
    // out anew and includes the time spent loading.
    filmPlace.playFrom(element, () =>
      joinResult ? Math.max(0, eventStore.now() - Date.parse(joinResult.startDate)) / 1000 : 0,
    );
  };

  const handleTimeUpdate = (element: HTMLVideoElement) => {
    // While it takes a new address the element stands at zero, which nothing must follow.
    if (element.readyState === HTMLMediaElement.HAVE_NOTHING) return;
    const place = filmPlace.placeOf(element);
    followTime(place);
    // The store takes whole milliseconds while the element counts in seconds: 12.5 becomes 12500.
    autowebinar.setPlayerTime(Math.floor(place * 1000));
  };

  const playByHand = async (element: HTMLVideoElement) => {
    setPromptShown(false);
    // Covers a play() that is refused without a media error: the rejection is swallowed below, and
    // this check brings the button back.
    startPromptTimer();
    // One that could not be loaded is tried again.
    if (element.error) element.load();
    await element.play().catch(() => undefined);
    if (!element.error) return;
    // A failed load leaves the element counted as playing although nothing moves, so it is paused
    // before the button returns.
    element.pause();
    setPromptShown(true);
  };

  return (
    <>
      {/* oxlint-disable-next-line jsx-a11y/media-has-caption -- recordings have none */}
      <video
        {...props}
        id={VIDEO_PLAYER_ID}
        ref={takeElement}
        src={mediaUrl}
        className={styles.video}
        autoPlay
        playsInline
        disableRemotePlayback
        controls={hasControls}
        controlsList="nodownload"
        onContextMenu={(event) => event.preventDefault()}
        onPlay={() => void handlePlay()}
        onPause={watchForStop}
        onTimeUpdate={({ currentTarget }) => handleTimeUpdate(currentTarget)}
        onLoadedMetadata={({ currentTarget }) => {
          // On a first load nothing has been kept and this does nothing; after a renewal or a lost
          // line it seeks and, if wanted, plays.
          restore(currentTarget);
          // A phone may refuse to go on without a touch.
          watchForStop();
        }}
        onCanPlay={({ currentTarget }) => filmPlace.handleCanPlay(currentTarget)}
        onError={() => void handleError()}
      />
      {!hasControls && <div className={styles.cover} />}
      {isPromptShown && (
        <button
          type="button"
          className={`${styles.cover} ${styles.prompt}`}
          aria-label={t('event.play')}
          onClick={() => void playByHand(video.current!)}
        >
          <span className={styles.play}>
            <Icon of={Play} size={40} />
          </span>
        </button>
      )}
    </>
  );
});
