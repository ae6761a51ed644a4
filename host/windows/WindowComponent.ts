import type { LoggerComponent } from '../app/LoggerComponent.ts';
import type { Runtime } from '../runtime/runtime.ts';
import type { MainWindowComponent } from './MainWindowComponent.ts';
import type { ScreenSharingBorderWindowComponent } from './ScreenSharingBorderWindowComponent.ts';
import type { SketchWindowComponent } from './SketchWindowComponent.ts';

/** The way of every service to the windows, and the owner of what stands on the screen during a share. */
export class WindowComponent {
  private isHiddenFromCapture = false;

  constructor(
    readonly mainWindow: MainWindowComponent,
    readonly sketchWindow: SketchWindowComponent,
    readonly screenSharingBorderWindow: ScreenSharingBorderWindowComponent,
    private readonly runtime: Pick<Runtime, 'platform' | 'windows' | 'launchArguments'>,
    private readonly logger: LoggerComponent,
  ) {}

  get chatWindow() {
    return this.runtime.windows().find((window) => window.address.includes('/chat/'));
  }

  /** The windows that are otherwise hidden from screen capture stay visible in it. */
  get isNoHide() {
    return this.runtime.launchArguments.some((argument) => argument.toLowerCase() === '--no-hide');
  }

  /** macOS leaves out of a picture of the screen only what is hidden when its capture starts. */
  hideFromCapture() {
    if (this.runtime.platform !== 'darwin' || this.isNoHide) return;
    this.isHiddenFromCapture = true;
    this.mainWindow.window?.setContentProtection(true);
    this.chatWindow?.setContentProtection(true);
  }

  /** The one way out of a share for panel, frame and drawing. Without one nothing happens. */
  endSharing(reason: string) {
    const { mainWindow, sketchWindow, screenSharingBorderWindow, chatWindow } = this;
    if (mainWindow.isScreenSharingPanelOpened) {
      this.logger.info('Restoring window from screen sharing panel', { case: reason });
      mainWindow.closeScreenSharingPanel();
      chatWindow?.setContentProtection(false);
      chatWindow?.setFloating(null);
    } else if (this.isHiddenFromCapture) {
      mainWindow.window?.setContentProtection(false);
      chatWindow?.setContentProtection(false);
    }
    this.isHiddenFromCapture = false;
    if (screenSharingBorderWindow.isOpened) {
      this.logger.info('Closing screen sharing region border', { case: reason });
    }
    // They may still be opening.
    screenSharingBorderWindow.close();
    sketchWindow.close();
  }
}
