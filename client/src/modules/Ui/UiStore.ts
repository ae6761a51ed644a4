import type { RootStore } from '../Root/RootStore.ts';

/** What is open on the screen. */
export class UiStore {
  constructor(readonly rootStore: RootStore) {}
}
