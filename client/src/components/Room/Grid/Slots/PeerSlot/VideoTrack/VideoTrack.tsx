/*
 * Shows a participant's video in a tile, with an avatar in its place when there is no track to
 * show. The video element is not created by React: Picture borrows it from videoElementPool under
 * a key of grid and track, puts it into an empty holder and gives it back on cleanup. One effect
 * binds the element and listens to it; a layout effect styles it from the measured aspect, the fit
 * option and the slot bounds. A loader covers the wait until a frame is there.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentPropsWithoutRef, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { videoElementPool } from '#modules/MediaElements/VideoElementPool.ts';
import type { MediaTrack } from '#modules/Peers/MediaTrack.ts';
import { getVideoTransformCss } from '#shared/page.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Avatar } from '#ui-kit/components/Avatar.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { useGridSlot } from '../../../useGridSlot.ts';
import { useEffectiveVideoFit } from './useEffectiveVideoFit.ts';
import { usePeerSlotVideo, videoElementKey } from './usePeerSlotVideo.ts';
import { getVideoFitStyleForOption } from './videoFit.ts';
import styles from './VideoTrack.module.css';

interface VideoTrackProps extends ComponentPropsWithoutRef<'div'> {
  /** Hears of every element that the picture is bound to. */
  setVideoElement?(element: HTMLVideoElement): void;
}

/** The picture of a tile, or the avatar of who has none. */
export const VideoTrack = observer(({ setVideoElement, className = '', ...rootProps }: VideoTrackProps) => {
  const { videoTrack, isDrone, userName, avatar } = usePeerSlotVideo();
  const { slot } = useGridSlot();
  const root = { ...rootProps, className: `${styles.root} ${className}` };

  // A drone gets text instead of a video element, which tells whether its track is live.
  if (isDrone) {
    const sees = videoTrack?.track.readyState === 'live' ? 'Track' : 'None';
    return <div {...root} data-qa="drone-video-track">{`Drone sees ${sees}`}</div>;
  }
  return (
    <div {...root}>
      {videoTrack ? (
        <Picture
          track={videoTrack}
          transform={slot.isPeerSlot() ? getVideoTransformCss(slot.transformParams) : undefined}
          setVideoElement={setVideoElement}
        />
      ) : (
        <Avatar
          userName={userName}
          imageUrl={avatar}
          isInContainer
          showDefaultImage={!userName}
          className={styles.avatar}
        />
      )}
    </div>
  );
});

interface PictureProps {
  track: MediaTrack;
  transform?: string;
  setVideoElement?(element: HTMLVideoElement): void;
}

const Picture = observer(({ track, transform, setVideoElement }: PictureProps) => {
  const { slot, gridId, gridComposer } = useGridSlot();
  const holder = useRef<HTMLDivElement>(null);
  const [element, setElement] = useState<HTMLVideoElement | null>(null);
  // Stands in until the element reports its real size.
  const [aspect, setAspect] = useState(1);
  const [isLoading, setLoading] = useState(true);
  const key = videoElementKey(gridId, track.track);

  // Lets the binding effect call the latest setVideoElement without depending on it. As a
  // dependency, each new callback would release the element and acquire it again.
  const report = useEffectEvent((bound: HTMLVideoElement) => setVideoElement?.(bound));
  useEffect(() => {
    const video = videoElementPool.acquireMedia(key, track.track);
    if (!video) throw new Error('Failed to acquire video element');
    // Skips a height of zero, which would spoil the division. A video of 1920 by 1080 gives about
    // 1.78.
    const measure = () => video.videoHeight && setAspect(video.videoWidth / video.videoHeight);
    // An element that was used before may still send a sign of its last picture.
    const finishLoading = () => {
      // A sign without a current frame is ignored and the listeners stay, so a later one can still
      // end the loading.
      if (video.readyState < video.HAVE_CURRENT_DATA) return;
      stopWaiting();
      setLoading(false);
      track.setIsShown();
    };
    // The listeners are attached before play is called, so that no early event is missed.
    video.addEventListener('resize', measure);
    // Whichever comes first. A video that must not play sends neither, though its first frame may be there.
    const signsOfLife = ['playing', 'timeupdate'];
    for (const sign of signsOfLife) video.addEventListener(sign, finishLoading);
    const stopWaiting = () => {
      for (const sign of signsOfLife) video.removeEventListener(sign, finishLoading);
    };
    // The grid is part of the key, so the ids differ when one track is shown in two grids.
    video.id = key;
    holder.current!.replaceChildren(video);
    setLoading(true);
    // Kept as state so that the layout effect below runs again for the new element.
    setElement(video);
    report(video);

    if (track.muted) void track.unmute();
    // A rejected play is just logged. The loader then stays until one of the awaited events
    // arrives with a frame.
    video.play().catch((error: unknown) => logger.warn('Track play error', { error, case: 'VideoTrack.play' }));

    // Undoes the binding before the element returns to the pool: its listeners go first, then its
    // place in the page, and it is released under the key it was acquired with.
    return () => {
      video.removeEventListener('resize', measure);
      stopWaiting();
      video.remove();
      videoElementPool.releaseMedia(key);
    };
  }, [key, track]);

  const videoFitOption = useEffectiveVideoFit();
  // The bounds come from the grid composer, so the element in the page needs no measuring.
  const { width, height } = slot.isBigSlot ? gridComposer.bigSlotBounds : gridComposer.smallSlotBounds;
  // Runs before the browser paints, so a new size or aspect isn't seen with the old fit for a
  // moment.
  useLayoutEffect(() => {
    if (!element) return;
    const fit = getVideoFitStyleForOption({ videoFitOption, videoAR: aspect, width, height });
    Object.assign(element.style, fit);
  }, [element, videoFitOption, aspect, width, height]);

  return (
    <>
      {isLoading && (
        <div data-qa="video-loader" className={styles.loader}>
          <Loader size={32} />
        </div>
      )}
      <div ref={holder} className={`${styles.holder} ${isLoading ? styles.loading : ''}`} style={{ transform }} />
    </>
  );
});
