/*
 * Works out who is heard from the volumes of the audio tracks, and keeps one last active speaker
 * with a history to fall back on. Tracks come in through `setAudioTracks`; reactions on them name
 * the first speaker, report the own volume and log unexpected voices. Later changes of speaker
 * come from the bus and wait for a delay. When the last speaker leaves the room, the latest one in
 * the history who is still there takes the place.
 */
import { action, compareShallow, computed, observableRef, reaction } from 'mobx';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import type { MediaTrack } from '../Peers/MediaTrack.ts';
import type { Peer } from '../Peers/Peer.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { TrackLabel } from '#shared/media.ts';
import { logger } from '../Telemetry/logger.ts';

/** Who speaks now and who spoke last. */
export class ActiveSpeakers {
  /** Everybody's, the own ones included. */
  @observableRef accessor audioTracks: readonly MediaTrack[] = [];
  /**
   * Change it through the methods below, which keep the marks on the tiles and `spoken` in step.
   */
  @observableRef accessor lastActiveSpeaker: Peer | null = null;
  /** Everybody who spoke last once, the latest first. */
  private spoken: readonly Peer[] = [];
  /**
   * The peer named by the latest accepted report. Repeated reports of the same peer are ignored,
   * so they do not restart the delay: reports at 0 and 600 ms still lead to a switch at 1000 ms.
   */
  private candidate: Peer | null = null;
  private switchTimer: ReturnType<typeof setTimeout> | undefined;
  private readonly reactionDisposers: readonly (() => void)[];

  constructor(readonly room: { readonly peers: ReadonlyMap<string, Peer> }) {
    eventBus.register(this);
    // The first two watch a boolean and act when it turns true. If the last speaker leaves and no
    // earlier one remains, the first reaction fires again and picks the loudest of those still
    // heard.
    this.reactionDisposers = [
      reaction(
        () => !this.lastActiveSpeaker && this.speakingTracks.length > 0,
        (isFirst) => isFirst && this.setLastActiveSpeaker(findLoudest(this.speakingTracks).peerStore),
        { name: 'First active speaker' },
      ),
      reaction(
        () => this.lastActiveSpeaker !== null && !this.isHere(this.lastActiveSpeaker),
        (hasLeft) => hasLeft && this.returnToSpeakerBefore(),
        { name: 'Active speaker left' },
      ),
      reaction(
        () => this.myMicrophoneTrack?.volume ?? 0,
        (volume) => eventBus.post(CallEvent.MyPeerAudioVolumeChanged, { volume }),
        { name: 'Own volume' },
      ),
      reaction(
        () =>
          this.speakingTracks.filter(({ label, peerStore }) => {
            // Other audio, such as that of a shared screen, may well be heard without a
            // microphone. The shallow comparison keeps the warning from being repeated while the
            // same tracks stay in the list.
            return label === TrackLabel.Microphone && !peerStore.hasActiveMicTrack;
          }),
        (tracks) => tracks.forEach(reportUnexpectedVoice),
        { name: 'Voices without a microphone', equals: compareShallow },
      ),
    ];
  }

  /** One for each track that is heard. */
  @computed({ equals: compareShallow }) get peerIds(): string[] {
    return this.speakingTracks.map(({ peerStore }) => peerStore.peerId);
  }
  has(peerId: string): boolean {
    return this.peerIds.includes(peerId);
  }
  @computed get myMicrophoneTrack(): MediaTrack | null {
    return this.audioTracks.find(({ label, peerStore }) => peerStore.isMe && label === TrackLabel.Microphone) ?? null;
  }

  @action
  setAudioTracks(tracks: readonly MediaTrack[]) {
    // Only the reference is observed: hand over a new array, since pushing into the old one goes
    // unnoticed.
    this.audioTracks = tracks;
  }

