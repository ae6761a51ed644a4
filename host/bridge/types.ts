/**
 * The objects that the desktop application gives its pages. In a browser they are absent, so every use tests first:
 * `globalThis.desktopApi?.getOSInfo()`.
 *
 * Subscriptions follow one of four rules: *replace* (only the newest callback hears), *add* (each call adds one, for
 * the life of the page), *once* (gone after the first message), *removable* (the answer takes it off again).
 */
declare global {
  /* oxlint-disable no-var -- only `var` declares a property of globalThis */
  var desktopApi: DesktopApi | undefined;
  var desktopRemoteControlApi: DesktopRemoteControlApi | undefined;
  var desktopRemoteDrawingApi: DesktopRemoteDrawingApi | undefined;
  var desktopWaitingRoomApi: DesktopWaitingRoomApi | undefined;
  var sketchApi: SketchApi | undefined;
  /** On the page of the region border only. */
  var overlay: BorderApi | undefined;
  /** On the page of the annotation overlay only. */
  var sketchLayoutApi: SketchLayoutApi | undefined;
  /* oxlint-enable no-var */
}

export interface DesktopApi {
  /** Replace. Host lines meant for the page's own log. */
  init(options: { onLog?: (level: HostLogLevel, message: string, meta?: HostLogContext) => void }): void;

  getScreenSources(wanted: {
    types: CaptureSourceType[];
    thumbnailSize: { width: number; height: number };
  }): Promise<CaptureSource[]>;
  /** Answers after the region's border has opened when the kind is "region". */
  setSelectedScreenSource(selection: ScreenSelection): Promise<void>;
  hasScreenAccess(): Promise<boolean>;
  showSystemScreenPrivacySettings(): Promise<void>;
  hasCameraAccess(): Promise<boolean>;
  hasMicrophoneAccess(): Promise<boolean>;
  /** The rectangle of a shared region, null while none is shared. */
  getRegion(): Promise<RegionRectangle | null>;
  /** Add. */
  onRegionChange(listener: (region: RegionRectangle) => void): void;
  /** Add. */
  setSharingErrorNotification(listener: (message: string) => void): void;

  /** The content's size, in device-independent pixels. */
  setMainWindowSize(size: { width: number; height: number; canResize: boolean }): Promise<void>;
  setMainWindowPosition(position: { left: number; top: number }): Promise<void>;
  setMainWindowInCenter(): Promise<void>;
  openScreenSharingPanel(): Promise<void>;
  closeScreenSharingPanel(): Promise<void>;
  enterFullScreenMode(): Promise<void>;
  exitFullScreenMode(): Promise<void>;
  getFullScreenState(): Promise<boolean>;
  /** Replace. */
  onFullScreenChanged(listener: (isFullScreen: boolean) => void): void;

  /** Answers when it has ended or was cancelled, at once when no window of the application has the focus. */
  downloadFileByUrl(address: string): Promise<void>;
  /** Once. */
  onDownloadComplete(listener: (file: DownloadResult) => void): void;

  setUserLanguage(language: string, texts: TextTable): Promise<void>;
  /** Answers when the box has closed. */
  timeLimitWarning(warning: TimeLimitWarning): Promise<void>;
  /** Add. */
  timeLimitWarningPaymentRequest(listener: (spaceId: string) => void): void;

  /** Replace, on each of the three functions. */
  checkForUpdates(options: {
    shouldAskToUpdate: boolean;
    onDownloadProgress: (percent: number) => void;
    onError: (error: unknown) => void;
    onUpdateNotAvailable: () => void;
  }): void;

  setMyPeerInfo(peer: PeerInfo): void;
  getOSInfo(): Promise<OSInfo>;
  getHostInfo(): Promise<HostInfo>;
  getAppMetrics(): Promise<AppMetrics>;
  getCookiesCheckResult(): Promise<CookieCheckLine[]>;
  getStaticFilesBaseUrl(): Promise<string>;

  /** Opens the sign-in page in the person's browser. Rejects with the host's reason when it can't. */
  openBrowserAuth(options: { path: string }): Promise<void>;
}

export type HostLogLevel = 'error' | 'warn' | 'info' | 'debug';

