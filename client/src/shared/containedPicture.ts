export interface Size {
  width: number;
  height: number;
}

/** How a picture lies in a container that shows all of it: its scale, its size there and what stays free around it. */
export function getCanvasContainPadding(
  containerWidth: number,
  containerHeight: number,
  ownWidth: number,
  ownHeight: number,
) {
  const scale = Math.min(containerWidth / ownWidth, containerHeight / ownHeight);
  const imageWidth = ownWidth * scale;
  const imageHeight = ownHeight * scale;
  const offsetX = (containerWidth - imageWidth) / 2;
  const offsetY = (containerHeight - imageHeight) / 2;
  return {
    scale,
    imageWidth,
    imageHeight,
    offsetX,
    offsetY,
    padLeft: offsetX,
    padRight: containerWidth - imageWidth - offsetX,
    padTop: offsetY,
    padBottom: containerHeight - imageHeight - offsetY,
  };
}

/** The size of a video in a container that shows all of it. A size that is not known counts as filling the container. */
export function getContainedContentSize(
  containerWidth: number,
  containerHeight: number,
  videoWidth: number,
  videoHeight: number,
): Size {
  if (Math.min(containerWidth, containerHeight, videoWidth, videoHeight) <= 0) {
    return { width: containerWidth, height: containerHeight };
  }
  const { imageWidth, imageHeight } = getCanvasContainPadding(containerWidth, containerHeight, videoWidth, videoHeight);
  return { width: imageWidth, height: imageHeight };
}
