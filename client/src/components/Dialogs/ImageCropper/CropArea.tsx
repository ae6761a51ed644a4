import { type KeyboardEvent, type PointerEvent, useRef } from 'react';
import styles from './CropArea.module.css';
import { type Crop, getFirstCrop, moveCrop, type Point, stretchCrop } from './cropGeometry.ts';

interface CropAreaProps {
  /** For screen readers. */
  label: string;
  /** Of the picture. */
  address: string;
  crop: Crop | null;
  isCircular: boolean;
  /** Width by height; without it any shape will do. */
  aspect?: number;
  onChange(crop: Crop): void;
  /** The person has let go. */
  onComplete(crop: Crop): void;
  onImageLoaded(image: HTMLImageElement): void;
  /** The file holds no picture that the browser can read. */
  onImageFailed(): void;
}

const corners = [
  { id: 'nw', x: 0, y: 0 },
  { id: 'ne', x: 1, y: 0 },
  { id: 'se', x: 1, y: 1 },
  { id: 'sw', x: 0, y: 1 },
] as const;

/** A picture with a frame that is moved and stretched. A press beside the frame draws a new one. */
export const CropArea = ({
  label,
  address,
  crop,
  isCircular,
  aspect,
  onChange,
  onComplete,
  onImageLoaded,
  onImageFailed,
}: CropAreaProps) => {
  const image = useRef<HTMLImageElement>(null);
  /** What a movement of the pointer makes of the crop; nothing while nobody drags. */
  const drag = useRef<((pointer: Point) => Crop) | null>(null);

  const getPointer = (event: PointerEvent): Point => {
    const { left, top } = image.current!.getBoundingClientRect();
    return { x: event.clientX - left, y: event.clientY - top };
  };

  const start = (event: PointerEvent<HTMLDivElement>) => {
    if (!crop || event.button !== 0) return;
    const picture = image.current!;
    const pressed = getPointer(event);
    const { part } = (event.target as HTMLElement).dataset;
    const corner = corners.find(({ id }) => id === part);
    if (part === 'frame') {
      drag.current = ({ x, y }) => moveCrop(crop, { x: x - pressed.x, y: y - pressed.y }, picture);
    } else {
      // The corner across from the one that is held.
      const fixed = corner
        ? { x: crop.x + (1 - corner.x) * crop.width, y: crop.y + (1 - corner.y) * crop.height }
        : pressed;
      drag.current = (pointer) => stretchCrop(fixed, pointer, picture, aspect);
    }
    event.currentTarget.setPointerCapture(event.pointerId);
  };
  const end = () => {
    if (drag.current && crop) onComplete(crop);
    drag.current = null;
  };

  /** Arrows move the frame, and with Shift they stretch it. */
  const onKeyDown = (event: KeyboardEvent) => {
    const by = steps[event.key];
    if (!by || !crop) return;
    event.preventDefault();
    const picture = image.current!;
    // With an aspect the width alone counts.
    const far = aspect
      ? { x: crop.x + crop.width + by.x + by.y, y: crop.y }
      : { x: crop.x + crop.width + by.x, y: crop.y + crop.height + by.y };
    const next = event.shiftKey ? stretchCrop(crop, far, picture, aspect) : moveCrop(crop, by, picture);
    onChange(next);
    onComplete(next);
  };

  return (
    <div
      className={styles.area}
      onPointerDown={start}
      onPointerMove={(event) => drag.current && onChange(drag.current(getPointer(event)))}
      onPointerUp={end}
      onPointerCancel={end}
    >
      <img
        ref={image}
        src={address}
        alt=""
        draggable={false}
        className={styles.picture}
        onError={onImageFailed}
        onLoad={({ currentTarget }) => {
          const { naturalWidth, naturalHeight, parentElement } = currentTarget;
          // At once: the crop is measured in the size that the picture gets by it.
          parentElement!.style.setProperty('--aspect', String(naturalWidth / naturalHeight));
          const first = getFirstCrop(currentTarget, aspect);
          onImageLoaded(currentTarget);
          onChange(first);
          onComplete(first);
        }}
      />
      {crop && (
        // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- no element is a frame that moves
        <div
          // oxlint-disable-next-line jsx-a11y/prefer-tag-over-role -- nor does it hold fields
          role="group"
          aria-label={label}
          data-part="frame"
          data-testid="crop-frame"
          // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- the arrow keys work it
          tabIndex={0}
          className={styles.frame}
          style={{ left: crop.x, top: crop.y, width: crop.width, height: crop.height }}
          onKeyDown={onKeyDown}
        >
          <div className={`${styles.shade} ${isCircular ? styles.round : ''}`} />
          {corners.map(({ id, x, y }) => (
            <span
              key={id}
              data-part={id}
              className={styles.corner}
              style={{ left: `${x * 100}%`, top: `${y * 100}%` }}
            />
          ))}
        </div>
      )}
    </div>
  );
};

const steps: Partial<Record<string, Point>> = {
  ArrowLeft: { x: -4, y: 0 },
  ArrowRight: { x: 4, y: 0 },
  ArrowUp: { x: 0, y: -4 },
  ArrowDown: { x: 0, y: 4 },
};
