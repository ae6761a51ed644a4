import { EventEmitter } from 'node:events';
import type { NewWindowRequest, Rectangle, RuntimeWindow, Sender, WindowEvents, WindowOptions } from '../runtime.ts';
import type { DevToolsSession } from './DevTools.ts';
import { bindingName, decode, encode, messageEvent, pageOriginName, type FromPage, type ToPage } from './messages.ts';

type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen';

/** Runs in a world of its own beside the page's, and tells what only a page can know of its window. */
const watchWindow = `if (window === top) {
  const tell = sendWindowEvent;
  let isNavigation = false;
  addEventListener('focus', () => tell('focus'));
  addEventListener('blur', () => tell('blur'));
  addEventListener('keydown', (event) => {
    const isReload = event.key === 'F5' || ((event.ctrlKey || event.metaKey) && event.key.toLowerCase() === 'r');
    isNavigation = isReload || (event.altKey && /^Arrow(Left|Right)$/.test(event.key));
  }, true);
  addEventListener('mousedown', (event) => { isNavigation = event.button > 2; }, true);
  addEventListener('beforeunload', (event) => { if (!isNavigation) event.preventDefault(); });
  if (document.hasFocus()) tell('focus');
  let pointed;
  const point = ({ target }) => {
    const address = target.closest?.('a[href]')?.href;
    if (address !== pointed) tell('linkPointed');
    pointed = address;
  };
  addEventListener('mouseover', point, true);
  addEventListener('focusin', point, true);
}`;
/** How soon after the start of a navigation the page's question comes. Some navigations end without a new page. */
const leavingQuestionMs = 1000;

const watchWorld = 'host';
const watchBinding = 'sendWindowEvent';

export interface WindowOwner {
  answer(channel: string, sender: Sender, values: unknown[]): Promise<unknown>;
  notSupported(what: string): void;
  bridgeScript(name: string): string;
  /** Of the browser as a whole. */
  send(method: string, params: object): Promise<any>;
}

/** A window of the browser and the one page in it. */
export class ChromiumWindow extends EventEmitter<WindowEvents> implements RuntimeWindow {
  isClosed = false;
  address: string;
  isFocused = false;
  bounds: Rectangle = { x: 0, y: 0, width: 0, height: 0 };
  normalBounds = this.bounds;
  /** Also when the page was stopped on the way; then without `loaded` before. */
  onLoadingEnd?: () => void;

  private state: WindowState = 'normal';
  private seenBounds = '';
  private isMoving = false;
  private isDecidedToClose = false;
  private navigationStart = -Infinity;
  private isAskedToLeave = false;
  /** Commands and looks at the window take their turns, so that no look sees a half-done change. */
  private turns: Promise<unknown> = Promise.resolve();
  private readonly origins = new Map<number, { origin: string; frameId: string; uniqueId: string }>();
  private pageOrigin?: string;
  private readonly newWindowRequests: NewWindowRequest[] = [];

  constructor(
    private readonly owner: WindowOwner,
    readonly page: DevToolsSession,
    readonly targetId: string,
    private readonly windowId: number,
    address: string,
  ) {
    super();
    this.address = address;
  }

  get isMaximized() {
    return this.state === 'maximized';
  }

  get isFullScreen() {
    return this.state === 'fullscreen';
  }

  async prepare({ width, height, x, y, bridge, layer }: WindowOptions) {
    if (layer) this.owner.notSupported('a transparent window without a frame');
    await this.page.send('Runtime.addBinding', { name: watchBinding, executionContextName: watchWorld });
    await this.page.send('Page.addScriptToEvaluateOnNewDocument', { source: watchWindow, worldName: watchWorld });
    if (bridge) {
      this.pageOrigin = bridge.pageOrigin;
      await this.page.send('Runtime.addBinding', { name: bindingName });
      const source = `{ const ${pageOriginName} = ${JSON.stringify(bridge.pageOrigin)}; ${this.owner.bridgeScript(bridge.script)} }`;
      await this.page.send('Page.addScriptToEvaluateOnNewDocument', { source });
    }
    this.setContentSize(width, height);
    if (x !== undefined && y !== undefined) this.setPosition(x, y);
    await this.turns;
    await this.look();
  }

  async load(address: string) {
    const hasLoaded = new Promise<void>((resolve) => {
      this.once('loaded', resolve);
      this.once('closed', resolve);
    });
    this.navigationStart = performance.now();
    const { errorText } = await this.page.send('Page.navigate', { url: address });
    // Another load has taken this one's place.
    if (!errorText || errorText === 'net::ERR_ABORTED') return hasLoaded;
    throw new Error(`The page did not load: ${errorText}`);
  }

  show() {
    this.page.tell('Page.bringToFront');
    void this.turn(async () => {
      if (this.state === 'minimized') await this.setBrowserBounds({ windowState: 'normal' });
    });
  }

