/*
 * Lets a person try screen capture and see the picture or the error. A click asks the browser for
 * a stream with constraints taken from the address; the stream goes into state, and an effect
 * connects it to the video element. That effect's cleanup is the one place where tracks are
 * stopped, whether the stream ended, was replaced or the page was left. Each step is logged with
 * the details needed to tell a refusal from a missing track.
 */
import { useEffect, useRef, useState } from 'react';
import { getClientUniqueId } from '#shared/identifiers.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { PageLayout } from '../../PageLayout/PageLayout.tsx';
import { PageTitle } from '../../PageLayout/PageTitle/PageTitle.tsx';
import styles from './ScreenSharingTest.module.css';

/**
 * Taken once when the module loads, so the identifier on the page doesn't change between renders.
 */
const supportId = getClientUniqueId();

/**
 * Shows people, and the support staff who sent them here, whether this computer lets the client capture its screen. The
 * staff speak Russian, and so does this page.
 */
export default function ScreenSharingTest() {
  const [stream, setStream] = useState<MediaStream | null>(null);
  const [isStarting, setStarting] = useState(false);
  const [lastError, setLastError] = useState<Error | null>(null);
  const video = useRef<HTMLVideoElement>(null);

  useEffect(() => {
    logger.info('Navigate to screen sharing test page', { constraints: getConstraints() });
  }, []);
  // The video element is rendered even without a stream, only inside a hidden figure, so its ref
  // is already set when this runs.
  useEffect(() => (stream ? showUntilItEnds(stream, video.current, () => setStream(null)) : undefined), [stream]);

  const start = async () => {
    const constraints = getConstraints();
    logger.info('Click Start Screen Share Test button', { constraints });
    setStarting(true);
    // Clearing the state lets the effect's cleanup stop the earlier capture. A restart that the
    // person cancels therefore ends without a picture.
    setStream(null);
    setLastError(null);
    try {
      const captured = await navigator.mediaDevices.getDisplayMedia(constraints);
      const [videoTracks, audioTracks] = [captured.getVideoTracks().length, captured.getAudioTracks().length];
      logger.info('Received display media stream', { videoTracks, audioTracks });
      setStream(captured);
    } catch (error) {
      logger.error('ScreenSharing: Failed to start screen sharing test', { error, constraints });
      // Anything can be thrown, while the page reads name and message, so other values are wrapped
      // in an Error.
      setLastError(error instanceof Error ? error : new Error(String(error)));
    } finally {
      setStarting(false);
    }
  };

  return (
    <PageLayout>
      <PageTitle title="Screen Sharing Test" />
      <div className={styles.page}>
        <FigmaTypography size="h1" center>
          Проверка демонстрации экрана
        </FigmaTypography>
        <FigmaTypography center>
          Идентификатор для службы поддержки:{'\u00A0'}
          <b className={styles.supportId}>{supportId}</b>
        </FigmaTypography>
        {lastError && (
          <div role="alert" className={styles.failure}>
            <FigmaTypography size="main-text-bold">Последняя полученная ошибка:</FigmaTypography>
            <FigmaTypography className={styles.error}>{lastError.message}</FigmaTypography>
            {isCancelled(lastError) && (
              <FigmaTypography className={styles.hint}>
                Возможно, была нажата кнопка &quot;Отмена&quot;/&quot;Cancel&quot; при выборе источника демонстрации
                (вкладка/окно/экран браузера)
              </FigmaTypography>
            )}
          </div>
        )}
        <IconButton
          id="start-sharing-test"
          variant="primary"
          size="large"
          disabled={isStarting}
          text={stream ? 'Перезапустить демонстрацию экрана' : 'Включить демонстрацию экрана'}
          onClick={() => void start()}
        />
        <figure className={styles.picture} hidden={!stream}>
          {/* oxlint-disable-next-line jsx-a11y/media-has-caption -- it shows the person's own screen */}
          <video ref={video} autoPlay playsInline controls />
          <figcaption>
            {stream?.getAudioTracks().length ? '(демонстрация с аудио)' : '(демонстрация без аудио)'}
          </figcaption>
        </figure>
      </div>
    </PageLayout>
  );
}

/** The address can leave out one or both, to find out which of them this computer refuses. */
function getConstraints(): DisplayMediaStreamOptions {
  const { search } = location;
  // Spreading false adds nothing. With noAudioConstraints in the address only the video limits
  // remain, and with both words the object is empty.
  return {
    ...(!search.includes('noAudioConstraints') && { audio: true }),
    ...(!search.includes('noVideoConstraints') && {
      video: { width: { max: 1920 }, height: { max: 1080 }, frameRate: { ideal: 24 } },
    }),
  };
}

/**
 * NotAllowedError covers other refusals as well, so the message has to match too, apart from its
 * case. With any other wording the error is shown without the hint.
 */
const isCancelled = ({ name, message }: Error) =>
  name === 'NotAllowedError' && message.toLowerCase() === 'permission denied';

/** Answers how to stop it before it ends by itself. */
function showUntilItEnds(stream: MediaStream, video: HTMLVideoElement | null, onEnd: () => void) {
  if (video) video.srcObject = stream;
  else logger.warn('Has display media stream but do not have video element on the page');

  // Only the first track of each kind is watched. The audio one is undefined when the capture has
  // no sound, hence the optional call below.
  const ends = [
    [stream.getVideoTracks()[0], 'Video track media stream ended'],
    [stream.getAudioTracks()[0], 'Audio track media stream ended'],
  ] as const;
  for (const [track, message] of ends) {
    const onTrackEnd = () => {
      logger.info(message, { streamId: stream.id });
      onEnd();
    };
    // A track fires this event when its source ends, not when stop() is called, so the cleanup
    // below doesn't lead back into onEnd.
    track?.addEventListener('ended', onTrackEnd, { once: true });
  }
  return () => {
    if (video) video.srcObject = null;
    // When one track has ended by itself, this also stops the other, which might still be
    // capturing.
    for (const track of stream.getTracks()) track.stop();
  };
}
