/*
 * Watches the size of a tile and asks the video layer controller for a matching layer, drawing
 * nothing itself. The requested and the current layer are written onto the root as attributes,
 * which the QA hook also refreshes and removes. A new controller, fit option or root starts the
 * effect afresh.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { debounce } from '#shared/timing.ts';
import { usePeerSlotContext } from '../peerSlotContext.ts';
import { useEffectiveVideoFit } from './useEffectiveVideoFit.ts';
import { useVideoLayerQaAttribute, VideoLayerQaAttribute } from './useVideoLayerQaAttribute.ts';

/**
 * Holds requests back while a tile is being resized, so that not every step of it reaches the
 * controller.
 */
const REQUEST_DELAY_MS = 300;

/** Asks for a picture that is as large as the tile, and no larger. */
export const AutomaticQualitySelector = observer(({ root }: { root: HTMLElement }) => {
  const { videoTrack } = usePeerSlotContext();
  const videoFitOption = useEffectiveVideoFit();
  const controller = videoTrack?.videoLayerController;
  useVideoLayerQaAttribute({ root, videoTrack });

  useEffect(() => {
    if (!controller) return;
    const request = debounce((width: number, height: number) => {
      // Sizes can be fractional: 320.4 by 180.6 is asked for as 320 by 181.
      const targetWidth = Math.round(width);
      const targetHeight = Math.round(height);
      const answer = controller.adjustVideoToParams({ targetWidth, targetHeight, videoFitOption });
      root.setAttribute(VideoLayerQaAttribute.Target, String(answer.requestedLayer));
      root.setAttribute(VideoLayerQaAttribute.Current, String(answer.currentLayer));
    }, REQUEST_DELAY_MS);

    request(root.clientWidth, root.clientHeight);
    const observer = new ResizeObserver(([entry]) => {
      if (entry) request(entry.contentRect.width, entry.contentRect.height);
    });
    observer.observe(root);
    // Cancelling matters as much as disconnecting: a delayed request would otherwise still reach
    // the old controller with the old fit.
    return () => {
      observer.disconnect();
      request.cancel();
    };
  }, [controller, videoFitOption, root]);

  return null;
});
