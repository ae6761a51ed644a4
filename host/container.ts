import { join } from 'node:path';
import { AppService } from './app/AppService.ts';
import { AuthService } from './app/AuthService.ts';
import { AutoUpdaterComponent } from './app/AutoUpdaterComponent.ts';
import { LogFile, LoggerComponent } from './app/LoggerComponent.ts';
import { SpaLoggerComponent } from './app/SpaLoggerComponent.ts';
import { IpcMainService } from './requests/IpcMainService.ts';
import { IpcMainServiceRemoteControl } from './requests/IpcMainServiceRemoteControl.ts';
import { IpcMainServiceRemoteDrawing } from './requests/IpcMainServiceRemoteDrawing.ts';
import { IpcMainServiceSketch } from './requests/IpcMainServiceSketch.ts';
import { IpcMainServiceWaitingRoom } from './requests/IpcMainServiceWaitingRoom.ts';
import { PageRequests } from './requests/PageRequests.ts';
import type { Runtime, Sender } from './runtime/runtime.ts';
import { DisplayService } from './screen/DisplayService.ts';
import type { HostSettings } from './settings.ts';
import { LayerPages } from './web/LayerPages.ts';
import { MainWindowComponent } from './windows/MainWindowComponent.ts';
import { MainWindowStateService } from './windows/MainWindowStateService.ts';
import { ScreenSharingBorderWindowComponent } from './windows/ScreenSharingBorderWindowComponent.ts';
import { SketchWindowComponent } from './windows/SketchWindowComponent.ts';
import { WindowComponent } from './windows/WindowComponent.ts';

/** Builds every host service, each once. This is the one place that knows who needs whom. */
export class Container {
  readonly LoggerComponent: LoggerComponent;
  readonly DisplayService: DisplayService;
  readonly WindowComponent: WindowComponent;
  readonly AppService: AppService;
  readonly AutoUpdaterComponent: AutoUpdaterComponent;
  readonly IpcMainService: IpcMainService;
  readonly IpcMainServiceSketch: IpcMainServiceSketch;
  readonly IpcMainServiceRemoteControl: IpcMainServiceRemoteControl;
  readonly IpcMainServiceRemoteDrawing: IpcMainServiceRemoteDrawing;
  readonly IpcMainServiceWaitingRoom: IpcMainServiceWaitingRoom;

  constructor(runtime: Runtime, settings: HostSettings) {
    const logger = new LoggerComponent(new LogFile(join(runtime.userDataFolder, 'logs', 'main.log')));
    const spaLogger = new SpaLoggerComponent();
    const pages = new LayerPages(runtime, settings);
    const displays = new DisplayService(logger, runtime);
    const openExternal = (address: string) => runtime.openExternal(address);
    const auth = new AuthService(logger, settings, openExternal, (link) => this.AppService.followLink(link));

    const state = new MainWindowStateService(logger, runtime);
    const endSharing = (reason: string) => windows.endSharing(reason);
    const mainWindow = new MainWindowComponent(logger, spaLogger, state, auth, runtime, settings, endSharing);
    const sketchWindow = new SketchWindowComponent(logger, displays, pages, runtime);
    const border = new ScreenSharingBorderWindowComponent(logger, displays, pages, runtime);
    const windows = new WindowComponent(mainWindow, sketchWindow, border, runtime, logger);

    const isClient = (sender: Sender) => mainWindow.isOwnPage(sender);
    const requests = new PageRequests(runtime, isClient, logger.scope('PageRequests'));
    const main = new IpcMainService(windows, auth, logger, spaLogger, runtime, settings, requests);
    const sketch = new IpcMainServiceSketch(windows, logger, main, runtime, requests);
    this.LoggerComponent = logger;
    this.DisplayService = displays;
    this.WindowComponent = windows;
    this.AppService = new AppService(logger, windows, pages, runtime, settings);
    this.AutoUpdaterComponent = new AutoUpdaterComponent(logger, windows, runtime, settings, requests);
    this.IpcMainService = main;
    this.IpcMainServiceSketch = sketch;
    this.IpcMainServiceRemoteControl = new IpcMainServiceRemoteControl(
      main,
      windows,
      logger,
      displays,
      runtime,
      requests,
    );
    this.IpcMainServiceRemoteDrawing = new IpcMainServiceRemoteDrawing(
      main,
      sketch,
      windows,
      logger,
      displays,
      runtime,
      requests,
    );
    this.IpcMainServiceWaitingRoom = new IpcMainServiceWaitingRoom(windows, main, logger, requests);
  }
}
