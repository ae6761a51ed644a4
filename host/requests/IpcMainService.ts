/*
 * Answers what the main page asks of the desktop host: initIpcHandlers ties named channels to
 * handlers and puts a check before those that take arguments. Screen sharing takes two steps that
 * meet in screenshareState: the page stores a choice through setSelectedScreenSource, and a later
 * capture request, arriving through the session, reads it in answerDisplayMedia and looks the
 * source up afresh. A time limit warning holds an abort handle, so that a newer warning, the end
 * of the call or the closing of the sharing panel can take its box away. Both init methods must
 * run before the page's requests find an answer.
 */
import type { AuthService } from '../app/AuthService.ts';
import { IpcAppNames, IpcScreenNames } from '../bridge/channels.ts';
import type {
  CookieCheckLine,
  PeerInfo,
  RegionRectangle,
  ScreenSelection,
  TextTable,
  TimeLimitWarning,
} from '../bridge/types.ts';
import { findCaptureSource, listCaptureSources } from '../screen/captureSources.ts';
import { aBoolean, aDate, aNumber, aRecord, aTable, aText, listOf, oneOf } from './checks.ts';
import { DownloadCancelled, downloadFile } from '../web/downloadFile.ts';
import { deepLinkProtocol } from '../app/links.ts';
import type { LoggerComponent } from '../app/LoggerComponent.ts';
import { appMetrics, hostInfo, osInfo } from '../app/machine.ts';
import { type PageBox, showPageBox } from '../windows/pageBox.ts';
import type { PageRequests } from './PageRequests.ts';
import { remainingTime } from './remainingTime.ts';
import type { CaptureAnswer, CaptureQuery, CaptureRequest, MediaKind, Runtime } from '../runtime/runtime.ts';
import type { HostSettings } from '../settings.ts';
import type { SpaLoggerComponent } from '../app/SpaLoggerComponent.ts';
import { currentLanguage, switchLanguage, text } from '../texts.ts';
import type { WindowComponent } from '../windows/WindowComponent.ts';

/**
 * Opened on macOS alone, where the system's settings understand this scheme.
 */
const screenPrivacyPane = 'x-apple.systempreferences:com.apple.preference.security?Privacy_ScreenCapture';

/** Answers the main page's general requests. */
export class IpcMainService {
  /** What the person chose last. It outlives the share: drawing and remote control read it. */
  screenshareState?: ScreenSelection;
  /** The local participant, as the page last told. */
  myPeerInfo?: PeerInfo;

  private readonly logger: LoggerComponent;
  /**
   * Undefined until setCookiesCheckResult has run.
   */
  private cookiesCheckResult?: CookieCheckLine[];
  /**
   * Belongs to the latest warning that got as far as its box. It isn't cleared when the box
   * closes, so a later abort may reach a box that has already gone.
   */
  private timeLimitAbortController?: AbortController;

  constructor(
    private readonly windows: WindowComponent,
    private readonly auth: AuthService,
    logger: LoggerComponent,
    private readonly spaLogger: SpaLoggerComponent,
    private readonly runtime: Runtime,
    private readonly settings: HostSettings,
    private readonly requests: PageRequests,
  ) {
    this.logger = logger.scope('IpcMainService');
  }

