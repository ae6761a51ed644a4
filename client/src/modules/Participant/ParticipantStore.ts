import type { RootStore } from '../Root/RootStore.ts';

/** The local participant: identity, role, camera, microphone and shared sources. */
export class ParticipantStore {
  constructor(
    readonly rootStore: RootStore,
  ) {}
}
