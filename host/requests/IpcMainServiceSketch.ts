/*
 * Takes requests from pages about drawing on a shared screen and turns them into window changes or
 * messages to the sketch window. Each value passes its check before a method here sees it, and
 * opening, starting and stopping act on the windows directly. Tool, shape, colour, width, undo,
 * redo and clearing go through `forward` to the sketch window. Requests about focus come from the
 * drawing itself, so they have a guard of their own.
 */
import { IpcSketchNames } from '../bridge/channels.ts';
import { aBoolean, aNumber, aText } from './checks.ts';
import type { IpcMainService } from './IpcMainService.ts';
import type { LoggerComponent } from '../app/LoggerComponent.ts';
import { PageRequests } from './PageRequests.ts';
import type { Runtime } from '../runtime/runtime.ts';
import type { WindowComponent } from '../windows/WindowComponent.ts';

/**
 * Carries the panel's drawing tools to the window on which the person draws, and keeps the order of the windows: the
 * panel above the drawing, the drawing above every program.
 */
export class IpcMainServiceSketch {
  /** The person's own tool draws, so they need the mouse on the drawing. */
  isDrawingMode = false;

  private readonly logger: LoggerComponent;

  constructor(
    private readonly windows: WindowComponent,
    logger: LoggerComponent,
    private readonly ipcMainService: IpcMainService,
    private readonly runtime: Runtime,
    private readonly requests: PageRequests,
  ) {
    this.logger = logger.scope('IpcMainServiceSketch');
  }

  initIpcHandlers() {
    const { requests, windows, runtime, logger } = this;
    const names = IpcSketchNames;
    requests.answer(names.openSketchLayout, () => this.openSketch());
    requests.answer(names.closeSketchLayout, () => this.closeSketch());
    // The request comes in on one channel and leaves on another: `clearLayout` from the panel,
    // `clear` to the drawing.
    requests.answer(names.clearLayout, () => this.forward('clearLayout', names.clear));
    requests.answer(names.startDrawing, () => this.startDrawing());
    requests.answer(names.stopDrawing, () => this.stopDrawing());
    requests.answer(names.setActiveTool, (tool) => this.setActiveTool(tool), aText);
    requests.answer(
      names.setCurrentShape,
      (shape) => this.forward('setCurrentShape', names.setCurrentShape, { shape }),
      aText,
    );
    requests.answer(names.setColor, (color) => this.forward('setColor', names.setColor, { color }), aText);
    requests.answer(names.setWidth, (width) => this.forward('setWidth', names.setWidth, { width }), aNumber);
    requests.answer(names.undoDrawing, () => this.forward('undo', names.undoDrawing));
    requests.answer(names.redoDrawing, () => this.forward('redo', names.redoDrawing));

    // The window is looked up at each request and not once here, so the guard judges by the state
    // at that moment.
    const drawingRequests = new PageRequests(runtime, (sender) => windows.sketchWindow.isOwnPage(sender), logger);
    drawingRequests.answer(names.setFocusable, (isFocusable) => this.setFocusable(isFocusable), aBoolean);
  }

  /** Ends when the drawing has opened and stands in its place. */
  async openSketch() {
    // Undefined while no screen is shared; the window is then opened without a source.
    const sourceId = this.ipcMainService.screenshareState?.selectedSourceId;
    this.log('openSketch', { sourceId });
    const { mainWindow, sketchWindow } = this.windows;
    // Without a main window nothing opens, yet the request still succeeds.
    if (!mainWindow.window) return;
    await sketchWindow.open(sourceId, mainWindow.window, this.ipcMainService.myPeerInfo);
    this.setAwaysOnTopForSketchWindow();
  }

  private closeSketch() {
    this.log('closeSketch');
    this.windows.screenSharingBorderWindow.setDrawingActive(false);
    this.windows.sketchWindow.close();
  }

  private startDrawing() {
    this.log('startDrawing');
    const { mainWindow, sketchWindow, chatWindow, screenSharingBorderWindow } = this.windows;
    // Only now does the drawing catch the mouse; `stopDrawing` lets clicks through to the programs
    // below again.
    sketchWindow.window?.setClickThrough(false);
    mainWindow.window?.setFloating('pop-up-menu');
    sketchWindow.window?.showInactive();
    chatWindow?.setFloating('pop-up-menu');
    chatWindow?.show();
    screenSharingBorderWindow.setDrawingActive(true);
  }

  private stopDrawing() {
    this.log('stopDrawing');
    const { mainWindow, sketchWindow, chatWindow, screenSharingBorderWindow } = this.windows;
    chatWindow?.setFloating(null);
    sketchWindow.window?.setClickThrough(true);
    mainWindow.window?.show();
    screenSharingBorderWindow.setDrawingActive(false);
  }

  private setActiveTool(tool: string) {
    // Any text but `pointer` counts as a drawing tool, so a new tool that leaves the mouse alone
    // must be excluded here too.
    this.isDrawingMode = tool !== 'pointer';
    this.forward('setActiveTool', IpcSketchNames.setActiveTool, { tool });
  }

  /** The drawing asks for the keyboard while a text is typed on it. */
  private setFocusable(isFocusable: boolean) {
    const { mainWindow, sketchWindow } = this.windows;
    // Read before the calls below, which change whether the window may hold the focus at all.
    const sketchFocused = sketchWindow.window?.isFocused ?? false;
    this.log('setFocusable', { isFocusable, sketchFocused });
    if (this.runtime.platform === 'win32') sketchWindow.window?.setFocusable(isFocusable);
    sketchWindow.setAllowFocus(isFocusable);

    if (isFocusable) {
      sketchWindow.window?.focus();
      return;
    }
    // The main window is shown only if the drawing had the focus. Otherwise the person is already
    // working elsewhere and should not be pulled away.
    const step = sketchFocused ? 'focus returned to main window' : 'release skipped, sketch window not focused';
    if (sketchFocused) mainWindow.window?.show();
    this.logger.debug(`setFocusable() ${step}`, { case: 'IpcMainServiceSketch.setFocusable' });
  }

  private setAwaysOnTopForSketchWindow() {
    const { mainWindow, sketchWindow } = this.windows;
    const isMac = this.runtime.platform === 'darwin';
    mainWindow.window?.setFloating(null);
    sketchWindow.window?.setFloating(isMac ? 'status' : 'pop-up-menu');
    // One level above the drawing on each system: `pop-up-menu` over `status` on macOS,
    // `screen-saver` over `pop-up-menu` elsewhere. Change both lines together, or the drawing may
    // cover the panel.
    mainWindow.window?.setFloating(isMac ? 'pop-up-menu' : 'screen-saver');
    if (!isMac) sketchWindow.window?.setFocusable(false);
    mainWindow.window?.show();
  }

  /** Until the drawing is open, nobody hears it; the panel repeats its settings then. */
  private forward(operation: string, channel: string, values: Record<string, unknown> = {}) {
    this.log(operation, values);
    // The names in `values` serve the log only. The drawing gets the bare values in the order
    // written, so `{ width: 3 }` arrives as 3.
    this.windows.sketchWindow.window?.send(channel, ...Object.values(values));
  }

  private log(operation: string, values: object = {}) {
    this.logger.debug(`${operation}()`, { case: `IpcMainServiceSketch.${operation}`, ...values });
  }
}
