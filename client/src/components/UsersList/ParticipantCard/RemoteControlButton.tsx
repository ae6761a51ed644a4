/*
 * Shows one of two buttons, or none. While remote control is active, only the controller's row has
 * a button, the one that ends it. Otherwise a button to give control appears where the viewer's
 * current screen sharing permits it. Both go through `useRemoteControlActions`.
 */
import MonitorX from 'lucide-react/icons/monitor-x';
import MousePointerClick from 'lucide-react/icons/mouse-pointer-click';
import { observer } from 'mobx-react-lite';
import { ScreensharingKind } from '#bridge/types.ts';
import { useRemoteControlActions } from '#hooks/useRemoteControlActions.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { colors } from '#ui-kit/palettes.ts';
import { showWarningToast } from '#ui-kit/toasts.tsx';
import styles from './ParticipantCard.module.css';

/** Hands mouse and keyboard of this computer to a participant, and takes them back. */
export const RemoteControlButton = observer(({ peerId }: { peerId: string }) => {
  const { t } = useTranslation();
  const { participantStore, roomStore } = useStores();
  const { myPeer, participantPeers, roomScreenAndCustomVideoTracks } = roomStore;
  const actions = useRemoteControlActions();
  const isController = actions.controllerId === peerId;
  // Limits the loading state to the row of the participant concerned, as `isBusy` in the actions
  // does not depend on the row.
  const isBusy = actions.isBusy && isController;
  const common = { size: 'small', subVariant: 'clear', loading: isBusy, disabled: isBusy } as const;

  if (actions.hasRemoteControl) {
    if (!isController) return null;
    const finish = () => {
      // Finishing takes the id of the controlled peer, not of the controller this row belongs to,
      // so it is looked up first. If nobody is controlled, the click does nothing.
      const controlled = participantPeers.find(({ isRemoteControlled }) => isRemoteControlled);
      if (controlled) void actions.finishRemoteControl(controlled.peerId);
    };
    return (
      <IconButton
        {...common}
        id="finish-participant-control"
        icon={<Icon of={MonitorX} />}
        iconColor={colors.errorBase}
        tooltip={t('remoteControl.finishRemoteControl')}
        onClick={finish}
      />
    );
  }

  const kind = participantStore.screenTrackSharing.desktopScreenSharingKind;
  // Needs a shared screen that is not a single window, and at most one screen or custom video
  // track of the viewer's own. With two such tracks the button disappears.
  const canGive =
    myPeer?.features.canBeRemoteControlled() &&
    myPeer.peerId !== peerId &&
    kind !== null &&
    kind !== ScreensharingKind.Window &&
    roomScreenAndCustomVideoTracks.filter(({ peerStore }) => peerStore.isMe).length <= 1;
  if (!canGive) return null;

  const give = () => {
    const receiver = participantPeers.find((peer) => peer.peerId === peerId);
    // A receiver who is no longer in the list also ends here with the warning, since the missing
    // feature check counts as unsupported.
    if (kind === ScreensharingKind.Region && !receiver?.features.canRegionRemoteController()) {
      showWarningToast(t('remoteControl.unsupportedPlatformForRegion'));
      return;
    }
    void actions.giveRemoteControl(peerId);
  };
  return (
    <IconButton
      {...common}
      id="give-participant-control"
      className={isBusy ? '' : styles.onHover}
      icon={<Icon of={MousePointerClick} />}
      tooltip={t('remoteControl.giveDemoControl')}
      onClick={give}
    />
  );
});
