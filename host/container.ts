import { join } from 'node:path';
import { AppService } from './AppService.ts';
import { AuthService } from './AuthService.ts';
import { AutoUpdaterComponent } from './AutoUpdaterComponent.ts';
import { DisplayService } from './DisplayService.ts';
import { IpcMainService } from './IpcMainService.ts';
import { IpcMainServiceWaitingRoom } from './IpcMainServiceWaitingRoom.ts';
import { LogFile, LoggerComponent } from './LoggerComponent.ts';
import { MainWindowComponent } from './MainWindowComponent.ts';
import { MainWindowStateService } from './MainWindowStateService.ts';
import type { Runtime } from './runtime/runtime.ts';
import { ScreenSharingBorderWindowComponent } from './ScreenSharingBorderWindowComponent.ts';
import type { HostSettings } from './settings.ts';
import { SketchWindowComponent } from './SketchWindowComponent.ts';
import { SpaLoggerComponent } from './SpaLoggerComponent.ts';
import { WindowComponent } from './WindowComponent.ts';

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

  get ScreenSharingBorderWindowComponent() {
    return this.shared('ScreenSharingBorderWindowComponent', () => new ScreenSharingBorderWindowComponent());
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
      const border = this.ScreenSharingBorderWindowComponent;
      return new WindowComponent(mainWindow, new SketchWindowComponent(), border, this.runtime);
    });
  }

  get AppService() {
    return this.shared(
      'AppService',
      () => new AppService(this.LoggerComponent, this.WindowComponent, this.runtime, this.settings),
    );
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
