import type { RootStore } from '../Root/RootStore.ts';
import { Marketing } from './Marketing.ts';

/** Usage metrics of the call and of the marketing goals. */
export class Metrics {
  readonly marketing = new Marketing();

  constructor(readonly rootStore: RootStore) {}

  // Nothing is measured yet: the usage reports of a call take these over.
  trackCameraInUse(_isOn: boolean) {}
  trackMicrophoneInUse(_isOn: boolean) {}
  resetCollectedMetrics() {}
}