  /** The peer's tiles are marked, and those of the one before no more. */
  @action
  setLastActiveSpeaker(peer: Peer) {
    // Unmarking comes first, so that a peer who is set again ends up marked.
    for (const slot of this.lastActiveSpeaker?.slots.all ?? []) slot.setHasLastActiveSpeaker(false);
    for (const slot of peer.slots.all) slot.setHasLastActiveSpeaker(true);
    this.lastActiveSpeaker = peer;
    // Moves the peer to the front without a duplicate: after Anna, Boris, Anna it reads Anna,
    // Boris.
    this.spoken = [peer, ...this.spoken.filter((other) => other !== peer)];
  }

  /** Who only throws in a word does not take over. */
  @subscribe(CallEvent.ActiveSpeakerChanged)
  handleDominantSpeakerChange({ payload }: BusEvent<typeof CallEvent.ActiveSpeakerChanged>) {
    const peer = this.room.peers.get(payload.peer.id);
    if (!peer?.hasActiveMicTrack || peer === this.candidate) return;
    this.candidate = peer;
    // Done before the next check, so that a report of the present speaker also cancels a pending
    // switch to somebody else.
    clearTimeout(this.switchTimer);
    if (peer === this.lastActiveSpeaker) return;
    // The peer may leave, or come back as another object, during the delay, hence the second look
    // at the room.
    if (this.lastActiveSpeaker)
      this.switchTimer = setTimeout(() => this.isHere(peer) && this.setLastActiveSpeaker(peer), SWITCH_DELAY_MS);
    else this.setLastActiveSpeaker(peer);
  }

  reset() {
    this.setAudioTracks([]);
  }

  dispose() {
    // The reactions still run at this point, so an own volume above zero is reported as 0 before
    // they are disposed of.
    this.reset();
    clearTimeout(this.switchTimer);
    for (const dispose of this.reactionDisposers) dispose();
    eventBus.unregister(this);
  }

  /** Who comes back is another peer. */
  private isHere(peer: Peer): boolean {
    return this.room.peers.get(peer.peerId) === peer;
  }

  @action
  private returnToSpeakerBefore() {
    this.spoken = this.spoken.filter((peer) => this.isHere(peer));
    // Otherwise a new report of the peer named last would be ignored as a repetition.
    this.candidate = null;
    const [before] = this.spoken;
    if (before) this.setLastActiveSpeaker(before);
    else this.lastActiveSpeaker = null;
  }

  /** Compared by members, so that a voice that only grows louder changes nothing. */
  @computed({ equals: compareShallow }) private get speakingTracks(): MediaTrack[] {
    // Permission counts as much as volume: a track with volume 9 is left out if its peer may not
    // stream audio.
    return this.audioTracks.filter(({ volume, peerStore }) => volume !== 0 && peerStore.hasAudioStreamingPermission);
  }
}

/**
 * Without a starting value `reduce` throws on an empty list; the caller checks the length first.
 * Of equally loud tracks the earlier one wins.
 */
const findLoudest = (tracks: readonly MediaTrack[]) =>
  tracks.reduce((loudest, track) => (track.volume > loudest.volume ? track : loudest));

/** Somebody is heard whose microphone is off, or gone. */
function reportUnexpectedVoice(voice: MediaTrack) {
  const { peerStore: peer } = voice;
  const microphone = peer.mediaTracks.get(TrackLabel.Microphone);
  // With no microphone track at all the fields are logged as undefined instead of throwing.
  const { id, kind, label, muted, readyState } = microphone?.track ?? {};
  logger.warn('ActiveSpeakers: has track volume without active mic track', {
    case: 'peerIds',
    micTrack: { id, kind, label, muted, readyState },
    isMuted: microphone?.isMuted,
    isPaused: microphone?.isPaused,
    sameMicTrack: voice === microphone,
    isMyTrack: peer.isMe,
    noMic: peer.appData.isNoMic,
    hasPermission: peer.hasMicrophonePermission,
    isAudioStreamingAllowed: peer.hasAudioStreamingPermission,
  });
}

const SWITCH_DELAY_MS = 1000;
