/*
 * Asks the media client for one spatial layer of a received video and repeats the request when it
 * fails. ensureLayer decides whether a request is needed, request runs the tries, and
 * LayerOperationState hands out a token by which a running loop notices that it has been replaced
 * or stopped.
 */
import type { ReceivedTrack } from '#media-client/types.ts';
import { sleep } from '#shared/timing.ts';

/** Makes sure that the wanted layer of a video is received: asks for it, up to three times. */
export class LayerSwitchMonitor {
  readonly operationState = new LayerOperationState();
  disposed = false;

  constructor(private readonly peerTrack: ReceivedTrack) {}

  ensureLayer(layer: number) {
    const isReceived = this.peerTrack.consumer.currentSpatialLayer === layer;
    if (!Number.isInteger(layer) || layer < 0 || !this.canRequest || isReceived) {
      // Stopping also voids the token, so a loop that is still waiting ends without another
      // request.
      this.operationState.stop();
      return;
    }
    if (this.operationState.isPendingLayer(layer)) return;
    void this.request(layer, this.operationState.start(layer));
  }

  dispose() {
    this.disposed = true;
    this.operationState.stop();
  }

  private async request(layer: number, token: symbol) {
    for (let tryCount = 0; this.canRequest && this.operationState.isCurrent(token); tryCount += 1) {
      try {
        await this.peerTrack.requestVideoPreferredLayers({ spatialLayer: layer });
        // A fulfilled request ends the loop; the arrival of the layer itself is not awaited.
        break;
      } catch {
        // Tries 0 and 1 are followed by a pause and try 2 gives up, which makes three requests at
        // most.
        if (tryCount === MAX_RETRIES) break;
        await sleep(RETRY_PAUSE_MS);
      }
    }
    // A newer request may own the state by now, and must not be cleared.
    this.operationState.stopIfCurrent(token);
  }

  private get canRequest() {
    const { kind, mediaStreamTrack } = this.peerTrack;
    return !this.disposed && kind === 'video' && mediaStreamTrack.readyState !== 'ended';
  }
}

/** The one request that is under way. Its token tells it whether another one has taken its place. */
export class LayerOperationState {
  activeExpectedLayer: number | null = null;
  activeOperationToken: symbol | null = null;

  start(layer: number): symbol {
    this.activeExpectedLayer = layer;
    this.activeOperationToken = Symbol(`layer ${layer}`);
    return this.activeOperationToken;
  }

  stop() {
    this.activeExpectedLayer = null;
    this.activeOperationToken = null;
  }

  stopIfCurrent(token: symbol) {
    if (this.isCurrent(token)) this.stop();
  }

  isPendingLayer(layer: number) {
    return this.activeExpectedLayer === layer;
  }

  isCurrent(token: symbol) {
    return this.activeOperationToken === token;
  }
}

const MAX_RETRIES = 2;
const RETRY_PAUSE_MS = 1000;
