/*
 * Draws one stored line, figure or note at a time onto a canvas context that the caller has
 * already scaled to CSS pixels. An entry's bounds are turned into a pixel rectangle within the
 * content, and the branch for its kind paints inside that. Stroke widths and font sizes are scaled
 * by the content as well, so a drawing keeps its proportions when the content is shown larger or
 * smaller.
 */
import type { DrawingEntry, FigureBoxData, LineData, TextBoxData } from './drawingModel.ts';
import {
  getEntryBounds,
  getFigureStrokeWidthPx,
  getLinePathInRect,
  isPositive,
  isValidRect,
  toPixelRect,
  toStrokeWidthPx,
  traceFigurePath,
  type ContentRect,
  type PixelRect,
} from './primitiveGeometry.ts';
import { getTextLayout, TEXT_BOX_FONT_FAMILY } from './textLayout.ts';

/** Draws lines, figures and notes. One unit of the context is one CSS pixel of the canvas. */
export class DrawingPrimitivesRenderer {
  constructor(
    private readonly context: CanvasRenderingContext2D,
    private readonly contentRect: ContentRect,
  ) {}

  /** Refuses an entry or a figure of an unknown kind with an error; skips what has no size. */
  render(entry: DrawingEntry) {
    const box = getEntryBounds(entry);
    if (!box) throw new Error(`Unknown drawing primitive type: ${entry.type}`);
    const rect = toPixelRect(box, this.contentRect);
    if (!isValidRect(rect, entry.type === 'line')) return;

    this.context.save();
    // The caller goes on with the same context after an error, so a note's shift and turn must be
    // undone even then.
    try {
      if (entry.type === 'line') this.renderLine(entry.data, rect);
      if (entry.type === 'figureBox') this.renderFigureBox(entry.data, rect);
      if (entry.type === 'textBox') this.renderTextBox(entry, rect);
    } finally {
      this.context.restore();
    }
  }

  private renderLine(line: LineData, rect: PixelRect) {
    const strokeWidth = toStrokeWidthPx(line.strokeWidth, this.contentRect);
    if (!isPositive(strokeWidth)) return;
    this.prepareStroke(line.color, strokeWidth);
    this.context.stroke(new Path2D(getLinePathInRect(line, rect, strokeWidth)));
  }

  private renderFigureBox(figure: FigureBoxData, rect: PixelRect) {
    const wantedWidth = toStrokeWidthPx(figure.strokeWidth, this.contentRect);
    if (!isPositive(wantedWidth)) return;

    const strokeWidth = getFigureStrokeWidthPx(figure, rect, wantedWidth);
    // Restoring a context does not bring back its path: without this, the figure before would be
    // painted again.
    this.context.beginPath();
    traceFigurePath(this.context, figure.figureType, rect, strokeWidth);
    // A figure is either outlined or filled, never both; with a fill its stroke colour goes
    // unused.
    if (!figure.fillColor) {
      this.prepareStroke(figure.strokeColor, strokeWidth);
      this.context.stroke();
      return;
    }
    this.context.fillStyle = figure.fillColor;
    this.context.fill();
  }

  private renderTextBox(entry: { readonly data: TextBoxData }, { left, top, width, height }: PixelRect) {
    const { context } = this;
    const { fontSize, lineHeight, lines, color, bgColor, rotation } = entry.data;
    context.fillStyle = bgColor;
    context.fillRect(left, top, width, height);

    // The text is laid out unturned: at 90 or 270 degrees a 200 by 50 rectangle gives a box 50
    // wide and 200 high.
    const box = rotation % 180 === 90 ? { width: height, height: width } : { width, height };
    context.translate(left + width / 2, top + height / 2);
    context.rotate((rotation * Math.PI) / 180);

    context.textAlign = 'start';
    const contentHeight = this.contentRect.bottom - this.contentRect.top;
    const layout = getTextLayout(context, entry, box, fontSize * contentHeight, lineHeight * contentHeight);
    context.font = `${layout.fontSizePx}px ${TEXT_BOX_FONT_FAMILY}`;
    context.textBaseline = layout.textBaseline;
    context.fillStyle = color;
    // The origin is now the middle of the note, so a box 200 wide begins at -100.
    const x = layout.leftOverhang - box.width / 2;
    const y = layout.topShift + layout.baselineOffset - box.height / 2;
    lines.forEach((line, index) => context.fillText(line, x, y + index * layout.lineHeightPx));
  }

  private prepareStroke(color: string, width: number) {
    this.context.strokeStyle = color;
    this.context.lineWidth = width;
    this.context.lineCap = 'round';
    this.context.lineJoin = 'round';
  }
}
