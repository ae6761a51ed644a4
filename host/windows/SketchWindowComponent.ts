import { IpcSketchNames, sketchInitDataChannel } from '../bridge/channels.ts';
import type { PeerInfo } from '../bridge/types.ts';
import type { DisplayService } from '../screen/DisplayService.ts';
import type { LayerPages } from '../web/LayerPages.ts';
import type { LoggerComponent } from '../app/LoggerComponent.ts';
import { PageRequests } from '../requests/PageRequests.ts';
import type { Runtime, RuntimeWindow, Sender } from '../runtime/runtime.ts';

const focusReturnMs = 100;
const trackingMs = 500;

/** The transparent window over the shared screen on which people draw. It is part of the shared picture. */
export class SketchWindowComponent {
  private openWindow?: RuntimeWindow;
  private hasLoaded = false;
  /** Of the newest opening. One that was overtaken, or closed meanwhile, ends without a window. */
  private opening?: symbol;
  /** The person is typing a text on it. */
  private allowFocus = false;
  private peerInfo?: PeerInfo;

  constructor(
    private readonly logger: LoggerComponent,
    private readonly displayService: DisplayService,
    private readonly pages: LayerPages,
    private readonly runtime: Runtime,
  ) {}

  get window() {
    return this.openWindow;
  }

  get canOpen() {
    return this.pages.canLieOverScreen;
  }

  get isOpen() {
    return this.hasLoaded && !!this.openWindow;
  }

  isOwnPage(sender: Sender) {
    return this.pages.isShownIn(this.openWindow, sender);
  }

  /** Ends when the page is there. Its start data is the person as they are known now. */
  async open(sourceId: string | undefined, parentWindow: RuntimeWindow, peerInfo: PeerInfo | undefined) {
    this.peerInfo = peerInfo;
    if (this.isOpen) this.openWindow?.focus();
    else await this.createSketchWindow(sourceId, parentWindow);
  }

  close() {
    this.allowFocus = false;
    this.hasLoaded = false;
    this.opening = undefined;
    this.openWindow?.destroy();
  }

  setAllowFocus(isAllowed: boolean) {
    this.allowFocus = isAllowed;
  }

  private async createSketchWindow(sourceId: string | undefined, parentWindow: RuntimeWindow) {
    this.pages.checkTransparency();
    this.openWindow?.destroy();
    this.hasLoaded = false;
    const opening = Symbol();
    this.opening = opening;

    const { x, y, width, height } = this.displayService.getSourceDisplay(sourceId).bounds;
    const window = await this.runtime.createWindow({
      // Windows that are wholly covered stop drawing the videos in them.
      x: x + 1,
      y: y + 1,
      width: width - 2,
      height: height - 2,
      bridge: this.pages.bridge('sketchPage'),
      layer: { isResizable: false, isFocusable: true },
    });
    if (this.opening !== opening) {
      window.destroy();
      return;
    }
    this.openWindow = window;
    // From the start, so that a slow page takes the mouse from nobody.
    window.setClickThrough(true);
    window.on('focus', () => this.returnFocusTo(parentWindow));
    const endings = [this.answerInitData(), this.followProgramWindow(sourceId, window)];
    window.on('closed', () => {
      for (const end of endings) end();
      if (this.openWindow === window) this.openWindow = undefined;
    });

    try {
      await window.load(this.pages.address('sketch-layout'));
    } catch (error) {
      window.destroy();
      throw error;
    }
    if (this.opening !== opening) return;
    this.hasLoaded = true;
    parentWindow.send(IpcSketchNames.sketchIsOpened);
  }

  private answerInitData() {
    const requests = new PageRequests(this.runtime, (sender) => this.isOwnPage(sender), this.logger);
    return requests.answer(sketchInitDataChannel, () => this.peerInfo);
  }

  /** A single shared window takes the drawing along when it moves. */
  private followProgramWindow(sourceId: string | undefined, window: RuntimeWindow) {
    const context = { case: 'SketchWindowComponent.createSketchWindow()' };
    const id = Number(sourceId?.match(/window:(\d+):\d+/)?.[1]);
    const shared = id ? this.runtime.findProgramWindow(id) : undefined;
    if (!shared) {
      if (sourceId) this.logger.warn('ThirdParty window not found', context);
      return () => {};
    }
    this.logger.info('ThirdParty window found', { ...context, id });
    const tracking = setInterval(() => {
      const bounds = this.runtime.findProgramWindow(id)?.bounds;
      if (bounds) window.setBounds(bounds);
    }, trackingMs);
    return () => clearInterval(tracking);
  }

  /** The keyboard belongs to the panel, except while a text is typed. */
  private returnFocusTo(parentWindow: RuntimeWindow) {
    if (this.allowFocus) return;
    setTimeout(() => {
      if (!this.allowFocus && !parentWindow.isClosed) parentWindow.focus();
    }, focusReturnMs);
  }
}
