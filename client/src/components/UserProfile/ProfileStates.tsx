/*
 * Chooses the profile page from the state in uiStore. The pages move on by setting that state
 * themselves, so nothing is passed between them here.
 */
import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { ProfileDialogState } from '#modules/Ui/DialogState.ts';
import { ChangeEmail } from './ChangeEmail.tsx';
import { ChangePassword } from './ChangePassword.tsx';
import { SuccessRequest } from './SuccessRequest.tsx';
import { useEditedName } from './useEditedName.ts';
import { UserProfileMain } from './UserProfileMain.tsx';

/** The page of the profile that is open. A name that was typed stays while the person looks at the others. */
export const ProfileStates = observer(() => {
  const { uiStore } = useStores();
  // Called above the switch on purpose: inside UserProfileMain the typed name would be lost as
  // soon as another page took its place.
  const { userName, change, save } = useEditedName();
  switch (uiStore.userProfileDialogState) {
    case ProfileDialogState.PROFILE_DATA:
      return (
        <UserProfileMain
          userName={userName}
          handleUserNameChange={(event) => change(event.target.value)}
          handleUserNameOnSave={() => void save()}
        />
      );
    case ProfileDialogState.CHANGE_EMAIL:
      return <ChangeEmail />;
    case ProfileDialogState.CHANGE_PASSWORD:
      return <ChangePassword />;
    // Both outcomes share a page, which reads the same state to choose its words.
    case ProfileDialogState.CHANGE_EMAIL_REQUEST_SUCCESS:
    case ProfileDialogState.CHANGE_PASSWORD_REQUEST_SUCCESS:
      return <SuccessRequest />;
  }
});
