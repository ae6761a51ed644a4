/*
 * Finds lasting differences between the peers and producers that the media client lists and the
 * peers and tracks of the room. An interval calls `checkConsistency`, which turns the present
 * state into findings, judges them against the samples of earlier checks, and then stores the
 * wrong ones as the newest sample. A missing track goes to the fixer first; the other kinds, and a
 * track the fixer has failed on, go to the log and to `qosReporter`. `reported` keeps a key until
 * a check finds the same thing right again.
 */
import { reaction } from 'mobx';
import type { MediaClient, MediaPeer, Producer } from '#media-client/types.ts';
import type { MediaTrack } from '../Peers/MediaTrack.ts';
import type { Peer } from '../Peers/Peer.ts';
import { WebinarRole } from '#shared/roles.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { TrackLabel } from '#shared/media.ts';
import { logger } from '../Telemetry/logger.ts';
import { qosReporter } from '../Telemetry/QosReporter.ts';
import { RoomStateConsistencyFixer } from './RoomStateConsistencyFixer.ts';

interface Params {
  roomStore: RoomStore;
  grid: RoomStore['grid'];
  client: MediaClient;
  uiStore: { readonly isParticipantsVideoDisabled: boolean };
}

/**
 * Compares what the media client reports with what this page holds. A difference that lasts over several checks is mended
 * when it can be, and reported once when not.
 */
export class StateConsistencyMonitor {
  private timer: ReturnType<typeof setInterval> | undefined;
  private disposers: (() => void)[] = [];
  /** The differences that the last checks found, the oldest first. */
  private samples: ReadonlySet<string>[] = [];
  /** What stays wrong is reported no second time. */
  private readonly reported = new Set<string>();
  private readonly stateFixer: RoomStateConsistencyFixer;

  constructor(private readonly params: Params) {
    this.stateFixer = new RoomStateConsistencyFixer({ room: params.roomStore });
  }

  startMonitoring() {
    if (this.timer) return;
    const { roomStore, uiStore } = this.params;
    // A reaction runs on a change and not at the start. Turning true empties the samples, so a
    // difference must again be seen in three checks before a fourth acts on it.
    const startAnew = (isDisturbed: boolean) => {
      if (isDisturbed) this.samples = [];
    };
    this.disposers = [
      reaction(() => roomStore.isConnectionLost, startAnew),
      reaction(() => uiStore.isParticipantsVideoDisabled, startAnew),
    ];
    this.timer = setInterval(() => this.checkConsistency(), CHECK_INTERVAL_MS);
  }

  /** For good: the next page makes a monitor of its own. */
  stopMonitoring() {
    if (!this.timer) return;
    clearInterval(this.timer);
    this.timer = undefined;
    for (const dispose of this.disposers) dispose();
    // The constructor made this fixer, so a later `startMonitoring` would work with a disposed
    // one.
    this.stateFixer.dispose();
  }

  checkConsistency() {
    if (this.params.roomStore.isConnectionLost) return;
    const findings = this.compare();
    for (const finding of findings) {
      const key = keyOf(finding);
      // Only a finding that is right clears the key. When nothing could be compared, as for a
      // camera off the shown page, the key stays reported.
      if (!finding.isWrong) this.reported.delete(key);
      else if (!this.reported.has(key) && this.isConfirmed(key)) this.handleConfirmed(finding, key);
    }
    // Stored after the judging, so the present check is not its own proof: a difference first seen
    // at 5 seconds is in the samples of 5, 10 and 15 and is acted on at 20.
    const probable = findings.map((finding) => (finding.isWrong ? keyOf(finding) : '')).filter(Boolean);
    this.samples = [...this.samples, new Set(probable)].slice(-SAMPLES_TO_CONFIRM);
  }

  private isConfirmed(key: string) {
    // The length is tested too, since `every` is true for an empty list.
    return this.samples.length === SAMPLES_TO_CONFIRM && this.samples.every((sample) => sample.has(key));
  }

  private handleConfirmed({ kind, id, peerId, log, meta }: Finding, key: string) {
    // The key is not put into `reported` on this path, so later checks come back to the fixer
    // until it has failed or the track is there.
    if (kind === 'track_missing' && !this.stateFixer.isFailedToFixProducer(id)) {
      void this.stateFixer.tryToFixMissingTrack(peerId, id);
      return;
    }
    this.reported.add(key);
    logger.warn(messages[kind], { case: 'StateConsistencyMonitor.prepareConfirmedInconsistencyStats', ...log });
    qosReporter.reportSPARoomStateInconsistent(kind, meta);
  }

