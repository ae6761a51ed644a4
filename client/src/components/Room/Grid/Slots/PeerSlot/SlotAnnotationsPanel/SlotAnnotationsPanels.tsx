/*
 * Connects the annotations toolbar to what it acts on, once for the participant's own material and
 * once for another's. The local panel works directly on a SketchController and offers the host
 * actions. The remote panel takes its tool settings from remoteDrawing, sends deletions through it
 * and passes no host actions, so those buttons are absent.
 */
import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import type { SketchController } from '#modules/Sketch/canvas/SketchController.ts';
import type { DraftToolControls } from '../../../../../Sketch/draft/useDraftTools.tsx';
import { SlotAnnotationsPanel } from './SlotAnnotationsPanel.tsx';

interface SlotAnnotationsPanelLocalProps {
  /** This participant. */
  peerId: string;
  /**
   * Its state serves as the tool settings of the panel.
   */
  localSketchController: SketchController;
  draftToolControls?: DraftToolControls;
}

/** For what this participant shares: everything that is drawn there can be taken away. */
export const SlotAnnotationsPanelLocal = observer(
  ({ peerId, localSketchController: controller, draftToolControls: drafts }: SlotAnnotationsPanelLocalProps) => {
    const { remoteDrawing } = useStores().roomStore;
    return (
      <SlotAnnotationsPanel
        tools={controller.state}
        minStrokeWidth={4}
        maxStrokeWidth={100}
        stepStrokeWidth={1}
        onDeleteMyPaths={() => controller.deleteDrawerPaths({ drawerId: peerId, notThis: false })}
        draftToolsAvailable={Boolean(drafts)}
        hostActions={{
          // With notThis set, the same call that deletes the own paths spares them and takes the
          // others. The erasable drawers are then forgotten by the same rule, so that
          // remoteDrawing keeps in step with the sketch.
          deleteOthersPaths: () => {
            controller.deleteDrawerPaths({ drawerId: peerId, notThis: true });
            remoteDrawing.forgetErasableDrawers({ drawerId: peerId, notThis: true });
          },
          // An open draft uses up the undo: if discardDraft reports success, no finished drawing
          // is undone. That is why a draft alone is enough for canUndo.
          undo: () => drafts?.discardDraft() || controller.undoDrawing(peerId),
          redo: () => controller.redoDrawing(peerId),
          canUndo: Boolean(drafts?.hasDraft) || controller.canUndo(peerId),
          canRedo: controller.canRedo(peerId),
        }}
      />
    );
  },
);

/** For another's demonstration. */
export const SlotAnnotationsPanelRemote = observer(
  ({ draftToolControls }: { draftToolControls?: DraftToolControls }) => {
    const { myPeer, remoteDrawing } = useStores().roomStore;
    return (
      <SlotAnnotationsPanel
        tools={remoteDrawing}
        onDeleteMyPaths={() => {
          // Without an own peer there is no drawer to delete for, and the click does nothing.
          if (myPeer) void remoteDrawing.deleteDrawerPaths({ drawerId: myPeer.peerId, notThis: false });
        }}
        draftToolsAvailable={Boolean(draftToolControls)}
      />
    );
  },
);
