/*
 * Builds one preview component for each kind of arrowheads. It draws the line as an SVG path and
 * reports it as a draft state whenever the box or the pen changes; the direction travels inside
 * the geometry, so turning the line reports it too.
 */
import { useEffect } from 'react';
import { DraftDirection, LineBoxArrowheads } from '#modules/Sketch/drawingModel.ts';
import { getLinePath, getLinePoints } from '#modules/Sketch/primitiveGeometry.ts';
import { DRAFT_FRAME_INSET } from './draftGeometry.ts';
import { getLineBoxInset } from './draftStates.ts';
import styles from './draft.module.css';
import type { DraftPreview } from './DraftWidget.tsx';
import { useStrokeSettings } from './strokeSettings.ts';

const createLineBoxDraftPreview =
  (arrowheads: LineBoxArrowheads): DraftPreview =>
  ({ geometry, onStateUpdate }) => {
    const { color, strokeWidth } = useStrokeSettings();
    useEffect(
      () => onStateUpdate({ type: 'line', geometry, color, strokeWidth, arrowheads }),
      [geometry, color, strokeWidth, onStateUpdate],
    );

    const { direction = DraftDirection.TopLeftToBottomRight } = geometry;
    const size = { width: geometry.width - 2 * DRAFT_FRAME_INSET, height: geometry.height - 2 * DRAFT_FRAME_INSET };
    // convertLine takes off the same two insets, the frame's and this one, so the stored ends
    // match the drawn ones. With stroke 8 and no heads this inset is 8 / 2 + 2 = 6, which puts the
    // ends 10 inside the box.
    const ends = getLinePoints(size, getLineBoxInset(strokeWidth, arrowheads), direction);
    return (
      <svg className={styles.picture}>
        <path
          d={getLinePath(ends, strokeWidth, arrowheads)}
          fill="none"
          stroke={color}
          strokeWidth={strokeWidth}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </svg>
    );
  };

export const lineBoxDraftPreviews: Record<LineBoxArrowheads, DraftPreview> = {
  [LineBoxArrowheads.None]: createLineBoxDraftPreview(LineBoxArrowheads.None),
  [LineBoxArrowheads.End]: createLineBoxDraftPreview(LineBoxArrowheads.End),
  [LineBoxArrowheads.Both]: createLineBoxDraftPreview(LineBoxArrowheads.Both),
};
