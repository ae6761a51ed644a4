import type { RootStore } from '../Root/RootStore.ts';
import type { ReactionType } from '../Shared/ui.ts';
import { Marketing } from './Marketing.ts';

/** Usage metrics of the call and of the marketing goals. */
export class Metrics {
  readonly marketing = new Marketing();

  constructor(readonly rootStore: RootStore) {}

  // Nothing is measured yet: the usage reports of a call take these over.
  start() {}
  stop() {}
  trackJoinRoom() {}
  trackCameraInUse(_isOn: boolean) {}
  trackMicrophoneInUse(_isOn: boolean) {}
  trackReaction(_reaction: { roomAlias: string; reactionType: ReactionType }) {}
  resetCollectedMetrics() {}
}
