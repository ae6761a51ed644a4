import { type ComponentType, type PointerEvent as ReactPointerEvent, useEffect, useRef } from 'react';
import type { Size } from '#shared/containedPicture.ts';
import { pointOn } from '#modules/Sketch/canvas/canvasInput.ts';
import type { Point } from '#modules/Sketch/drawingModel.ts';
import {
  DRAFT_DRAG_THRESHOLD,
  type DraftGeometry,
  type DraftHandle,
  getDistance,
  resizeDraftGeometry,
} from './draftGeometry.ts';
import type { DraftState } from './draftStates.ts';
import styles from './draft.module.css';

/** Draws what is being placed and tells how it stands; null while there is nothing to place. */
export type DraftPreview = ComponentType<{
  geometry: DraftGeometry;
  onStateUpdate(state: DraftState | null): void;
}>;

interface DraftWidgetProps {
  /** The surface, which the box never leaves. */
  container: HTMLElement;
  geometry: DraftGeometry;
  minSize: Size;
  preview: DraftPreview;
  onGeometryChange(geometry: DraftGeometry): void;
  onStateUpdate(state: DraftState | null): void;
}

/** The box around what is being placed: it can be moved, and pulled at its edges and corners. */
export const DraftWidget = (props: DraftWidgetProps) => {
  const { container, geometry, minSize, preview: Preview, onGeometryChange, onStateUpdate } = props;
  const endDrag = useRef<() => void>(undefined);
  useEffect(() => () => endDrag.current?.(), []);

  /** Follows this pointer until it is let go, once it has gone that far; `place` gets the way from the press. */
  const follow = (event: ReactPointerEvent, threshold: number, place: (way: Point) => DraftGeometry) => {
    if (event.button !== 0 || !event.isPrimary) return;
    event.stopPropagation();
    endDrag.current?.();
    const start = pointOn(container, event);
    const ending = new AbortController();
    endDrag.current = () => ending.abort();
    let hasMoved = false;
    const move = (moved: PointerEvent) => {
      if (moved.pointerId !== event.pointerId) return;
      const current = pointOn(container, moved);
      hasMoved ||= getDistance(start, current) >= threshold;
      if (hasMoved) onGeometryChange(place({ x: current.x - start.x, y: current.y - start.y }));
    };
    const end = (ended: PointerEvent) => ended.pointerId === event.pointerId && ending.abort();
    document.addEventListener('pointermove', move, { signal: ending.signal });
    document.addEventListener('pointerup', end, { signal: ending.signal });
    document.addEventListener('pointercancel', end, { signal: ending.signal });
  };

  const { x, y, width, height } = geometry;
  const size = { width: container.clientWidth, height: container.clientHeight };
  return (
    <div
      data-draft-widget
      role="presentation"
      className={styles.widget}
      style={{ left: x, top: y, width, height }}
      onPointerDown={(event) =>
        follow(event, DRAFT_DRAG_THRESHOLD, (way) => ({ ...geometry, x: x + way.x, y: y + way.y }))
      }
    >
      <div className={styles.frame}>
        <Preview geometry={geometry} onStateUpdate={onStateUpdate} />
      </div>
      {handles.map((handle) => (
        <div
          key={handle}
          role="presentation"
          data-handle={handle}
          className={styles.handle}
          onPointerDown={(event) => {
            event.preventDefault();
            follow(event, 0, (way) => resizeDraftGeometry(geometry, handle, way, size, minSize));
          }}
        />
      ))}
    </div>
  );
};

/** The corners last: they lie over the edges. */
const handles: DraftHandle[] = ['n', 's', 'w', 'e', 'nw', 'ne', 'sw', 'se'];
