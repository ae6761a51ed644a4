import { type ComponentPropsWithoutRef, useEffect, useEffectEvent } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { addressForLog } from '#shared/logRules.ts';
import { parseUrl } from '#shared/urlQueryService.ts';
import { logger } from '#modules/Telemetry/logger.ts';

interface KinescopePlayerProps extends ComponentPropsWithoutRef<'iframe'> {
  /** Where the platform offers the video for frames. */
  url: string;
  autoPlay?: boolean;
  /** Leaves the frame to itself; else the page steers the player in it, and there can be only one such. */
  iframeOnly?: boolean;
  /** Of a player that the page steers. */
  controls?: boolean;
  /** Names the caller in the log. */
  place?: string;
}

const PLAYER_ID = 'kinescope-player';

/** A video of the Kinescope platform. */
export const KinescopePlayer = ({
  url,
  autoPlay = false,
  iframeOnly = false,
  controls = true,
  place,
  title = 'video',
  style,
  ...frameProps
}: KinescopePlayerProps) => {
  const { eventStore, roomStore } = useStores();
  const { broadcast } = roomStore;

  const init = useEffectEvent(async () => {
    try {
      const ofEvent = { eventId: eventStore.event?.id, eventPreview: eventStore.isPreview };
      await broadcast.initPlayer({ url, autoPlay, controls, playerId: PLAYER_ID, place, ...ofEvent });
    } catch (error) {
      const context = { case: 'kinescope.componentInitFailed', place, url: addressForLog(url), error };
      logger.error('Kinescope: player init error', context);
    }
  });
  useEffect(() => {
    if (iframeOnly) return;
    void init();
    return () => broadcast.destroyPlayer('component.unmount');
  }, [iframeOnly, broadcast]);

  return (
    <div style={{ display: 'flex', width: '100%', height: '100%' }}>
      {/* oxlint-disable-next-line react/iframe-missing-sandbox -- the platform of the settings, whose kit works in the frame */}
      <iframe
        id={PLAYER_ID}
        title={title}
        src={iframeOnly ? withAutoPlay(url, autoPlay) : url}
        allow="autoplay; fullscreen; picture-in-picture; encrypted-media; gyroscope; accelerometer; clipboard-write; screen-wake-lock;"
        allowFullScreen
        {...frameProps}
        style={{ flexGrow: 1, width: '100%', aspectRatio: '16 / 9', border: 'none', ...style }}
      />
    </div>
  );
};

function withAutoPlay(address: string, autoPlay: boolean) {
  const url = parseUrl(address);
  url?.searchParams.set('autoplay', autoPlay ? '1' : '0');
  return url?.href ?? address;
}
