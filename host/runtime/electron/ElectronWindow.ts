/*
 * Wraps one window of the shell and emits its events, and those of its page, under the
 * application's own names. `of` is the only way to get a wrapper and returns the same one for the
 * same window, so listeners and timers belong to it once. Two timers make up for what Linux lacks:
 * one finds out when a move has ended, the other tells the page where the pointer is. Both stop
 * when the window is closed, as the shell throws on calls to a destroyed window.
 */
import { EventEmitter } from 'node:events';
import { screen, type BrowserWindow } from 'electron';
import type { Rectangle, RuntimeWindow, WindowEvents, WindowLevel } from '../runtime.ts';

/** Linux tells only that a window moves, not that it has stopped. */
const settleMs = 300;

/** How often a page hears where the pointer is, while it lets clicks through. */
const pointerMs = 100;

export class ElectronWindow extends EventEmitter<WindowEvents> implements RuntimeWindow {
  /**
   * Weak, so that a wrapper doesn't keep its window in memory after everyone else has let go of
   * it.
   */
  private static readonly known = new WeakMap<BrowserWindow, ElectronWindow>();

  static of(window: BrowserWindow) {
    const known = ElectronWindow.known.get(window) ?? new ElectronWindow(window);
    ElectronWindow.known.set(window, known);
    return known;
  }

  /**
   * Set only while a move or resize still waits to be reported as settled. The `close` listener
   * relies on that.
   */
  private settling?: NodeJS.Timeout;
  private watchingPointer?: NodeJS.Timeout;

  private constructor(readonly window: BrowserWindow) {
    super();
    window.on('close', (event) => {
      // Someone may close the window within 300 ms of moving it. Settling now lets listeners read
      // the last bounds while the window still exists.
      if (this.settling) this.settle();
      // The event goes along, so a listener can prevent the closing.
      this.emit('close', event);
    });
    window.on('closed', () => {
      // Either timer could otherwise fire after the end, and `tellPointer` would ask a destroyed
      // window for its bounds.
      clearTimeout(this.settling);
      clearInterval(this.watchingPointer);
      this.emit('closed');
    });
    window.on('focus', () => this.emit('focus'));
    window.on('blur', () => this.emit('blur'));
    window.on('maximize', () => this.emit('maximize'));
    window.on('unmaximize', () => this.emit('unmaximize'));
    window.on('enter-full-screen', () => this.emit('enterFullScreen'));
    window.on('leave-full-screen', () => this.emit('leaveFullScreen'));
    // Also fires for the first page of a window, but not for moves within a page, such as a new
    // hash.
    window.webContents.on('did-navigate', () => this.emit('pageGone'));
    window.webContents.on('render-process-gone', (_, { reason }) => {
      this.emit('pageGone');
      // The shell can't start the next process while it still tells of the end of this one.
      if (reason !== 'clean-exit') setImmediate(() => !this.isClosed && this.emit('pageCrashed'));
    });
    window.webContents.on('did-finish-load', () => this.emit('loaded'));
    window.webContents.on('update-target-url', () => this.emit('linkPointed'));

    // Mind the names: the shell's `move` is emitted as `moved`, many times during one drag, while
    // the shell's `moved`, at its end, is emitted as `settled`.
    window.on('move', () => this.emit('moved'));
    window.on('resize', () => this.emit('moved'));

    if (process.platform === 'linux') {
      window.on('move', () => this.settleSoon());
      window.on('resize', () => this.settleSoon());
    } else {
      window.on('moved', () => this.emit('settled'));
      window.on('resized', () => this.emit('settled'));
    }
  }

  get address() {
    return this.contents?.getURL() ?? '';
  }

  get isClosed() {
    return this.window.isDestroyed();
  }

  get isMaximized() {
    return this.window.isMaximized();
  }

  get isFullScreen() {
    return this.window.isFullScreen();
  }

  get isFocused() {
    // The check comes first because asking a destroyed window for its focus throws.
    return !this.isClosed && this.window.isFocused();
  }

  get bounds() {
    return this.window.getBounds();
  }

  get normalBounds() {
    // The bounds the window returns to, even while it is maximized, minimized or in full screen.
    return this.window.getNormalBounds();
  }