  /**
   * Checks follow the handler in the order of its arguments: for setUserLanguage, aText tests lang
   * and textTable tests texts. mainWindow is taken once, but its window is read at each request,
   * so a window that opens later or is replaced is still found.
   */
  initIpcHandlers() {
    const { requests, runtime, windows } = this;
    const { mainWindow } = windows;

    requests.answer(IpcScreenNames.getScreenSources, (wanted) => this.getScreenSources(wanted), captureQuery);
    requests.answer(
      IpcScreenNames.setSelectedScreenSource,
      (chosen) => this.setSelectedScreenSource(chosen),
      selection,
    );
    requests.answer(IpcScreenNames.hasScreenAccess, () => this.hasAccess('screen', 'getHasScreenAccess'));
    requests.answer(IpcScreenNames.showSystemScreenPrivacySettings, () => this.showSystemScreenPrivacySetting());
    requests.answer(IpcAppNames.hasCameraAccess, () => this.hasAccess('camera', 'getHasCameraAccess'));
    requests.answer(IpcAppNames.hasMicrophoneAccess, () => this.hasAccess('microphone', 'getHasMicrophoneAccess'));
    // Read at each request, so the page gets the frame's present place. The answer may be null.
    requests.answer(IpcAppNames.getRegion, (): RegionRectangle | null => windows.screenSharingBorderWindow.rect);

    requests.answer(IpcAppNames.setMainWindowSize, (size) => this.setMainWindowSize(size), windowSize);
    requests.answer(IpcAppNames.setMainWindowPosition, (place) => this.setMainWindowPosition(place), windowPosition);
    requests.answer(IpcAppNames.setMainWindowInCenter, () => mainWindow.window?.center());
    requests.answer(IpcAppNames.openScreenSharingPanel, () => this.openScreenSharingPanel());
    requests.answer(IpcAppNames.closeScreenSharingPanel, () => this.closeScreenSharingPanel());
    requests.answer(IpcAppNames.enterFullScreenMode, () => mainWindow.window?.setFullScreen(true));
    requests.answer(IpcAppNames.exitFullScreenMode, () => mainWindow.window?.setFullScreen(false));
    // Without a window the answer is false, so the page gets a boolean either way.
    requests.answer(IpcAppNames.getFullScreenState, () => mainWindow.window?.isFullScreen ?? false);

    requests.answer(IpcAppNames.setUserLanguage, (lang, texts) => this.setUserLanguage(lang, texts), aText, textTable);
    requests.answer(IpcAppNames.downloadFileByUrl, (address) => this.downloadFileByUrl(address), aText);
    requests.answer(IpcAppNames.timeLimitWarning, (warning) => this.timeLimitWarning(warning), timeLimit);
    requests.answer(IpcAppNames.openBrowserAuth, (options) => this.openBrowserAuth(options), signIn);
    // An arrow function returns the value of its assignment; void turns that into undefined, so
    // the peer isn't sent back as the answer.
    requests.answer(IpcAppNames.setMyPeerInfo, (peer) => void (this.myPeerInfo = peer), peerInfo);

    requests.answer(IpcAppNames.getOSInfo, () => osInfo(runtime));
    requests.answer(IpcAppNames.getHostInfo, () => hostInfo(runtime));
    requests.answer(IpcAppNames.getAppMetrics, () => appMetrics(runtime));
    requests.answer(IpcAppNames.getCookiesCheckResult, () => this.getCookiesCheckResult());
    requests.answer(IpcAppNames.getStaticFilesBaseUrl, () => this.settings.staticFilesOrigin);
  }

  /**
   * Capture requests come from the session and not over a named channel, so no check list stands
   * before them: answerDisplayMedia has to test the sender itself.
   */
  initDisplayMediaRequestHandler() {
    this.runtime.session.answerCaptureRequests((request) => this.answerDisplayMedia(request));
  }

  setCookiesCheckResult(result: CookieCheckLine[]) {
    this.cookiesCheckResult = result;
    console.log('Cookies check result:', result);
  }

  /**
   * The fallback is a list with one line, so the page reads the same shape whether or not a check
   * has run. An empty result list is passed on as it is, because ?? replaces null and undefined
   * but not an empty array.
   */
  getCookiesCheckResult() {
    return this.cookiesCheckResult ?? ['No Cookies check result available'];
  }

  /** Answers the pressed button, or nothing when the box went without one. The handle closes it. */
  showBox(title: string | undefined, box: PageBox, abortController?: AbortController) {
    // The main window is read at the moment of the call and may be undefined. Callers compare the
    // answer with positions in the box's buttons, so 0 is the first button and a real press.
    return showPageBox(this.runtime, this.windows.mainWindow.window, title, box, abortController);
  }

  private getScreenSources(wanted: CaptureQuery) {
    this.logger.debug('getScreenSources()', { case: 'getScreenSources' });
    return listCaptureSources(this.runtime, wanted);
  }

