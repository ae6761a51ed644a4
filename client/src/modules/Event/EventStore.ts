import { observableRef } from 'mobx';
import type { RootStore } from '../Root/RootStore.ts';

/** The event that a viewer watches. */
export class EventStore {
  /** Null on all pages but an event's own. */
  @observableRef accessor event: { readonly id: string } | null = null;

  constructor(readonly rootStore: RootStore) {}
}