  showInactive() {
    // A window of the browser shows from its start.
  }

  focus() {
    this.page.tell('Page.bringToFront');
  }

  close() {
    if (this.isHeldBack()) return;
    if (this.isAskedToLeave) this.isDecidedToClose = true;
    else this.destroy();
  }

  destroy() {
    this.isDecidedToClose = true;
    this.owner.send('Target.closeTarget', { targetId: this.targetId }).catch(() => {});
  }

  setBounds(bounds: Rectangle) {
    this.normalBounds = bounds;
    void this.turn(() => this.resize({ left: bounds.x, top: bounds.y, width: bounds.width, height: bounds.height }));
  }

  setContentSize(width: number, height: number) {
    void this.turn(async () => {
      if (this.state !== 'normal') await this.setBrowserBounds({ windowState: 'normal' });
      await this.owner.send('Browser.setContentsSize', { windowId: this.windowId, width, height });
    });
  }

  setPosition(x: number, y: number) {
    void this.turn(() => this.resize({ left: x, top: y }));
  }

  center() {
    void this.turn(() => this.centerOver());
  }

  /** For a box: as large as its page, in the middle of its parent or of the screen. */
  async fitContent(parent?: Rectangle) {
    const { width, height } = await this.evaluate(`(() => {
      const { width, height } = document.querySelector('main').getBoundingClientRect();
      return { width, height };
    })()`);
    this.setContentSize(Math.ceil(width), Math.ceil(height));
    return this.turn(() => this.centerOver(parent));
  }

  maximize() {
    void this.turn(() => this.enter('maximized'));
  }

  unmaximize() {
    void this.turn(() => this.enter('normal'));
  }

  setFullScreen(isFullScreen: boolean) {
    void this.turn(() => this.enter(isFullScreen ? 'fullscreen' : 'normal'));
  }

  removeSizeLimits() {
    // The host sets none.
  }

  setResizable() {
    this.owner.notSupported('fixing the size of a window');
  }

  setMinimizable() {
    this.owner.notSupported('taking the buttons of a window away');
  }

  setMaximizable() {
    this.owner.notSupported('taking the buttons of a window away');
  }

  setFullScreenable() {
    this.owner.notSupported('keeping a window out of full screen');
  }

  setFloating() {
    this.owner.notSupported('keeping a window above the others');
  }

  setFocusable() {
    this.owner.notSupported('keeping the focus from a window');
  }

  setClickThrough() {
    this.owner.notSupported('letting clicks through a window');
  }

  repaint() {
    // The browser does it by itself.
  }

  setContentProtection() {
    this.owner.notSupported('hiding a window from screen capture');
  }

  lockPinchZoom() {
    // The browser starts without pinch zoom.
  }

  send(channel: string, ...values: unknown[]) {
    this.deliver({ channel, values });
  }

  /** What this page has asked for when a new window of it appears. */
  takeNewWindowRequest() {
    return this.newWindowRequests.shift();
  }

  async hasFocus() {
    return this.evaluate('document.hasFocus()').catch(() => false);
  }

  /** Looks where the window stands: the browser tells nobody when it moves. */
  look() {
    return this.turn(async () => {
      const { bounds } = await this.owner.send('Browser.getWindowBounds', { windowId: this.windowId });
      const { left: x, top: y, width, height, windowState } = bounds;
      const text = JSON.stringify(bounds);
      const hasChanged = this.seenBounds !== '' && text !== this.seenBounds;
      this.seenBounds = text;
      this.bounds = { x, y, width, height };
      if (windowState === 'normal') this.normalBounds = this.bounds;

      if (windowState !== this.state) this.changeState(windowState);
      if (hasChanged) this.emit('moved');
      if (!hasChanged && this.isMoving) this.emit('settled');
      this.isMoving = hasChanged;
    });
  }

  receive(method: string, params: any) {
    switch (method) {
      case 'Runtime.executionContextCreated':
        this.origins.set(params.context.id, {
          origin: params.context.origin,
          frameId: params.context.auxData?.frameId,
          uniqueId: params.context.uniqueId,
        });
        break;
      case 'Runtime.executionContextDestroyed':
        this.origins.delete(params.executionContextId);
        break;
      case 'Runtime.executionContextsCleared':
        this.origins.clear();
        break;
      case 'Runtime.bindingCalled':
        if (params.name === watchBinding) this.hear(params.payload);
        else void this.answer(decode(params.payload), params.executionContextId);
        break;
      case 'Page.frameRequestedNavigation':
        if (params.frameId === this.targetId) this.navigationStart = performance.now();
        break;
      case 'Page.frameNavigated':
        if (params.frame.parentId) return;
        this.navigationStart = -Infinity;
        this.isDecidedToClose = false;
        this.address = params.frame.url + (params.frame.urlFragment ?? '');
        this.emit('pageGone');
        break;
      case 'Page.navigatedWithinDocument':
        if (params.frameId === this.targetId) this.address = params.url;
        break;
      case 'Inspector.targetCrashed':
        this.emit('pageGone');
        this.emit('pageCrashed');
        break;
      case 'Page.loadEventFired':
        this.emit('loaded');
        break;
      case 'Page.frameStoppedLoading':
        if (params.frameId === this.targetId) this.onLoadingEnd?.();
        break;
      case 'Page.windowOpen':
        // A window of its own comes without the browser's bars, a tab with them.
        this.newWindowRequests.push({
          opener: this,
          address: params.url,
          isTab: params.windowFeatures.includes('toolbar'),
        });
        break;
      case 'Page.javascriptDialogOpening':
        if (params.type === 'beforeunload') void this.answerLeaving();
    }
  }