  /** Answers when the frame around a region is there: without it the whole screen would be shared. */
  private async setSelectedScreenSource({ selectedSourceId, selectedKind }: ScreenSelection) {
    const context = { case: 'setSelectedScreenSource', selectedSourceId, selectedKind };
    this.logger.debug('setSelectedScreenSource()', context);
    // Awaited before the choice is stored: if opening the frame throws, the request rejects and
    // screenshareState keeps the earlier choice. A screen or a window has no frame, so one left
    // over from an earlier region is closed.
    if (selectedKind === 'region') await this.openScreenSharingRegionWindow(selectedSourceId);
    else this.windows.screenSharingBorderWindow.close();
    // Replaced as a whole, so that readers find an id and a kind that belong together.
    this.screenshareState = { selectedSourceId, selectedKind };
  }

  private async openScreenSharingRegionWindow(sourceId: string) {
    this.logger.debug('openScreenSharingRegionWindow()', { case: 'IpcMainService.openScreenSharingRegionWindow' });
    const { mainWindow, screenSharingBorderWindow, isNoHide } = this.windows;
    if (!mainWindow.window) return;
    await screenSharingBorderWindow.createScreenSharingBorderWindow(mainWindow.window, sourceId, isNoHide);
  }

  /**
   * The choice stays after the share, so it must not answer whoever asks: only the page on which the person has chosen
   * gets the picture, no other window and no frame.
   */
  private async answerDisplayMedia({ sender, isAudioWanted }: CaptureRequest): Promise<CaptureAnswer | undefined> {
    const { windows } = this;
    const { mainWindow } = windows;
    // Taken before the first await: a choice that the person makes while the sources are being
    // looked up doesn't change this answer.
    const selectedSourceId = this.screenshareState?.selectedSourceId;
    // Tested before the lookup, so a foreign page starts no search and causes no error notice. It
    // gets undefined, the same answer as a failed share.
    if (!mainWindow.isOwnPage(sender)) {
      this.logger.warn('Screen capture of an unexpected page refused', { case: 'getSources', origin: sender.origin });
      return undefined;
    }
    try {
      const { id, name } = await this.findSelectedSource(selectedSourceId);
      // Goes by the id of the source that was found, not by the kind the page named. An id such as
      // "screen:1:0" takes the host's own windows out of the picture before the capture is
      // answered; one that starts with "window:" leaves them alone.
      if (id.startsWith('screen:')) windows.hideFromCapture();
      return { video: { id, name }, audio: isAudioWanted ? 'loopback' : 'loopbackWithMute', enableLocalEcho: true };
    } catch (error) {
      const message = 'Failed to start screen sharing';
      this.logger.error(`ScreenSharing: ${message}`, { case: 'getSources', error, selectedSourceId });
      // The texts thrown by findSelectedSource go into the notice as they are, and an error with
      // an empty message gets the general one. The error ends here: the capture request is
      // answered with undefined and doesn't reject.
      mainWindow.sharingErrorNotification((error as Error).message || message);
      return undefined;
    }
  }

  /**
   * Returns a source or throws, so the caller has one path for all failures. The stored id can be
   * out of date, since a window may close between the choice and the capture; that is why it is
   * looked up again here.
   */
  private async findSelectedSource(selectedSourceId: string | undefined) {
    const message = 'ScreenSharing: Failed to find screen sharing source for provided selectedSourceId';
    // An empty id counts as no choice, just like undefined.
    if (!selectedSourceId) {
      this.spaLogger.error(message, { case: 'getSources', selectedSourceId });
      throw new Error('Failed to start screen sharing: no selectedSourceId provided');
    }
    const { source, sources } = await findCaptureSource(this.runtime, selectedSourceId);
    if (source) return source;
    // Their names are the titles of the person's windows.
    const found = sources.map(({ id }) => id);
    this.spaLogger.error(message, { case: 'getSources', selectedSourceId, sources: found });
    throw new Error('Failed to start screen sharing: source not found');
  }

