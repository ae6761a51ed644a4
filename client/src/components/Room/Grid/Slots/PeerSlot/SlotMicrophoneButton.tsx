import { observer } from 'mobx-react-lite';
import { colors } from '#ui-kit/palettes.ts';
import { ParticipantMicrophoneButton } from '../../../../UsersList/ParticipantCard/MicrophoneButton/MicrophoneButton.tsx';
import { useMicrophoneButtonBag } from '../../../../UsersList/ParticipantCard/useMicrophoneButtonBag.ts';
import { usePeerSlotContext } from './peerSlotContext.ts';
import styles from './PeerSlotControls.module.css';

/** The microphone of the tile's participant, beside the name. */
export const SlotMicrophoneButton = observer(() => {
  const { peer } = usePeerSlotContext();
  const bag = useMicrophoneButtonBag(peer, colorsOnBadge);
  return (
    <ParticipantMicrophoneButton
      {...bag}
      data-stats="ui_room_slot_microphone_state"
      data-qa-is-mic-enable={peer.hasMicrophonePermission && peer.isAudioEnabled}
      data-qa-is-cam-enable={peer.hasCameraPermission && peer.isVideoEnabled}
      isClearButton
      disabledColor="none"
      iconColorHover={colors.contrast}
      className={styles.microphone}
    />
  );
});

/** The badge is dark in both themes, and the deep red of the dark one would be lost on it. */
const colorsOnBadge = {
  onIconColor: colors.success02,
  offIconColor: `color-mix(in srgb, ${colors.errorBase} 65%, ${colors.contrast})`,
  lockColor: colors.contrast,
};
