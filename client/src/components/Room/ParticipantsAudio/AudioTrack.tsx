import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { audioElementPool } from '#modules/MediaElements/AudioElementPool.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isSafari } from '#shared/clientInfo.ts';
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
  const { deviceStore } = useStores().participantStore;
  const { usedAudioOutputDeviceId = '' } = deviceStore;
  const container = useRef<HTMLDivElement>(null);

  useEffect(() => {
    let element: HTMLAudioElement | null = audioElementPool.acquireMedia(track.id, track);
    if (includeExtraMeta) describe(element, peer, isSharedAudio);
    container.current?.append(element);

    const logFailure = (error: unknown) => {
      // The element may be somebody else's by now.
      if (element) logger.debug('Track play error', { ...trackFields(peer, track), error });
    };
    // Where the browser keeps the page from choosing a speaker, the voice is heard all the same.
    const takeSpeaker = async () => {
      if (!isMobileDevice && !isSafari()) await element?.setSinkId?.(usedAudioOutputDeviceId).catch(logFailure);
    };
    const play = async () => {
      try {
        await element?.play();
      } catch (error) {
        if (element && (error as Error).name === 'NotAllowedError') onPlaybackBlocked(track.id, play);
        else logFailure(error);
        return;
      }
      await takeSpeaker();
    };
    void play();
    // What was allowed "this time" only has to be allowed anew.
    const stopFollowing = reaction(() => deviceStore.availableAudioOutputDevicesLocal, takeSpeaker);

    // A telephone call stops the voices, and nobody but the page starts them again. One that comes as a strip, or an
    // alarm, hides no page, nor does what stops them on a Mac: there the next press does it.
    const playAgain = () => {
      if (document.visibilityState === 'visible' && element?.paused) void play();
    };
    const interruptions = ['visibilitychange', 'touchend', 'click'];
    for (const type of interruptions) document.addEventListener(type, playAgain);
    return () => {
      stopFollowing();
      for (const type of interruptions) document.removeEventListener(type, playAgain);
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
