/*
 * Gives the overlay page one object, once the page check has passed. The page asks for its
 * starting data, then follows tool changes and incoming drawings through listeners.
 */
import { IpcAppNames as app, IpcSketchNames as sketch, sketchInitDataChannel } from './channels.ts';
import { isExpectedPage, subscriptions, type Transport } from './transport.ts';
import type { SketchLayoutApi } from './types.ts';

/** The bridge of the page on which people draw over the shared screen. */
export function exposeBridge(transport: Transport) {
  if (isExpectedPage(transport)) transport.expose('sketchLayoutApi', sketchLayoutApi(transport));
}

function sketchLayoutApi(transport: Transport): SketchLayoutApi {
  // Every listener below is made by this one helper, so they all follow the same rules for
  // subscribing.
  const { removable } = subscriptions(transport);
  return {
    // Fetched by request, separately from the listeners, which bring only what the host sends
    // later.
    getInitData: () => transport.request(sketchInitDataChannel),
    onSetActiveTool: removable(sketch.setActiveTool),
    onSetCurrentShape: removable(sketch.setCurrentShape),
    onClear: removable(sketch.clear),
    onSetColor: removable(sketch.setColor),
    onSetWidth: removable(sketch.setWidth),
    onUndoDrawing: removable(sketch.undoDrawing),
    onRedoDrawing: removable(sketch.redoDrawing),
    onSetUserLanguage: removable(app.setUserLanguage),
    onPaths: removable(sketch.onPaths),
    onTempPaths: removable(sketch.onTempPaths),
    onPrimitive: removable(sketch.onPrimitive),
    onDeleteDrawerPaths: removable(sketch.onDeleteDrawerPaths),
    onMouseMove: removable(sketch.onMouseMove),
    // Apart from getInitData, the one call here that goes from the page to the host; its promise
    // is returned, so the page must deal with a failure.
    setFocusable: (isFocusable) => transport.request(sketch.setFocusable, isFocusable),
  };
}
