/** The channels between the host and its pages, used by both sides. Pages see the bridge's objects only. */

export const IpcAppNames = {
  logToSpa: 'app:logToSpa',
  hasCameraAccess: 'camera:hasCameraAccess',
  hasMicrophoneAccess: 'microphone:hasMicrophoneAccess',
  downloadFileByUrl: 'app:downloadFileByUrl',
  downloadStarted: 'app:downloadStarted',
  downloadComplete: 'app:downloadComplete',
  downloadError: 'app:downloadError',
  setUserLanguage: 'app:setUserLanguage',
  setMainWindowSize: 'app:setMainWindowSize',
  setMainWindowPosition: 'app:setMainWindowPosition',
  setMainWindowInCenter: 'app:setMainWindowInCenter',
  openScreenSharingPanel: 'app:openScreenSharingPanel',
  closeScreenSharingPanel: 'app:closeScreenSharingPanel',
  timeLimitWarning: 'app:timeLimitWarning',
  timeLimitWarningPaymentRequest: 'app:timeLimitWarning:paymentRequest',
  checkForUpdates: 'app:checkForUpdates',
  updateDownloadProgress: 'app:updateDownloadProgress',
  updateCheckError: 'app:updateCheckError',
  updateNotAvailable: 'app:updateNotAvailable',
  getOSInfo: 'app:getOSInfo',
  setMyPeerInfo: 'app:setMyPeerInfo',
  getCookiesCheckResult: 'app:getCookiesCheckResult',
  getRegion: 'app:getRegion',
  onRegionChange: 'app:onRegionChange',
  getStaticFilesBaseUrl: 'app:getStaticFilesBaseUrl',
  getHostInfo: 'app:getHostInfo',
  getAppMetrics: 'app:getAppMetrics',
  toggleFullScreen: 'app:toggleFullScreen',
  sharingErrorNotification: 'app:sharingErrorNotification',
  enterFullScreenMode: 'app:enterFullScreenMode',
  exitFullScreenMode: 'app:exitFullScreenMode',
  getFullScreenState: 'app:getFullScreenState',
  openBrowserAuth: 'app:openBrowserAuth',
} as const;

/**
 * The main page sends a request on each of these four and the host answers; no message starts from
 * the host here. Both sides must use the same string, so a changed value has to reach them
 * together.
 */
export const IpcScreenNames = {
  getScreenSources: 'screen:getScreenSources',
  setSelectedScreenSource: 'screen:setSelectedScreenSource',
  hasScreenAccess: 'screen:hasScreenAccess',
  showSystemScreenPrivacySettings: 'screen:showSystemScreenPrivacySettings',
} as const;

/**
 * Four of these are requests from the main page, while joinRequestCallback runs the other way and
 * is listened to there. The strings share the app: prefix with IpcAppNames, so a new name must
 * differ from those in both objects.
 */
export const IpcWaitingRoomNames = {
  showJoinRequest: 'app:joinRequest:show',
  hideJoinRequest: 'app:joinRequest:hide',
  showCrowdJoinRequest: 'app:crowdJoinRequest:show',
  hideCrowdJoinRequest: 'app:crowdJoinRequest:hide',
  joinRequestCallback: 'app:joinRequest:callback',
} as const;

/**
 * The main page requests on all of these but requestCallback, on which it listens. Payload shapes
 * differ by channel: mouseMove carries { x, y }, mouseDown and mouseUp carry { button }, typeText
 * carries { text }, and the key channels carry the key value as it was given.
 */
export const IpcRemoteControlNames = {
  mouseMove: 'remoteControl:mouseMove',
  mouseDown: 'remoteControl:mouseDown',
  mouseUp: 'remoteControl:mouseUp',
  mouseClick: 'remoteControl:mouseClick',
  mouseDoubleClick: 'remoteControl:mouseDoubleClick',
  keyDown: 'remoteControl:keyDown',
  keyUp: 'remoteControl:keyUp',
  keyTap: 'remoteControl:keyTap',
  typeText: 'remoteControl:typeText',
  mouseWheel: 'remoteControl:mouseWheel',
  request: 'remoteControl:request',
  requestCallback: 'remoteControl:requestCallback',
  closeRequest: 'remoteControl:closeRequest',
} as const;

/**
 * Some keys repeat those of IpcRemoteControlNames, such as request and mouseMove. Only the prefix
 * in the value keeps them apart: remoteDrawing:mouseMove and remoteControl:mouseMove are separate
 * channels, so the prefix must stay when a name is added.
 */
export const IpcRemoteDrawingNames = {
  request: 'remoteDrawing:request',
  requestCallback: 'remoteDrawing:requestCallback',
  closeRequest: 'remoteDrawing:closeRequest',
  activateCanvas: 'remoteDrawing:activateCanvas',
  drawPaths: 'remoteDrawing:drawPaths',
  drawTempPaths: 'remoteDrawing:drawTempPaths',
  drawPrimitive: 'remoteDrawing:drawPrimitive',
  deleteDrawerPaths: 'remoteDrawing:deleteDrawerPaths',
  mouseMove: 'remoteDrawing:mouseMove',
} as const;

/** Several names serve twice: the main page asks on them, and the host passes the value on to the overlay page. */
export const IpcSketchNames = {
  openSketchLayout: 'sketch:openSketchLayout',
  closeSketchLayout: 'sketch:closeSketchLayout',
  clearLayout: 'sketch:clearLayout',
  startDrawing: 'sketch:startDrawing',
  stopDrawing: 'sketch:stopDrawing',
  setActiveTool: 'sketch:setActiveTool',
  setCurrentShape: 'sketch:setCurrentShape',
  setColor: 'sketch:setColor',
  setWidth: 'sketch:setWidth',
  clear: 'sketch:clear',
  undoDrawing: 'sketch:undoDrawing',
  redoDrawing: 'sketch:redoDrawing',
  sketchIsOpened: 'sketch:sketchIsOpened',
  onPaths: 'sketch:onPaths',
  onTempPaths: 'sketch:onTempPaths',
  onDeleteDrawerPaths: 'sketch:onDeleteDrawerPaths',
  onMouseMove: 'sketch:onMouseMove',
  onPrimitive: 'sketch:onPrimitive',
  setFocusable: 'sketch:setFocusable',
} as const;

/**
 * The overlay page requests its starting data here. Unlike the other channels this one has no area
 * prefix, so nothing but the whole string keeps it from clashing with another name.
 */
export const sketchInitDataChannel = 'get-init-data';

/**
 * These come in three kinds. The page posts setIgnoreMouseEvents and toggleMaximize without
 * awaiting an answer, requests getMaximized and getDrawing, and listens on windowMaximized and
 * drawingChanged. Moving a name from one kind to another means changing both ends.
 */
export const borderChannels = {
  setIgnoreMouseEvents: 'screenSharingBorder:setIgnoreMouseEvents',
  toggleMaximize: 'screenSharingBorder:toggleMaximize',
  getMaximized: 'screenSharingBorder:getMaximized',
  windowMaximized: 'screenSharingBorder:windowMaximized',
  getDrawing: 'screenSharingBorder:getDrawing',
  drawingChanged: 'screenSharingBorder:drawingChanged',
} as const;
