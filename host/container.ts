import { join } from 'node:path';
import { AppService } from './app/AppService.ts';
import { AuthService } from './app/AuthService.ts';
import { AutoUpdaterComponent } from './app/AutoUpdaterComponent.ts';
import { DisplayService } from './screen/DisplayService.ts';
import { IpcMainService } from './requests/IpcMainService.ts';
import { IpcMainServiceRemoteControl } from './requests/IpcMainServiceRemoteControl.ts';
import { IpcMainServiceRemoteDrawing } from './requests/IpcMainServiceRemoteDrawing.ts';
import { IpcMainServiceSketch } from './requests/IpcMainServiceSketch.ts';
import { IpcMainServiceWaitingRoom } from './requests/IpcMainServiceWaitingRoom.ts';
import { LayerPages } from './web/LayerPages.ts';
import { LogFile, LoggerComponent } from './app/LoggerComponent.ts';
import { MainWindowComponent } from './windows/MainWindowComponent.ts';
import { MainWindowStateService } from './windows/MainWindowStateService.ts';
import type { Runtime } from './runtime/runtime.ts';
import { ScreenSharingBorderWindowComponent } from './windows/ScreenSharingBorderWindowComponent.ts';
import type { HostSettings } from './settings.ts';
import { SketchWindowComponent } from './windows/SketchWindowComponent.ts';
import { SpaLoggerComponent } from './app/SpaLoggerComponent.ts';
import { WindowComponent } from './windows/WindowComponent.ts';

/** Builds every host service once, at its first use. This is the one place that knows who needs whom. */
export class Container {
  constructor(
    private readonly runtime: Runtime,
    private readonly settings: HostSettings,
  ) {}

  private readonly made = new Map<string, unknown>();

  get LoggerComponent() {
    const path = () => join(this.runtime.userDataFolder, 'logs', 'main.log');
    return this.shared('LoggerComponent', () => new LoggerComponent(new LogFile(path())));
  }

  get SpaLoggerComponent() {
    return this.shared('SpaLoggerComponent', () => new SpaLoggerComponent());
  }

  get AuthService() {
    const openExternal = (address: string) => this.runtime.openExternal(address);
    return this.shared(
      'AuthService',
      () => new AuthService(this.LoggerComponent, this.settings.webOrigin, openExternal),
    );
  }

  get MainWindowStateService() {
    return this.shared('MainWindowStateService', () => new MainWindowStateService(this.LoggerComponent, this.runtime));
  }

  get LayerPages() {
    return this.shared('LayerPages', () => new LayerPages(this.runtime));
  }

  get ScreenSharingBorderWindowComponent() {
    const { LoggerComponent: logger, DisplayService: displays, LayerPages: pages, runtime } = this;
    return this.shared(
      'ScreenSharingBorderWindowComponent',
      () => new ScreenSharingBorderWindowComponent(logger, displays, pages, runtime),
    );
  }

  get WindowComponent() {
    return this.shared('WindowComponent', () => {
      const mainWindow = new MainWindowComponent(
        this.LoggerComponent,
        this.SpaLoggerComponent,
        this.MainWindowStateService,
        this.ScreenSharingBorderWindowComponent,
        this.AuthService,
        this.runtime,
        this.settings,
      );
      const { LoggerComponent: logger, DisplayService: displays, LayerPages: pages, runtime } = this;
      const sketchWindow = new SketchWindowComponent(logger, displays, pages, runtime);
      return new WindowComponent(mainWindow, sketchWindow, this.ScreenSharingBorderWindowComponent, runtime);
    });
  }

  get AppService() {
    const { LoggerComponent: logger, WindowComponent: windows, LayerPages: pages, runtime, settings } = this;
    return this.shared('AppService', () => new AppService(logger, windows, pages, runtime, settings));
  }

  get AutoUpdaterComponent() {
    const { LoggerComponent: logger, WindowComponent: windows, runtime, settings } = this;
    return this.shared('AutoUpdaterComponent', () => new AutoUpdaterComponent(logger, windows, runtime, settings));
  }

  get DisplayService() {
    return this.shared('DisplayService', () => new DisplayService(this.LoggerComponent, this.runtime));
  }

  get IpcMainService() {
    return this.shared(
      'IpcMainService',
      () =>
        new IpcMainService(
          this.WindowComponent,
          this.AuthService,
          this.LoggerComponent,
          this.SpaLoggerComponent,
          this.runtime,
          this.settings,
        ),
    );
  }

  get IpcMainServiceSketch() {
    const { WindowComponent: windows, IpcMainService: ipcMainService, LoggerComponent: logger, runtime } = this;
    return this.shared(
      'IpcMainServiceSketch',
      () => new IpcMainServiceSketch(windows, logger, ipcMainService, runtime),
    );
  }

  get IpcMainServiceRemoteControl() {
    const { WindowComponent: windows, IpcMainService: ipcMainService, LoggerComponent: logger, runtime } = this;
    return this.shared(
      'IpcMainServiceRemoteControl',
      () => new IpcMainServiceRemoteControl(ipcMainService, windows, logger, this.DisplayService, runtime),
    );
  }

  get IpcMainServiceRemoteDrawing() {
    const { WindowComponent: windows, IpcMainService: ipcMainService, LoggerComponent: logger, runtime } = this;
    const { IpcMainServiceSketch: sketch, DisplayService: displays } = this;
    return this.shared(
      'IpcMainServiceRemoteDrawing',
      () => new IpcMainServiceRemoteDrawing(ipcMainService, sketch, windows, logger, displays, runtime),
    );
  }

  get IpcMainServiceWaitingRoom() {
    const { WindowComponent: windows, IpcMainService: ipcMainService, LoggerComponent: logger, runtime } = this;
    return this.shared(
      'IpcMainServiceWaitingRoom',
      () => new IpcMainServiceWaitingRoom(windows, ipcMainService, logger, runtime),
    );
  }

  private shared<Service>(name: string, make: () => Service): Service {
    if (!this.made.has(name)) this.made.set(name, make());
    return this.made.get(name) as Service;
  }
}
