import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { NotWhiteLabelIFrame } from '../../../Common/Visibility/Visibility.tsx';
import { ConnectionIndicator } from '../Buttons/ConnectionIndicator/ConnectionIndicator.tsx';
import { InviteButton } from '../Buttons/InviteButton/InviteButton.tsx';
import { RegistrationButton } from '../Buttons/RegistrationButton/RegistrationButton.tsx';
import { RoomToolbarSettingsButton } from '../Buttons/SettingsButton/SettingsButton.tsx';
import { RecordPanel } from './Record/RecordPanel.tsx';
import styles from './RoomHeader.module.css';

/** On the left how the call goes, on the right what one can do for it. */
export const RoomHeaderToolbar = observer(() => {
  const { authStore, participantStore, roomStore } = useStores();
  const { isIframe, isWebinar, myPeer } = roomStore;
  const canRegister = !isIframe && !authStore.isUser && !isWebinar && !deviceDetector.isMobileDevice;
  const canInvite = myPeer?.isModerator || (isWebinar && participantStore.isWebinarHost);

  return (
    <div className={styles.toolbar}>
      <ConnectionIndicator />
      <RecordPanel />
      <hr className={styles.divider} />
      <NotWhiteLabelIFrame>
        {canRegister && <RegistrationButton />}
        {canInvite && <InviteButton />}
      </NotWhiteLabelIFrame>
      <RoomToolbarSettingsButton />
    </div>
  );
});
