import { type RefObject, useCallback, useEffect, useEffectEvent, useRef } from 'react';
import {
  getMediaUrlRefreshDelay,
  isMediaUrlExpired,
  MEDIA_URL_REFRESH_LEAD_MS,
} from '#modules/Event/mediaUrlExpiry.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { useTimeout } from '#ui-kit/hooks/useTimer.ts';
import type { useFilmPlace } from './useFilmPlace.ts';

const MEDIA_URL_REFRESH_MIN_INTERVAL_MS = 5000;
const RELOAD_INTERVAL_MS = 5000;
/** A longer timer would fire at once. */
const LONGEST_TIMER_MS = 2 ** 31 - 1;

/**
 * Renews the signed address of the video before it ends, loads the video again after the line was lost, and goes on where
 * the viewer was once it has loaded. For components that observe.
 */
export function useMediaUrlRefresh(
  video: RefObject<HTMLVideoElement | null>,
  { placeOf, playFrom }: ReturnType<typeof useFilmPlace>,
) {
  const { eventStore } = useStores();
  const { mediaUrl } = eventStore;
  const isRunning = useRef(false);
  const startedAt = useRef(0);
  const pendingRestore = useRef<{ time: number; shouldPlay: boolean } | null>(null);

  /** Whether there is a new address. The element gets it with the next drawing. */
  const refreshPlayerMediaUrl = useCallback(
    async (shouldPlay?: boolean): Promise<boolean> => {
      const element = video.current;
      const now = Date.now();
      if (!element || isRunning.current || now - startedAt.current < MEDIA_URL_REFRESH_MIN_INTERVAL_MS) return false;
      isRunning.current = true;
      startedAt.current = now;
      // Kept before the store changes: from then on the element starts anew.
      const place = { time: placeOf(element) || 0, shouldPlay: shouldPlay ?? (!element.paused && !element.ended) };
      // Where the line was lost the element may stand at zero by now.
      pendingRestore.current ??= place;
      let isRenewed = false;
      try {
        isRenewed = await eventStore.refreshMediaUrl();
      } catch (error) {
        logger.error('Event: failed to refresh expired media url', { error });
      } finally {
        isRunning.current = false;
        if (!isRenewed && pendingRestore.current === place) pendingRestore.current = null;
      }
      return isRenewed;
    },
    [eventStore, placeOf, video],
  );

  const refreshSoon = useEffectEvent(() => void refreshPlayerMediaUrl());
  useEffect(() => {
    if (!mediaUrl) return;
    const delay = getMediaUrlRefreshDelay(mediaUrl);
    if (delay !== null) {
      const timer = setTimeout(() => refreshSoon(), Math.min(delay, LONGEST_TIMER_MS));
      return () => clearTimeout(timer);
    }
    if (isMediaUrlExpired(mediaUrl, Date.now(), MEDIA_URL_REFRESH_LEAD_MS)) refreshSoon();
  }, [mediaUrl]);

  /** The video plays on until the new address is there. */
  const followTime = (time: number) => {
    if (isRunning.current && pendingRestore.current) pendingRestore.current.time = time;
  };

  /** For an element whose media has just loaded. */
  const restore = (element: HTMLVideoElement) => {
    const pending = pendingRestore.current;
    pendingRestore.current = null;
    if (!pending) return;
    try {
      if (pending.time > 0 && pending.time < element.duration) {
        if (pending.shouldPlay) playFrom(element, () => pending.time);
        else element.currentTime = pending.time;
      }
    } catch (error) {
      logger.error('Event: failed to restore time after media url refresh', { error });
    }
    if (!pending.shouldPlay) return;
    element.play().catch((error: unknown) => {
      logger.error('Event: failed to resume after media url refresh', { error });
    });
  };

  const reload = useCallback(() => {
    const element = video.current;
    if (!element?.error || !pendingRestore.current) return;
    // Somebody may have pressed "play" meanwhile.
    pendingRestore.current.shouldPlay ||= !element.paused;
    element.load();
  }, [video]);
  const [startReloadTimer] = useTimeout(reload, RELOAD_INTERVAL_MS);

  const handleError = async () => {
    const element = video.current!;
    const { error, paused } = element;
    // The browser has given up, and does not look whether the line is back.
    if (error?.code === MediaError.MEDIA_ERR_NETWORK) {
      // Whoever has just pressed "play" waits for a new address.
      const isPlayWanted = !paused || Boolean(pendingRestore.current?.shouldPlay);
      pendingRestore.current = { time: placeOf(element), shouldPlay: isPlayWanted };
    }
    if (isMediaUrlExpired(mediaUrl) && (await refreshPlayerMediaUrl(true))) return;
    if (pendingRestore.current) startReloadTimer();
  };

  return { refreshPlayerMediaUrl, followTime, restore, handleError };
}
