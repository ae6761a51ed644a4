/**
 * What the desktop host needs of the shell that it runs on. Implementations hold calls, no rules: what the host decides
 * stands in the host's services, so that it holds on every shell.
 */
export interface Runtime extends Events<RuntimeEvents> {
  readonly platform: NodeJS.Platform;
  readonly version: string;
  /** An installed build, not one started from the sources. */
  readonly isPackaged: boolean;
  /** The arguments of this launch, after the program's own path. */
  readonly launchArguments: readonly string[];
  /** The application's folder of files that came with it. */
  readonly resourcesFolder: string;
  /** The per-user folder for the application's own data. Its name derives from `setName`. */
  readonly userDataFolder: string;

  setName(name: string): void;
  /** Before ready only. */
  appendSwitch(name: string, value?: string): void;
  /** Before ready only. True when this launch is the only one; else the first one hears `secondInstance`. */
  requestSingleInstanceLock(data: Record<string, unknown>): Promise<boolean>;
  releaseSingleInstanceLock(): void;
  quit(): void;

  isLinkHandler(scheme: string): boolean;
  becomeLinkHandler(scheme: string): void;
  /** macOS. */
  isInApplicationsFolder(): boolean;
  /** macOS. */
  moveToApplicationsFolder(): void;
  /** macOS: a build for the other processor runs translated. */
  readonly isTranslatedOnArm: boolean;
  enableDeveloperTools(): void;

  createWindow(options: WindowOptions): Promise<RuntimeWindow>;
  /** Every open window of the application, also those that pages opened. */
  windows(): RuntimeWindow[];

  /** Answers a page's request or message on this channel, until the returned function is called. */
  handle(channel: string, answer: (sender: Sender, ...values: unknown[]) => unknown): () => void;

  readonly session: RuntimeSession;
  readonly displays: RuntimeDisplays;

  showMessageBox(box: MessageBox): Promise<number>;
  showErrorBox(title: string, text: string): Promise<void>;
  /** Hands an address to the system. The caller has judged it. */
  openExternal(address: string): Promise<void>;

  mediaAccess(kind: MediaKind): MediaAccess;
  /** Where the system has no such question, nothing is asked and the answer is true. */
  askForMediaAccess(kind: 'camera' | 'microphone'): Promise<boolean>;

  /** Takes these key combinations away from every program while they are registered. */
  blockShortcuts(accelerators: readonly string[]): void;
  unblockShortcuts(): void;
}

export interface Events<Map> {
  on<Name extends keyof Map>(event: Name, listener: Listener<Map, Name>): unknown;
  once<Name extends keyof Map>(event: Name, listener: Listener<Map, Name>): unknown;
  off<Name extends keyof Map>(event: Name, listener: Listener<Map, Name>): unknown;
}

type Listener<Map, Name extends keyof Map> = (...values: Extract<Map[Name], unknown[]>) => void;

export interface RuntimeEvents {
  willFinishLaunching: [];
  ready: [];
  /** macOS: the system asks the application to open a link. */
  openLink: [link: string];
  /** macOS: an activity of another program goes on here. */
  continueActivity: [type: string, webpageURL: string | undefined];
  /** macOS: a click on the dock. */
  activate: [];
  /** With the other launch's arguments, its program's path first. */
  secondInstance: [commandLine: string[]];
  windowCreated: [window: RuntimeWindow];
  windowAllClosed: [];
  /** Something was asked for that this shell can't do. Told once for each thing. */
  notSupported: [what: string];
}

export interface WindowOptions {
  /** Of the content, in device-independent pixels. */
  width: number;
  height: number;
  /** The runtime finds a place where none is given. */
  x?: number;
  y?: number;
  /** The bridge script of the window's page, and the one origin on which it may show its objects. */
  bridge?: { script: 'mainPage'; pageOrigin: string };
}

export interface RuntimeWindow extends Events<WindowEvents> {
  /** The address of the page. */
  readonly address: string;
  readonly isClosed: boolean;
  readonly isMaximized: boolean;
  readonly isFullScreen: boolean;
  /** The outer bounds when neither maximised, minimised nor in full screen. */
  readonly normalBounds: Rectangle;

  /** Ends when the page has loaded, or when another load has taken its place. Rejects when the page can't load. */
  load(address: string): Promise<void>;
  /** Shows the window, above the others and with the focus. */
  show(): void;
  /** Asks the window to close, as its own button does. */
  close(): void;
  /** Closes without asking. */
  destroy(): void;

