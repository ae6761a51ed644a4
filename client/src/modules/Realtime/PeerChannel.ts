import type { PublicationContext, Subscription } from 'centrifuge';
import { logger } from '../Telemetry/logger.ts';
import type { CentrifugeConnection } from './CentrifugeConnection.ts';

export interface PeerChannelParams {
  /** Only the two of an accepted session may use it. */
  channel: string;
  centrifuge: Pick<CentrifugeConnection, 'createSubscription' | 'getSubscription' | 'removeSubscription'>;
  /** The service has closed the channel or lets this participant in no more: the session has ended. */
  onClosed(): void;
}

/** The line between the two of an accepted session, of whom one sends and the other hears. */
export abstract class PeerChannel<Message extends { type: string }, Params extends PeerChannelParams> {
  readonly channelSubscription: Subscription;

  constructor(
    readonly params: Params,
    /** What the two do, for the log. */
    private readonly subject: string,
    isSender: boolean,
  ) {
    const { channel, centrifuge } = params;
    this.channelSubscription =
      centrifuge.getSubscription(channel) ?? centrifuge.createSubscription({ channel, subscribe: true });
    // While the line is lost the subscription only waits; this comes when it is refused afterwards.
    this.channelSubscription.on('unsubscribed', () => params.onClosed());
    if (!isSender) this.channelSubscription.on('publication', this.handlePublication);
  }

  /** The other's message, in whatever form it came. */
  abstract handleEvent(event: unknown): void;

  /** Whatever the connection says: nothing more is heard from the channel. */
  dispose() {
    const { channelSubscription, params, subject } = this;
    channelSubscription.removeAllListeners();
    channelSubscription.unsubscribe();
    try {
      params.centrifuge.removeSubscription(channelSubscription);
    } catch (error) {
      // With the connection its subscriptions are gone too.
      logger.info(`${subject}: the connection of the session has closed before it`, { case: 'dispose', error });
    }
  }

  /** Answers whether the line is there. What can't be sent at once is dropped: later it would hit something else. */
  protected send(event: Message): boolean {
    if (this.channelSubscription.state !== 'subscribed') return false;
    this.channelSubscription.publish(event).catch((error: unknown) => {
      logger.warn(`${this.subject}: Failed to send an event`, { case: 'postEvent', type: event.type, error });
    });
    return true;
  }

  private readonly handlePublication = ({ data }: PublicationContext) => this.handleEvent(data);
}
