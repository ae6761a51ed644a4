/*
 * Decides what a tile's header offers for drawing on a demonstration: nothing, a request button, a
 * waiting notice with a way to cancel, or the drawing controls. The checks run in that component
 * from the strictest down, and each early return lets the later ones rely on what was ruled out.
 * Requests and permissions live in remoteDrawing, so a change there moves the observed button from
 * one stage to the next. Once drawing is possible, Controls opens the local or the remote tools
 * panel.
 */
import PencilLine from 'lucide-react/icons/pencil-line';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import type { TrackLabel } from '#shared/media.ts';
import type { SketchController } from '#modules/Sketch/canvas/SketchController.ts';
import type { DraftToolControls } from '../../../../../Sketch/draft/useDraftTools.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { SlotButton } from '../../SlotButton.tsx';
import { useGridSlot } from '../../../useGridSlot.ts';
import styles from './Annotations.module.css';
import { SlotAnnotationsPanelLocal, SlotAnnotationsPanelRemote } from './SlotAnnotationsPanels.tsx';

interface SlotRemoteDrawingButtonProps {
  /** Whose demonstration the tile shows. */
  peerId: string;
  /** That participant draws on something else. */
  isRemoteDrawer: boolean;
  /**
   * Disables the request button, but hides neither a pending request nor the controls.
   */
  inUnavailable: boolean;
  videoTrackLabel: TrackLabel;
  /** On the tile with the own file. */
  localSketchController?: SketchController;
  /** Where notes and shapes can be placed. */
  draftToolControls?: DraftToolControls;
}

/** In the header of a big demonstration: asks to draw on it, and opens what one draws with. */
export const SlotRemoteDrawingButton = observer((props: SlotRemoteDrawingButtonProps) => {
  // All hooks are called before the first early return, because React needs them in the same order
  // on every render.
  const { peerId: hostId, isRemoteDrawer, inUnavailable, videoTrackLabel, localSketchController } = props;
  const { t } = useTranslation();
  const { myPeer, remoteDrawing, isRemoteDrawingAllowed } = useStores().roomStore;
  const { peer } = useGridSlot();
  const drawerId = myPeer?.peerId;
  // A demonstration is identified by the producer of the track under this label. The value is
  // undefined when the tile's peer has no such track, as can be the case with an own file.
  const demoId = peer?.mediaTracks.get(videoTrackLabel)?.peerTrack.consumer.producerId;
  // Either of the two drawing features is enough.
  const canDraw = myPeer?.features.canRemoteDrawing() || myPeer?.features.canRegionRemoteDrawing();
  // Something to draw on is required as well: a demonstration that arrives as a track, or a local
  // sketch.
  if (!drawerId || !canDraw || !(demoId || localSketchController)) return null;
  // Nobody draws on the picture of their own screen.
  if (hostId === drawerId && !localSketchController) return null;
  // The rule is for others: the own file stays to be drawn on.
  if (!isRemoteDrawingAllowed && !localSketchController && !remoteDrawing.isHost(hostId)) return null;
  // Someone already drawing on one demonstration gets no button on the others. With A being drawn
  // on, the tile of B returns null, while the tile of A goes on to its controls.
  const drawnDemoId = remoteDrawing.getDrawerDemoId(drawerId);
  if (drawnDemoId && drawnDemoId !== demoId) return null;

  // Must come before the request button, or a person who is still waiting could ask a second time.
  if (demoId && remoteDrawing.isRemoteDrawingRequested({ hostId, drawerId, demoId })) {
    return (
      <div className={styles.row}>
        <SlotButton
          id="in-slot-cancel-waiting-for-demo-drawing"
          variant="red"
          icon={<Icon of={X} />}
          tooltip={t('remoteDrawing.cancelRequest')}
          onClick={() => void remoteDrawing.abortDrawingRequest(drawerId)}
        />
        {!deviceDetector.isMobileDevice && (
          <SlotButton
            id="in-slot-waiting-for-demo-drawing"
            disabled
            fullWidth
            icon={<Icon of={PencilLine} />}
            text={t('remoteDrawing.waitingForPermission')}
          />
        )}
      </div>
    );
  }

  // A host who gets this far has a local sketch, since the check above returned null without one.
  // Hosts therefore never have to ask for permission.
  if (hostId === drawerId || remoteDrawing.isMeDrawingOn(hostId, demoId)) return <Controls {...props} />;

  const isAsking = remoteDrawing.sessions.some(
    (session) => session.drawerId === hostId && session.isBusy && session.demoId === demoId,
  );
  // The click is ignored when there is no demoId, since a request needs one to say what it is for.
  return (
    <SlotButton
      id="in-slot-take-demo-drawing"
      containerProps={{ id: 'in-slot-take-demo-drawing-container' }}
      data-goal="screen_draw"
      icon={<Icon of={PencilLine} />}
      disabled={isRemoteDrawer || isAsking || inUnavailable}
      tooltip={t('remoteDrawing.askDrawingControls')}
      tooltipProps={{ tooltipContainerProps: { className: styles.hint } }}
      onClick={() => demoId && void remoteDrawing.requestDrawing({ hostId, demoId, drawerId })}
    />
  );
});

/**
 * Chooses the panel by the presence of a local sketch: with one the host's tools are shown,
 * without one those of a guest. The button beside it stays in place to open and close either.
 */
const Controls = observer(({ peerId, localSketchController, draftToolControls }: SlotRemoteDrawingButtonProps) => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  const { remoteDrawing } = roomStore;
  // Whether the panel is open is kept in the store and not in this component, so it outlasts an
  // unmount.
  const { isSlotAnnotationsPanelVisible: isOpen } = remoteDrawing;
  return (
    // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions -- keeps clicks among the tools from the header below
    <div
      className={`${styles.row} ${localSketchController ? styles.ownFile : ''} ${uiStore.isCompact ? styles.floating : ''}`}
      onClick={(event) => event.stopPropagation()}
    >
      {isOpen && localSketchController && (
        <SlotAnnotationsPanelLocal
          peerId={peerId}
          localSketchController={localSketchController}
          draftToolControls={draftToolControls}
        />
      )}
      {isOpen && !localSketchController && <SlotAnnotationsPanelRemote draftToolControls={draftToolControls} />}
      <SlotButton
        id="in-slot-take-demo-drawing-toggle-annotations-panel"
        isSelected={isOpen}
        icon={<Icon of={PencilLine} />}
        tooltip={t(isOpen ? 'remoteDrawing.closeDrawingControls' : 'remoteDrawing.openDrawingControls')}
        tooltipProps={{ placement: 'top' }}
        onClick={() => remoteDrawing.toggleSlotAnnotationsPanel()}
      />
    </div>
  );
});
