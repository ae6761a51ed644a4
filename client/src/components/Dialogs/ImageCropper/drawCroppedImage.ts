import type { Crop } from './cropGeometry.ts';

/** Draws the crop of a shown picture into the canvas, as large as it stands on the screen. */
export function drawCroppedImage(
  canvas: HTMLCanvasElement | null,
  image: HTMLImageElement | null,
  crop: Partial<Crop> | null,
) {
  if (!canvas || !image || !crop) return;
  const { x = 0, y = 0, width = 0, height = 0 } = crop;
  const scaleX = image.naturalWidth / image.width;
  const scaleY = image.naturalHeight / image.height;
  const ratio = window.devicePixelRatio;

  canvas.width = width * ratio;
  canvas.height = height * ratio;
  const context = canvas.getContext('2d')!;
  context.setTransform(ratio, 0, 0, ratio, 0, 0);
  context.imageSmoothingQuality = 'high';
  context.drawImage(image, x * scaleX, y * scaleY, width * scaleX, height * scaleY, 0, 0, width, height);
}
