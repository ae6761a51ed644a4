import type { ParticipantStore } from '../Participant/ParticipantStore.ts';

/** Video effects and noise suppression. */
export class EffectsSDKStore {
  constructor(readonly participantStore: ParticipantStore) {}
}
