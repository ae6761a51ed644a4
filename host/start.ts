import { checkCookies } from './web/checkCookies.ts';
import { Container } from './container.ts';
import { deepLinkProtocol } from './app/links.ts';
import type { Runtime } from './runtime/runtime.ts';
import { readHostSettings } from './settings.ts';

const applicationName = 'Vortaxel';

const context = { case: 'main/index' };

/**
 * Starts the host. Everything up to the lock runs in one turn, and the lock is known within it on a shell whose events
 * begin by themselves, so no event is missed.
 */
export async function startHost(runtime: Runtime) {
  const { platform } = runtime;
  const moveFailure = moveToApplications(runtime);
  runtime.appendSwitch('log-level', '3');
  runtime.appendSwitch('disable-logging');
  runtime.appendSwitch('log-file', '/dev/null');
  runtime.appendSwitch('vmodule', 'webrtc/*=0,rtc/*=0,media/*=0');
  runtime.setName(applicationName);

  const container = new Container(runtime, readHostSettings(runtime));
  const { LoggerComponent: logger } = container;
  if (moveFailure) logger.warn('Failed to move to the Applications folder', { ...context, error: moveFailure });
  runtime.on('notSupported', (what) => logger.info('Not available here', { ...context, what }));
  if (isInstallerEvent(platform, runtime.launchArguments)) {
    logger.debug('The installer asked the application to quit', context);
    runtime.quit();
  }
  if (!runtime.isLinkHandler(deepLinkProtocol)) {
    logger.debug('register deeplinks protocol', { ...context, deepLinkProtocol });
    runtime.becomeLinkHandler(deepLinkProtocol);
  }

  if (!(await runtime.requestSingleInstanceLock({ appName: applicationName }))) {
    logger.warn('Can not get single instance log lock. Quit()', context);
    runtime.quit();
    return;
  }
  runtime.appendSwitch('disable-features', 'OutOfBlinkCors');
  runtime.appendSwitch('enable-features', 'ScreenCaptureKitMac');
  runtime.enableDeveloperTools();

  const { AppService: appService, IpcMainService: ipcMainService } = container;
  const { IpcMainServiceWaitingRoom: waitingRoomService, IpcMainServiceSketch: sketchService } = container;
  const { IpcMainServiceRemoteControl: controlService, IpcMainServiceRemoteDrawing: drawingService } = container;
  const { AutoUpdaterComponent: autoUpdater, DisplayService: displayService } = container;
  logger.debug('appService.run()', context);
  appService.run();

  // In one turn with the ready event, so that the page finds every handler at its first line.
  runtime.on('ready', () => {
    displayService.start();
    logger.info('App ready', context);
    logger.debug('autoUpdaterComponent.initAutoUpdates()', context);
    autoUpdater.initAutoUpdates();
    logger.debug('ipcMainService.initIpcHandlers()', context);
    ipcMainService.initIpcHandlers();
    logger.debug('ipcMainService.initDisplayMediaRequestHandler()', context);
    ipcMainService.initDisplayMediaRequestHandler();
    logger.debug('ipcMainServiceRemoteControl.initIpcHandlers()', context);
    controlService.initIpcHandlers();
    logger.debug('ipcMainServiceRemoteDrawing.initIpcHandlers()', context);
    drawingService.initIpcHandlers();
    logger.debug('IpcMainServiceSketch.initIpcHandlers()', context);
    sketchService.initIpcHandlers();
    logger.debug('IpcMainServiceWaitingRoom.initIpcHandlers()', context);
    waitingRoomService.initIpcHandlers();

    checkCookies(runtime)
      .then((result) => ipcMainService.setCookiesCheckResult(result))
      .catch((error) => logger.error('Failed to check the cookies', { ...context, error }));
  });
  logger.info('App started', context);
}

/** macOS. The application also works from where it is: the person may not be allowed to write there. */
function moveToApplications(runtime: Runtime) {
  try {
    if (runtime.platform === 'darwin' && runtime.isPackaged && !runtime.isInApplicationsFolder()) {
      runtime.moveToApplicationsFolder();
    }
    return undefined;
  } catch (error) {
    return error;
  }
}

/** The Windows installer starts the application to tell it that it was installed, updated or removed. */
const isInstallerEvent = (platform: NodeJS.Platform, launchArguments: readonly string[]) =>
  platform === 'win32' && /^--squirrel-(install|updated|uninstall|obsolete)$/.test(launchArguments[0] ?? '');
