import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { audioElementPool } from '#modules/MediaElements/AudioElementPool.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { logger } from '#modules/Telemetry/logger.ts';

export interface AudioTrackProps {
  track: MediaStreamTrack;
  peer: Peer;
  isSharedAudio: boolean;
  /** The recorder in the cloud tells the voices apart by it. */
  includeExtraMeta: boolean;
  /** The browser wants a click first; the operation tries again. */
  onPlaybackBlocked: (trackId: string, play: () => Promise<void>) => void;
}

/** Plays one track on the chosen speaker. */
export const AudioTrack = observer(function AudioTrack(props: AudioTrackProps) {
  const { track, peer, isSharedAudio, includeExtraMeta, onPlaybackBlocked } = props;
  const { usedAudioOutputDeviceId = '' } = useStores().participantStore.deviceStore;
  const container = useRef<HTMLDivElement>(null);

  useEffect(() => {
    let element: HTMLAudioElement | null = audioElementPool.acquireMedia(track.id, track);
    if (includeExtraMeta) describe(element, peer, isSharedAudio);
    container.current?.append(element);

    const play = async () => {
      if (!element) return;
      try {
        await element.play();
        if (!isMobileDevice) await element?.setSinkId?.(usedAudioOutputDeviceId);
      } catch (error) {
        // The element may be somebody else's by now.
        if (!element) return;
        if ((error as Error).name === 'NotAllowedError') onPlaybackBlocked(track.id, play);
        else logger.debug('Track play error', { ...trackFields(peer, track), error });
      }
    };
    void play();
    return () => {
      element = null;
      audioElementPool.releaseMedia(track.id);
    };
    // oxlint-disable-next-line react/exhaustive-deps -- the rest describes the track and changes with it
  }, [track, usedAudioOutputDeviceId]);

  return <div ref={container} />;
});

function describe(element: HTMLAudioElement, { name, peerId, appData }: Peer, isSharedAudio: boolean) {
  element.dataset.participantName = String(name);
  element.dataset.participantId = peerId;
  element.dataset.clientUniqueId = String(appData.clientUniqueId);
  element.dataset.isSharedAudio = String(isSharedAudio);
}

const trackFields = (peer: Peer, track: MediaStreamTrack) => ({
  trackParticipantId: peer.peerId,
  trackParticipantName: peer.name,
  trackId: track.id,
});
