import { getCanvasContainPadding } from '#shared/containedPicture.ts';
import type { ContainPadding } from '../drawingModel.ts';

/** How the picture of the first canvas inside an element lies in its box; nothing while there is no picture. */
export function measureShownCanvas(content: Element | null): ContainPadding | undefined {
  const canvas = content?.querySelector('canvas');
  return canvas ? measurePicture(canvas, canvas.width, canvas.height) : undefined;
}

export function measureShownVideo(video: HTMLVideoElement | null | undefined): ContainPadding | undefined {
  return video ? measurePicture(video, video.videoWidth, video.videoHeight) : undefined;
}

function measurePicture({ clientWidth, clientHeight }: Element, width: number, height: number) {
  if (Math.min(clientWidth, clientHeight, width, height) <= 0) return undefined;
  return getCanvasContainPadding(clientWidth, clientHeight, width, height);
}
