import type { RemoteDrawingTools } from '#modules/RemoteDrawing/RemoteDrawingTools.ts';

/** What a toolbar for drawing shows and changes. Every canvas has such tools; widths are in its own unit. */
export type AnnotationToolSettings = Pick<
  RemoteDrawingTools,
  | 'activeTool'
  | 'currentShape'
  | 'strokeColor'
  | 'penWidth'
  | 'eraseWidth'
  | 'opacity'
  | 'isPencilSettingsVisible'
  | 'isEraserSettingsVisible'
  | 'setActiveTool'
  | 'setCurrentShape'
  | 'setStrokeColor'
  | 'setPenWidth'
  | 'setEraseWidth'
  | 'setOpacity'
  | 'setIsPencilSettingsVisible'
  | 'setIsEraserSettingsVisible'
  | 'toggleIsPencilSettingsVisible'
  | 'toggleIsEraserSettingsVisible'
>;
