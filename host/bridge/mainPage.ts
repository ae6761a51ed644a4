import { IpcAppNames as app, IpcScreenNames as screen, IpcWaitingRoomNames as waitingRoom } from './channels.ts';
import { isExpectedPage, subscriptions, type Transport } from './transport.ts';
import type { DesktopApi, DesktopWaitingRoomApi } from './types.ts';

/** The bridge of the main window's page. Objects of further issues join here. */
export function exposeBridge(transport: Transport) {
  if (!isExpectedPage(transport)) return;
  transport.expose('desktopApi', desktopApi(transport));
  transport.expose('desktopWaitingRoomApi', desktopWaitingRoomApi(transport));
}

export function desktopApi(transport: Transport): DesktopApi {
  const { request } = transport;
  const { replace, add, once } = subscriptions(transport);

  return {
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
    onFullScreenChanged: (listener) => replace(app.toggleFullScreen, (isFullScreen) => listener(isFullScreen)),

    downloadFileByUrl: (address) => request(app.downloadFileByUrl, address),
    onDownloadComplete: once(app.downloadComplete),

    setUserLanguage: (language, texts) => request(app.setUserLanguage, language, texts),
    timeLimitWarning: (warning) => request(app.timeLimitWarning, warning),
    timeLimitWarningPaymentRequest: add(app.timeLimitWarningPaymentRequest),

    checkForUpdates: ({ shouldAskToUpdate, onDownloadProgress, onError, onUpdateNotAvailable }) => {
      replace(app.updateDownloadProgress, (percent) => onDownloadProgress(percent));
      replace(app.updateCheckError, (error) => onError(error));
      replace(app.updateNotAvailable, () => onUpdateNotAvailable());
      withoutAnswer(request(app.checkForUpdates, { shouldAskToUpdate }));
    },

    setMyPeerInfo: (peer) => withoutAnswer(request(app.setMyPeerInfo, peer)),
    getOSInfo: () => request(app.getOSInfo),
    getHostInfo: () => request(app.getHostInfo),
    getAppMetrics: () => request(app.getAppMetrics),
    getCookiesCheckResult: () => request(app.getCookiesCheckResult),
    getStaticFilesBaseUrl: () => request(app.getStaticFilesBaseUrl),

    openBrowserAuth: (options) => request(app.openBrowserAuth, options),
  };
}

const desktopWaitingRoomApi = (transport: Transport): DesktopWaitingRoomApi => ({
  showJoinRequest: (peerId, name) => transport.request(waitingRoom.showJoinRequest, peerId, name),
  hideJoinRequest: (peerId) => transport.request(waitingRoom.hideJoinRequest, peerId),
  showCrowdJoinRequest: (isWebinar) => transport.request(waitingRoom.showCrowdJoinRequest, isWebinar),
  hideCrowdJoinRequest: () => transport.request(waitingRoom.hideCrowdJoinRequest),
  joinRequestCallback: subscriptions(transport).add(waitingRoom.joinRequestCallback),
});

/** The page is not told how these end, so a failure must not turn up there as an unhandled one. */
function withoutAnswer(reply: Promise<unknown>) {
  reply.catch(() => {});
}
