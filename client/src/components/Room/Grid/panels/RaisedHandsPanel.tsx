/*
 * Shows the first participant in the room's list of raised hands, with a warning about the devices
 * they don't have on. The peer goes through useGoToPeerControl for the button and through
 * missingDevices for the warning, and BasePanel draws the result.
 */
import Hand from 'lucide-react/icons/hand';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { colors } from '#ui-kit/palettes.ts';
import { useGoToPeerControl } from '../pagination/useGoToPeerControl.ts';
import { BasePanel } from './BasePanel.tsx';

/** Who raised a hand first. */
export const RaisedHandsPanel = observer(() => {
  const { t } = useTranslation();
  // An empty list gives undefined here, and the hook takes a Peer or null.
  const peer = useStores().roomStore.usersWithRaisedHand[0] ?? null;
  const { isGoToControlVisible, onGoToControlClick } = useGoToPeerControl(peer);
  const missing = peer && missingDevices(peer);
  return (
    <BasePanel
      icon={<Icon of={Hand} color={peer ? colors.warningBase : colors.secondary03} />}
      title={peer?.name ?? ''}
      warning={missing ? t(`room.gridPanels.${missing}`) : undefined}
      isGoToButtonVisible={isGoToControlVisible}
      onGoToButtonClick={onGoToControlClick}
    />
  );
});

/**
 * Returns the last part of a key under room.gridPanels, so these strings and the translations must
 * change together. Null means that camera and microphone are both active, and no warning is drawn.
 */
function missingDevices({ hasActiveCameraPublishers: hasCamera, hasActiveMicTrack: hasMicrophone }: Peer) {
  if (!hasCamera) return hasMicrophone ? 'peerWithoutCamera' : 'peerWithoutCameraAndMicrophone';
  return hasMicrophone ? null : 'peerWithoutMicrophone';
}
