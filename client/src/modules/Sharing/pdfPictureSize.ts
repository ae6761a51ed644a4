export interface Size {
  width: number;
  height: number;
}

export interface Box extends Size {
  left: number;
  top: number;
}

export const PDF_SHARING_MAX_SIZE: Readonly<Size> = { width: 2560, height: 1440 };

/** How large the video of a page is: a wide page is limited in its width, any other in its height. */
export function fitToLimit({ width, height }: Size): Size {
  const limit = PDF_SHARING_MAX_SIZE;
  const scale = width > height ? Math.min(1, limit.width / width) : Math.min(1, limit.height / height);
  return { width: Math.floor(width * scale), height: Math.floor(height * scale) };
}

/** As large as it can be without losing its shape, and in the middle. */
export function fitInside(picture: Size, frame: Size): Box {
  const scale = Math.min(frame.width / picture.width, frame.height / picture.height);
  const [width, height] = [picture.width * scale, picture.height * scale];
  return { left: (frame.width - width) / 2, top: (frame.height - height) / 2, width, height };
}
