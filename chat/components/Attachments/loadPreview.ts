import type { Size } from '#shared/containedPicture.ts';
import { isSmallPicture, loadPictureSize } from '#shared/pictureSize.ts';

/** The address of what is drawn of a picture: its own, or for a large one that of a small copy, which stands still. */
export function loadPreview(address: string): Promise<string> {
  const known = previews.get(address);
  if (known) return known;
  const preview = loadPictureSize(address).then((size) => (isSmallPicture(size) ? address : copyStill(address, size)));
  previews.set(address, preview);
  preview.then((source) => loaded.set(address, source)).catch(() => previews.delete(address));
  return preview;
}

/** What `loadPreview` has found for this address: the rows of a list keep their height when they come back into view. */
export const getLoadedPreview = (address: string) => loaded.get(address);

const previews = new Map<string, Promise<string>>();
const loaded = new Map<string, string>();

async function copyStill(address: string, { width, height }: Size): Promise<string> {
  // What the browser kept of it as a picture may lack the permission to read it.
  const response = await fetch(address).catch(() => fetch(address, { cache: 'reload' }));
  const shorterSide = Math.ceil((1000 * Math.min(width, height)) / Math.max(width, height));
  // From a file it is read beside the page's own thread. Some browsers turn a photograph only after they have shrunk it:
  // with one side named they keep its proportions either way, and with the shorter one it is never too large.
  const bitmap = await createImageBitmap(await response.blob(), {
    [width < height ? 'resizeWidth' : 'resizeHeight']: shorterSide,
    resizeQuality: 'medium',
  });
  const canvas = Object.assign(document.createElement('canvas'), { width: bitmap.width, height: bitmap.height });
  // Unlike a transfer, it keeps a photograph upright that the phone has only marked as turned.
  canvas.getContext('2d')!.drawImage(bitmap, 0, 0);
  const copy = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve));
  return URL.createObjectURL(copy!);
}
