import type { CaptureSourceType, KeyModifierName, MouseButton } from '../bridge/types.ts';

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
  /** A build for the other processor runs translated, on macOS or on Windows. */
  readonly isTranslatedOnArm: boolean;
  enableDeveloperTools(): void;
  /** Whether the screen shows through a window that lies over it. */
  readonly hasTransparentWindows: boolean;

  createWindow(options: WindowOptions): Promise<RuntimeWindow>;
  /** Every open window of the application, also those that pages opened. */
  windows(): RuntimeWindow[];
  /** The one of them that has the keyboard's focus. */
  focusedWindow(): Promise<RuntimeWindow | undefined>;
  /** Decides about every new window that a page asks for, embedded sites included. They never get a bridge script. */
  ruleNewWindows(isAllowed: (request: NewWindowRequest) => boolean): void;
  /** An invisible window above all others, to which a message box can belong. */
  createBoxParent(title?: string): BoxParent;

  /** Answers a page's request or message on this channel, until the returned function is called. */
  handle(channel: string, answer: (sender: Sender, ...values: unknown[]) => unknown): () => void;

  readonly session: RuntimeSession;
  readonly displays: RuntimeDisplays;
  readonly updater: RuntimeUpdater;
  readonly machine: RuntimeMachine;
  /** Absent where the system lets no program reach its input, or where that part of the application is missing. */
  readonly input: RuntimeInput | undefined;
  readonly clipboard: RuntimeClipboard;

  /** What can be captured now: whole screens and other programs' windows. */
  captureSources(wanted: CaptureQuery): Promise<RuntimeCaptureSource[]>;
  /** By the number in the id of its capture source. */
  findProgramWindow(id: number): ProgramWindow | undefined;

  showMessageBox(box: MessageBox): Promise<number>;
  /** Asks where to save a file. Answers its whole path, or nothing when the person has changed their mind. */
  showSaveBox(box: { fileName: string; parent: RuntimeWindow }): Promise<string | undefined>;
  showErrorBox(title: string, text: string): Promise<void>;
  /** Hands an address to the system. The caller has judged it. */
  openExternal(address: string): Promise<void>;

  mediaAccess(kind: MediaKind): MediaAccess;
  /** Where the system has no such question, nothing is asked and the answer is true. */
  askForMediaAccess(kind: 'camera' | 'microphone'): Promise<boolean>;

  /** macOS: whether the person lets the application move the mouse and press keys. */
  hasAccessibilityAccess(): boolean;
  /** macOS asks the person itself, and lists the application in its settings from then on. */
  askForAccessibilityAccess(): void;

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
  displaysChanged: [reason: 'display-added' | 'display-removed' | 'display-metrics-changed'];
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
  bridge?: { script: BridgeScript; pageOrigin: string };
  layer?: LayerOptions;
}

export type BridgeScript = 'mainPage' | 'sketchPage' | 'borderPage';

/**
 * Makes the window a layer over the screen: transparent, without frame, shadow and taskbar entry. It shows at once,
 * without taking the focus.
 */
export interface LayerOptions {
  isResizable: boolean;
  isFocusable: boolean;
  minimumSize?: { width: number; height: number };
}

export interface RuntimeWindow extends Events<WindowEvents> {
  /** The address of the page. */
  readonly address: string;
  readonly isClosed: boolean;
  readonly isMaximized: boolean;
  readonly isFullScreen: boolean;
  /** Whether it has the keyboard's focus. */
  readonly isFocused: boolean;
  /** The outer bounds as they are. */
  readonly bounds: Rectangle;
  /** The outer bounds when neither maximised, minimised nor in full screen. */
  readonly normalBounds: Rectangle;

  /** Ends when the page has loaded, or when another load has taken its place. Rejects when the page can't load. */
  load(address: string): Promise<void>;
  /** Shows the window, above the others and with the focus. */
  show(): void;
  showInactive(): void;
  focus(): void;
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

