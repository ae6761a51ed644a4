import type { Size } from '#shared/containedPicture.ts';
import { type ContentPlace, DraftDirection, type DrawingEntry, type DrawPath, type Point } from './drawingModel.ts';

/** What is projected to here is measured in fractions of the content. */
export const FRACTIONS: ContentPlace = { imageWidth: 1, imageHeight: 1, offsetX: 0, offsetY: 0 };

/** Canvas pixels. */
const GEOMETRY_TOLERANCE = 0.5;

export function isSameGeometry(one: ContentPlace, other: ContentPlace): boolean {
  return (['imageWidth', 'imageHeight', 'offsetX', 'offsetY'] as const).every(
    (field) => Math.abs(one[field] - other[field]) < GEOMETRY_TOLERANCE,
  );
}

/** How a position on the content moves with it. */
export function projectPoint<P extends Point>(point: P, from: ContentPlace, to: ContentPlace): P {
  return {
    ...point,
    x: (point.x - from.offsetX) * (to.imageWidth / from.imageWidth) + to.offsetX,
    y: (point.y - from.offsetY) * (to.imageHeight / from.imageHeight) + to.offsetY,
  };
}

export function projectPath(path: DrawPath, from: ContentPlace, to: ContentPlace): DrawPath {
  return {
    ...path,
    paths: path.paths.map((point) => projectPoint(point, from, to)),
    strokeWidth: path.strokeWidth * (to.imageWidth / from.imageWidth),
  };
}

/** Primitives stay as they are: they are stored relative to the content. */
export function projectEntry(entry: DrawingEntry, from: ContentPlace, to: ContentPlace): DrawingEntry {
  return entry.type === 'pencil' ? { ...entry, data: { path: projectPath(entry.data.path, from, to) } } : entry;
}

/** Turns a primitive with its content by a quarter clockwise; freehand strokes are not turned. */
export function rotateEntry(entry: DrawingEntry, { width, height }: Size): DrawingEntry {
  if (entry.type === 'pencil' || entry.type === 'erase') return entry;

  const { data } = entry;
  const box = { x: 1 - data.y - data.height, y: data.x, width: data.height, height: data.width };
  // Sizes are fractions of a side that changes its length.
  const [widthFactor, heightFactor] = [width / height, height / width];
  switch (entry.type) {
    case 'figureBox':
      return { ...entry, data: { ...entry.data, ...box, strokeWidth: entry.data.strokeWidth * widthFactor } };
    case 'line': {
      const direction = ROTATED_DIRECTIONS[entry.data.direction] ?? DraftDirection.TopRightToBottomLeft;
      const strokeWidth = entry.data.strokeWidth * widthFactor;
      return { ...entry, data: { ...entry.data, ...box, strokeWidth, direction } };
    }
    case 'textBox': {
      const { fontSize, lineHeight, rotation } = entry.data;
      const text = {
        fontSize: fontSize * heightFactor,
        lineHeight: lineHeight * heightFactor,
        rotation: (rotation + 90) % 360,
      };
      return { ...entry, data: { ...entry.data, ...box, ...text } };
    }
  }
}

const ROTATED_DIRECTIONS: Record<DraftDirection, DraftDirection> = {
  [DraftDirection.TopLeftToBottomRight]: DraftDirection.TopRightToBottomLeft,
  [DraftDirection.TopRightToBottomLeft]: DraftDirection.BottomRightToTopLeft,
  [DraftDirection.BottomRightToTopLeft]: DraftDirection.BottomLeftToTopRight,
  [DraftDirection.BottomLeftToTopRight]: DraftDirection.TopLeftToBottomRight,
};
