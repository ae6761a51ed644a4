import type { PaymentStore } from '../Payment/PaymentStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';

/** What this participant receives of the others. */
export class PeersMedia {
  constructor(
    readonly room: RoomStore,
    readonly paymentStore: PaymentStore,
  ) {}
}
