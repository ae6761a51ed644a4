/*
 * Gathers what the debug panel of a tile needs and polls it into a snapshot while the overlay is
 * enabled. The first hook joins the stores with the tile's slot; the second takes that context,
 * finds the label and the scores calculator at each poll, and builds an outbound or an inbound
 * snapshot from them.
 */
import { useRef, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { TrackLabel } from '#shared/media.ts';
import { usePeerSlotContext } from '../../Room/Grid/Slots/PeerSlot/peerSlotContext.ts';
import { useStatsPolling } from '../useStatsPolling.ts';
import {
  buildInboundSnapshot,
  buildOutboundSnapshot,
  type LocalTrackPair,
  type PeerDebugSnapshot,
} from './snapshots.ts';

/** What the panel of a tile needs of the stores and of the tile. */
export function usePeerDebugOverlayContext() {
  const { participantStore, roomStore, uiStore } = useStores();
  const { peer, videoTrack, audioTrack } = usePeerSlotContext();
  return {
    isPeerDebugOverlayEnabled: uiStore.isConnectionStatsOverlayVisible,
    isLocalPeer: peer.isMe,
    peer,
    videoTrack,
    audioTrack,
    // A function rather than a value, so each poll sees the call of that moment, or undefined when
    // there is none.
    getScoresCalculator: () => roomStore.roomCall?.qos.scoresCalculator,
    getLocalConnectionScores: () => participantStore.connectionScores,
    getLocalTrackPair(label?: TrackLabel): LocalTrackPair {
      const { screenTrackSharing, pdfTrackSharing, cameraTrack, microphoneTrack } = participantStore;
      const isScreen = label === TrackLabel.ScreenVideo || label === TrackLabel.ScreenAudio;
      if (isScreen) return { video: screenTrackSharing.videoTrack, audio: screenTrackSharing.audioTrack };
      const isPdf = label === TrackLabel.CustomVideo || label === TrackLabel.CustomAudio;
      if (isPdf) return { video: pdfTrackSharing.videoTrack, audio: pdfTrackSharing.audioTrack };
      // An undefined label ends here too, so a local tile that never had one shows the camera and
      // the microphone.
      return { video: cameraTrack, audio: microphoneTrack };
    },
  };
}

export type PeerDebugOverlayContext = ReturnType<typeof usePeerDebugOverlayContext>;

export function usePeerDebugSnapshot(context: PeerDebugOverlayContext, isRemote: boolean) {
  const { isPeerDebugOverlayEnabled, peer, videoTrack, audioTrack } = context;
  const [snapshot, setSnapshot] = useState<PeerDebugSnapshot>();
  // A tile whose tracks are gone for a moment is still the same tile.
  const lastLabel = useRef<TrackLabel>(undefined);

  useStatsPolling(() => {
    const calculator = context.getScoresCalculator();
    // Without a calculator the poll changes nothing, and the snapshot before it stays.
    if (!calculator) return;
    // If a screen tile loses both tracks, the remembered ScreenVideo still selects the screen pair
    // below instead of the camera.
    const label = videoTrack?.label ?? audioTrack?.label ?? lastLabel.current;
    lastLabel.current = label;
    const common = { peer, label, calculator };
    if (!isRemote) {
      const stored = context.getLocalConnectionScores();
      setSnapshot(buildOutboundSnapshot(common, context.getLocalTrackPair(label), stored));
    } else if (videoTrack || audioTrack) setSnapshot(buildInboundSnapshot(common, { videoTrack, audioTrack }));
    else setSnapshot(undefined);
  }, isPeerDebugOverlayEnabled);

  // Polling stops when the overlay is disabled, but the state keeps its last figures, so they are
  // withheld here.
  return isPeerDebugOverlayEnabled ? snapshot : undefined;
}
