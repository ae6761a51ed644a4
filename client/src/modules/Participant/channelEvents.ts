/*
 * Connects the events of the media client to the stores of the page. Most handlers pass an event
 * straight on to the room, the screen or the event bus; a failed transport and a track closed by
 * force need decisions and have functions of their own. Bursts of state syncs and device lists are
 * drawn together before anything is done. The path back into a call runs through here: a rejoin
 * leads to a new sync, which loads the peers and then has the participant store start the devices.
 */
import {
  NetworkQualityGrade,
  type MediaClientEvents,
  type NetworkQualityReport,
  type TrackLabel,
  type TransportTimeoutReason,
} from '#media-client/types.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { WebinarRole } from '#shared/roles.ts';
import { CallEvent, NoticeKind } from '#shared/busEvents.ts';
import { TrackStateReason } from '#shared/media.ts';
import { RoomLeavingState } from '#shared/rooms.ts';
import { debounce, gather } from '#shared/timing.ts';
import { NoticeLevel } from '#shared/ui.ts';
import { logger } from '../Telemetry/logger.ts';
import { rum, RumMeasurementId } from '../Telemetry/rum.ts';
import type { ParticipantStore } from './ParticipantStore.ts';

/**
 * Ties each event name to its own payload, so a handler with the wrong parameter fails the type
 * check here, before the loop below casts the types away.
 */
type Handlers = { [Name in keyof MediaClientEvents]?: (payload: MediaClientEvents[Name]) => void };

/** Hears what the media client reports, for the life of the page, and passes it to whoever it concerns now. */
export function listenChannelEvents(participant: ParticipantStore) {
  // These are read at once, so the participant store must have set its client and device store
  // before it calls this function.
  const { client, deviceStore, rootStore } = participant;
  // The room and the screen have their stores only once the page is built.
  const room = () => rootStore.roomStore;
  const ui = () => rootStore.uiStore;
  const setIsConnectionLost = (isLost: boolean) => room().setIsConnectionLost(isLost);

  const handlers: Handlers = {
    'peer-joined': (peer) => {
      // Only hosts are added on this event; a peer in another role changes nothing here.
      if (peer.role === WebinarRole.Host) room().roomCall?.peers.addPeer(peer);
    },
    'peer-left': (peerId) => {
      if (typeof peerId !== 'string' || !peerId) {
        logger.error('RoomCall: Peer left error, invalid peerId');
        return;
      }
      // Removed first, so whoever hears the notice no longer finds the peer in the call.
      room().roomCall?.peers.deletePeer(peerId);
      eventBus.post(NoticeKind.PeerLeft, { peerId });
    },
    'active-speaker-changed': ({ peer }) => eventBus.post(CallEvent.ActiveSpeakerChanged, { peer }),
    'channel-event': () => room().roomEventBroker.handleSDKClientEvent(),
    'channel-state-synced': gather(() => {
      // The call was left meanwhile.
      if (!client.id) return;
      const { roomCall, peersMedia } = room();
      roomCall?.peers.loadPeers();
      peersMedia.audioPlayback.subscribePublishers();
      room().setIsPeersLoaded(true);
      peersMedia.videoPlayback.subscribePage();
      // Debounced by 100 ms, and cancelled when the devices are reset, so a call that ends right
      // after the sync starts no camera or microphone.
      participant.applyMediaDevicesState();
      // A connection that comes back syncs the state too.
      if (rum.isActive(RumMeasurementId.RoomLoad)) rum.stopMeasurement(RumMeasurementId.RoomLoad);
    }, 200),

    'connection-lost': () => setIsConnectionLost(true),
    'connection-restored': () => {
      logger.info('Room: Connection restored event');
      setIsConnectionLost(false);
      // Whatever handleTransportTimeout blamed for the failure no longer holds once the connection
      // is back.
      ui().setIsAntivirusBlocksConnectionWarningOpen(false);
      ui().setIsFirewallBlocksConnectionWarningOpen(false);
    },
    'channel-rejoin-required': () => void participant.handleRejoinRequired('channel-rejoin-required'),
    'transport-connection-timeout': ({ reason }) => handleTransportTimeout(participant, reason),
    'network-quality-updated': (report) => {
      const { networkQualityStore, metrics } = rootStore;
      // Read before setOwn replaces the old report. Afterwards the new report would be compared
      // with itself, and no change would be seen.
      const wasBad = isUplinkBad(networkQualityStore.own);
      networkQualityStore.setOwn(report);
      const { roomAlias } = room();
      // Counts the step from not bad to bad, not each bad report: bad, bad, good, bad gives two.
      // Before the first report nothing counts as bad, so a bad first one is tracked.
      if (!wasBad && isUplinkBad(report) && roomAlias) metrics.marketing.trackRoomUnstableConnection(roomAlias);
    },

    'forced-disconnect': () => ui().leaveRoomByKickingAll(RoomLeavingState.LeftDueCallKickedOut),
    'channel-activity-confirmation-required': ({ time }) => ui().setTimeoutForParticipantInRoomDialog(time / 1000 - 1),
    'channel-activity-confirmation-acquired': () => ui().setTimeoutForParticipantInRoomDialog(0),
    'channel-activity-confirmation-expired': () => void ui().leaveRoom(RoomLeavingState.LeftDueCallActivityTimeout),

    'devices-list-updated': debounce((devices) => {
      logger.info('Device list updated', { devices });
      void deviceStore.handleDeviceListUpdated(devices);
    }, 500),
    'track-force-closed': ({ label }) => handleTrackForceClosed(participant, label),
    'track-failed': ({ label }) => logger.warn('Track failed', { label }),
    'reject-unauthorized': () => ui().setCommonToast('errors.authenticationError.text'),
  };
  // Object.entries loses the link between a name and its payload, hence the casts.
  for (const [name, handle] of Object.entries(handlers)) {
    client.observer.on(name as keyof MediaClientEvents, handle as (payload: unknown) => void);
  }
}

