/*
 * Turns a figure type and a fill choice into a preview component that draws the figure as SVG
 * inside the frame and reports it upward as a draft state. The report carries the whole box, frame
 * included, and the pen's own stroke width; the drawing works on the box less its frame.
 */
import { useEffect } from 'react';
import type { FigureType } from '#modules/Sketch/drawingModel.ts';
import { getFigureStrokeWidthPx } from '#modules/Sketch/primitiveGeometry.ts';
import { DRAFT_FRAME_INSET } from './draftGeometry.ts';
import styles from './draft.module.css';
import type { DraftPreview } from './DraftWidget.tsx';
import { useStrokeSettings } from './strokeSettings.ts';

const createFigureBoxDraftPreview =
  (figureType: FigureType, isFilled: boolean): DraftPreview =>
  ({ geometry, onStateUpdate }) => {
    const { color, strokeWidth } = useStrokeSettings();
    // The figure type and the fill are fixed for each component, so they need not be dependencies.
    useEffect(() => {
      const look = { figureType, strokeColor: color, strokeWidth, fillColor: isFilled ? color : undefined };
      onStateUpdate({ type: 'figureBox', geometry, ...look });
    }, [geometry, color, strokeWidth, onStateUpdate]);

    // A box 80 wide leaves 80 - 2 * 4 = 72. A small surface can shrink the box to its frame or
    // less, and a viewBox with a zero side would draw nothing, hence at least 1.
    const width = Math.max(1, geometry.width - 2 * DRAFT_FRAME_INSET);
    const height = Math.max(1, geometry.height - 2 * DRAFT_FRAME_INSET);
    const shownWidth = getFigureStrokeWidthPx(
      { fillColor: isFilled ? color : undefined },
      { width, height },
      strokeWidth,
    );
    return (
      <svg
        className={styles.picture}
        viewBox={`0 0 ${width} ${height}`}
        preserveAspectRatio="none"
        fill={isFilled ? color : 'none'}
        stroke={isFilled ? 'none' : color}
        strokeWidth={shownWidth}
        strokeLinejoin="round"
      >
        {renderShape(figureType, width, height, shownWidth)}
      </svg>
    );
  };

/** All of it, the outline's outer edge too, lies inside the box. */
function renderShape(figureType: FigureType, width: number, height: number, strokeWidth: number) {
  // A stroke is centred on its path: at 100 wide with stroke 10, the rectangle runs from 5 to 95
  // and its ink from 0 to 100.
  const inset = strokeWidth / 2;
  const [middleX, middleY] = [width / 2, height / 2];
  switch (figureType) {
    case 'rectangle':
      return <rect x={inset} y={inset} width={width - strokeWidth} height={height - strokeWidth} />;
    case 'ellipse':
      return <ellipse cx={middleX} cy={middleY} rx={middleX - inset} ry={middleY - inset} />;
    case 'rhombus':
      return (
        <polygon
          points={`${middleX},${inset} ${width - inset},${middleY} ${middleX},${height - inset} ${inset},${middleY}`}
        />
      );
  }
}

/**
 * Built once at module load: a component created during rendering would be a new type each time,
 * and React would remount it.
 */
export const figureBoxDraftPreviews = {
  rectangle: createFigureBoxDraftPreview('rectangle', false),
  ellipse: createFigureBoxDraftPreview('ellipse', false),
  rhombus: createFigureBoxDraftPreview('rhombus', false),
};
export const filledFigureBoxDraftPreviews = {
  rectangle: createFigureBoxDraftPreview('rectangle', true),
  ellipse: createFigureBoxDraftPreview('ellipse', true),
};