  removeSizeLimits(): void;
  setResizable(isResizable: boolean): void;
  setMinimizable(isMinimizable: boolean): void;
  setMaximizable(isMaximizable: boolean): void;
  setFullScreenable(isFullScreenable: boolean): void;
  /** Null ends it. Steps go up or down from the level. */
  setFloating(level: WindowLevel | null, steps?: number): void;
  setFocusable(isFocusable: boolean): void;
  /** Lets clicks through to what lies below. The page may still be told of the pointer's moves. */
  setClickThrough(isClickThrough: boolean, forwardsMoves?: boolean): void;
  /** Hides the content from screen capture. */
  setContentProtection(isProtected: boolean): void;

  /** Sends a message to the page; dropped when the page is gone. */
  send(channel: string, ...values: unknown[]): void;
  /** Draws the whole content anew: a layer that nobody touches may keep its old picture. */
  repaint(): void;
  /** Keeps the page's pinch zoom at its natural size. Holds for the page that is loaded. */
  lockPinchZoom(): void;
}

export interface WindowEvents {
  /** The window is asked to close; `preventDefault` keeps it. */
  close: [event: { preventDefault(): void }];
  closed: [];
  focus: [];
  blur: [];
  /** What the page has begun is over: another one has taken its place, or its process has ended. */
  pageGone: [];
  /** The page's process has ended by itself, and the window shows nothing of the page any more. */
  pageCrashed: [];
  /** The page has finished a load. */
  loaded: [];
  /** Another link than before, or none, is under the pointer or has the focus. */
  linkPointed: [];
  /** At each step of a move or a resize. */
  moved: [];
  /** A move or a resize has come to its end. */
  settled: [];
  maximize: [];
  unmaximize: [];
  enterFullScreen: [];
  leaveFullScreen: [];
}

/** As much of a window as a message box needs. */
export interface BoxParent extends Events<Pick<WindowEvents, 'closed'>> {
  readonly isClosed: boolean;
  destroy(): void;
}

export type WindowLevel = 'status' | 'pop-up-menu' | 'screen-saver';

export interface NewWindowRequest {
  /** The window whose page asks; none for an embedded site. */
  opener: RuntimeWindow | undefined;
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
  /** Before ready and once only. Answers every request to the served scheme and one of these hosts. */
  serveFiles(answers: Readonly<Record<string, (path: string) => Promise<ServedFile>>>): void;
  /** Sets the one set of rules for the session's traffic. */
  filterTraffic(rules: TrafficRules): void;
  /** Decides about every permission that a page, a frame or an embedded site asks for. */
  rulePermissions(rule: PermissionRule): void;
  /** Decides what a page gets that asks for a picture of the screen. Without an answer it gets none. */
  answerCaptureRequests(answer: (request: CaptureRequest) => Promise<CaptureAnswer | undefined>): void;
  /** Runs a script in each frame that the rule names, before or as soon as its page is there. */
  runInFrames(isMeant: (frame: { address: string; parentAddress: string }) => boolean, script: string): void;
  cookies(): Promise<Cookie[]>;
  /** Fetches as the application's pages do, with their cookies. */
  fetch(address: string, signal: AbortSignal): Promise<Response>;
}

export interface PermissionRule {
  /** Where the client's own pages stand. A shell that can't ask for each request asks for these, and for all others at once. */
  clientOrigins: readonly string[];
  isGranted(request: PermissionRequest): boolean;
}

/** An embedded site has no origins here, and no window. */
export interface PermissionRequest extends Sender {
  /** As the installed shell names it. */
  permission: string;
  /** Of the page in whose frame it is asked for, or of the asking page itself. */
  pageOrigin: string;
  /** Where the page wants to go, when that starts another program. */
  outsideAddress?: string;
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
  requestHeaders: Record<string, string>;
  status: number;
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
  /** Windows counts in physical pixels where input is concerned. */
  toPhysical(point: Point): Point;
}