export interface HostLogContext {
  case: string;
  [field: string]: unknown;
}

export const ScreensharingKind = { Screen: 'screen', Window: 'window', Region: 'region' } as const;
export type ScreensharingKind = (typeof ScreensharingKind)[keyof typeof ScreensharingKind];

export type CaptureSourceType = 'screen' | 'window';

export interface CaptureSource {
  id: string;
  name: string;
  /** A PNG data address. */
  thumbnailUrl?: string;
}

export interface ScreenSelection {
  selectedSourceId: string;
  selectedKind: ScreensharingKind;
}

export interface DownloadResult {
  /** The whole path of the saved file. */
  path: string;
  filename: string;
}

/** Fractions of the display's width and height. */
export interface RegionRectangle {
  left: number;
  top: number;
  width: number;
  height: number;
}

export interface TextTable {
  [key: string]: string | readonly unknown[] | TextTable;
}

export interface TimeLimitWarning {
  kickOutTimeSec: number;
  callEndTime: Date;
  spaceId: string;
  isModerator: boolean;
  freePlanName: string;
}

/** The local participant in the meeting; empty texts while there is none. */
export interface PeerInfo {
  peerId: string;
  peerName: string;
}

export interface OSInfo {
  platform: string;
  arch: string;
  osVersion: string;
}

export interface HostInfo {
  os: OSInfo;
  memory: Record<string, number>;
  cpu: { logicCoresNumber: number };
  gpu: { gpuFeatures: unknown; auxAttributes?: unknown; [field: string]: unknown };
}

export interface AppMetrics {
  totalCPU: number;
  totalMemoryMb: number;
  freeMemoryMb: number;
  processes: ProcessMetrics[];
  processesCount: number;
}

export interface ProcessMetrics {
  type: string;
  name: string;
  serviceName: string;
  cpuUsage: number;
  workingSetSetSize: number;
  peakWorkingSetSize: number;
  idleWakeupsPerSecond: number;
  privateBytes?: number;
  /** Hours:minutes:seconds within a day. */
  runTime: string;
}

export type CookieCheckLine = string | { type?: unknown; sub?: unknown; iat?: unknown; exp?: unknown; aud?: unknown };

/** Points are fractions from 0 to 1 of the shared picture. */
export interface DesktopRemoteControlApi {
  mouseMove(x: number, y: number): Promise<void>;
  mouseDown(button: MouseButton): Promise<void>;
  mouseUp(button: MouseButton): Promise<void>;
  mouseDoubleClick(): Promise<void>;
  mouseClick(click: { button: MouseButton; location: { x: number; y: number }; isDblClick: boolean }): Promise<void>;
  /** `char` is the UTF-16 code unit of a typed character. */
  keyDown(key: { key?: string; char?: number; modifiers: KeyModifierName[] }): Promise<void>;
  keyUp(key: { key?: string; modifiers: KeyModifierName[] }): Promise<void>;
  keyTap(key: { key?: string; char?: number; modifiers: KeyModifierName[] }): Promise<void>;
  typeText(text: string): Promise<void>;
  mouseWheel(deltaX: number, deltaY: number): Promise<void>;
  /** Answers when the question has closed. */
  request(requesterName: string): Promise<void>;
  /** Add. */
  requestCallback(listener: (isAccepted: boolean) => void): void;
  closeRequest(): Promise<void>;
}

export type MouseButton = 'left' | 'middle' | 'right';
export type KeyModifierName = 'shift' | 'control' | 'alt' | 'command';

export interface DesktopRemoteDrawingApi {
  /** Answers when the question has closed, or at once when the host holds it back. */
  request(request: DrawingRequest): Promise<void>;
  /** Add. */
  requestCallback(listener: (answer: DrawingAnswer) => void): void;
  closeRequest(): Promise<void>;
  activateCanvas(): Promise<void>;
  drawPaths(paths: DrawnPaths): Promise<void>;
  drawTempPaths(paths: DrawnPaths): Promise<void>;
  drawPrimitive(primitive: DrawnPrimitive): Promise<void>;
  deleteDrawerPaths(erasure: DrawingErasure): Promise<void>;
  mouseMove(pointer: DrawerPointer): Promise<void>;
}