/** Tries the other way first, through a relay or without one; when that fails too, something blocks the connection. */
function handleTransportTimeout(participant: ParticipantStore, reason: TransportTimeoutReason) {
  const { client, rootStore } = participant;
  const hasRelay = client.getPreferRelay();
  const isRelayAtFault = { ice: true, dtls: false }[reason];
  // A reason other than these two has no entry and is ignored.
  if (isRelayAtFault === undefined) return;

  if (hasRelay === isRelayAtFault) {
    // Set before the rejoin, so that the new attempt goes the other way. For example, ice with a
    // relay turns the relay off and rejoins; if ice fails again, the values differ and the
    // antivirus warning opens.
    client.setPreferRelay(!hasRelay);
    void participant.handleRejoinRequired(`transport-connection-timeout: ${reason}`);
  } else if (reason === 'ice') rootStore.uiStore.setIsAntivirusBlocksConnectionWarningOpen(true);
  else rootStore.uiStore.setIsFirewallBlocksConnectionWarningOpen(true);
}

/**
 * A label without an entry here is closed without a message.
 */
const closedByAdministrator: Partial<Record<TrackLabel, string>> = {
  camera: 'warnings.adminTurnedOffCamera',
  microphone: 'warnings.adminTurnedOffMicrophone',
  'screen-video': 'warnings.adminTurnedOffScreenSharing',
  'custom-video': 'warnings.adminTurnedOffPdfDemonstration',
};

function handleTrackForceClosed(participant: ParticipantStore, label: TrackLabel) {
  // The flags below must be taken before the state changes. Once setIsVideoDisabled(true) has run,
  // the camera would look as if it had been off already, and nobody would be told.
  const { deviceStore, rootStore } = participant;
  // Who turns off all devices also reaches those that are off. Whoever is just turning theirs on or off is told.
  const isNoNews: Partial<Record<TrackLabel, boolean>> = {
    camera: participant.isVideoDisabled && !participant.isEnableVideoLock,
    microphone: (participant.isAudioDisabled && !participant.isEnableAudioLock) || deviceStore.isSwitchingAudioDevice,
  };
  if (label === 'camera') {
    participant.setIsVideoDisabled(true);
    participant.setCameraTrack(undefined);
    // Without this, the next sync after a rejoin would turn the camera on again against the
    // moderator's will.
    deviceStore.setShouldEnableCameraAfterJoin(false);
    rootStore.metrics.trackCameraInUse(false);
  }
  if (label === 'microphone') {
    // The state is brought in line even when there is no news to tell; only the message depends on
    // that.
    participant.setIsAudioDisabled(true, TrackStateReason.TrackForceClosed);
    participant.setMicrophoneTrack(undefined);
    deviceStore.setShouldEnableMicrophoneAfterJoin(false);
    rootStore.metrics.trackMicrophoneInUse(false);
  }
  const message = closedByAdministrator[label];
  // Leaving here also skips noteTurnedOff, so a device that was off already, or a microphone being
  // switched, does not make the next press look late. Screen and PDF have no flag and are always
  // reported.
  if (!message || isNoNews[label]) return;
  participant.noteTurnedOff(label);
  rootStore.uiStore.setCommonToast({ message, type: NoticeLevel.Warn });
}

function isUplinkBad(report: NetworkQualityReport | null | undefined): boolean {
  // Without a report the result is false.
  return report?.uplink.level === NetworkQualityGrade.Bad;
}
