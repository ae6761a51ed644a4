/*
 * Wraps a picture so that it can be magnified and moved inside a fixed frame, with the zoom
 * buttons laid over it. The outer component ties the frame element to demoSlotZoom for as long as
 * zoom can be used on the slot. The inner one turns the stored scale and pan into a CSS transform,
 * so the children themselves stay as they are. The controls are a sibling of the frame and
 * therefore are not scaled with the picture.
 */
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { gestureIgnoreProps } from '#modules/Grid/DemoSlotZoomSession.ts';
import type { Slot } from '#modules/Grid/Slot.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { HiddenFromRecorder } from '../../../../../Common/Visibility/Visibility.tsx';
import { useGridSlot } from '../../../useGridSlot.ts';
import { ZoomButtons } from './Controls/ZoomButtons.tsx';
import { useHoverVisibility } from './Controls/useHoverVisibility.ts';
import styles from './DemoSlotZoomViewport.module.css';

interface DemoSlotZoomViewportProps {
  slot: Slot;
  /** Where the mouse brings the buttons up: the whole tile. */
  interactionZone: HTMLElement | null;
  /** The picture. It is never drawn anew or resized when it is magnified. */
  children: ReactNode;
}

/** Clips a picture that can be looked at closely. */
export const DemoSlotZoomViewport = observer(({ slot, interactionZone, children }: DemoSlotZoomViewportProps) => {
  const { demoSlotZoom } = useStores().roomStore.grid.slots;
  const canUseZoom = demoSlotZoom.canUseZoom(slot);
  // Zoom that can't be used counts as no zoom, so the transform goes away in the same render,
  // before the effect below has reset the stored state.
  const isZoomed = canUseZoom && demoSlotZoom.isZoomed(slot);
  // Kept in state and not in a ref: setting it causes a render, and the effect below then runs
  // with the real element.
  const [viewport, setViewport] = useState<HTMLDivElement | null>(null);

  // The cleanup closes over the slot it was bound for. When the tile gets another slot, the old
  // one is unbound and set back first, and only then is the new one bound.
  useEffect(() => {
    if (!viewport || !canUseZoom) return;
    demoSlotZoom.bindViewport(slot, viewport);
    return () => {
      demoSlotZoom.unbind(slot);
      demoSlotZoom.reset(slot);
    };
  }, [demoSlotZoom, slot, viewport, canUseZoom]);

  return (
    <div className={styles.container}>
      <div ref={setViewport} className={`${styles.viewport} ${isZoomed ? styles.zoomed : ''}`}>
        <Magnified slot={slot} isOn={isZoomed}>
          {children}
        </Magnified>
      </div>
      <HiddenFromRecorder>
        {canUseZoom && <ZoomControls slot={slot} interactionZone={interactionZone} />}
      </HiddenFromRecorder>
    </div>
  );
});

/** The one thing that moves with every turn of the wheel. */
const Magnified = observer(({ slot, isOn, children }: { slot: Slot; isOn: boolean; children: ReactNode }) => {
  const { scale, panX, panY } = useStores().roomStore.grid.slots.demoSlotZoom.getState(slot);
  // The translation stands before the scale, so the pan is in pixels that are not magnified: with
  // panX 30 and scale 2, a point 100px from the transform origin lands at 30 + 2 * 100 = 230px.
  return (
    <div
      className={styles.content}
      style={
        isOn ? { transform: `translate(${panX}px, ${panY}px) scale(${scale})`, willChange: 'transform' } : undefined
      }
    >
      {children}
    </div>
  );
});

/**
 * Mounted only while zoom can be used, so the timers and listeners of the hook exist only then.
 * The panelRef must stay on the element around the buttons: a press outside it collapses the row,
 * a press inside does not.
 */
const ZoomControls = observer(({ slot, interactionZone }: Omit<DemoSlotZoomViewportProps, 'children'>) => {
  const { uiStore } = useStores();
  const { isUnderPanels } = useGridSlot();
  const { isVisible, isExpanded, panelRef, expandPanel, collapsePanel } = useHoverVisibility(slot, interactionZone);

  const isBelowHeader = isUnderPanels && !uiStore.isDesktopAppSharingActive;
  const classes = [styles.controls, isVisible && styles.visible, isBelowHeader && styles.belowHeader];
  return (
    <div ref={panelRef} {...gestureIgnoreProps} className={clsx(classes)}>
      <ZoomButtons slot={slot} isExpanded={isExpanded} onExpand={expandPanel} onCollapse={collapsePanel} />
    </div>
  );
});
