import type { RootStore } from '../Root/RootStore.ts';

/** Usage metrics of the call and of the marketing goals. */
export class Metrics {
  constructor(
    readonly rootStore: RootStore,
  ) {}
}
