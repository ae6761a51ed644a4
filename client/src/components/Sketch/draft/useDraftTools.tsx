/*
 * Joins the chosen tool, colour and width to `useDraftWidget`, and turns a draft that is committed
 * into a primitive for `onDraw`. A disabled surface gets the tool 'none'. The widget comes back
 * wrapped in the settings context, so that what is drawn inside it can call `useStrokeSettings`.
 */
import { useMemo } from 'react';
import { deviceDetector } from '#shared/deviceDetector.ts';
import type { AnnotationTool, Primitive, Shape } from '#modules/Sketch/drawingModel.ts';
import { convertDraftToPrimitive } from './draftStates.ts';
import { createDraftTools, getDraftTool } from './draftTools.ts';
import { StrokeSettingsContext } from './strokeSettings.ts';
import { useDraftWidget } from './useDraftWidget.tsx';

interface DraftToolsParams {
  /** The element of the `ContainedDraftSurface`. */
  surface: HTMLElement | null;
  isEnabled?: boolean;
  activeTool: AnnotationTool;
  currentShape: Shape;
  strokeColor: string;
  /** In CSS pixels of the surface. */
  strokeWidth: number;
  onDraw(primitive: Primitive): void;
  onDiscard?(): void;
}

/** What toolbars need of an open draft. */
export interface DraftToolControls {
  /** Whether there was one. */
  discardDraft(): boolean;
  hasDraft: boolean;
}

/** Places notes, figures and lines on a surface, with the tool that is chosen. */
export function useDraftTools({
  surface,
  isEnabled = true,
  activeTool,
  currentShape,
  strokeColor: color,
  strokeWidth,
  onDraw,
  onDiscard,
}: DraftToolsParams) {
  // The tools depend on the width alone; the colour reaches an open draft through the context.
  const tools = useMemo(() => createDraftTools(strokeWidth), [strokeWidth]);
  // Keeps the same object while both values stay, so readers of the context don't render again for
  // nothing.
  const settings = useMemo(() => ({ color, strokeWidth }), [color, strokeWidth]);
  const tool = isEnabled ? getDraftTool(activeTool, currentShape) : 'none';
  const { draftWidget, discardDraft, placeDraft, hasDraft } = useDraftWidget(tool, {
    surface,
    tools,
    onCommit: (state) => {
      if (!surface) return;
      // Measured at the commit, since the surface may have changed its size while the draft was
      // open.
      const size = { width: surface.clientWidth, height: surface.clientHeight };
      const primitive = convertDraftToPrimitive(state, size);
      // A draft may convert to nothing, and then `onDraw` isn't called.
      if (primitive) onDraw(primitive);
    },
    onDiscard,
  });
  // Undefined on mobile devices and on a disabled surface, so a toolbar has to do without the
  // controls there.
  const draftToolControls = useMemo(
    (): DraftToolControls | undefined =>
      isEnabled && !deviceDetector.isMobileDevice ? { discardDraft, hasDraft } : undefined,
    [isEnabled, discardDraft, hasDraft],
  );
  return {
    draftWidget: draftWidget && <StrokeSettingsContext value={settings}>{draftWidget}</StrokeSettingsContext>,
    draftToolControls,
    placeDraft,
    isDraftToolActive: tool !== 'none',
  };
}
