import type { ContentPlace, DrawPath, DrawingEntry, LabelAnchor, Point } from './drawingModel.ts';
import { getPrimitiveLabelAnchor } from './primitiveGeometry.ts';

/** Canvas pixels between the edge of a line and its drawer's name. */
const LINE_LABEL_SPACING = 4;

/** Where the last ink ended. */
function getLastPoint(paths: readonly DrawPath[]): Point | undefined {
  return paths.findLast((path) => path.drawMode && path.paths.length > 0)?.paths.at(-1);
}

export function getPencilLabelAnchor(paths: readonly DrawPath[]): LabelAnchor | undefined {
  const point = getLastPoint(paths);
  return point && { x: point.x, y: point.y, align: 'center' };
}

/** Where the drawer's name goes for this entry, in canvas pixels; a primitive has no place without the content's. */
export function getEntryLabelAnchor(entry: DrawingEntry, content: ContentPlace | undefined): LabelAnchor | undefined {
  if (entry.type === 'pencil') return getPencilLabelAnchor([entry.data.path]);

  const anchor = getPrimitiveLabelAnchor(entry);
  if (!anchor || !content) return undefined;

  const distance = entry.type === 'line' ? (entry.data.strokeWidth * content.imageWidth) / 2 + LINE_LABEL_SPACING : 0;
  return {
    ...anchor,
    x: content.offsetX + anchor.x * content.imageWidth,
    y: content.offsetY + anchor.y * content.imageHeight + (anchor.valign === 'bottom' ? -distance : distance),
  };
}

export function getLatestLabelAnchor(
  entries: readonly DrawingEntry[],
  content: ContentPlace | undefined,
): LabelAnchor | undefined {
  for (const entry of entries.toReversed()) {
    const anchor = getEntryLabelAnchor(entry, content);
    if (anchor) return anchor;
  }
  return undefined;
}
