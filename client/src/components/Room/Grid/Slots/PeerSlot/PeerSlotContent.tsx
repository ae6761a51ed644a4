/*
 * Fills a camera tile with the video and the controls over it, taking the peer from the tile's
 * context. While the speaker's tile shows this participant, an icon takes the place of the picture
 * here.
 */
import AudioLines from 'lucide-react/icons/audio-lines';
import { RumMeasurementId } from '#modules/Telemetry/rum.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { usePeerSlotContext } from './peerSlotContext.ts';
import { PeerSlotControls } from './PeerSlotControls.tsx';
import styles from './PeerSlot.module.css';
import { useFirstFrameMeasurement } from './VideoTrack/useFirstFrameMeasurement.ts';
import { VideoTrack } from './VideoTrack/VideoTrack.tsx';

interface PeerSlotContentProps {
  handleDoubleClick(): void;
  /** The root of the tile. */
  root: HTMLElement | null;
  /** The tile that follows the speaker shows this participant at the moment. */
  hasDynamicSlotPlaceHolder: boolean;
}

export const PeerSlotContent = ({ handleDoubleClick, root, hasDynamicSlotPlaceHolder }: PeerSlotContentProps) => {
  const { peer } = usePeerSlotContext();
  // The first-frame measurement learns of the video element through this setter, so it must be
  // passed on to VideoTrack.
  const { onSetVideoElement } = useFirstFrameMeasurement(RumMeasurementId.CameraEnable, peer);
  // The video is hidden by a class and not removed, so the same component stays mounted when the
  // placeholder comes and goes.
  return (
    <>
      {hasDynamicSlotPlaceHolder && (
        <div className={styles.placeholder}>
          <Icon of={AudioLines} />
        </div>
      )}
      <VideoTrack
        setVideoElement={onSetVideoElement}
        onDoubleClick={handleDoubleClick}
        className={hasDynamicSlotPlaceHolder ? styles.hidden : undefined}
      />
      <PeerSlotControls handleDoubleClick={handleDoubleClick} root={root} />
    </>
  );
};
