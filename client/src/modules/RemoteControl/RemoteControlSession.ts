import type { PublicationContext, Subscription } from 'centrifuge';
import type { CentrifugeConnection } from '../Realtime/CentrifugeConnection.ts';
import { logger } from '../Telemetry/logger.ts';
import { passInputToHost } from './passInputToHost.ts';
import type { RemoteControlEvent } from './remoteInput.ts';

export interface RemoteControlSessionParams {
  /** Only the two of an accepted session may use it. */
  channel: string;
  isController: boolean;
  centrifuge: Pick<CentrifugeConnection, 'createSubscription' | 'removeSubscription'>;
}

/** The channel on which mouse and keyboard of the controller come to the other computer. */
export class RemoteControlSession {
  readonly channelSubscription: Subscription;

  constructor(readonly params: RemoteControlSessionParams) {
    const { channel, centrifuge, isController } = params;
    this.channelSubscription = centrifuge.createSubscription({ channel, subscribe: true });
    if (!isController) this.channelSubscription.on('publication', this.handlePublication);
  }

  /** Whatever the connection says: nothing more is heard from the channel. */
  dispose() {
    const { channelSubscription, params } = this;
    channelSubscription.removeAllListeners();
    channelSubscription.unsubscribe();
    try {
      params.centrifuge.removeSubscription(channelSubscription);
    } catch (error) {
      // With the connection its subscriptions are gone too.
      logger.info('Remote control: the connection of the session has closed before it', { case: 'dispose', error });
    }
  }

  /** What can't be sent at once is dropped: late input would hit something else. */
  postEvent(event: RemoteControlEvent) {
    if (this.channelSubscription.state !== 'subscribed') {
      logger.warn('Remote control: Not in subscribed state', { case: 'postEvent' });
      return;
    }
    this.channelSubscription.publish(event).catch((error: unknown) => {
      logger.warn('Remote control: Failed to send an event', { case: 'postEvent', type: event.type, error });
    });
  }

  handleEvent(event: unknown) {
    passInputToHost(event);
  }

  private readonly handlePublication = ({ data }: PublicationContext) => this.handleEvent(data);
}
