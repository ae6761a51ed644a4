/*
 * Repairs a missing track by syncing its publisher through the peer and subscribing to it, in up
 * to four attempts with growing pauses. `tryToFixMissingTrack` turns away what cannot or need not
 * be tried, marks the producer as in progress, runs the attempts and removes the mark at the end.
 * When the attempts run out, the producer is remembered as failed and refused until `reset`.
 * Window events and `checkIsOnline` keep the flag that lets new repairs begin. The listeners are
 * held until `dispose`.
 */
import { getMainApiBaseUrl } from '../Api/httpBase.ts';
import type { Peer } from '../Peers/Peer.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { sleep } from '#shared/timing.ts';
import { logger } from '../Telemetry/logger.ts';

/** Subscribes anew to what a participant publishes and this page does not receive. */
export class RoomStateConsistencyFixer {
  /** Given up, and not tried again. */
  private readonly failedToFixProducers = new Set<string>();
  /**
   * Also serves to cancel: `reset` empties it, and a repair that finds its id gone after an
   * attempt or a pause ends without being counted as failed.
   */
  private readonly fixingInProgressProducers = new Set<string>();
  private isOnline = true;
  private readonly room: RoomStore;

  constructor({ room }: { room: RoomStore }) {
    this.room = room;
    globalThis.addEventListener('offline', this.handleOffline);
    globalThis.addEventListener('online', this.handleOnline);
  }

  /** Whether the track is there now, or need not be. */
  async tryToFixMissingTrack(peerId: string, producerId: string): Promise<boolean> {
    const { roomCall } = this.room;
    const isBusy = this.fixingInProgressProducers.has(producerId);
    // False here means that nothing was tried, not that a repair failed.
    if (!this.isOnline || !roomCall?.isJoinedCall || isBusy || this.isFailedToFixProducer(producerId)) return false;

    const context = { peerId, producerId };
    try {
      logger.info('RoomStateConsistencyFixer: Trying to fix missing track', context);
      const peer = roomCall.peers.getPeer(peerId);
      if (!peer) {
        logger.warn('RoomStateConsistencyFixer: Peer not found', { peerId });
        // A peer that is not found gets no further attempts: the producer is refused from now on.
        this.failedToFixProducers.add(producerId);
        return false;
      }
      this.fixingInProgressProducers.add(producerId);
      // The `await` keeps the producer marked until the attempts end; without it `finally` would
      // remove the mark at once.
      return await this.fixInSeveralAttempts(peer, producerId);
    } catch (error) {
      // An exception ends the remaining attempts, but the producer is not counted as failed, so a
      // later call may try it again.
      logger.error('RoomStateConsistencyFixer: Failed to fix missing track', { error, ...context });
      return false;
    } finally {
      this.fixingInProgressProducers.delete(producerId);
    }
  }

  isFailedToFixProducer(producerId: string): boolean {
    return this.failedToFixProducers.has(producerId);
  }

  /** Any answer of the service will do. */
  async checkIsOnline(): Promise<boolean> {
    // Stops new repairs while the request is under way. The request still has the last word.
    if (!navigator.onLine) this.isOnline = false;
    try {
      // `fetch` rejects when no response arrives, not for an error status. `no-store` keeps a
      // cached response from passing for a connection.
      await fetch(`${getMainApiBaseUrl()}/health`, { cache: 'no-store' });
      this.isOnline = true;
    } catch {
      this.isOnline = false;
    }
    return this.isOnline;
  }

  reset() {
    this.isOnline = true;
    this.failedToFixProducers.clear();
    this.fixingInProgressProducers.clear();
  }

  dispose() {
    this.reset();
    globalThis.removeEventListener('offline', this.handleOffline);
    globalThis.removeEventListener('online', this.handleOnline);
  }

  private async fixInSeveralAttempts(peer: Peer, producerId: string): Promise<boolean> {
    for (let attempt = 1; attempt <= ATTEMPTS; attempt += 1) {
      if (await this.resyncAndSubscribe(peer, producerId, attempt)) return true;
      // The pauses last 2, 4 and 6 seconds, 12 in all; none follows the fourth attempt.
      if (attempt < ATTEMPTS) await sleep(PAUSE_MS * attempt);
      // Reset meanwhile: nobody waits for this track any more.
      if (!this.fixingInProgressProducers.has(producerId)) return false;
    }
    const context = { peerId: peer.peerId, producerId, attempts: ATTEMPTS };
    logger.warn('RoomStateConsistencyFixer: Giving up after retries', context);
    this.failedToFixProducers.add(producerId);
    return false;
  }

  private async resyncAndSubscribe(peer: Peer, producerId: string, attempt: number): Promise<boolean> {
    const context = { peerId: peer.peerId, producerId, attempt };
    const publisher = await peer.syncPublisher(producerId);
    if (!publisher) {
      logger.warn('RoomStateConsistencyFixer: Producer not found', context);
      return false;
    }
    // The grid subscribes to pictures when it shows them.
    const isShown = this.room.grid.slots.pagination.hasPeerOnPage(peer.peerId);
    // For a peer that is not on the current page, anything but audio counts as done once its
    // publisher is found. Audio is subscribed to wherever the peer is.
    if (publisher.kind !== 'audio' && !isShown) return true;

    logger.info('RoomStateConsistencyFixer: Fixing missing track', context);
    await publisher.subscribe();
    logger.info(`RoomStateConsistencyFixer: Subscribed to publisher ${publisher.isSubscribed}`);
    if (publisher.isSubscribed) {
      logger.info('RoomStateConsistencyFixer: Fixed missing track', context);
      return true;
    }
    logger.warn('RoomStateConsistencyFixer: Failed to subscribe to publisher', context);
    this.logAudioTrackState();
    return false;
  }

  /** Whether anything at all is heard. */
  private logAudioTrackState() {
    const { all } = this.room.peersMedia.audioTracks;
    // The first track of somebody else stands as a sample for the rest.
    const heard = all.find(({ peerStore }) => !peerStore.isMe);
    if (!heard) {
      logger.info('RoomStateConsistencyFixer: No audio track found');
      return;
    }
    logger.info('RoomStateConsistencyFixer: Audio track info', {
      trackMuted: heard.muted,
      trackVolume: heard.volume,
      trackPaused: heard.paused,
      trackLabel: heard.label,
      trackId: heard.track.id,
      totalAudioTracks: all.length,
    });
  }

  /**
   * An arrow function in a field keeps `this` and stays the same object, which
   * `removeEventListener` needs to find it.
   */
  private readonly handleOffline = () => {
    this.isOnline = false;
    logger.info('RoomStateConsistencyFixer: Network Offline');
  };

  private readonly handleOnline = async () => {
    // The browser's event only prompts a check; the request decides whether repairs may start
    // again.
    const isOnline = await this.checkIsOnline();
    logger.info(`RoomStateConsistencyFixer: ${isOnline ? 'Online' : 'Offline'}`);
  };
}

const ATTEMPTS = 4;
/** The n-th pause is n times as long. */
const PAUSE_MS = 2000;
