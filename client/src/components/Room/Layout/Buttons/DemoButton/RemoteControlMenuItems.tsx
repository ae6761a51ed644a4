/*
 * Offers the rows for remote control of the sharer's screen. The state comes from
 * useRemoteControlActions: a pending request replaces the asking row with a waiting label and a
 * cancel button, and a control in progress gives moderators a row to end it. Requests are
 * addressed to the sharer, while ending looks up the controlled peer in the grid.
 */
import MonitorX from 'lucide-react/icons/monitor-x';
import MousePointerClick from 'lucide-react/icons/mouse-pointer-click';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useRemoteControlActions } from '#hooks/useRemoteControlActions.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import styles from './DemoButton.module.css';

/** Asks for mouse and keyboard of the computer whose screen is shown; moderators also take them back from others. */
export const RemoteControlMenuItems = observer(({ sharer }: { sharer: Peer }) => {
  const { t } = useTranslation();
  const { grid, myPeer, roomScreenVideoTracks } = useStores().roomStore;
  const actions = useRemoteControlActions();
  // All hooks stand above this return, so their order holds when the sharer or its features
  // change.
  if (!deviceDetector.hasDisplayMedia || !sharer.features.canBeRemoteControlled()) return null;

  const { hasRemoteControl } = actions;
  // Disables the asking row and picks its text. Two shared screens are enough for it, even if
  // nobody controls either of them.
  const isTaken = roomScreenVideoTracks.length > 1 || actions.isBusy || hasRemoteControl;
  const finish = () => {
    // Searched anew on each click, so the peer controlled at that moment is used, which need not
    // be the sharer.
    const controlled = grid.slots.demo.find((slot) => slot.isPeerSlot() && slot.peer.isRemoteControlled);
    // The repeated isPeerSlot check narrows the type, since find does not carry the callback's
    // check over to its result. Without a controlled peer the click does nothing.
    if (controlled?.isPeerSlot()) void actions.finishRemoteControl(controlled.peer.peerId);
  };
  return (
    <>
      {actions.isRemoteControlRequested ? (
        <li className={styles.request}>
          <IconButton
            id="waiting-for-demo-control"
            size="small"
            disabled
            icon={<Icon of={MousePointerClick} />}
            text={t('remoteControl.waitingForPermission')}
          />
          <IconButton
            id="cancel-waiting-for-demo-control"
            size="small"
            variant="red"
            subVariant="clear"
            text={t('common.cancel')}
            icon={<Icon of={X} />}
            onClick={() => void actions.abortRemoteControlRequest()}
          />
        </li>
      ) : (
        <MenuItem
          id="take-demo-control"
          icon={<Icon of={MousePointerClick} />}
          disabled={isTaken}
          onClick={() => void actions.requestRemoteControl(sharer.peerId)}
        >
          {t(isTaken ? 'remoteControl.alreadyControlled' : 'remoteControl.takeDemoControl')}
        </MenuItem>
      )}
      {hasRemoteControl && myPeer?.isModerator && (
        <MenuItem id="stop-remote-control" icon={<Icon of={MonitorX} />} variant="red" onClick={finish}>
          {t('remoteControl.finishParticipantRemoteControl')}
        </MenuItem>
      )}
    </>
  );
});
