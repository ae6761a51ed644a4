/*
 * Turns the transport into five objects that the main page can call. Most methods pass their
 * arguments on as a request and return its promise, so the page receives the host's answer or
 * failure. Messages from the host come in through subscriptions, which differ in what a second
 * callback does: it takes the place of the first, joins it, or is heard for one message only.
 * Nothing is exposed until the page check has passed.
 */
import {
  IpcAppNames as app,
  IpcRemoteControlNames as control,
  IpcRemoteDrawingNames as drawing,
  IpcScreenNames as screen,
  IpcSketchNames as sketch,
  IpcWaitingRoomNames as waitingRoom,
} from './channels.ts';
import { isExpectedPage, subscriptions, type Transport } from './transport.ts';
import type {
  DesktopApi,
  DesktopRemoteControlApi,
  DesktopRemoteDrawingApi,
  DesktopWaitingRoomApi,
  SketchApi,
} from './types.ts';

/** The bridge of the main window's page. */
export function exposeBridge(transport: Transport) {
  // An unexpected page gets none of the five objects, so this check has to stay ahead of every
  // expose call.
  if (!isExpectedPage(transport)) return;
  transport.expose('desktopApi', desktopApi(transport));
  transport.expose('desktopWaitingRoomApi', desktopWaitingRoomApi(transport));
  transport.expose('desktopRemoteControlApi', desktopRemoteControlApi(transport));
  transport.expose('desktopRemoteDrawingApi', desktopRemoteDrawingApi(transport));
  transport.expose('sketchApi', sketchApi(transport));
}

/**
 * Exported apart from exposeBridge so that it can be built on any transport without exposing
 * anything, as the tests do.
 */
export function desktopApi(transport: Transport): DesktopApi {
  // Taken off the object and called bare, so a transport's request must not depend on this.
  const { request } = transport;
  const { replace, add, once } = subscriptions(transport);

  return {
    // The host sends one object, which is spread into three arguments for onLog. Calling init
    // again displaces the earlier handler, even when the new call has no onLog; messages are then
    // dropped.
    init: ({ onLog }) => replace(app.logToSpa, ({ logLevel, message, meta }) => onLog?.(logLevel, message, meta)),

    getScreenSources: (wanted) => request(screen.getScreenSources, wanted),
    setSelectedScreenSource: (selection) => request(screen.setSelectedScreenSource, selection),
    hasScreenAccess: () => request(screen.hasScreenAccess),
    showSystemScreenPrivacySettings: () => request(screen.showSystemScreenPrivacySettings),
    hasCameraAccess: () => request(app.hasCameraAccess),
    hasMicrophoneAccess: () => request(app.hasMicrophoneAccess),
    getRegion: () => request(app.getRegion),
    onRegionChange: add(app.onRegionChange),
    setSharingErrorNotification: add(app.sharingErrorNotification),

    setMainWindowSize: (size) => request(app.setMainWindowSize, size),
    setMainWindowPosition: (position) => request(app.setMainWindowPosition, position),
    setMainWindowInCenter: () => request(app.setMainWindowInCenter),
    openScreenSharingPanel: () => request(app.openScreenSharingPanel),
    closeScreenSharingPanel: () => request(app.closeScreenSharingPanel),
    enterFullScreenMode: () => request(app.enterFullScreenMode),
    exitFullScreenMode: () => request(app.exitFullScreenMode),
    getFullScreenState: () => request(app.getFullScreenState),
    // The channel brings the new state to the page; it is not a command from it. Only the newest
    // listener is kept, and it is handed the first value alone.
    onFullScreenChanged: (listener) => replace(app.toggleFullScreen, (isFullScreen) => listener(isFullScreen)),

    downloadFileByUrl: (address) => request(app.downloadFileByUrl, address),
    onDownloadComplete: once(app.downloadComplete),

    // Language and texts travel as two separate values, not as one object, so the host's handler
    // must take them in this order. The sketch bridges listen on this same channel name.
    setUserLanguage: (language, texts) => request(app.setUserLanguage, language, texts),
    timeLimitWarning: (warning) => request(app.timeLimitWarning, warning),
    timeLimitWarningPaymentRequest: add(app.timeLimitWarningPaymentRequest),

    // The functions stay in the page and only the flag is sent; the host reports back over three
    // channels. A later check takes these channels over, so with two checks started one after the
    // other, progress of 12.5 reaches only the second caller's callback.
    checkForUpdates: ({ shouldAskToUpdate, onDownloadProgress, onError, onUpdateNotAvailable }) => {
      // All three listeners are in place before the request leaves, so an early progress or error
      // message is not missed.
      replace(app.updateDownloadProgress, (percent) => onDownloadProgress(percent));
      replace(app.updateCheckError, (error) => onError(error));
      replace(app.updateNotAvailable, () => onUpdateNotAvailable());
      withoutAnswer(request(app.checkForUpdates, { shouldAskToUpdate }));
    },

    // The page gets no promise here, unlike with most of its neighbours, so a failed request goes
    // unnoticed by the caller.
    setMyPeerInfo: (peer) => withoutAnswer(request(app.setMyPeerInfo, peer)),
    getOSInfo: () => request(app.getOSInfo),
    getHostInfo: () => request(app.getHostInfo),
    getAppMetrics: () => request(app.getAppMetrics),
    getCookiesCheckResult: () => request(app.getCookiesCheckResult),
    getStaticFilesBaseUrl: () => request(app.getStaticFilesBaseUrl),

    openBrowserAuth: (options) => request(app.openBrowserAuth, options),
  };
}

