import { action, observable } from 'mobx';
import { RoomRequestStore } from '../RemoteControl/RoomRequestStore.ts';
import { randomColor } from '#shared/names.ts';
import { type AnnotationTool, ERASER_COLOR, Shape } from '../Sketch/drawingModel.ts';

/** With what this participant draws on the demonstrations of others, and whether the toolbars for drawing are open. */
export class RemoteDrawingTools extends RoomRequestStore {
  /** One flag for all tiles. */
  @observable accessor isSlotAnnotationsPanelVisible = false;
  @observable accessor activeTool: AnnotationTool = 'pointer';
  @observable accessor currentShape: Shape = Shape.Line;
  @observable accessor strokeColor = randomColor();
  /** Like the eraser's, a fraction of the shared picture's width. */
  @observable accessor penWidth = 0.01;
  @observable accessor eraseWidth = 0.01;
  /** 0 to 255. */
  @observable accessor opacity = 255;
  @observable accessor isPencilSettingsVisible = false;
  @observable accessor isEraserSettingsVisible = false;

  @action setSlotAnnotationsPanelVisible(isVisible: boolean) {
    this.isSlotAnnotationsPanelVisible = isVisible;
  }
  toggleSlotAnnotationsPanel() {
    this.setSlotAnnotationsPanelVisible(!this.isSlotAnnotationsPanelVisible);
  }
  @action setActiveTool(tool: AnnotationTool) {
    this.activeTool = tool;
  }
  @action setCurrentShape(shape: Shape) {
    this.currentShape = shape;
  }
  /** Ink never has the colour that marks an eraser. */
  @action setStrokeColor(color: string) {
    this.strokeColor = color === ERASER_COLOR ? '#010101FF' : color;
  }
  @action setPenWidth(width: number) {
    this.penWidth = width;
  }
  @action setEraseWidth(width: number) {
    this.eraseWidth = width;
  }
  @action setOpacity(opacity: number) {
    this.opacity = opacity;
  }
  @action setIsPencilSettingsVisible(isVisible: boolean) {
    this.isPencilSettingsVisible = isVisible;
  }
  @action setIsEraserSettingsVisible(isVisible: boolean) {
    this.isEraserSettingsVisible = isVisible;
  }
  toggleIsPencilSettingsVisible() {
    this.setIsPencilSettingsVisible(!this.isPencilSettingsVisible);
  }
  toggleIsEraserSettingsVisible() {
    this.setIsEraserSettingsVisible(!this.isEraserSettingsVisible);
  }
}
