/*
 * Fetches an SVG icon, colours it and turns it into a bitmap of 64 by 64 pixels. Failures end in
 * null, so a caller can go on without the icon.
 */
import type { PipLogger } from './pipFrame.ts';
import imageUrl from './speakerIcon.svg?no-inline';

/** What stands for a person whose picture isn't shown. Null where it can't be drawn, as in a worker. */
export async function loadSpeakerImageBitmap(color: string, logger: PipLogger): Promise<ImageBitmap | null> {
  if (typeof Image === 'undefined') return null;
  try {
    const response = await fetch(imageUrl, { credentials: 'include' });
    if (!response.ok) return null;
    // An SVG loaded as an image doesn't inherit the page's text colour, so the colour is written
    // into its source.
    const svg = (await response.text()).replaceAll('currentColor', color);
    return await rasterize(new Blob([svg], { type: 'image/svg+xml' }));
  } catch (error) {
    logger.error('PIP: speakerImage load error', { imageUrl, error });
    return null;
  }
}

async function rasterize(svg: Blob) {
  const image = new Image(SIZE, SIZE);
  image.src = URL.createObjectURL(svg);
  try {
    await image.decode();
    // The await keeps `finally` from revoking the address before the bitmap is made.
    return await createImageBitmap(image, { resizeWidth: SIZE, resizeHeight: SIZE, premultiplyAlpha: 'premultiply' });
  } finally {
    URL.revokeObjectURL(image.src);
  }
}

const SIZE = 64;