/**
 * Arguments go as separate values in the order shown. An ordinary request is hidden by its peerId,
 * while the crowd request is hidden without one, so it carries nothing to tell several apart.
 */
const desktopWaitingRoomApi = (transport: Transport): DesktopWaitingRoomApi => ({
  showJoinRequest: (peerId, name) => transport.request(waitingRoom.showJoinRequest, peerId, name),
  hideJoinRequest: (peerId) => transport.request(waitingRoom.hideJoinRequest, peerId),
  showCrowdJoinRequest: (isWebinar) => transport.request(waitingRoom.showCrowdJoinRequest, isWebinar),
  hideCrowdJoinRequest: () => transport.request(waitingRoom.hideCrowdJoinRequest),
  joinRequestCallback: subscriptions(transport).add(waitingRoom.joinRequestCallback),
});

/**
 * Positional arguments are packed into objects for some channels: mouseMove(10, 20) sends { x: 10,
 * y: 20 }, and mouseWheel(0, -3) sends { deltaX: 0, deltaY: -3 }. Clicks and keys go through as
 * given, so each host handler must expect its own shape.
 */
const desktopRemoteControlApi = (transport: Transport): DesktopRemoteControlApi => ({
  mouseMove: (x, y) => transport.request(control.mouseMove, { x, y }),
  mouseDown: (button) => transport.request(control.mouseDown, { button }),
  mouseUp: (button) => transport.request(control.mouseUp, { button }),
  mouseDoubleClick: () => transport.request(control.mouseDoubleClick),
  mouseClick: (click) => transport.request(control.mouseClick, click),
  keyDown: (key) => transport.request(control.keyDown, key),
  keyUp: (key) => transport.request(control.keyUp, key),
  keyTap: (key) => transport.request(control.keyTap, key),
  typeText: (text) => transport.request(control.typeText, { text }),
  mouseWheel: (deltaX, deltaY) => transport.request(control.mouseWheel, { deltaX, deltaY }),
  request: (requesterName) => transport.request(control.request, requesterName),
  requestCallback: subscriptions(transport).add(control.requestCallback),
  closeRequest: () => transport.request(control.closeRequest),
});

/**
 * Here each call with an argument hands over a single value unchanged, pointer included, in
 * contrast to the remote control bridge, which packs coordinates itself.
 */
const desktopRemoteDrawingApi = (transport: Transport): DesktopRemoteDrawingApi => ({
  request: (request) => transport.request(drawing.request, request),
  requestCallback: subscriptions(transport).add(drawing.requestCallback),
  closeRequest: () => transport.request(drawing.closeRequest),
  activateCanvas: () => transport.request(drawing.activateCanvas),
  drawPaths: (paths) => transport.request(drawing.drawPaths, paths),
  drawTempPaths: (paths) => transport.request(drawing.drawTempPaths, paths),
  drawPrimitive: (primitive) => transport.request(drawing.drawPrimitive, primitive),
  deleteDrawerPaths: (erasure) => transport.request(drawing.deleteDrawerPaths, erasure),
  mouseMove: (pointer) => transport.request(drawing.mouseMove, pointer),
});

/**
 * Drives the overlay through the host, not directly. Note that clearLayout has its own channel,
 * while the overlay's onClear listens on sketch.clear, so the two are not joined by name as
 * setColor and onSetColor are.
 */
const sketchApi = (transport: Transport): SketchApi => ({
  openSketchLayout: () => transport.request(sketch.openSketchLayout),
  closeSketchLayout: () => transport.request(sketch.closeSketchLayout),
  clearLayout: () => transport.request(sketch.clearLayout),
  startDrawing: () => transport.request(sketch.startDrawing),
  stopDrawing: () => transport.request(sketch.stopDrawing),
  undoDrawing: () => transport.request(sketch.undoDrawing),
  redoDrawing: () => transport.request(sketch.redoDrawing),
  setActiveTool: (tool) => transport.request(sketch.setActiveTool, tool),
  setCurrentShape: (shape) => transport.request(sketch.setCurrentShape, shape),
  setColor: (color) => transport.request(sketch.setColor, color),
  setWidth: (width) => transport.request(sketch.setWidth, width),
  onSetUserLanguage: subscriptions(transport).add(app.setUserLanguage),
  onSketchMounted: subscriptions(transport).add(sketch.sketchIsOpened),
});

/** The page is not told how these end, so a failure must not turn up there as an unhandled one. */
function withoutAnswer(reply: Promise<unknown>) {
  // Only the rejection is swallowed, and the promise is not returned, so callers cannot wait for
  // it. Use this only where outcomes reach the page some other way or do not matter to it.
  reply.catch(() => {});
}
