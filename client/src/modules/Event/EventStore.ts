import type { RootStore } from '../Root/RootStore.ts';

/** The event that a viewer watches. */
export class EventStore {
  constructor(
    readonly rootStore: RootStore,
  ) {}
}