  /** One finding for everything that can be compared, whether it is as it should be or not. */
  private compare(): Finding[] {
    const { client, roomStore } = this.params;
    const others = client.peers.filter(({ id, role }) => id !== roomStore.myPeer?.peerId && role === WebinarRole.Host);
    return others.flatMap((clientPeer) => {
      const { id } = clientPeer;
      // The recorder is in the call too, though it is no participant.
      const peer = roomStore.roomCall?.peers.getPeer(id);
      const presence: Finding = {
        kind: 'peer_missing',
        id,
        peerId: id,
        isWrong: !peer,
        log: { missingPeerId: id },
        meta: { peerId: id },
      };
      // Tracks of a missing peer give no findings, so one absence is not reported again for its
      // producers.
      if (!peer) return [presence];
      return [presence, ...clientPeer.producers.flatMap((producer) => this.compareTrack(clientPeer, peer, producer))];
    });
  }

  private compareTrack(clientPeer: MediaPeer, peer: Peer, producer: Producer): Finding[] {
    const { id, kind, paused } = producer;
    const track = peer.allMediaTracks.find(({ peerTrack }) => peerTrack.consumer?.producerId === id);
    const publisher = peer.allPublishers.find(({ producerId }) => producerId === id);
    // An empty result breaks the run of samples for this producer. A video whose label is unknown
    // counts as expected.
    if (!this.isTrackExpectedInUI(peer.peerId, kind, track?.label ?? publisher?.label)) return [];

    // While a subscription is being made or ended, a missing track counts as right.
    const isInTransition = publisher?.isSubscriptionInProgress || publisher?.isUnsubscriptionInProgress;
    const common = { id, peerId: peer.peerId, meta: { producerId: id, kind } };
    const presence: Finding = {
      ...common,
      kind: 'track_missing',
      isWrong: !track && !isInTransition,
      log: { producerId: id, kind, peerId: peer.peerId },
    };
    if (!track) return [presence];
    const state: Finding = {
      ...common,
      kind: 'track_state_inconsistent',
      isWrong: isInInconsistentState(track, producer),
      log: {
        producerId: id,
        spaPaused: track.isPaused,
        sdkPaused: paused,
        clientPeer: { id: clientPeer.id, role: clientPeer.role, producers: clientPeer.producers },
        readyState: track.track.readyState,
        consumerPaused: track.peerTrack.consumer?.paused,
        kind,
      },
    };
    return [presence, state];
  }

  /** Cameras are received only for the page of the grid that is shown. */
  private isTrackExpectedInUI(peerId: string, kind: Producer['kind'], label: TrackLabel | undefined) {
    if (kind !== 'video' || label !== TrackLabel.Camera) return true;
    const { grid, uiStore } = this.params;
    return !uiStore.isParticipantsVideoDisabled && grid.slots.pagination.hasPeerOnPage(peerId);
  }
}

interface Finding {
  kind: keyof typeof messages;
  /** Of the peer, or of the producer. */
  id: string;
  peerId: string;
  isWrong: boolean;
  log: object;
  meta: object;
}

const messages = {
  peer_missing: 'Peer is missing',
  track_missing: 'Track is missing',
  track_state_inconsistent: 'Track is in inconsistent state',
} as const;

/**
 * The kind is part of the key, so producer `p` can be `track_missing p` and later
 * `track_state_inconsistent p` without one hiding the other.
 */
const keyOf = ({ kind, id }: Finding) => `${kind} ${id}`;

/**
 * An audio consumer must not be paused at all: a muted microphone has its producer and track
 * paused and its consumer running. A video consumer must follow its producer, so a paused camera
 * with a running consumer is wrong.
 */
function isInInconsistentState({ isPaused, track, peerTrack }: MediaTrack, { paused, kind }: Producer) {
  const isConsumerPaused = peerTrack.consumer?.paused ?? false;
  const isConsumerWrong = kind === 'video' ? isConsumerPaused !== paused : isConsumerPaused;
  return isPaused !== paused || track.readyState !== 'live' || isConsumerWrong;
}

const CHECK_INTERVAL_MS = 5000;
const SAMPLES_TO_CONFIRM = 3;