  hasClosed() {
    if (this.isClosed) return;
    // A place that the window took just now is worth keeping too.
    if (this.isMoving) this.emit('settled');
    this.isClosed = true;
    this.emit('closed');
  }

  private hear(event: 'focus' | 'blur' | 'linkPointed') {
    if (event !== 'linkPointed') this.isFocused = event === 'focus';
    this.emit(event);
  }

  /**
   * The page's own question holds the window open while the host decides. It comes before the page is left for another
   * one too, which needs no decision, and a close that the host decides at once is simply let through.
   */
  private async answerLeaving() {
    const isNavigating = performance.now() - this.navigationStart < leavingQuestionMs;
    if (!isNavigating && !this.isDecidedToClose) {
      this.isAskedToLeave = true;
      if (!this.isHeldBack()) this.isDecidedToClose = true;
      await new Promise(setImmediate);
      this.isAskedToLeave = false;
    }
    this.page.tell('Page.handleJavaScriptDialog', { accept: isNavigating || this.isDecidedToClose });
  }

  private isHeldBack() {
    let isPrevented = false;
    this.emit('close', { preventDefault: () => (isPrevented = true) });
    return isPrevented;
  }

  private async answer({ id, channel, values }: FromPage, contextId: number) {
    const { origin = '', frameId, uniqueId } = this.origins.get(contextId) ?? {};
    const sender = { window: this, origin, isTopFrame: frameId === this.targetId };
    try {
      const value = await this.owner.answer(channel, sender, values);
      if (id !== undefined) this.deliver({ id, value }, uniqueId);
    } catch (error) {
      if (id !== undefined) this.deliver({ id, failure: (error as Error).message }, uniqueId);
    }
  }

  /** A reply goes to the document that asked: the next one counts its requests anew. Another site hears nothing. */
  private deliver(message: ToPage, uniqueContextId?: string) {
    const detail = JSON.stringify(encode(message));
    this.page.tell('Runtime.evaluate', {
      expression: `location.origin === ${JSON.stringify(this.pageOrigin)} &&
        dispatchEvent(new CustomEvent('${messageEvent}', { detail: ${detail} }))`,
      uniqueContextId,
      // What the host tells by itself may follow a press in a box of its own, and the page then opens a window.
      userGesture: !uniqueContextId,
    });
  }

  private changeState(state: WindowState) {
    const before = this.state;
    this.state = state;
    if (before === 'maximized') this.emit('unmaximize');
    if (before === 'fullscreen') this.emit('leaveFullScreen');
    if (state === 'maximized') this.emit('maximize');
    if (state === 'fullscreen') this.emit('enterFullScreen');
  }

  private async centerOver(area?: Rectangle) {
    const { screen, width, height } = await this.evaluate(`({
      screen: { x: screen.availLeft, y: screen.availTop, width: screen.availWidth, height: screen.availHeight },
      width: outerWidth,
      height: outerHeight,
    })`);
    const { x, y, width: areaWidth, height: areaHeight } = area ?? screen;
    await this.resize({
      left: Math.round(x + (areaWidth - width) / 2),
      top: Math.round(y + (areaHeight - height) / 2),
    });
  }

  private async evaluate(expression: string) {
    const { result } = await this.page.send('Runtime.evaluate', { expression, returnByValue: true });
    return result.value;
  }

  private async enter(state: WindowState) {
    // The browser goes from one special state to another by way of the normal one only.
    await this.setBrowserBounds({ windowState: 'normal' });
    if (state !== 'normal') await this.setBrowserBounds({ windowState: state });
  }

  private async resize(bounds: { left?: number; top?: number; width?: number; height?: number }) {
    if (this.state !== 'normal') await this.setBrowserBounds({ windowState: 'normal' });
    await this.setBrowserBounds(bounds);
  }

  private setBrowserBounds(bounds: object) {
    return this.owner.send('Browser.setWindowBounds', { windowId: this.windowId, bounds });
  }

  private turn(act: () => Promise<void>) {
    this.turns = this.turns.then(act).catch(() => {
      // The window has closed meanwhile.
    });
    return this.turns;
  }
}
