import type { Crop } from './cropGeometry.ts';

/** Draws the crop of a shown picture into the canvas, as large as it stands on the screen. */
export function drawCroppedImage(
  canvas: HTMLCanvasElement | null,
  image: HTMLImageElement | null,
  crop: Partial<Crop> | null,
) {
  if (!canvas || !image || !crop) return;
  const { x = 0, y = 0, width = 0, height = 0 } = crop;
  const scale = window.devicePixelRatio;

  canvas.width = width * scale;
  canvas.height = height * scale;
  const context = canvas.getContext('2d')!;
  context.setTransform(scale, 0, 0, scale, 0, 0);
  context.imageSmoothingQuality = 'high';
  // Whole, since the parts of a drawing without a size of its own have no places that one could name.
  context.drawImage(image, -x, -y, image.width, image.height);
}
