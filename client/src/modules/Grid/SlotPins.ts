import { action, observable } from 'mobx';

/** The views that moderators fixed for everybody. Nobody can fix any yet. */
export class SlotPins {
  /** By tile. */
  readonly pins = observable.map<string, object>(undefined, { deep: false });
  /** What went wrong last; its message is the key of a text. */
  readonly lastError: { readonly errorMessage?: string } | null = null;

  has(slotId: string): boolean {
    return this.pins.has(slotId);
  }

  @action
  reset() {
    this.pins.clear();
  }
}
