import { borderChannels, IpcAppNames } from '../bridge/channels.ts';
import type { RegionRectangle } from '../bridge/types.ts';
import { aBoolean } from '../requests/checks.ts';
import { displayScaleFactor, type DisplayService } from '../screen/DisplayService.ts';
import { clampInto, placeFrame, regionOf } from '../screen/frameBounds.ts';
import type { LayerPages } from '../web/LayerPages.ts';
import type { LoggerComponent } from '../app/LoggerComponent.ts';
import { PageRequests } from '../requests/PageRequests.ts';
import type { Display, Rectangle, Runtime, RuntimeWindow, WindowEvents } from '../runtime/runtime.ts';

/** Windows: how long after its last step a drag of the main window counts as going on. */
const dragIdleMs = 200;

const minimumSize = { width: 320, height: 180 };

/** The frame around the part of the screen that is shared. The person moves and resizes it during the share. */
export class ScreenSharingBorderWindowComponent {
  /** The page has loaded, so the frame is there to be used. */
  isOpened = false;
  /** Clicks go through, as the page last asked. */
  ignoreMouseEvents = false;
  /** The bounds before the frame was maximised; null when it isn't. */
  normalWindowBounds: Rectangle | null = null;

  private openWindow?: RuntimeWindow;
  /** Of the newest opening. One that was overtaken, or closed meanwhile, ends without a frame. */
  private opening?: symbol;
  private drawingActive = false;
  private display: Display | null = null;
  /** Ends what began with the window. */
  private endings: (() => void)[] = [];
  private readonly logger: LoggerComponent;

  constructor(
    logger: LoggerComponent,
    private readonly displayService: DisplayService,
    private readonly pages: LayerPages,
    private readonly runtime: Runtime,
  ) {
    this.logger = logger.scope('ScreenSharingBorderWindowComponent');
  }

  get window() {
    return this.openWindow;
  }

  get isMaximized() {
    return this.normalWindowBounds !== null;
  }

  /** The shared part of the display. */
  get rect(): RegionRectangle | null {
    const { openWindow: window, display, isOpened, isMaximized } = this;
    return window && display && isOpened ? regionOf(window.bounds, display, isMaximized) : null;
  }

  /** Ends when the frame is there. A frame that is open gives way to the new one. */
  async createScreenSharingBorderWindow(mainWindow: RuntimeWindow, sourceId: string, isNoHide: boolean) {
    this.log('createScreenSharingBorderWindow');
    this.pages.checkTransparency();
    if (this.opening) this.close();
    const opening = Symbol();
    this.opening = opening;
    this.normalWindowBounds = null;

    const display = this.displayService.getSourceDisplay(sourceId);
    this.display = display;
    this.logger.info('Placing area picker at', { case: 'BorderWindow', ...display.bounds });
    const { platform, displays } = this.runtime;
    const [primary, own] = [displays.primary(), display].map((each) => displayScaleFactor(each, platform));
    const bounds = placeFrame(display.bounds, primary! / own!);

    const window = await this.runtime.createWindow({
      ...bounds,
      bridge: this.pages.bridge('borderPage'),
      layer: { isResizable: true, isFocusable: false, minimumSize },
    });
    if (this.opening !== opening) {
      window.destroy();
      return;
    }
    this.openWindow = window;
    this.registerScreenBorderIpc();
    window.setContentProtection(!isNoHide);
    window.setFloating('pop-up-menu', -1);
    // Only the application itself takes the frame away.
    window.on('close', (event) => event.preventDefault());
    try {
      await window.load(this.pages.address('screenSharingBorderWindow'));
    } catch (error) {
      if (this.opening === opening) this.close();
      throw error;
    }
    if (this.opening !== opening) return;

    this.listen(window, 'moved', () => {
      this.keepOnDisplay();
      mainWindow.send(IpcAppNames.onRegionChange, this.rect);
    });
    if (platform === 'win32') this.attachWindowsDragFlag(mainWindow);
    this.isOpened = true;
  }

  close() {
    if (!this.opening) return;
    this.log('close');
    this.unRegisterScreenBorderIpc();
    this.opening = undefined;
    this.openWindow?.destroy();
    this.openWindow = undefined;
    this.isOpened = false;
    this.ignoreMouseEvents = false;
    this.drawingActive = false;
  }

  /** While the person draws, the frame lets the mouse through to the drawing. */
  setDrawingActive(isDrawing: boolean) {
    this.drawingActive = isDrawing;
    this.openWindow?.send(borderChannels.drawingChanged, isDrawing);
  }

  private registerScreenBorderIpc() {
    this.log('registerScreenBorderIpc');
    const requests = new PageRequests(
      this.runtime,
      (sender) => this.pages.isShownIn(this.openWindow, sender),
      this.logger,
    );
    const { setIgnoreMouseEvents, toggleMaximize, getMaximized, getDrawing } = borderChannels;
    this.endings.push(
      requests.answer(setIgnoreMouseEvents, (ignore) => this.setIgnoreMouseEvents(ignore), aBoolean),
      requests.answer(toggleMaximize, () => this.toggleMaximize()),
      requests.answer(getMaximized, () => this.isMaximized),
      requests.answer(getDrawing, () => this.drawingActive),
    );
  }

  private unRegisterScreenBorderIpc() {
    this.log('unRegisterScreenBorderIpc');
    for (const end of this.endings.splice(0)) end();
  }

  private setIgnoreMouseEvents(ignore: boolean) {
    if (ignore === this.ignoreMouseEvents) return;
    this.ignoreMouseEvents = ignore;
    this.openWindow?.setClickThrough(ignore, true);
  }

  private toggleMaximize() {
    const { openWindow: window, normalWindowBounds } = this;
    if (!window) return;
    if (normalWindowBounds) {
      // The move reports the region at once, and must leave the frame's line out of it.
      this.normalWindowBounds = null;
      window.setBounds(normalWindowBounds);
      window.setResizable(true);
    } else {
      window.setResizable(false);
      this.normalWindowBounds = window.bounds;
      const { x, y, width, height } = this.runtime.displays.matching(window.bounds).bounds;
      window.setBounds({ x: x + 1, y: y + 1, width: width - 2, height: height - 2 });
    }
    window.send(borderChannels.windowMaximized, this.isMaximized);
  }

  private keepOnDisplay() {
    const { openWindow: window, display } = this;
    if (!window || !display) return;
    const { bounds } = window;
    const kept = clampInto(bounds, display.bounds);
    if (Object.keys(kept).some((side) => kept[side as keyof Rectangle] !== bounds[side as keyof Rectangle])) {
      window.setBounds(kept);
    }
  }

  /** Windows moves no window over one that lets clicks through and still hears of the pointer. */
  private attachWindowsDragFlag(mainWindow: RuntimeWindow) {
    let idle: NodeJS.Timeout | undefined;
    const letGo = () => {
      clearTimeout(idle);
      idle = undefined;
      if (this.ignoreMouseEvents) this.openWindow?.setClickThrough(true, true);
    };
    this.listen(mainWindow, 'moved', () => {
      if (!idle && this.ignoreMouseEvents) this.openWindow?.setClickThrough(false);
      clearTimeout(idle);
      idle = setTimeout(letGo, dragIdleMs);
    });
    this.endings.push(() => clearTimeout(idle));
  }

  private listen(window: RuntimeWindow, event: keyof WindowEvents, listener: () => void) {
    window.on(event, listener);
    this.endings.push(() => window.off(event, listener));
  }

  private log(operation: string) {
    this.logger.debug(`${operation}()`, { case: `ScreenSharingBorderWindowComponent.${operation}` });
  }
}
