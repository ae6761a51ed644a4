/*
 * Draws the zoom buttons of one tile in one of three shapes: a lone reset button on a mobile
 * device, one collapsed button, or the whole row. The scale and the limits come from the shared
 * demoSlotZoom state, and the component observes it. Whether the row is open is decided by the
 * parent through isExpanded, so nothing is remembered here. Clicks go either to demoSlotZoom,
 * which changes the picture, or to the parent's callbacks, which open and close the row.
 */
import Fullscreen from 'lucide-react/icons/fullscreen';
import ZoomIn from 'lucide-react/icons/zoom-in';
import ZoomOut from 'lucide-react/icons/zoom-out';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Slot } from '#modules/Grid/Slot.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './ZoomButtons.module.css';

interface ZoomButtonsProps {
  slot: Slot;
  isExpanded: boolean;
  onExpand(): void;
  onCollapse(): void;
}

/** One button that opens into a row: back to the whole picture, smaller, how large it is, larger. */
export const ZoomButtons = observer(({ slot, isExpanded, onExpand, onCollapse }: ZoomButtonsProps) => {
  const { t } = useTranslation();
  const { demoSlotZoom } = useStores().roomStore.grid.slots;
  const { scale } = demoSlotZoom.getState(slot);
  // Scale 1 is the whole picture. At exactly 1 there is nothing to reset, so the reset button is
  // disabled.
  const isZoomed = scale > 1;
  const canZoomIn = demoSlotZoom.canZoomIn(slot);
  const resetText = t('room.demo.viewport.reset');
  const zoomInText = t('room.demo.viewport.zoomIn');

  // The row closes together with the reset, because at scale 1 the collapsed button is enough to
  // start again.
  const reset = () => {
    demoSlotZoom.reset(slot);
    onCollapse();
  };
  const resetButton = (
    <IconButton
      id="demo-slot-zoom-reset"
      size="small"
      icon={<Icon of={Fullscreen} />}
      tooltip={resetText}
      disabled={!isZoomed}
      onClick={reset}
    />
  );
  // On a mobile device isExpanded plays no part. At scale 1 this returns false, which React draws
  // as nothing.
  if (deviceDetector.isMobileDevice) return isZoomed && <div className={styles.panel}>{resetButton}</div>;

  // While the picture is magnified, the pointer entering the panel is enough to open the row. At
  // scale 1 it takes a click, so a mouse that merely passes over doesn't unfold it.
  if (!isExpanded) {
    return (
      <div className={styles.panel} onPointerEnter={() => isZoomed && onExpand()}>
        <IconButton
          id={isZoomed ? 'demo-slot-zoom-reset-collapsed' : 'demo-slot-zoom-in-collapsed'}
          size="small"
          icon={
            <span className={`${styles.icons} ${isZoomed ? styles.zoomed : ''}`}>
              <Icon of={ZoomIn} />
              <Icon of={Fullscreen} />
            </span>
          }
          tooltip={isZoomed ? resetText : zoomInText}
          disabled={!isZoomed && !canZoomIn}
          onClick={() => !isZoomed && onExpand()}
        />
      </div>
    );
  }
  // The scale is shown as a rounded percentage: 1.256 becomes 126%. The aria-live region lets a
  // screen reader announce the new value after each step.
  return (
    <div className={`${styles.panel} ${styles.expanded}`}>
      {resetButton}
      <IconButton
        id="demo-slot-zoom-out"
        size="small"
        icon={<Icon of={ZoomOut} />}
        tooltip={t('room.demo.viewport.zoomOut')}
        disabled={!demoSlotZoom.canZoomOut(slot)}
        onClick={() => demoSlotZoom.zoomOut(slot)}
      />
      <span aria-live="polite" className={styles.scale}>{`${Math.round(scale * 100)}%`}</span>
      <IconButton
        id="demo-slot-zoom-in"
        size="small"
        icon={<Icon of={ZoomIn} />}
        tooltip={zoomInText}
        disabled={!canZoomIn}
        onClick={() => demoSlotZoom.zoomIn(slot)}
      />
    </div>
  );
});
