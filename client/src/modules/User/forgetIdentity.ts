import { addDiagnostics } from '#shared/diagnostics.ts';
import { removeLocalStorageItem } from '#shared/storage.ts';

/**
 * After a sign-out: the next person in this browser must not go by the name and contacts of this one, which
 * `ParticipantIdentity` keeps there.
 */
export function forgetIdentity() {
  for (const key of ['username', 'email', 'phone']) removeLocalStorageItem(key);
  addDiagnostics({ userId: undefined, participantName: undefined, email: undefined, phone: undefined });
}