export interface Point {
  x: number;
  y: number;
}

/**
 * Acts on the whole system as the person's own mouse and keyboard do. Each operation throws when the system refuses it
 * or does not know the key.
 */
export interface RuntimeInput {
  /** Some keyboard layouts have none, and then neither letters nor shortcuts can be pressed. */
  readonly hasLatinKeys: boolean;
  pointer(): Point;
  movePointer(point: Point): void;
  /** With a button held. */
  dragPointer(point: Point): void;
  toggleButton(button: MouseButton, isDown: boolean): void;
  click(button: MouseButton, isDouble: boolean): void;
  /** In pixels as the wheel of a browser tells them: plus is right and down. */
  scroll(deltaX: number, deltaY: number): void;
  toggleKey(key: string, isDown: boolean, modifiers: readonly KeyModifierName[]): void;
  tapKey(key: string, modifiers: readonly KeyModifierName[]): void;
  /** Given as a UTF-16 code unit. */
  typeCharacter(codeUnit: number): void;
  /** Nothing else happens here meanwhile, so it gets a little at a time. */
  typeText(text: string): void;
}

/** The plain text that the system's clipboard holds. */
export interface RuntimeClipboard {
  read(): Promise<string>;
  write(text: string): Promise<void>;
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
  /** Nobody has called it up: the person may be typing for another window. Where a shell can, that answers nothing. */
  isUnexpected?: boolean;
  /** The box is modal to this window. */
  parent?: BoxParent;
  /** Closes the box, which then answers as if cancelled. */
  signal?: AbortSignal;
}

export type MediaKind = 'camera' | 'microphone' | 'screen';
export type MediaAccess = 'granted' | 'denied' | 'restricted' | 'not-determined' | 'unknown';

export interface CaptureQuery {
  types: CaptureSourceType[];
  thumbnailSize: { width: number; height: number };
}

export interface RuntimeCaptureSource {
  id: string;
  name: string;
  /** Of the display that a screen is shown on; may be empty. */
  displayId: string;
  /** A PNG data address. */
  thumbnailUrl?: string;
}

/** A window of another program. */
export interface ProgramWindow {
  title: string;
  bounds: Rectangle;
}

export interface CaptureRequest {
  sender: Sender;
  isAudioWanted: boolean;
}

export interface CaptureAnswer {
  video: { id: string; name: string };
  /** What the system plays, and whether it is still heard here. */
  audio: 'loopback' | 'loopbackWithMute';
  enableLocalEcho: boolean;
}

/** Keeps an installed application up to date from a feed. Checks what it downloads before it offers it. */
export interface RuntimeUpdater extends Events<UpdaterEvents> {
  /** Once, before the first check. */
  start(feedAddress: string, logger: UpdaterLogger): void;
  /** A newer version is downloaded without a further request. Answers what the feed offers. */
  check(): Promise<unknown>;
  quitAndInstall(): void;
}

export interface UpdaterEvents {
  available: [version: unknown];
  notAvailable: [version: unknown];
  progress: [progress: { percent: number }];
  /** Once for each check that has found the version. */
  downloaded: [];
  failed: [error: Error];
}

export type UpdaterLogger = Record<'error' | 'warn' | 'info' | 'debug', (message: string) => void>;

export interface RuntimeMachine {
  readonly osVersion: string;
  /** In kilobytes. */
  memory(): Record<string, number>;
  gpu(): Promise<{ info: Record<string, unknown>; features: unknown }>;
  processes(): Promise<ProcessReport[]>;
}

/** Sizes are in kilobytes. */
export interface ProcessReport {
  type: string;
  name?: string;
  serviceName?: string;
  cpu: { percentCPUUsage: number; idleWakeupsPerSecond: number };
  memory: { workingSetSize: number; peakWorkingSetSize: number; privateBytes?: number };
  /** Milliseconds since 1970. */
  creationTime: number;
}
