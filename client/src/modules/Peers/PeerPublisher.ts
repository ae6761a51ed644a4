import { action, observable } from 'mobx';
import type { MediaKind } from '#media-client/types.ts';
import { TrackLabel } from '#shared/media.ts';
import { logger } from '../Telemetry/logger.ts';
import type { Peer } from './Peer.ts';

/** One thing that a peer publishes, and whether this client receives it. */
export class PeerPublisher {
  @observable accessor paused: boolean;
  isSubscribed = false;
  isSubscriptionInProgress = false;
  isUnsubscriptionInProgress = false;
  private unsubscription?: Promise<void>;

  constructor(
    readonly producerId: string,
    readonly kind: MediaKind,
    readonly label: TrackLabel,
    readonly publishedAt: number,
    readonly peerStore: Peer,
    paused: boolean,
  ) {
    this.paused = paused;
  }

  get peer() {
    return this.peerStore;
  }
  get isPaused() {
    return this.paused;
  }

  @action
  setIsPaused(paused: boolean) {
    this.paused = paused;
  }

  /** Never rejects. Video starts muted: nothing flows until a tile shows it. */
  async subscribe() {
    // Wanted again before it has ended.
    if (this.isUnsubscriptionInProgress) await this.unsubscription;
    if (this.peer.isMe || this.isSubscribed || this.isSubscriptionInProgress) return;

    this.isSubscriptionInProgress = true;
    try {
      await this.peer.subscribe(this.producerId, this.startsMuted);
      this.isSubscribed = true;
    } catch (error) {
      logger.error('RoomCall: Error subscribe media', { case: 'subscribe', error, ...this.logFields });
    } finally {
      this.isSubscriptionInProgress = false;
    }
  }

  /** Never rejects. Does nothing while a subscription is under way: whoever asks must decide again later. */
  async unsubscribe() {
    if (this.peer.isMe || !this.isSubscribed || this.isUnsubscriptionInProgress) return;

    this.unsubscription = this.endSubscription();
    await this.unsubscription;
  }

  private async endSubscription() {
    this.isUnsubscriptionInProgress = true;
    try {
      await this.peer.unsubscribe(this.producerId);
      this.isSubscribed = false;
    } catch (error) {
      logger.warn('RoomCall: Error unsubscribe media', { case: 'unsubscribe', error, ...this.logFields });
    } finally {
      this.isUnsubscriptionInProgress = false;
    }
  }

  private get startsMuted() {
    if (this.kind === 'video') return true;
    // The sound of a shared screen does not hang on the right to speak.
    return this.label !== TrackLabel.ScreenAudio && !this.peer.hasAudioStreamingPermission;
  }

  private get logFields() {
    return { peerId: this.peer.peerId, producerId: this.producerId, trackLabel: this.label };
  }
}
