/*
 * Turns each message of the host into a call on the sketch controller or its state. The hook
 * subscribes once for each controller, while the drawer may be another at each render; a ref hands
 * the handlers the newest one without subscribing anew. `listen` itself knows nothing of React: it
 * takes the host's interface as an argument and returns the functions that end the subscriptions,
 * which the hook calls when it is cleaned up.
 */
import { useLayoutEffect, useRef } from 'react';
import en from '#locales/desktop.en.ts';
import ru from '#locales/desktop.ru.ts';
import type { SketchController } from '#modules/Sketch/canvas/SketchController.ts';
import type { AnnotationTool, DrawPath, Primitive, Shape } from '#modules/Sketch/drawingModel.ts';
import type { SketchLayoutApi } from '#bridge/types.ts';

interface LocalDrawer {
  /** Empty until it is known. */
  peerId: string;
  /** Whether there was one. */
  discardDraft(): boolean;
}

/** Does what the sharing panel and remote drawers tell by way of the host, from the first showing of the page on. */
export function useHostMessages(controller: SketchController, drawer: LocalDrawer) {
  const newestDrawer = useRef(drawer);
  // Has no list of dependencies on purpose: it must run after every render, or undo would act for
  // a person who is no longer current.
  useLayoutEffect(() => {
    newestDrawer.current = drawer;
  });
  // A layout effect runs within the commit, so the listeners stand by the time a render inside
  // `flushSync` returns.
  useLayoutEffect(() => {
    const api = globalThis.sketchLayoutApi;
    // Where the page runs without the host there is nothing to hear, and the cleanup goes through
    // an empty list.
    const endings = api ? listen(api, controller, () => newestDrawer.current) : [];
    return () => endings.forEach((end) => end());
  }, [controller]);
}

export function listen(
  api: Omit<SketchLayoutApi, 'getInitData' | 'onMouseMove' | 'setFocusable'>,
  controller: SketchController,
  getDrawer: () => LocalDrawer,
) {
  const { state } = controller;
  return [
    api.onSetActiveTool((tool) => state.setActiveTool(tool as AnnotationTool)),
    api.onSetCurrentShape((shape) => state.setCurrentShape(shape as Shape)),
    api.onSetColor((color) => controller.setStrokeColor(color)),
    api.onSetWidth((width) => (state.activeTool === 'eraser' ? state.setEraseWidth(width) : state.setPenWidth(width))),
    api.onUndoDrawing(() => {
      const { peerId, discardDraft } = getDrawer();
      // The id is tested first, so while it is empty even an open draft stays. `discardDraft` acts
      // and answers at once: true means that this undo is used up. It is called apart from its
      // object and so cannot rely on `this`.
      if (peerId && !discardDraft()) controller.undoDrawing(peerId);
    }),
    api.onRedoDrawing(() => {
      const { peerId } = getDrawer();
      if (peerId) controller.redoDrawing(peerId);
    }),
    api.onClear(() => controller.clear()),
    api.onSetUserLanguage((language) => (document.title = language === 'ru' ? ru.board : en.board)),

    api.onPaths((drawn) => controller.paths({ ...drawn, paths: drawn.paths as DrawPath[] })),
    api.onTempPaths((drawn) => controller.tempPaths({ ...drawn, paths: drawn.paths as DrawPath[] })),
    api.onPrimitive((drawn) =>
      controller.addPrimitive({ ...drawn, primitive: drawn.primitive as unknown as Primitive }),
    ),
    api.onDeleteDrawerPaths((erasure) => controller.deleteDrawerPaths(erasure)),
  ];
}
