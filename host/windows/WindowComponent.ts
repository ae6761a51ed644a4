import type { MainWindowComponent } from './MainWindowComponent.ts';
import type { Runtime } from '../runtime/runtime.ts';
import type { ScreenSharingBorderWindowComponent } from './ScreenSharingBorderWindowComponent.ts';
import type { SketchWindowComponent } from './SketchWindowComponent.ts';

/** The way of every service to the windows. */
export class WindowComponent {
  constructor(
    readonly mainWindow: MainWindowComponent,
    readonly sketchWindow: SketchWindowComponent,
    readonly screenSharingBorderWindow: ScreenSharingBorderWindowComponent,
    private readonly runtime: Pick<Runtime, 'windows' | 'launchArguments'>,
  ) {}

  get chatWindow() {
    return this.runtime.windows().find((window) => window.address.includes('/chat/'));
  }

  /** The windows that are otherwise hidden from screen capture stay visible in it. */
  get isNoHide() {
    return this.runtime.launchArguments.some((argument) => argument.toLowerCase() === '--no-hide');
  }
}
