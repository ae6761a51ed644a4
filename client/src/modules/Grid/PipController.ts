import { action, observable } from 'mobx';
import { eventBus } from '../Bus/eventBus.ts';
import { UiEvent } from '../Shared/busEvents.ts';

/** The small window that shows the call over other programs. It can't be opened yet. */
export class PipController {
  @observable accessor isPiPOpen = false;

  /** The browser can show it. */
  readonly isAvailable: boolean = false;
  /** Opens it when a demonstration goes on in a tab that the person left. */
  readonly autoPiP = { isAvailable: false as boolean, isEnabled: false as boolean, toggle() {} };

  async openPiP() {}
  async closePiP() {}

  @action
  setIsPiPOpen(value: boolean) {
    if (value === this.isPiPOpen) return;
    this.isPiPOpen = value;
    eventBus.post(UiEvent.PipOpen, { value });
  }
}
