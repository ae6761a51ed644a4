/*
 * Makes the two buttons that turn off the cameras or the microphones of a whole group. One
 * factory, turnOffAllButton, holds the common behaviour, and a Device describes what differs:
 * texts, icons, how to find active devices and how to turn them off. It is a function declaration
 * and therefore hoisted, so the constants above it can call it while the module loads.
 */
import Mic from 'lucide-react/icons/mic';
import MicOff from 'lucide-react/icons/mic-off';
import Video from 'lucide-react/icons/video';
import VideoOff from 'lucide-react/icons/video-off';
import type { LucideIcon } from 'lucide-react';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import type { RoomStore } from '#modules/Room/RoomStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Tooltip } from '#ui-kit/components/Tooltip.tsx';
import type { ParticipantsGroupType } from '../participantsGroups.ts';
import styles from './GroupControls.module.css';
import { getGroupPeers } from './groupPeers.ts';

/**
 * Everything in which the two buttons differ. The store comes in as an argument because it is
 * known only when a component renders.
 */
interface Device {
  id: string;
  text: 'userList.turnOffAllCameras' | 'userList.turnOffAllMicrophones';
  onIcon: LucideIcon;
  offIcon: LucideIcon;
  /**
   * Looks through the whole room; the button narrows the result down to its group.
   */
  findActive(room: RoomStore): readonly Peer[];
  /**
   * Gets the ids of everybody in the group, including those whose device is already off.
   */
  turnOff(room: RoomStore, peerIds: string[]): Promise<void>;
}

export const TurnOffAllCamerasButton = turnOffAllButton({
  id: 'turn-off-all-cameras',
  text: 'userList.turnOffAllCameras',
  onIcon: Video,
  offIcon: VideoOff,
  // Called while the button renders, so the observer notices when somebody's camera goes on or
  // off.
  findActive: (room) => room.participantsWithActiveCameraPublishers,
  turnOff: (room, peerIds) => room.devicesController.turnOffPeersCamera(peerIds),
});

export const TurnOffAllMicrophonesButton = turnOffAllButton({
  id: 'turn-off-all-microphones',
  text: 'userList.turnOffAllMicrophones',
  onIcon: Mic,
  offIcon: MicOff,
  findActive: (room) => room.participantsWithActiveMics,
  turnOff: (room, peerIds) => room.devicesController.turnOffPeersMicrophone(peerIds),
});

/** The viewer's own device goes off with those of the group. */
function turnOffAllButton({ id, text, onIcon, offIcon, findActive, turnOff }: Device) {
  // Runs once for each exported button. Calling the factory during a render would make a new
  // component type each time, and React would mount the button afresh.
  return observer(({ groupType }: { groupType: ParticipantsGroupType }) => {
    const { t } = useTranslation();
    const { roomStore } = useStores();
    const peers = getGroupPeers(roomStore, groupType);
    // Peers are compared by identity, so both lists must hold the same objects. If four people in
    // the room have the device on and two of them belong to a group of five, active is 2 and the
    // badge gets 2 of 5.
    const active = findActive(roomStore).filter((peer) => peers.includes(peer)).length;

    const tooltip = (
      <span className={styles.tooltip}>
        {t(text)}
        <Badge>{t('userList.working', { withActiveDevices: active, all: peers.length })}</Badge>
      </span>
    );
    // With nobody active the icon changes to the crossed-out one and the button is disabled.
    return (
      <Tooltip title={tooltip} placement="top">
        <IconButton
          id={id}
          size="small"
          subVariant="clear"
          aria-label={t(text)}
          icon={<Icon of={active ? onIcon : offIcon} />}
          disabled={!active}
          onClick={() =>
            void turnOff(
              roomStore,
              peers.map(({ peerId }) => peerId),
            )
          }
        />
      </Tooltip>
    );
  });
}
