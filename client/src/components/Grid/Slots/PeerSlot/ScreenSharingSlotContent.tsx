import { RumMeasurementId } from '../../../../modules/Telemetry/rum.ts';
import { usePeerSlotContext } from './peerSlotContext.ts';
import { PeerSlotControls } from './PeerSlotControls.tsx';
import { useFirstFrameMeasurement } from './VideoTrack/useFirstFrameMeasurement.ts';
import { VideoTrack } from './VideoTrack/VideoTrack.tsx';

/** A screen or a file that a participant shows. Until it has a header, name and buttons lie over the picture. */
export const ScreenSharingSlotContent = ({ handleDoubleClick }: { handleDoubleClick(): void }) => {
  const { peer } = usePeerSlotContext();
  const { onSetVideoElement } = useFirstFrameMeasurement(RumMeasurementId.ScreenSharingStart, peer);
  return (
    <>
      <VideoTrack setVideoElement={onSetVideoElement} onDoubleClick={handleDoubleClick} />
      <PeerSlotControls handleDoubleClick={handleDoubleClick} showName />
    </>
  );
};
