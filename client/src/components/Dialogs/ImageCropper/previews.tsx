/*
 * Draws small live pictures of the chosen crop, as two round avatars or as two flat logo boxes.
 * Both previews hand crop and image to CropCanvas, which redraws its canvas through
 * drawCroppedImage.
 */
import { type CSSProperties, useLayoutEffect, useRef } from 'react';
import type { Crop } from './cropGeometry.ts';
import { drawCroppedImage } from './drawCroppedImage.ts';
import styles from './previews.module.css';

export interface PreviewProps {
  /** While the person drags. */
  crop: Crop | null;
  /** After they have let go. */
  completedCrop: Crop | null;
  image: HTMLImageElement | null;
}

export const UserAvatarPreview = ({ crop, image }: PreviewProps) => (
  <div className={styles.column}>
    {[140, 32].map((size) => (
      <CropCanvas key={size} crop={crop} image={image} className={styles.round} style={{ width: size, height: size }} />
    ))}
  </div>
);

export const SpaceLogoPreview = ({ crop, image }: PreviewProps) => (
  <div className={styles.column}>
    {[286, 143].map((width) => {
      // The widths 286 and 143 give the heights 77 and 39, so the canvases may be 75 and 37 high.
      const height = Math.round(width * 0.27);
      return (
        <div key={width} className={styles.box} style={{ width, height }}>
          <CropCanvas crop={crop} image={image} style={{ maxWidth: '100%', maxHeight: height - 2 }} />
        </div>
      );
    })}
  </div>
);

interface CropCanvasProps extends Pick<PreviewProps, 'crop' | 'image'> {
  className?: string;
  style: CSSProperties;
}

const CropCanvas = ({ crop, image, ...canvasProps }: CropCanvasProps) => {
  const canvas = useRef<HTMLCanvasElement>(null);
  // A layout effect runs before the browser paints, so no frame shows the new crop with the old
  // drawing. It runs again when crop or image is another object, so a crop changed in place would
  // not be redrawn.
  useLayoutEffect(() => drawCroppedImage(canvas.current, image, crop), [crop, image]);
  return <canvas ref={canvas} {...canvasProps} />;
};
