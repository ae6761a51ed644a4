/*
 * Shows a button with the number of requests still waiting for an answer, of three kinds, and
 * behind it the list where they are answered. The queues are read from the room's stores while
 * rendering, so the observer redraws the counter when one of them changes. Whether the list is
 * open is kept in uiStore.
 */
import Bell from 'lucide-react/icons/bell';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { UserListRequest } from './Requests/UserListRequest.tsx';
import styles from './UserList.module.css';

/** The way to all that waits for this participant's answer. */
export const UserListFooter = observer(() => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  const { remoteControl, remoteDrawing, waitingRoomManagement } = roomStore;

  // Kinds with nobody waiting drop out here. With queues of 2, 0 and 5 two pairs remain, the
  // tooltip gets two lines and the counter shows 7.
  const requests = (
    [
      ['remoteDrawing.requestsButtonTooltip', remoteDrawing.waitingForRemoteDrawing.length],
      ['remoteControl.requestsButtonTooltip', remoteControl.waitingForRemoteControl.length],
      ['waitingRoom.requestsButtonTooltip', waitingRoomManagement.waitingUsers.length],
    ] as const
  ).filter(([, count]) => count > 0);

  // With no requests this is empty, and the tooltip below gets false.
  const lines = requests.map(([text, count]) => <span key={text}>{t(text, { count })}</span>);
  return (
    <>
      <div className={styles.footer}>
        <IconButton
          id="user-requests"
          size="small"
          icon={<Icon of={Bell} />}
          text={t('userRequests.requests')}
          counterValue={requests.reduce((sum, [, count]) => sum + count, 0)}
          tooltip={lines.length > 0 && <span className={styles.lines}>{lines}</span>}
          onClick={() => uiStore.openWaitingRooms()}
        />
      </div>
      {uiStore.isWaitingRoomsOpen && <UserListRequest onClose={() => uiStore.closeWaitingRooms()} />}
    </>
  );
});
