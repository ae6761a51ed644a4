import type { MediaClient } from '#media-client/types.ts';
import type { CallPeers } from '../Peers/CallPeers.ts';

/** How well the media of the call travels, for the statistics overlays. */
export class CallQos {
  constructor(
    private readonly client: MediaClient,
    readonly peers: CallPeers,
  ) {}

  get scoresCalculator() {
    return this.client.scoresCalculator;
  }

  get transportsStats() {
    return this.client.transportsStats();
  }
}
