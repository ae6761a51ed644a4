import { PeerChannel, type PeerChannelParams } from '../Realtime/PeerChannel.ts';
import { logger } from '../Telemetry/logger.ts';
import { passInputToHost } from './passInputToHost.ts';
import { type RemoteControlEvent, RemoteControlEventType } from './remoteInput.ts';

export interface RemoteControlSessionParams extends PeerChannelParams {
  isController: boolean;
}

/** The channel on which mouse and keyboard of the controller come to the other computer. */
export class RemoteControlSession extends PeerChannel<RemoteControlEvent, RemoteControlSessionParams> {
  /** Without them something would stay pressed there, so they alone are sent late. */
  private missedReleases: RemoteControlEvent[] = [];

  constructor(params: RemoteControlSessionParams) {
    super(params, 'Remote control', params.isController);
    const line = this.channelSubscription;
    if (params.isController) line.on('subscribed', () => this.sendMissedReleases());
    // What was released while the line was down is never heard of.
    else line.on('subscribing', releaseAll);
  }

  override dispose() {
    super.dispose();
    if (!this.params.isController) releaseAll();
  }

  postEvent(event: RemoteControlEvent) {
    if (this.send(event)) return;
    logger.warn('Remote control: Not in subscribed state', { case: 'postEvent' });
    if (releases.includes(event.type)) this.missedReleases.push(event);
  }

  handleEvent(event: unknown) {
    passInputToHost(event);
  }

  private sendMissedReleases() {
    for (const event of this.missedReleases.splice(0)) this.postEvent(event);
  }
}

const releases: RemoteControlEventType[] = [RemoteControlEventType.KeyUp, RemoteControlEventType.MouseUp];

/** The desktop application releases with the request whatever the controller has pressed here. */
const releaseAll = () => void globalThis.desktopRemoteControlApi?.closeRequest();
