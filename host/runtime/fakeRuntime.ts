import { EventEmitter } from 'node:events';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type {
  BoxParent,
  CaptureAnswer,
  CaptureRequest,
  Display,
  MessageBox,
  NewWindowRequest,
  Point,
  ProcessReport,
  ProgramWindow,
  Rectangle,
  Runtime,
  RuntimeCaptureSource,
  RuntimeEvents,
  RuntimeInput,
  RuntimeWindow,
  Sender,
  UpdaterEvents,
  WindowEvents,
  WindowOptions,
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
  /** The button that answers every box. Without one, boxes stay open until they are dismissed. */
  pressedButton: number | undefined = 0;
  sources: RuntimeCaptureSource[] = [];
  readonly updater = new FakeUpdater();
  readonly input = new FakeInput();
  clipboardText = '';
  readonly clipboard = {
    read: async () => this.clipboardText,
    write: async (text: string) => void (this.clipboardText = text),
  };
  private answerCapture?: (request: CaptureRequest) => Promise<CaptureAnswer | undefined>;
  private readonly handlers = new Map<string, (sender: Sender, ...values: unknown[]) => unknown>();

  readonly session = {
    servedScheme: 'app' as const,
    serveFiles() {},
    filterTraffic() {},
    rulePermissions() {},
    runInFrames() {},
    cookies: async () => [],
    answerCaptureRequests: (answer: typeof this.answerCapture) => void (this.answerCapture = answer),
    fetch: (address: string, signal: AbortSignal) => fetch(address, { signal }),
  };

  display: Display = {
    id: 1,
    label: '',
    bounds: { x: 0, y: 0, width: 1920, height: 1080 },
    workArea: { x: 0, y: 0, width: 1920, height: 1040 },
    scaleFactor: 1,
  };
  otherDisplays: Display[] = [];
  readonly displays = {
    all: () => [this.display, ...this.otherDisplays],
    primary: () => this.display,
    matching: () => this.display,
    toPhysical: ({ x, y }: Point) => ({ x: x * this.display.scaleFactor, y: y * this.display.scaleFactor }),
  };

  readonly machine = {
    osVersion: '1',
    memory: () => ({ total: 0, free: 0 }),
    gpu: async () => ({ info: {}, features: {} }),
    processes: async (): Promise<ProcessReport[]> => [],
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
  hasTransparentWindows = true;
  allowsWindow: (request: NewWindowRequest) => boolean = () => true;
  mediaAccess = () => 'granted' as const;
  askForMediaAccess = async () => true;
  hasAccessibilityAccess = () => true;
  askForAccessibilityAccess() {}
  blockShortcuts() {}
  unblockShortcuts() {}

  async createWindow({ x = 0, y = 0, width, height }: WindowOptions) {
    const window = this.openWindow('');
    window.bounds = { x, y, width, height };
    return window;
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

  focusedWindow = async () => this.openWindows.at(-1);

  ruleNewWindows(isAllowed: (request: NewWindowRequest) => boolean) {
    this.allowsWindow = isAllowed;
  }

  createBoxParent(): BoxParent {
    return new FakeWindow('');
  }

  captureSources = async ({ types }: { types: string[] }) =>
    this.sources.filter(({ id }) => types.includes(id.split(':')[0]!));

  /** Of other programs, by id. */
  readonly programWindows = new Map<number, ProgramWindow>();
  findProgramWindow = (id: number) => this.programWindows.get(id);

  /** A page's request for a picture of the screen. */
  capture = async (sender: Sender, isAudioWanted = false) => this.answerCapture?.({ sender, isAudioWanted });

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
    if (this.pressedButton !== undefined) return this.pressedButton;
    return new Promise<number>((resolve) => box.signal?.addEventListener('abort', () => resolve(box.cancelButton)));
  }

  showSaveBox = async (): Promise<string | undefined> => undefined;

  async showErrorBox() {}

  async openExternal(address: string) {
    this.openedOutside.push(address);
  }
}

/** Remembers what it was asked to do, in words. */
class FakeInput implements RuntimeInput {
  readonly acts: string[] = [];
  /** Makes every act fail as on a system that refuses it. */
  isRefused = false;
  hasLatinKeys = true;
  pointer = (): Point => ({ x: 0, y: 0 });
  movePointer = ({ x, y }: Point) => this.act(`move ${x} ${y}`);
  dragPointer = ({ x, y }: Point) => this.act(`drag ${x} ${y}`);
  toggleButton = (button: string, isDown: boolean) => this.act(`${button} ${isDown ? 'down' : 'up'}`);
  click = (button: string, isDouble: boolean) => this.act(`${isDouble ? 'double ' : ''}click ${button}`);
  scroll = (x: number, y: number) => this.act(`scroll ${x} ${y}`);
  toggleKey = (key: string, isDown: boolean, modifiers: readonly string[]) =>
    this.act([...modifiers, key, isDown ? 'down' : 'up'].join(' '));
  tapKey = (key: string, modifiers: readonly string[]) => this.act([...modifiers, key].join(' '));
  typeCharacter = (codeUnit: number) => this.act(`type ${String.fromCharCode(codeUnit)}`);
  typeText = (text: string) => this.act(`type ${text}`);

  private act(words: string) {
    if (this.isRefused) throw new Error('refused');
    this.acts.push(words);
  }
}

class FakeUpdater extends EventEmitter<UpdaterEvents> {
  installs = 0;
  checks = 0;

  start() {}

  async check() {
    this.checks += 1;
  }

  quitAndInstall() {
    this.installs += 1;
  }
}

export class FakeWindow extends EventEmitter<WindowEvents> implements RuntimeWindow {
  isClosed = false;
  isMaximized = false;
  isFullScreen = false;
  isResizable = true;
  floats = false;
  isFocused = false;
  /** Clicks go through it. */
  isClickThrough = false;
  /** Other people's captures leave it out. */
  isHidden = false;
  bounds: Rectangle = { x: 0, y: 0, width: 1080, height: 720 };
  normalBounds = this.bounds;
  readonly sent: unknown[][] = [];

  constructor(public address: string) {
    super();
  }

  async load(address: string) {
    this.address = address;
    this.emit('pageGone');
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
    this.bounds = bounds;
    this.normalBounds = bounds;
    this.emit('moved');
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

  setClickThrough(isClickThrough: boolean) {
    this.isClickThrough = isClickThrough;
  }

  setContentProtection(isProtected: boolean) {
    this.isHidden = isProtected;
  }

  focus() {
    this.isFocused = true;
    this.emit('focus');
  }

  send(...message: unknown[]) {
    this.sent.push(message);
  }

  show() {}
  showInactive() {}
  setFocusable() {}
  repaint() {}
  setContentSize() {}
  removeSizeLimits() {}
  setPosition() {}
  center() {}
  setMinimizable() {}
  setMaximizable() {}
  setFullScreenable() {}
  lockPinchZoom() {}
}