  /**
   * Whatever state other than "granted" the system reports becomes false, so the page can't tell
   * those states apart. The operation is there for the log line alone.
   */
  private hasAccess(kind: MediaKind, operation: string) {
    this.logger.debug(`${operation}()`, { case: operation });
    return this.runtime.mediaAccess(kind) === 'granted';
  }

  /**
   * On other platforms this does nothing and still answers, so the page needn't know where it
   * runs.
   */
  private async showSystemScreenPrivacySetting() {
    if (this.runtime.platform === 'darwin') await this.runtime.openExternal(screenPrivacyPane);
  }

  private setMainWindowSize({ width, height, canResize }: WindowSize) {
    const context = { case: 'IpcMainService.setMainWindowSize', width, height, canResize };
    this.logger.debug('setMainWindowSize()', context);
    this.windows.mainWindow.setSize(width, height, canResize);
  }

  private setMainWindowPosition({ left, top }: WindowPosition) {
    this.logger.debug('setMainWindowPosition()', { case: 'IpcMainService.setMainWindowPosition', left, top });
    // Rounds to whole pixels: left 10.6 and top 20.4 become 11 and 20. Without a window nothing
    // happens.
    this.windows.mainWindow.window?.setPosition(Math.round(left), Math.round(top));
  }

  private openScreenSharingPanel() {
    this.logger.debug('openScreenSharingPanel()', { case: 'IpcMainService.openScreenSharingPanel' });
    const { mainWindow, chatWindow, isNoHide } = this.windows;
    mainWindow.openScreenSharingPanel(isNoHide);
    // The chat floats and has its protection set before it is shown, so that it doesn't flash up
    // in the shared picture. Protection keeps a window out of captures, which is why isNoHide is
    // turned round: when it is true, the chat may be captured.
    chatWindow?.setFloating('pop-up-menu');
    chatWindow?.setContentProtection(!isNoHide);
    chatWindow?.show();
  }

  private closeScreenSharingPanel() {
    this.logger.debug('closeScreenSharingPanel()', { case: 'IpcMainService.closeScreenSharingPanel' });
    // From here on the page warns by itself.
    this.timeLimitAbortController?.abort('panel closed');
    // This method leaves screenshareState as it is, so the last choice can still be read
    // afterwards.
    this.windows.endSharing('closeScreenSharingPanel');
  }

  private async setUserLanguage(lang: string, texts: TextTable) {
    this.logger.debug('setUserLanguage()', { case: 'IpcMainService.setUserLanguage', lang });
    // The drawing window gets the language code without the texts. It is told before the switch is
    // awaited, so a switch that fails doesn't hold this message back.
    this.windows.sketchWindow.window?.send(IpcAppNames.setUserLanguage, lang);
    await switchLanguage(lang, texts);
  }

  /** Answers when the file is there or the person does not want it, and rejects when it can't be had. */
  private async downloadFileByUrl(address: string) {
    const window = await this.runtime.focusedWindow();
    // With no window in focus the request ends without an error, and the page hears nothing on the
    // download channels.
    if (!window) return;
    // Looks the main window up for each message, since a download may outlast it. The messages go
    // there even when the download belongs to another focused window.
    const tell = (channel: string, value: unknown) => this.windows.mainWindow.window?.send(channel, value);
    try {
      const hasStarted = (path: string) => tell(IpcAppNames.downloadStarted, path);
      // The await inside the call finishes first, so downloadComplete goes out when downloadFile
      // has ended, with its result as the value.
      tell(IpcAppNames.downloadComplete, await downloadFile(this.runtime, window, address, hasStarted));
    } catch (error) {
      // The page hears of a cancelled download and of a failed one on the same channel. The
      // difference is in the request: it ends normally after a cancellation and rejects after a
      // failure.
      tell(IpcAppNames.downloadError, error);
      if (!(error instanceof DownloadCancelled)) throw error;
    }
  }

