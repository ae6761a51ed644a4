import { action, computed, observable, runInAction } from 'mobx';
import { LayoutSize } from '#ui-kit/constants.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { AppEvent } from '#shared/busEvents.ts';
import { isMacOS, isWindows } from '#shared/clientInfo.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { enterDesktopFullScreen, exitDesktopFullScreen } from '#shared/page.ts';
import { debounce } from '#shared/timing.ts';
import { logger } from '../Telemetry/logger.ts';

/** The window that the page has: its shape, whether people see it, and whether it fills the screen. */
export class WindowState {
  @observable accessor isTabActive = true;

  /** These five follow media queries of the application's root. */
  @observable accessor isLandscape = false;
  @observable accessor isCompact = false;
  @observable accessor isCompactWidth = false;
  @observable accessor isCompactGridGap = false;
  @observable accessor isCompactGridGapWithSidePanel = false;

  /** In the desktop application the host reports every change of its window, and the application's root writes it here. */
  @observable accessor isPageFullScreen = false;
  /** Full screen that was entered with the browser's own control. Only that control leaves it. */
  @observable accessor isSystemFullscreen = false;
  /** A change is under way; further requests are dropped. */
  @observable accessor isEnableFullScreenLock = false;
  /** The panels over a tile that fills the screen are shown. */
  @observable accessor isRoomFullScreenControlsVisible = true;
  /** A webinar fills a phone's screen by itself once in the life of the page. */
  @observable accessor isAutoFullScreenOnJoinHappened = false;

  /** The gap between the areas of the grid in pixels. */
  readonly gap = LayoutSize.GRID_MOBILE_GAP;

  @computed get isMobileDeviceOrCompactView() {
    return this.isCompact || deviceDetector.isMobileDevice;
  }

  /** A phone, also on its side, or a window as narrow. A computer's page that is enlarged is low, but has room. */
  @computed get isPhoneView() {
    return this.isCompactWidth || (this.isCompact && deviceDetector.isSmartphone);
  }

  get isTablet() {
    return deviceDetector.isTablet;
  }

  @action setIsTabActive(isActive: boolean) {
    this.isTabActive = isActive;
    eventBus.post(AppEvent.BrowserTabChanged, { isActive });
  }

  @action setIsLandscape(value: boolean) {
    this.isLandscape = value;
  }
  @action setIsCompact(value: boolean) {
    this.isCompact = value;
  }
  @action setIsCompactWidth(value: boolean) {
    this.isCompactWidth = value;
  }
  @action setIsCompactGridGap(value: boolean) {
    this.isCompactGridGap = value;
  }
  @action setIsCompactGridGapWithSidePanel(value: boolean) {
    this.isCompactGridGapWithSidePanel = value;
  }

  togglePageFullScreen() {
    return this.setPageFullscreen(!this.isPageFullScreen);
  }

  exitPageFullscreen() {
    return this.setPageFullscreen(false);
  }

  private async setPageFullscreen(enter: boolean) {
    if (this.isEnableFullScreenLock) return;
    runInAction(() => (this.isEnableFullScreenLock = true));
    try {
      if (globalThis.desktopApi) {
        await (enter ? enterDesktopFullScreen() : exitDesktopFullScreen());
        runInAction(() => (this.isPageFullScreen = enter));
      } else {
        // The document's event sets the flag, also when the person leaves with the Escape key.
        await (enter ? document.documentElement.requestFullscreen() : document.exitFullscreen());
      }
    } catch (error) {
      logger.error('RoomCall: Failed to toggle fullscreen mode', { case: 'setPageFullscreen', error });
    } finally {
      runInAction(() => (this.isEnableFullScreenLock = false));
    }
  }

  addPageFullScreenChangeEventListener() {
    document.addEventListener('fullscreenchange', this.pageFullScreenChangeHandler);
    if (globalThis.desktopApi) return;
    // Full screen may have changed while nobody listened.
    this.pageFullScreenChangeHandler();
    window.addEventListener('resize', this.handleResize);
  }

  removePageFullScreenChangeEventListener() {
    document.removeEventListener('fullscreenchange', this.pageFullScreenChangeHandler);
    window.removeEventListener('resize', this.handleResize);
    this.handleResize.cancel();
  }

  readonly pageFullScreenChangeHandler = action(() => {
    this.isPageFullScreen = Boolean(document.fullscreenElement);
  });

  /** A browser animates its way into full screen, and the sizes are final only some time after the last event. */
  readonly handleResize = debounce(
    action(() => {
      this.isSystemFullscreen = !document.fullscreenElement && doesWindowFillScreen();
    }),
    650,
  );

  readonly setIsRoomFullScreenControlsVisible = debounce(
    action((isVisible: boolean) => {
      this.isRoomFullScreenControlsVisible = isVisible;
    }),
    250,
  );

  @action setIsAutoFullScreenOnJoinHappened(value: boolean) {
    this.isAutoFullScreenOnJoinHappened = value;
  }
}

/** Browsers don't tell; their windows then lose the frame. */
function doesWindowFillScreen() {
  const { innerWidth, innerHeight, outerWidth, outerHeight, screen } = window;
  if (isMacOS) return isNear(innerWidth, outerWidth) && isNear(innerHeight, outerHeight);
  if (!isWindows) return false;
  const hasNoFrame = innerWidth >= outerWidth && innerHeight >= outerHeight;
  return hasNoFrame && isNear(innerWidth, screen.width) && isNear(innerHeight, screen.height);
}

function isNear(one: number, other: number) {
  return Math.abs(one - other) <= 2;
}
