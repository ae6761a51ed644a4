import type { Size } from './containedPicture.ts';

/**
 * How many points a picture has on each side. Nothing of it is drawn to learn that. Fails when it can't be loaded. A small
 * one has been loaded then; of a large one, which no page draws as it is, only the beginning.
 */
export async function loadPictureSize(address: string): Promise<Size> {
  const image = new Image();
  const readSize = () => ({ width: image.naturalWidth, height: image.naturalHeight });
  let timer: ReturnType<typeof setInterval> | undefined;
  try {
    return await new Promise<Size>((resolve, reject) => {
      image.addEventListener('load', () => resolve(readSize()));
      image.addEventListener('error', reject);
      image.src = address;
      // Browsers know the size after the first kilobytes, and tell nobody.
      timer = setInterval(() => {
        const size = readSize();
        if (isSmallPicture(size)) return;
        resolve(size);
        image.src = '';
      }, 50);
    });
  } finally {
    clearInterval(timer);
  }
}

/**
 * Whether a page can draw a picture as it is. Browsers draw every point of a moving one at every step, however little room it
 * has, and one of a few kilobytes can have so many that the page stops.
 */
export const isSmallPicture = ({ width, height }: Size) => width * height <= 1500 * 1500;
