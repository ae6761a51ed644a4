import { type BusEvent, eventBus, subscribe } from '../../Bus/eventBus.ts';
import type { DrawPath, Point } from '../drawingModel.ts';
import { measureShownCanvas } from './measureShownCanvas.ts';
import type { DrawerPointer } from './SketchCanvasView.ts';
import type { SketchController } from './SketchController.ts';

/** What a drawer sends to the one who shares, and the topics under which it reaches the canvas of a shared file. */
export const RemoteDrawingEventType = {
  DrawPaths: 'drawPaths',
  DrawTempPaths: 'drawTempPaths',
  DeletePaths: 'deletePaths',
  MouseMove: 'mouseMove',
  Primitive: 'primitive',
} as const;
export type RemoteDrawingEventType = (typeof RemoteDrawingEventType)[keyof typeof RemoteDrawingEventType];

/** Puts what remote drawers send onto a canvas of this page. They measure by the picture that they see. */
export class SketchRemoteController {
  private onMouseMove: (pointer: DrawerPointer) => void = () => {};

  constructor(
    private readonly controller: SketchController,
    /** Holds the canvas with the shared picture. */
    private readonly content: Element,
  ) {}

  /** Until the returned function is called. */
  listen() {
    eventBus.register(this);
    return () => eventBus.unregister(this);
  }

  setMouseMoveHandler(handler: (pointer: DrawerPointer) => void) {
    this.onMouseMove = handler;
  }

  @subscribe(RemoteDrawingEventType.DrawPaths)
  paths({ payload }: BusEvent<typeof RemoteDrawingEventType.DrawPaths>) {
    this.controller.paths({ ...payload, paths: this.transformPaths(payload.paths, payload.drawerId) });
  }

  @subscribe(RemoteDrawingEventType.DrawTempPaths)
  tempPaths({ payload }: BusEvent<typeof RemoteDrawingEventType.DrawTempPaths>) {
    this.controller.tempPaths({ ...payload, paths: this.transformPaths(payload.paths, payload.drawerId) });
  }

  @subscribe(RemoteDrawingEventType.DeletePaths)
  deleteDrawerPaths({ payload }: BusEvent<typeof RemoteDrawingEventType.DeletePaths>) {
    this.controller.deleteDrawerPaths(payload);
  }

  @subscribe(RemoteDrawingEventType.MouseMove)
  mouseMove({ payload }: BusEvent<typeof RemoteDrawingEventType.MouseMove>) {
    this.onMouseMove({ ...payload, ...this.transformPoint(payload) });
  }

  @subscribe(RemoteDrawingEventType.Primitive)
  primitive({ payload }: BusEvent<typeof RemoteDrawingEventType.Primitive>) {
    this.controller.addPrimitive(payload);
  }

  /** From fractions of the picture to pixels of the canvas. What lies beside the picture goes to its edge. */
  transformPoint({ x, y }: Point): Point {
    const { offsetX, offsetY, imageWidth, imageHeight } = this.measure();
    return {
      x: clamp(Math.round(x * imageWidth + offsetX), offsetX, offsetX + imageWidth),
      y: clamp(Math.round(y * imageHeight + offsetY), offsetY, offsetY + imageHeight),
    };
  }

  /** In whole pixels. The thinnest stroke is still to be seen where the picture is small. */
  transformStrokeWidth(strokeWidth: number): number {
    return Math.max(1, Math.round(strokeWidth * this.measure().imageWidth));
  }

  /** The strokes are marked as the drawer's: their eraser takes only what is their own. */
  transformPaths(paths: readonly DrawPath[], drawerId: string): DrawPath[] {
    return paths.map((path) => ({
      ...path,
      strokeWidth: this.transformStrokeWidth(path.strokeWidth),
      paths: path.paths.map((point) => this.transformPoint(point)),
      groupId: drawerId,
    }));
  }

  private measure() {
    const place = measureShownCanvas(this.content);
    if (!place) throw new Error('Canvas not found in content div');
    return place;
  }
}

const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), high);
