import { action, observableRef } from 'mobx';
import type { NetworkQualityReport } from '../../../../media-client/types.ts';
import { emptyNetworkQuality } from '../Peers/peerNetworkQuality.ts';
import type { RootStore } from '../Root/RootStore.ts';
import type { VideoPolicyRestriction } from '../Shared/media.ts';
import { isDeviceOverloaded, isWeak } from './networkNotices.ts';

/** How well the call travels, and what is done about it. */
export class NetworkQualityStore {
  /** What the media client measured last. */
  @observableRef accessor own: NetworkQualityReport = emptyNetworkQuality();

  constructor(readonly rootStore: RootStore) {}

  @action setOwn(report: NetworkQualityReport) {
    this.own = report;
  }

  /** Whether there is something that the person could do about the trouble. */
  get canAct(): boolean {
    const { isVideoDisabled, userSettings } = this.rootStore.participantStore;
    if (isVideoDisabled) return false;
    return isDeviceOverloaded(this.own) ? userSettings.hasEffects : isWeak(this.own.uplink.level);
  }

  // Not built yet: received video is never reduced, and the screens already ask what they must know.
  readonly visibleRestrictions: readonly VideoPolicyRestriction[] = [];
  readonly isIncomingCritical: boolean = false;
  readonly videoPolicy = { isHideOffered: false };
  readonly telemetry = { recordPopupOpen() {}, recordPopupAction() {} };
  get indicated(): NetworkQualityReport {
    return this.own;
  }
  hidePeersVideoByUser() {}
  restorePeersVideoByUser() {}
  reset() {}
}
