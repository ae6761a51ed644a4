import type { RootStore } from '../Root/RootStore.ts';

/** How well the call travels, and what is done about it. */
export class NetworkQualityStore {
  constructor(
    readonly rootStore: RootStore,
  ) {}
}
