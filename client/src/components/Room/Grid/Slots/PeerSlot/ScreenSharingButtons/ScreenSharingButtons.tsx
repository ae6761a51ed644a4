/*
 * Puts together the buttons for working on what another participant shows, one for drawing and one
 * for taking control. It reads the slot and its peer from the grid context and turns the peer's
 * features into plain flags for the two buttons. The props for drawing pass through untouched.
 */
import { observer } from 'mobx-react-lite';
import type { SketchController } from '#modules/Sketch/canvas/SketchController.ts';
import type { DraftToolControls } from '../../../../../Sketch/draft/useDraftTools.tsx';
import { useStores } from '#modules/Root/StoresContext.ts';
import { TrackLabel } from '#shared/media.ts';
import { SlotRemoteDrawingButton } from '../SlotAnnotationsPanel/SlotRemoteDrawingButton.tsx';
import { useGridSlot } from '../../../useGridSlot.ts';
import styles from './ScreenSharingButtons.module.css';
import { TakeControlButton } from './TakeControlButton.tsx';

interface ScreenSharingButtonsProps {
  /**
   * Also decides whether control is offered: a custom video has no button for it.
   */
  videoTrackLabel: TrackLabel;
  /** On the tile with the own file. */
  localSketchController?: SketchController;
  /** Where notes and shapes can be placed. */
  draftToolControls?: DraftToolControls;
}

/** On another's screen or file: draw on it, or take mouse and keyboard of that computer. */
export const ScreenSharingButtons = observer(({ videoTrackLabel, ...drawing }: ScreenSharingButtonsProps) => {
  const { remoteDrawing } = useStores().roomStore;
  const { slot, peer } = useGridSlot();
  // Small tiles get no buttons. The check of the slot's kind also narrows its type before
  // isBigSlot is read.
  if (!peer || !slot.isPeerSlot() || !slot.isBigSlot) return null;

  const { features, peerId } = peer;
  // Drawing counts as unavailable only when both features are missing; either drawing or PDF
  // annotation is enough.
  return (
    <div className={styles.buttons}>
      <SlotRemoteDrawingButton
        peerId={peerId}
        isRemoteDrawer={remoteDrawing.isDrawer(peerId)}
        inUnavailable={!features.canBeRemoteDrawed() && !features.canBeRemotePdfAnnotated()}
        videoTrackLabel={videoTrackLabel}
        {...drawing}
      />
      {videoTrackLabel !== TrackLabel.CustomVideo && (
        <TakeControlButton
          peerId={peerId}
          isRemoteControlled={peer.isRemoteControlled}
          inUnavailable={!features.canBeRemoteControlled()}
        />
      )}
    </div>
  );
});
