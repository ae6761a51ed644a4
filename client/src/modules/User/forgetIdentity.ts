import { NEWCOMER_TOUR_KEY, SIGNED_UP_STORAGE_KEY } from '#shared/constants.ts';
import { addDiagnostics } from '#shared/diagnostics.ts';
import { removeLocalStorageItem, removeStoredItems } from '#shared/storage.ts';
import { ACCESS_LINK_KEY } from '../AccessLinks/accessLinkStorage.ts';
import { PAYMENT_KEY } from '../Payment/takeUpPayment.ts';
import { TICKET_KEY } from '../WaitingRoom/ticketKey.ts';

/** Local storage: the account that was last used with the name and contacts there. */
export const CONTACTS_OWNER_KEY = 'contactsOwner';

/**
 * After a sign-out: the next person in this browser must not go by the name and contacts of this one, which
 * `ParticipantIdentity` keeps there, nor be let into rooms in the place of this one.
 */
export function forgetIdentity() {
  for (const key of ['username', 'email', 'phone', CONTACTS_OWNER_KEY]) removeLocalStorageItem(key);
  for (const keyStart of [TICKET_KEY, ACCESS_LINK_KEY, SIGNED_UP_STORAGE_KEY, NEWCOMER_TOUR_KEY, PAYMENT_KEY]) {
    removeStoredItems(keyStart);
  }
  addDiagnostics({ userId: undefined, participantName: undefined, email: undefined, phone: undefined });
}