export interface DrawingRequest {
  name: string;
  drawerId: string;
  hostId: string;
  demoId: string;
  /** It is about a shared file, on which the page draws by itself. */
  isForFile?: boolean;
}

export interface DrawingAnswer {
  isAccepted: boolean;
  drawerId: string;
  hostId: string;
  demoId: string;
}

interface FromDrawer {
  drawerId: string;
  name: string;
  demoId: string;
}

export interface DrawnPaths extends FromDrawer {
  paths: DrawnStroke[];
}

export interface DrawnStroke {
  paths: { x: number; y: number }[];
  strokeWidth: number;
  strokeColor: string;
  /** True draws, false erases. */
  drawMode: boolean;
  startTimestamp?: number;
  endTimestamp?: number;
}

export interface DrawnPrimitive extends FromDrawer {
  primitive: {
    type: 'textBox' | 'figureBox' | 'line';
    data: { x: number; y: number; width: number; height: number; [field: string]: unknown };
  };
}

export interface DrawingErasure {
  drawerId: string;
  /** Everybody's drawing but this drawer's. */
  notThis?: boolean;
}

export interface DrawerPointer extends FromDrawer {
  x: number;
  y: number;
}

export interface DesktopWaitingRoomApi {
  /** Answers when the box has closed. */
  showJoinRequest(peerId: string, name: string): Promise<void>;
  /** Without a peer id every open box closes. */
  hideJoinRequest(peerId?: string): Promise<void>;
  /** Answers when the box has closed. */
  showCrowdJoinRequest(isWebinar: boolean): Promise<void>;
  hideCrowdJoinRequest(): Promise<void>;
  /** Add. */
  joinRequestCallback(listener: (peerId: string, isAllowed: boolean, isCrowd?: boolean) => void): void;
}

export interface SketchApi {
  /** Answers when the overlay has opened and stands in its place. */
  openSketchLayout(): Promise<void>;
  closeSketchLayout(): Promise<void>;
  clearLayout(): Promise<void>;
  startDrawing(): Promise<void>;
  stopDrawing(): Promise<void>;
  undoDrawing(): Promise<void>;
  redoDrawing(): Promise<void>;
  setActiveTool(tool: string): Promise<void>;
  setCurrentShape(shape: string): Promise<void>;
  setColor(color: string): Promise<void>;
  setWidth(width: number): Promise<void>;
  /** Add. */
  onSetUserLanguage(listener: (language: string) => void): void;
  /** Add. */
  onSketchMounted(listener: () => void): void;
}

/** Takes its listener off; a second call does nothing. */
export type RemoveListener = () => void;

export interface BorderApi {
  setClickThrough(isClickThrough: boolean): void;
  toggleMaximize(): void;
  isMaximized(): Promise<boolean>;
  onWindowMaximizedChanged(listener: (isMaximized: boolean) => void): RemoveListener;
  isDrawing(): Promise<boolean>;
  onDrawingChanged(listener: (isDrawing: boolean) => void): RemoveListener;
}

export interface SketchLayoutApi {
  getInitData(): Promise<PeerInfo | undefined>;
  onSetActiveTool(listener: (tool: string) => void): RemoveListener;
  onSetCurrentShape(listener: (shape: string) => void): RemoveListener;
  onClear(listener: () => void): RemoveListener;
  onSetColor(listener: (color: string) => void): RemoveListener;
  onSetWidth(listener: (width: number) => void): RemoveListener;
  onUndoDrawing(listener: () => void): RemoveListener;
  onRedoDrawing(listener: () => void): RemoveListener;
  onSetUserLanguage(listener: (language: string) => void): RemoveListener;
  onPaths(listener: (paths: DrawnPaths) => void): RemoveListener;
  onTempPaths(listener: (paths: DrawnPaths) => void): RemoveListener;
  onPrimitive(listener: (primitive: DrawnPrimitive) => void): RemoveListener;
  onDeleteDrawerPaths(listener: (erasure: DrawingErasure) => void): RemoveListener;
  onMouseMove(listener: (pointer: DrawerPointer) => void): RemoveListener;
  setFocusable(isFocusable: boolean): Promise<void>;
}