  setBounds(bounds: Rectangle): void;
  setContentSize(width: number, height: number): void;
  setPosition(x: number, y: number): void;
  center(): void;
  maximize(): void;
  unmaximize(): void;
  setFullScreen(isFullScreen: boolean): void;

  setResizable(isResizable: boolean): void;
  setMinimizable(isMinimizable: boolean): void;
  setMaximizable(isMaximizable: boolean): void;
  setFullScreenable(isFullScreenable: boolean): void;
  /** Null ends it. */
  setFloating(level: WindowLevel | null): void;
  /** Hides the content from screen capture. */
  setContentProtection(isProtected: boolean): void;

  /** Sends a message to the page; dropped when the page is gone. */
  send(channel: string, ...values: unknown[]): void;
  /** Keeps the page's pinch zoom at its natural size. Holds for the page that is loaded. */
  lockPinchZoom(): void;
  /** Decides about the new windows that the page asks for. They never get a bridge script. */
  ruleNewWindows(isAllowed: (request: NewWindowRequest) => boolean): void;
}

export interface WindowEvents {
  /** The window is asked to close; `preventDefault` keeps it. */
  close: [event: { preventDefault(): void }];
  closed: [];
  focus: [];
  blur: [];
  /** The page has finished a load. */
  loaded: [];
  /** A move or a resize has come to its end. */
  settled: [];
  maximize: [];
  unmaximize: [];
  enterFullScreen: [];
  leaveFullScreen: [];
}

export type WindowLevel = 'status' | 'pop-up-menu' | 'screen-saver';

export interface NewWindowRequest {
  address: string;
  /** A tab of its own: a link with a blank target, or a script's open without window features. */
  isTab: boolean;
}

export interface Rectangle {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Who asks on a channel. */
export interface Sender {
  window: RuntimeWindow | undefined;
  isTopFrame: boolean;
  origin: string;
}

/** The network session that all windows of the application share. */
export interface RuntimeSession {
  /** The scheme under which `serveFiles` answers. */
  readonly servedScheme: 'app' | 'https';
  /** Before ready only. Answers every request to the served scheme and this host. */
  serveFiles(host: string, answer: (path: string) => Promise<ServedFile>): void;
  /** Sets the one set of rules for the session's traffic. */
  filterTraffic(rules: TrafficRules): void;
  /** Camera and microphone for pages of these origins, for no other page. */
  grantMediaTo(origins: readonly string[]): void;
  /** Runs a script in each frame that the rule names, before or as soon as its page is there. */
  runInFrames(isMeant: (frame: { address: string; parentAddress: string }) => boolean, script: string): void;
  cookies(): Promise<Cookie[]>;
}

export interface ServedFile {
  status: number;
  contentType: string;
  body: Uint8Array<ArrayBuffer>;
}

/** Address patterns are whole addresses with `*` for any text. */
export interface TrafficRules {
  requests: readonly string[];
  /** The address to go to instead, or none. */
  redirect(address: string): string | undefined;
  responses: readonly string[];
  rewrite(response: TrafficResponse): Pick<TrafficResponse, 'status' | 'headers'>;
}

export interface TrafficResponse {
  address: string;
  method: string;
  /** With lower-case names. */
  requestHeaders: Record<string, string>;
  status: number;
  /** With their names as the server sent them. */
  headers: Headers;
}

export type Headers = Record<string, string[]>;

export interface Cookie {
  name: string;
  value: string;
  domain: string;
}

export interface RuntimeDisplays {
  all(): Display[];
  primary(): Display;
  /** The display with the largest part of the rectangle, else the nearest one. */
  matching(bounds: Rectangle): Display;
}

/** In device-independent pixels of the whole desktop. */
export interface Display {
  id: number;
  label: string;
  bounds: Rectangle;
  /** Without the task bar, the dock and the menu bar. */
  workArea: Rectangle;
  scaleFactor: number;
}

export interface MessageBox {
  kind: 'question' | 'info' | 'warning';
  title?: string;
  message: string;
  detail?: string;
  buttons: string[];
  /** The button that the Enter key presses. */
  defaultButton: number;
  /** The answer when the box is closed without a button. */
  cancelButton: number;
  /** The box is modal to this window. */
  parent?: RuntimeWindow;
  /** Closes the box, which then answers as if cancelled. */
  signal?: AbortSignal;
}

export type MediaKind = 'camera' | 'microphone' | 'screen';
export type MediaAccess = 'granted' | 'denied' | 'restricted' | 'not-determined' | 'unknown';
