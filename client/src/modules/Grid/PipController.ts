import { action, observable } from 'mobx';
import { eventBus } from '../Bus/eventBus.ts';
import { UiEvent } from '../Shared/busEvents.ts';

/** The small window that shows the call over other programs. It can't be opened yet. */
export class PipController {
  @observable accessor isPiPOpen = false;

  @action
  setIsPiPOpen(value: boolean) {
    if (value === this.isPiPOpen) return;
    this.isPiPOpen = value;
    eventBus.post(UiEvent.PipOpen, { value });
  }
}
