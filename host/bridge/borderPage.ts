/*
 * Gives the border page one object, and only after the transport passes the page check. Commands
 * are posted one way, state is asked for with a request, and later changes arrive through
 * listeners.
 */
import { borderChannels } from './channels.ts';
import { isExpectedPage, subscriptions, type Transport } from './transport.ts';
import type { BorderApi } from './types.ts';

/** The bridge of the frame around a shared region. */
export function exposeBridge(transport: Transport) {
  if (isExpectedPage(transport)) transport.expose('overlay', borderApi(transport));
}

function borderApi(transport: Transport): BorderApi {
  const { removable } = subscriptions(transport);
  return {
    // Posted, not requested: the page gets no promise, so it cannot learn from this call whether
    // the change took effect.
    setClickThrough: (isClickThrough) => transport.post(borderChannels.setIgnoreMouseEvents, isClickThrough),
    toggleMaximize: () => transport.post(borderChannels.toggleMaximize),
    // Answers with the state at the time of asking; the listener below covers what changes
    // afterwards.
    isMaximized: () => transport.request(borderChannels.getMaximized),
    onWindowMaximizedChanged: removable(borderChannels.windowMaximized),
    isDrawing: () => transport.request(borderChannels.getDrawing),
    onDrawingChanged: removable(borderChannels.drawingChanged),
  };
}
