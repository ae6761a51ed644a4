import { colorWithOpacity } from '#modules/Sketch/colorWithOpacity.ts';
import type { AnnotationTool, Shape } from '#modules/Sketch/drawingModel.ts';

/** Sizes in pixels of the overlay; opacity up to 255. */
export interface DrawSettings {
  color: string;
  pencilSize: number;
  opacity: number;
  eraserSize: number;
}

interface ChosenTools {
  tool: AnnotationTool;
  shape: Shape;
  color: string;
  width: number;
  /** The overlay has opened. What was sent before may have reached nobody. */
  isReady: boolean;
}

const COLOR_WHILE_OPENING = '#7A7D98';

/** The colour that the overlay gets. */
export const inkOf = ({ color, opacity }: DrawSettings, isReady: boolean) =>
  colorWithOpacity(isReady ? color : COLOR_WHILE_OPENING, opacity);

/** The application's overlay on which the person draws over their screen, with the tools of the sharing panel. */
export class OverlayTools {
  private told?: ChosenTools;

  /** The overlay stays after the returned function is called, and lets the mouse through. */
  open(onFailure: (error: Error) => void) {
    globalThis.sketchApi?.openSketchLayout().catch(onFailure);
    return () => {
      this.told = undefined;
      void globalThis.sketchApi?.stopDrawing();
      void globalThis.sketchApi?.setActiveTool('pointer');
    };
  }

  /** Sends what has changed. A width goes to the tool that the overlay has at that moment, so it comes after the tool. */
  tell(chosen: ChosenTools) {
    const { told } = this;
    const { sketchApi: overlay } = globalThis;
    this.told = chosen;
    const isNew = told?.isReady !== chosen.isReady;
    const isOtherTool = isNew || told.tool !== chosen.tool;

    const isDrawing = chosen.tool !== 'pointer';
    if (isNew || (told.tool !== 'pointer') !== isDrawing) {
      void (isDrawing ? overlay?.startDrawing() : overlay?.stopDrawing());
    }
    if (isOtherTool) void overlay?.setActiveTool(chosen.tool);
    if (isNew || told.shape !== chosen.shape) void overlay?.setCurrentShape(chosen.shape);
    if (isNew || told.color !== chosen.color) void overlay?.setColor(chosen.color);
    if (isOtherTool || told.width !== chosen.width) void overlay?.setWidth(chosen.width);
  }
}
