export interface Size {
  width: number;
  height: number;
}

export interface Point {
  x: number;
  y: number;
}

/** In pixels of the picture as it is shown. */
export type Crop = Point & Size;

/** What is chosen when the picture appears: nearly a third of it, in its middle. */
export function getFirstCrop(picture: Size, aspect?: number): Crop {
  const wanted = { width: picture.width * 0.3, height: picture.height * 0.3 };
  const width = aspect ? Math.min(wanted.width, picture.height * aspect) : wanted.width;
  const height = aspect ? width / aspect : wanted.height;
  return { x: (picture.width - width) / 2, y: (picture.height - height) / 2, width, height };
}

/** The crop moved as far as the picture reaches. */
export function moveCrop(crop: Crop, by: Point, picture: Size): Crop {
  return {
    ...crop,
    x: clamp(crop.x + by.x, picture.width - crop.width),
    y: clamp(crop.y + by.y, picture.height - crop.height),
  };
}

/** The crop between a corner that stays and the pointer. With an aspect the larger side of the movement counts. */
export function stretchCrop(corner: Point, pointer: Point, picture: Size, aspect?: number): Crop {
  const x = clamp(pointer.x, picture.width);
  const y = clamp(pointer.y, picture.height);
  const isToRight = x >= corner.x;
  const isToBottom = y >= corner.y;
  let width = Math.abs(x - corner.x);
  let height = Math.abs(y - corner.y);
  if (aspect) {
    const widest = isToRight ? picture.width - corner.x : corner.x;
    const highest = isToBottom ? picture.height - corner.y : corner.y;
    width = Math.min(Math.max(width, height * aspect), widest, highest * aspect);
    height = width / aspect;
  }
  return { x: isToRight ? corner.x : corner.x - width, y: isToBottom ? corner.y : corner.y - height, width, height };
}

const clamp = (value: number, largest: number) => Math.min(Math.max(value, 0), largest);
