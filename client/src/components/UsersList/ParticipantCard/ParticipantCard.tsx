/*
 * Renders one row of the participant list: the user card with its outline, the extra menu, network
 * quality, and the drawing, control, screen and device buttons. Each bag hook turns the peer into
 * the props of its button, and the card only places them. The open state of the menu is kept here
 * because it affects both the outline and the menu button's class.
 */
import Hand from 'lucide-react/icons/hand';
import { computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useMemo, useState } from 'react';
import { NetworkQualityIndicator } from '#modules/NetworkQuality/components/NetworkQualityIndicator.tsx';
import type { Peer } from '#modules/Peers/Peer.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { UserCard } from '#ui-kit/components/UserCard.tsx';
import { colors } from '#ui-kit/palettes.ts';
import { describePeer } from '../describePeer.ts';
import { ParticipantsGroupType } from '../participantsGroups.ts';
import { ParticipantCameraButton } from './CameraButton/CameraButton.tsx';
import { ParticipantExtraMenuButton } from './ExtraMenu/ParticipantExtraMenuButton.tsx';
import { useParticipantExtraMenuBag } from './ExtraMenu/useParticipantExtraMenuBag.ts';
import { ParticipantMicrophoneButton } from './MicrophoneButton/MicrophoneButton.tsx';
import styles from './ParticipantCard.module.css';
import { RemoteControlButton } from './RemoteControlButton.tsx';
import { RemoteDrawingButton } from './RemoteDrawingButton.tsx';
import { ScreenButton } from './ScreenButton.tsx';
import { useCameraButtonBag } from './useCameraButtonBag.ts';
import { useMicrophoneButtonBag } from './useMicrophoneButtonBag.ts';
import { useScreenButtonBag } from './useScreenButtonBag.ts';

interface ParticipantCardProps {
  peer: Peer;
  /**
   * Only the group of raised hands changes the row, by putting a hand icon in front of it.
   */
  groupType: ParticipantsGroupType;
}

/** A participant in the list, with what the viewer may do to them. */
export const ParticipantCard = observer(({ peer, groupType }: ParticipantCardProps) => {
  const { uiStore } = useStores();
  const isSpeaking = useIsSpeaking(peer);
  const [isMenuOpen, setMenuOpen] = useState(false);
  // The bag hooks read observables while this component renders, so it must stay an `observer` for
  // the buttons to follow the stores.
  const extraMenu = useParticipantExtraMenuBag(peer);
  const camera = useCameraButtonBag(peer);
  const microphone = useMicrophoneButtonBag(peer);
  const screen = useScreenButtonBag(peer);

  const { features, isMe, peerId } = peer;
  // Speaking wins over an open menu: with both true the outline is `successBase`. With neither it
  // is undefined and the outlined class is left off.
  const outline = (isSpeaking && colors.successBase) || (isMenuOpen && colors.accentBase) || undefined;

  // The menu button appears only if at least one extra item is available. While its menu is open
  // it drops the `onHover` class.
  return (
    <div className={`${styles.row} ${uiStore.isMobileDeviceOrCompactView ? styles.withAllControls : ''}`}>
      {groupType === ParticipantsGroupType.RaisedHands && <Icon of={Hand} className={styles.hand} />}
      <UserCard
        data-testid="participant-card"
        avatarImage={peer.image}
        name={peer.name ?? ''}
        description={describePeer(peer)}
        className={`${styles.card} ${outline ? styles.outlined : ''}`}
        style={{ '--outline': outline } as CSSProperties}
        controls={
          <div className={styles.controls}>
            {Object.values(extraMenu.extraMenuItems).some(Boolean) && (
              <ParticipantExtraMenuButton
                peer={peer}
                bag={extraMenu}
                className={isMenuOpen ? '' : styles.onHover}
                isVisibleCallback={setMenuOpen}
              />
            )}
            {!isMe && (
              <NetworkQualityIndicator quality={peer.networkQuality} isSelf={false} popupAlignment="left-bottom" />
            )}
            {features.canRemoteDrawing() && <RemoteDrawingButton peerId={peerId} />}
            {features.canRemoteController() && <RemoteControlButton peerId={peerId} />}
            <ScreenButton {...screen} />
            <ParticipantCameraButton {...camera} />
            <ParticipantMicrophoneButton {...microphone} />
          </div>
        }
      />
    </div>
  );
});

/** Changes only for the card in question when somebody begins or ends to speak. */
function useIsSpeaking({ peerId }: Peer): boolean {
  const { activeSpeakers } = useStores().roomStore;
  // The computed value notifies the observing card only when its boolean flips, not at each change
  // to the set of speakers. `useMemo` keeps the same computed value between renders and makes a
  // new one if the set or the peer id changes.
  return useMemo(() => computed(() => activeSpeakers.has(peerId)), [activeSpeakers, peerId]).get();
}
