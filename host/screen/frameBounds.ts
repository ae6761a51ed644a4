import type { RegionRectangle } from '../bridge/types.ts';
import type { Display, Rectangle } from '../runtime/runtime.ts';

/** The frame's own line and the gap inside it are not shared. In physical pixels. */
const frameInset = 6;

/**
 * Half the display's size, in its middle. Windows measures a new window by the scale of the primary display: the ratio
 * is that scale to the one of the display itself.
 */
export function placeFrame(display: Rectangle, scaleRatio: number): Rectangle {
  const width = Math.round((display.width * scaleRatio) / 2);
  const height = Math.round((display.height * scaleRatio) / 2);
  return {
    x: Math.round(display.x + (display.width - width / scaleRatio) / 2),
    y: Math.round(display.y + (display.height - height / scaleRatio) / 2),
    width,
    height,
  };
}

/** No larger than the display, and wholly on it. */
export function clampInto(frame: Rectangle, display: Rectangle): Rectangle {
  const width = Math.min(frame.width, display.width);
  const height = Math.min(frame.height, display.height);
  return {
    x: Math.min(Math.max(frame.x, display.x), display.x + display.width - width),
    y: Math.min(Math.max(frame.y, display.y), display.y + display.height - height),
    width,
    height,
  };
}

/** What is shared inside the frame, as fractions of the display. */
export function regionOf(frame: Rectangle, display: Display, isMaximized: boolean): RegionRectangle {
  const { x, y, width, height } = display.bounds;
  const inset = isMaximized ? 0 : frameInset * (display.scaleFactor || 1);
  return {
    left: (frame.x - x + inset) / (width || 1),
    top: (frame.y - y + inset) / (height || 1),
    width: (frame.width - 2 * inset) / (width || 1),
    height: (frame.height - 2 * inset) / (height || 1),
  };
}

/** The shared part of a display in its own pixels, from its corner. */
export function sharedArea(display: Rectangle, region: RegionRectangle | null): Rectangle {
  const { width, height } = display;
  if (!region) return { x: 0, y: 0, width, height };
  return {
    x: region.left * width,
    y: region.top * height,
    width: region.width * width,
    height: region.height * height,
  };
}
