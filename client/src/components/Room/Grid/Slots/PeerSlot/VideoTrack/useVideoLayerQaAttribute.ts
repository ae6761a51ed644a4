/*
 * Mirrors the current video layer into an attribute of the tile by polling the controller, since
 * the layer can change without a new request.
 */
import { useEffect } from 'react';
import type { MediaTrack } from '#modules/Peers/MediaTrack.ts';

/** What tests read on the tile: the layer asked for last and the one that arrives. */
export const VideoLayerQaAttribute = {
  Target: 'data-qa-video-layer-target',
  Current: 'data-qa-video-layer-current',
} as const;

const POLL_MS = 300;

export function useVideoLayerQaAttribute({ root, videoTrack }: { root: HTMLElement; videoTrack: MediaTrack | null }) {
  const controller = videoTrack?.videoLayerController;
  useEffect(() => {
    if (!controller) return;
    const write = () => {
      const layer = String(controller.getCurrentLayer());
      // Writes changes only, so the page isn't mutated at every poll.
      if (root.getAttribute(VideoLayerQaAttribute.Current) !== layer) {
        root.setAttribute(VideoLayerQaAttribute.Current, layer);
      }
    };
    write();
    const timer = setInterval(write, POLL_MS);
    // Removes both attributes, including the target that is written elsewhere, so that no value of
    // an old track is left behind.
    return () => {
      clearInterval(timer);
      for (const name of Object.values(VideoLayerQaAttribute)) root.removeAttribute(name);
    };
  }, [root, controller]);
}
