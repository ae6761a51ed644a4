import { type BusEvent, eventBus, subscribe } from '../../Bus/eventBus.ts';
import { RemoteDrawingEventType } from '../../OutsideData/remoteDrawing.ts';
import { FRACTIONS, projectPoint } from '../contentChanges.ts';
import type { DrawPath, Point } from '../drawingModel.ts';
import { measureShownCanvas } from './measureShownCanvas.ts';
import type { DrawerPointer } from './SketchCanvasView.ts';
import type { SketchController } from './SketchController.ts';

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
  transformPoint(point: Point, place = this.measure()): Point {
    const { x, y } = projectPoint(point, FRACTIONS, place);
    return {
      x: clamp(x, place.offsetX, place.offsetX + place.imageWidth),
      y: clamp(y, place.offsetY, place.offsetY + place.imageHeight),
    };
  }

  /** The thinnest stroke is still to be seen where the picture is small. */
  transformStrokeWidth(strokeWidth: number, place = this.measure()): number {
    return Math.max(1, strokeWidth * place.imageWidth);
  }

  /** The strokes are marked as the drawer's: their eraser takes only what is their own. */
  transformPaths(paths: readonly DrawPath[], drawerId: string): DrawPath[] {
    const place = this.measure();
    return paths.map((path) => ({
      ...path,
      strokeWidth: this.transformStrokeWidth(path.strokeWidth, place),
      paths: path.paths.map((point) => this.transformPoint(point, place)),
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
