import type { Size } from './containedPicture.ts';

/** How many points a picture has on each side. Nothing of it is drawn to learn that. Fails when it can't be loaded. */
export async function loadPictureSize(address: string): Promise<Size> {
  const image = new Image();
  await new Promise((resolve, reject) => {
    image.addEventListener('load', resolve);
    image.addEventListener('error', reject);
    image.src = address;
  });
  return { width: image.naturalWidth, height: image.naturalHeight };
}

/**
 * Whether a page can draw a picture as it is. Browsers draw every point of a moving one at every step, however little room it
 * has, and one of a few kilobytes can have so many that the page stops.
 */
export const isSmallPicture = ({ width, height }: Size) => width * height <= 1500 * 1500;