  private async timeLimitWarning(warning: TimeLimitWarning) {
    const { kickOutTimeSec, callEndTime, spaceId, isModerator, freePlanName } = warning;
    const context = { case: 'IpcMainService.timeLimitWarning', kickOutTimeSec, spaceId, isModerator, freePlanName };
    this.logger.debug('timeLimitWarning()', context);
    // Comes before the test of the time left: an outdated box has to go even when the new warning
    // is too late to be shown.
    this.timeLimitAbortController?.abort('new warning');
    const msLeft = callEndTime.getTime() - Date.now();
    // A call that ends in ten minutes gives 600000 ms. With less than a second left, or a negative
    // value because the end has passed, no box opens.
    if (msLeft < 1000) return;
    const abortController = new AbortController();
    // The timer below uses the local constant and not this field. A later warning replaces the
    // field while this one still waits, and the timer must close its own box, not the newer one.
    this.timeLimitAbortController = abortController;
    const callEnd = setTimeout(() => abortController.abort('time is over'), msLeft);

    // Whole minutes, rounded down: 150 seconds give 2, and 59 seconds give 0.
    const kickOutTimeMin = Math.trunc(kickOutTimeSec / 60);
    const title = text('common.warnings.callTimeRestrictionWarning.message1', { freePlanName, kickOutTimeMin });
    const time = remainingTime(callEndTime, currentLanguage());
    const box: PageBox = {
      kind: 'warning',
      message: text('common.warnings.callTimeRestrictionWarning.messageDesktop', { time }),
      buttons: [text(isModerator ? 'common.warnings.callTimeRestrictionPlansButton' : 'common.ok')],
      defaultButton: 0,
      cancelButton: 0,
    };
    // The title with the plan's name and the minutes is for moderators; others get the message
    // with the remaining time alone.
    const pressed = await this.showBox(isModerator ? title : undefined, box, abortController);
    // The box has gone by now, by a press or by an abort, so the timer has nothing left to close.
    clearTimeout(callEnd);
    // The single button has index 0, which is falsy, so the test must be for undefined: a box that
    // was closed by an abort must not ask for a payment.
    if (!isModerator || pressed === undefined) return;
    this.windows.mainWindow.window?.send(IpcAppNames.timeLimitWarningPaymentRequest, spaceId);
  }

  private async openBrowserAuth({ path }: { path: string }) {
    try {
      // Has to come before openBrowserAuth, because it hands over the path and the link protocol
      // for this sign-in.
      this.auth.initialize({ path, deepLinkProtocol });
      await this.auth.openBrowserAuth();
      this.logger.debug('Browser auth opened successfully', { case: 'openBrowserAuth' });
    } catch (error) {
      this.logger.error('Failed to open browser auth', { case: 'openBrowserAuth', error });
      // Thrown on after logging, so that the request fails as well and doesn't look like a started
      // sign-in.
      throw error;
    }
  }
}

type WindowSize = { width: number; height: number; canResize: boolean };
type WindowPosition = { left: number; top: number };

/** What these requests must carry. */
const captureQuery = aRecord<CaptureQuery>({
  types: listOf(oneOf('screen', 'window')),
  thumbnailSize: aRecord({ width: aNumber, height: aNumber }),
});
/**
 * A region can be chosen but not listed, so "region" is allowed here and missing from
 * captureQuery.
 */
const selection = aRecord<ScreenSelection>({
  selectedSourceId: aText,
  selectedKind: oneOf('screen', 'window', 'region'),
});
const windowSize = aRecord<WindowSize>({ width: aNumber, height: aNumber, canResize: aBoolean });
const windowPosition = aRecord<WindowPosition>({ left: aNumber, top: aNumber });
/**
 * Names aTable with its type filled in and doesn't call it; aRecord, in contrast, is called to
 * build a check.
 */
const textTable = aTable<TextTable>;
/**
 * timeLimitWarning calls getTime on callEndTime, so this field has to arrive as a Date and not as
 * text or a number.
 */
const timeLimit = aRecord<TimeLimitWarning>({
  kickOutTimeSec: aNumber,
  callEndTime: aDate,
  spaceId: aText,
  isModerator: aBoolean,
  freePlanName: aText,
});
const signIn = aRecord({ path: aText });
const peerInfo = aRecord<PeerInfo>({ peerId: aText, peerName: aText });
