import { EventEmitter } from 'node:events';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type {
  Display,
  MessageBox,
  NewWindowRequest,
  Rectangle,
  Runtime,
  RuntimeEvents,
  RuntimeWindow,
  Sender,
  WindowEvents,
} from './runtime.ts';

/** A shell for unit tests: it shows nothing, remembers what it was told, and is whatever system the test wants. */
export class FakeRuntime extends EventEmitter<RuntimeEvents> implements Runtime {
  platform: NodeJS.Platform = 'linux';
  version = '1.0.0';
  isPackaged = true;
  isTranslatedOnArm = false;
  launchArguments: string[] = [];
  resourcesFolder = '';
  userDataFolder = mkdtempSync(join(tmpdir(), 'vortaxel-host-'));

  readonly openWindows: FakeWindow[] = [];
  readonly openedOutside: string[] = [];
  readonly boxes: MessageBox[] = [];
  /** The button that answers every box. */
  pressedButton = 0;
  private readonly handlers = new Map<string, (sender: Sender, ...values: unknown[]) => unknown>();

  readonly session = {
    servedScheme: 'app' as const,
    serveFiles() {},
    filterTraffic() {},
    grantMediaTo() {},
    runInFrames() {},
    cookies: async () => [],
  };

  display: Display = {
    id: 1,
    label: '',
    bounds: { x: 0, y: 0, width: 1920, height: 1080 },
    workArea: { x: 0, y: 0, width: 1920, height: 1040 },
    scaleFactor: 1,
  };
  readonly displays = {
    all: () => [this.display],
    primary: () => this.display,
    matching: () => this.display,
  };

  setName() {}
  appendSwitch() {}
  requestSingleInstanceLock = async () => true;
  releaseSingleInstanceLock() {}
  quit() {}
  isLinkHandler = () => true;
  becomeLinkHandler() {}
  isInApplicationsFolder = () => true;
  moveToApplicationsFolder() {}
  enableDeveloperTools() {}
  mediaAccess = () => 'granted' as const;
  askForMediaAccess = async () => true;
  blockShortcuts() {}
  unblockShortcuts() {}

  async createWindow() {
    return this.openWindow('');
  }

  openWindow(address: string) {
    const window = new FakeWindow(address);
    this.openWindows.push(window);
    window.on('closed', () => this.openWindows.splice(this.openWindows.indexOf(window), 1));
    this.emit('windowCreated', window);
    return window;
  }

  windows() {
    return [...this.openWindows];
  }

  handle(channel: string, answer: (sender: Sender, ...values: unknown[]) => unknown) {
    this.handlers.set(channel, answer);
    return () => void this.handlers.delete(channel);
  }

  /** A page's request, as the shell hands it over. */
  async request(sender: Sender, channel: string, ...values: unknown[]) {
    return this.handlers.get(channel)?.(sender, ...values);
  }

  async showMessageBox(box: MessageBox) {
    this.boxes.push(box);
    return this.pressedButton;
  }

  async showErrorBox() {}

  async openExternal(address: string) {
    this.openedOutside.push(address);
  }
}

export class FakeWindow extends EventEmitter<WindowEvents> implements RuntimeWindow {
  isClosed = false;
  isMaximized = false;
  isFullScreen = false;
  isResizable = true;
  floats = false;
  normalBounds: Rectangle = { x: 0, y: 0, width: 1080, height: 720 };
  readonly sent: unknown[][] = [];
  allowsWindow: (request: NewWindowRequest) => boolean = () => true;

  constructor(public address: string) {
    super();
  }

  async load(address: string) {
    this.address = address;
    this.emit('loaded');
  }

  close() {
    let isPrevented = false;
    this.emit('close', { preventDefault: () => (isPrevented = true) });
    if (!isPrevented) this.destroy();
  }

  destroy() {
    this.isClosed = true;
    this.emit('closed');
  }

  setBounds(bounds: Rectangle) {
    this.normalBounds = bounds;
    this.emit('settled');
  }

  maximize() {
    this.isMaximized = true;
    this.emit('maximize');
  }

  unmaximize() {
    this.isMaximized = false;
    this.emit('unmaximize');
  }

  setFullScreen(isFullScreen: boolean) {
    this.isFullScreen = isFullScreen;
    this.emit(isFullScreen ? 'enterFullScreen' : 'leaveFullScreen');
  }

  setResizable(isResizable: boolean) {
    this.isResizable = isResizable;
  }

  setFloating(level: string | null) {
    this.floats = level !== null;
  }

  send(...message: unknown[]) {
    this.sent.push(message);
  }

  ruleNewWindows(isAllowed: (request: NewWindowRequest) => boolean) {
    this.allowsWindow = isAllowed;
  }

  show() {}
  setContentSize() {}
  setPosition() {}
  center() {}
  setMinimizable() {}
  setMaximizable() {}
  setFullScreenable() {}
  setContentProtection() {}
  lockPinchZoom() {}
}
