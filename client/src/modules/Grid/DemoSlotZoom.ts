import type { Slot } from './Slot.ts';

/** Magnified demonstrations. Nothing can be magnified yet. */
export class DemoSlotZoom {
  canUseZoom(_slot: Slot): boolean {
    return false;
  }
  isZoomed(_slot: Slot): boolean {
    return false;
  }
  resetForDemoId(_demoId: string, _slots: readonly Slot[]) {}
  resetForControlledScreenShare(_peerId: string, _slots: readonly Slot[]) {}
  clearAll() {}
}
