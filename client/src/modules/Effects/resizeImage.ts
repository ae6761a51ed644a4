/** Backgrounds are kept in the settings of the browser: no larger than a call shows them. */
const MAX_WIDTH = 1280;
const MAX_HEIGHT = 720;

/** The picture in a file as a JPEG. */
export async function resizeImageToDataUrl(file: File): Promise<string> {
  const address = URL.createObjectURL(file);
  try {
    const image = new Image();
    image.src = address;
    await image.decode();
    const [width, height] = fitImageSize(
      { width: image.naturalWidth, height: image.naturalHeight },
      MAX_WIDTH,
      MAX_HEIGHT,
    );
    const canvas = Object.assign(document.createElement('canvas'), { width, height });
    const context = canvas.getContext('2d')!;
    // A JPEG turns what is transparent black, with the black lines on it.
    context.fillStyle = '#fff';
    context.fillRect(0, 0, width, height);
    context.drawImage(image, 0, 0, width, height);
    return canvas.toDataURL('image/jpeg', 0.8);
  } finally {
    URL.revokeObjectURL(address);
  }
}

/** Only the longer side counts, each with a limit of its own. */
export function fitImageSize(
  { width, height }: { width: number; height: number },
  maxWidth: number,
  maxHeight: number,
): [width: number, height: number] {
  if (width > height && width > maxWidth) return [maxWidth, Math.round((height * maxWidth) / width)];
  if (height >= width && height > maxHeight) return [Math.round((width * maxHeight) / height), maxHeight];
  return [width, height];
}
