/*
 * Lays out the tile of a shared screen or file: the video inside a zoom viewport, the controls
 * over it, and the surface for notes and shapes when there is one. The hook for drafts links two
 * distant places, since its surface goes over the picture while its tool controls go into the
 * header's buttons. The tile's root element is handed to the drafts, the zoom viewport and the
 * controls, so that all three work on the same tile.
 */
import FileText from 'lucide-react/icons/file-text';
import ScreenShare from 'lucide-react/icons/screen-share';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { RumMeasurementId } from '#modules/Telemetry/rum.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { useGridSlot } from '../../useGridSlot.ts';
import { SlotWithHeader } from '../SlotWithHeader/SlotWithHeader.tsx';
import { DemoSlotZoomViewport } from './DemoSlotZoomViewport/DemoSlotZoomViewport.tsx';
import { PeerConnectionMark } from './PeerConnectionMark.tsx';
import { usePeerSlotContext } from './peerSlotContext.ts';
import { PeerSlotControls } from './PeerSlotControls.tsx';
import styles from './PeerSlotControls.module.css';
import { useRemoteDrafts } from './RemoteSurface/useRemoteDrafts.tsx';
import { ScreenSharingButtons } from './ScreenSharingButtons/ScreenSharingButtons.tsx';
import { SlotMicrophoneButton } from './SlotMicrophoneButton.tsx';
import { useFirstFrameMeasurement } from './VideoTrack/useFirstFrameMeasurement.ts';
import { VideoTrack } from './VideoTrack/VideoTrack.tsx';

interface ScreenSharingSlotContentProps {
  /**
   * Given to the video and to the controls over it, so a double click can be taken by whichever of
   * them receives it.
   */
  handleDoubleClick(): void;
  /** The root of the tile. */
  root: HTMLElement | null;
}

/** A screen or a file that a participant shows. Where there is no room for a header, name and buttons lie on it. */
export const ScreenSharingSlotContent = observer(({ handleDoubleClick, root }: ScreenSharingSlotContentProps) => {
  const { t } = useTranslation();
  const { slot, gridComposer } = useGridSlot();
  const { peer } = usePeerSlotContext();
  const { onSetVideoElement } = useFirstFrameMeasurement(RumMeasurementId.ScreenSharingStart, peer);
  // Stays above the early return, because React needs the same hooks in the same order on each
  // render. It also reads observable state, which this observer component tracks.
  const { draftSurface, draftToolControls } = useRemoteDrafts(root);
  // Narrows the slot's type for the peer-only fields used below.
  if (!slot.isPeerSlot()) return null;

  // One flag moves name and buttons between two places. When it is true, the header is dropped and
  // the controls over the picture get noButtons false and showName true; when it is false, both
  // values are reversed.
  const noHeader = gridComposer.isTemplate1024x180;
  return (
    <SlotWithHeader
      noHeader={noHeader}
      icon={<Icon of={slot.isCustomVideoSlot ? FileText : ScreenShare} size={20} />}
      title={
        <span className={styles.headerBadge}>
          <SlotMicrophoneButton />
          <span className={styles.name}>{peer.name || t('room.participantNameStub')}</span>
        </span>
      }
      statusIcons={!peer.isMe && <PeerConnectionMark peer={peer} />}
      controls={<ScreenSharingButtons videoTrackLabel={slot.videoTrackLabel} draftToolControls={draftToolControls} />}
    >
      <DemoSlotZoomViewport slot={slot} interactionZone={root}>
        <VideoTrack setVideoElement={onSetVideoElement} onDoubleClick={handleDoubleClick} />
      </DemoSlotZoomViewport>
      <PeerSlotControls handleDoubleClick={handleDoubleClick} root={root} noButtons={!noHeader} showName={noHeader} />
      {draftSurface}
    </SlotWithHeader>
  );
});
