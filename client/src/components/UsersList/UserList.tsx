/*
 * Stacks the participant list, an optional activity button and the footer into one panel. It
 * decides only whether the button is shown; the parts read their own data.
 */
import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { PulseButton } from './PulseButton.tsx';
import styles from './UserList.module.css';
import { UserListFooter } from './UserListFooter.tsx';
import { UserListInner } from './UserListInner.tsx';

/** Everybody in the call, with what this participant may do to them. */
export const UserList = observer(() => {
  const { participantStore, uiStore } = useStores();
  // Needs the room permission, a device that is not mobile and no active desktop sharing. Missing
  // permissions hide the button too.
  const isActivityShown =
    participantStore.roomPermissions?.canUseRoomActivity &&
    !deviceDetector.isMobileDevice &&
    !uiStore.isDesktopAppSharingActive;

  return (
    <div className={styles.panel}>
      <UserListInner />
      {isActivityShown && (
        <div className={styles.activity}>
          <PulseButton />
        </div>
      )}
      <UserListFooter />
    </div>
  );
});
