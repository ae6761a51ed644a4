/*
 * Fills the common panel with the last active speaker and asks useGoToPeerControl whether their
 * tile is out of view. Being an observer, it is drawn again when the speaker or their tracks
 * change.
 */
import AudioLines from 'lucide-react/icons/audio-lines';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { colors } from '#ui-kit/palettes.ts';
import { useGoToPeerControl } from '../pagination/useGoToPeerControl.ts';
import { BasePanel } from './BasePanel.tsx';

/** Who speaks, also when the tile is on another page. */
export const ActiveSpeakerPanel = observer(() => {
  const { t } = useTranslation();
  const { lastActiveSpeaker } = useStores().roomStore.activeSpeakers;
  // The store may still name a speaker whose microphone track is no longer active. The peer is
  // null then: title and warning go, the icon takes the secondary colour and the button hides.
  const peer = lastActiveSpeaker?.hasActiveMicTrack ? lastActiveSpeaker : null;
  const { isGoToControlVisible, onGoToControlClick } = useGoToPeerControl(peer);
  return (
    <BasePanel
      icon={<Icon of={AudioLines} color={peer ? colors.successBase : colors.secondary03} />}
      title={peer?.name ?? ''}
      warning={peer && !peer.hasActiveCameraPublishers ? t('room.gridPanels.peerWithoutCamera') : undefined}
      isGoToButtonVisible={isGoToControlVisible}
      onGoToButtonClick={onGoToControlClick}
    />
  );
});
