/*
 * Holds an editable copy of participantStore.name and saves it. The copy follows the store until
 * change accepts a first edit; from then on the typed text stays. Saving goes to the account
 * first, then to the chat and the call.
 */
import { useState } from 'react';
import { useObserved } from '#hooks/useObserved.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { MAX_PARTICIPANT_NAME_LENGTH, PARTICIPANT_NAME_MIN_LENGTH } from '#shared/constants.ts';
import { cutParticipantName } from '#shared/names.ts';
import { showErrorToast, showSuccessToast } from '#ui-kit/toasts.tsx';

export const isNameLongEnough = (name: string) => name.trim().length >= PARTICIPANT_NAME_MIN_LENGTH;

/** The name under which the person appears, as they are changing it. */
export function useEditedName() {
  const { t } = useTranslation();
  const { authStore, userStore, participantStore } = useStores();
  const [userName, setUserName] = useState(cutParticipantName(participantStore.name));
  const [isChanged, setChanged] = useState(false);
  useObserved(
    () => participantStore.name,
    (name) => !isChanged && setUserName(cutParticipantName(name)),
  );

  const change = (name: string) => {
    // A text over the limit is refused whole, not cut, so the field keeps what it had. The same
    // text again doesn't count as an edit.
    if (name.length > MAX_PARTICIPANT_NAME_LENGTH || name === userName) return;
    setUserName(name);
    setChanged(true);
  };

  const save = async () => {
    // Nothing is sent for an untouched name or one that is too short without its outer spaces.
    if (!isChanged || !isNameLongEnough(userName)) return;
    const name = userName.trim();
    // Guests skip the account. For users an error ends the saving here, before the others in the
    // room see the new name.
    if (authStore.isUser && (await userStore.updateUser({ username: name })).error) {
      showErrorToast(t('userProfile.failedToUpdateProfile'));
      return;
    }
    participantStore.renameInChat(name);
    await participantStore.renameSelf(name);
    showSuccessToast(t('userProfile.nameChanged'));
  };

  return { userName, change, save };
}
