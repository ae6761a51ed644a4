/*
 * Translates the chosen annotation tool and shape into a draft tool, and supplies for each draft
 * tool the preview to show and the sizes createDraftGeometry works with. Text and figure sizes are
 * constant, while those of lines grow with the pen, so the table has to be built anew when the
 * stroke width changes. The preview components in it stay the same objects from one table to the
 * next.
 */
import { type AnnotationTool, type FigureType, LineBoxArrowheads, Shape } from '#modules/Sketch/drawingModel.ts';
import { getArrowheadLength } from '#modules/Sketch/primitiveGeometry.ts';
import { DRAFT_FRAME_INSET, type DraftSizes } from './draftGeometry.ts';
import { getLineBoxInset } from './draftStates.ts';
import type { DraftPreview } from './DraftWidget.tsx';
import { figureBoxDraftPreviews, filledFigureBoxDraftPreviews } from './FigureBox.tsx';
import { lineBoxDraftPreviews } from './LineBox.tsx';
import { TextBoxDraftPreview } from './TextBox.tsx';

export type DraftTool =
  | 'none'
  | 'text'
  | 'rectangle'
  | 'ellipse'
  | 'rhombus'
  | 'rectangleFill'
  | 'ellipseFill'
  | 'line'
  | 'arrow'
  | 'doubleArrow';

export interface DraftToolConfig extends DraftSizes {
  component: DraftPreview;
}

/**
 * 'none' has no entry, so it must be ruled out before a lookup.
 */
export type DraftTools = Record<Exclude<DraftTool, 'none'>, DraftToolConfig>;

/** The pen's width in pixels decides how much room a line needs. */
export function createDraftTools(strokeWidth: number): DraftTools {
  const line = (arrowheads: LineBoxArrowheads) => createLineToolConfig(strokeWidth, arrowheads);
  // Text sets no contentInset, so the press and the pointer are the corners of its box itself, not
  // of something inside the frame.
  return {
    text: {
      component: TextBoxDraftPreview,
      defaultSize: { width: 80, height: 40 },
      minSize: { width: 20, height: 10 },
    },
    rectangle: createFigureToolConfig('rectangle', figureBoxDraftPreviews.rectangle),
    ellipse: createFigureToolConfig('ellipse', figureBoxDraftPreviews.ellipse),
    rhombus: createFigureToolConfig('rhombus', figureBoxDraftPreviews.rhombus),
    rectangleFill: createFigureToolConfig('rectangle', filledFigureBoxDraftPreviews.rectangle),
    ellipseFill: createFigureToolConfig('ellipse', filledFigureBoxDraftPreviews.ellipse),
    line: line(LineBoxArrowheads.None),
    arrow: line(LineBoxArrowheads.End),
    doubleArrow: line(LineBoxArrowheads.Both),
  };
}

/**
 * The shape counts only while the tool is 'shape'; a shape value outside the map gives 'none'.
 */
export function getDraftTool(tool: AnnotationTool, shape: Shape): DraftTool {
  if (tool === 'text') return 'text';
  return tool === 'shape' ? (draftToolByShape[shape] ?? 'none') : 'none';
}

const draftToolByShape: Record<Shape, DraftTool> = {
  [Shape.Square]: 'rectangle',
  [Shape.Circle]: 'ellipse',
  [Shape.Rhombus]: 'rhombus',
  [Shape.SquareFill]: 'rectangleFill',
  [Shape.CircleFill]: 'ellipseFill',
  [Shape.Line]: 'line',
  [Shape.ArrowSingle]: 'arrow',
  [Shape.ArrowDouble]: 'doubleArrow',
};

/**
 * Box sizes with the frame included: a click with the rectangle makes 80 by 60, of which 72 by 52
 * is the figure.
 */
const FIGURE_BOX_DEFAULT_SIZES = {
  rectangle: { width: 80, height: 60 },
  ellipse: { width: 80, height: 80 },
  rhombus: { width: 80, height: 60 },
} satisfies Record<FigureType, object>;
const FIGURE_BOX_MIN_SIZE = { width: 20, height: 20 };

function createFigureToolConfig(figureType: FigureType, component: DraftPreview): DraftToolConfig {
  const defaultSize = FIGURE_BOX_DEFAULT_SIZES[figureType];
  return { component, defaultSize, minSize: FIGURE_BOX_MIN_SIZE, contentInset: DRAFT_FRAME_INSET };
}

const LINE_BOX_DEFAULT_LENGTH = 160;
const ARROWHEADS_COUNT = { none: 0, end: 1, both: 2 } satisfies Record<LineBoxArrowheads, number>;

/**
 * The smallest box is just the insets, so a line may be level or upright, with one side of its
 * inner box 0. With stroke 8 and no heads the inset is 4 + 6 = 10 and the side 20: a click makes a
 * level line in a box of 160 by 20, its ends 140 apart. Thick pens widen the default box so that
 * the heads fit between the ends.
 */
function createLineToolConfig(strokeWidth: number, arrowheads: LineBoxArrowheads): DraftToolConfig {
  const contentInset = DRAFT_FRAME_INSET + getLineBoxInset(strokeWidth, arrowheads);
  const side = 2 * contentInset;
  const headsLength = ARROWHEADS_COUNT[arrowheads] * getArrowheadLength(strokeWidth);
  return {
    component: lineBoxDraftPreviews[arrowheads],
    defaultSize: { width: Math.max(LINE_BOX_DEFAULT_LENGTH, side + headsLength), height: side },
    minSize: { width: side, height: side },
    contentInset,
  };
}
