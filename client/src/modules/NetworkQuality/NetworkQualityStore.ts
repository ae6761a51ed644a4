import { action, observableRef } from 'mobx';
import type { NetworkQualityReport } from '../../../../media-client/types.ts';
import { emptyNetworkQuality } from '../Peers/peerNetworkQuality.ts';
import type { RootStore } from '../Root/RootStore.ts';

/** How well the call travels, and what is done about it. */
export class NetworkQualityStore {
  /** What the media client measured last. */
  @observableRef accessor own: NetworkQualityReport = emptyNetworkQuality();

  constructor(readonly rootStore: RootStore) {}

  @action setOwn(report: NetworkQualityReport) {
    this.own = report;
  }

  // Not built yet: the room already tells it what it must know.
  reset() {}
}