  /**
   * Resolves without an error if another load took over, so success doesn't prove that this
   * address is the one shown.
   */
  async load(address: string) {
    await this.window.loadURL(address).catch((error: Error & { code?: string }) => {
      // Another load has taken this one's place.
      if (error.code === 'ERR_ABORTED') return;
      // The shell's own error names the whole address, whose query is for nobody's log.
      // oxlint-disable-next-line preserve-caught-error
      throw new Error(`The page did not load: ${error.code}`);
    });
  }

  show() {
    // A minimized window has to be restored first, or showing it may leave it in the task bar.
    if (this.window.isMinimized()) this.window.restore();
    this.window.show();
    this.window.focus();
    this.window.moveTop();
  }

  showInactive() {
    this.window.showInactive();
  }

  focus() {
    this.window.focus();
  }

  close() {
    // Can be prevented by the page or by a listener of `close`. `destroy` below skips both and
    // goes straight to `closed`.
    this.window.close();
  }

  destroy() {
    this.window.destroy();
  }

  setBounds(bounds: Rectangle) {
    this.window.setBounds(bounds);
  }

  setContentSize(width: number, height: number) {
    this.window.setContentSize(width, height);
  }

  setPosition(x: number, y: number) {
    this.window.setPosition(x, y);
  }

  center() {
    this.window.center();
  }

  maximize() {
    this.window.maximize();
  }

  unmaximize() {
    this.window.unmaximize();
  }

  setFullScreen(isFullScreen: boolean) {
    this.window.setFullScreen(isFullScreen);
  }

  removeSizeLimits() {
    // Zero means no limit, for the largest size as well as for the smallest.
    this.window.setMinimumSize(0, 0);
    this.window.setMaximumSize(0, 0);
  }

  setResizable(isResizable: boolean) {
    this.window.setResizable(isResizable);
  }

  setMinimizable(isMinimizable: boolean) {
    this.window.setMinimizable(isMinimizable);
  }

  setMaximizable(isMaximizable: boolean) {
    this.window.setMaximizable(isMaximizable);
  }

  setFullScreenable(isFullScreenable: boolean) {
    this.window.setFullScreenable(isFullScreenable);
  }

  setFloating(level: WindowLevel | null, steps = 0) {
    if (level) this.window.setAlwaysOnTop(true, level, steps);
    else this.window.setAlwaysOnTop(false);
  }

  setFocusable(isFocusable: boolean) {
    this.window.setFocusable(isFocusable);
  }

  setClickThrough(isClickThrough: boolean, forwardsMoves = false) {
    const forward = isClickThrough && forwardsMoves;
    this.window.setIgnoreMouseEvents(isClickThrough, { forward });
    // Stops the earlier timer on every call, so repeated calls don't add up and switching off ends
    // the reports.
    clearInterval(this.watchingPointer);
    // Linux has no forwarding.
    if (forward && process.platform === 'linux')
      this.watchingPointer = setInterval(() => this.tellPointer(), pointerMs);
  }

  setContentProtection(isProtected: boolean) {
    this.window.setContentProtection(isProtected);
  }

  send(channel: string, ...values: unknown[]) {
    // Once the page is gone the message is dropped without an error, so callers needn't check
    // first.
    this.contents?.send(channel, ...values);
  }

  repaint() {
    this.contents?.invalidate();
  }

  lockPinchZoom() {
    void this.window.webContents.setVisualZoomLevelLimits(1, 1);
  }

  /** The page of a closing window goes before the window does. */
  private get contents() {
    return this.isClosed || this.window.webContents.isDestroyed() ? undefined : this.window.webContents;
  }

  private tellPointer() {
    const { x, y } = screen.getCursorScreenPoint();
    const { x: left, y: top } = this.window.getContentBounds();
    // The page counts from the corner of its content. A pointer at 110, 220 over content that
    // starts at 100, 200 becomes 10, 20. As JSON, the object can stand in the script as a literal.
    const place = JSON.stringify({ clientX: x - left, clientY: y - top });
    this.contents?.executeJavaScript(`void dispatchEvent(new MouseEvent('mousemove', ${place}))`).catch(() => {
      // The page is closing.
    });
  }

  private settleSoon() {
    // Each event starts the wait again: moves at 0, 100 and 200 ms give one `settled`, at 500 ms.
    clearTimeout(this.settling);
    this.settling = setTimeout(() => this.settle(), settleMs);
  }

  private settle() {
    clearTimeout(this.settling);
    // Cleared before emitting, so that a listener which closes the window doesn't make the `close`
    // listener settle a second time.
    this.settling = undefined;
    this.emit('settled');
  }
}
