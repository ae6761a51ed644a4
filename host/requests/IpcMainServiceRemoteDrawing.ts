import { IpcRemoteDrawingNames, IpcSketchNames } from '../bridge/channels.ts';
import type {
  DrawerPointer,
  DrawingErasure,
  DrawingRequest,
  DrawnPaths,
  DrawnPrimitive,
  DrawnStroke,
} from '../bridge/types.ts';
import { aBoolean, aNumber, aRecord, aRecordWith, aText, listOf, optional } from './checks.ts';
import { displayScaleFactor, type DisplayService } from '../screen/DisplayService.ts';
import type { IpcMainService } from './IpcMainService.ts';
import type { IpcMainServiceSketch } from './IpcMainServiceSketch.ts';
import type { LoggerComponent } from '../app/LoggerComponent.ts';
import { noLayersReason } from '../web/LayerPages.ts';
import { mapPoint, mapPrimitive, mapStrokeWidth, shareBounds } from '../screen/drawingMap.ts';
import type { PageRequests } from './PageRequests.ts';
import type { Runtime } from '../runtime/runtime.ts';
import { text } from '../texts.ts';
import type { PageBox } from '../windows/pageBox.ts';
import type { WindowComponent } from '../windows/WindowComponent.ts';

const REQUEST_THROTTLE_TIME = 30_000;

/** The system may keep showing a layer's old picture; it gets a moment to draw the new one first. */
const repaintMs = 100;

/**
 * Puts what participants draw on the shared picture into its place on the person's own screen. Who may draw is the page's
 * decision.
 */
export class IpcMainServiceRemoteDrawing {
  private readonly logger: LoggerComponent;
  private remoteDrawingAbortController?: AbortController;
  /** When the open notice has opened; 0 when none is open. */
  private lastRequestTime = 0;
  /** Ends when the drawing that was opened last is there, or could not be. */
  private opening = Promise.resolve();
  /** What `logFirst` has written since the drawing was opened last. */
  private readonly logged = new Set<string>();

  constructor(
    private readonly ipcMainService: IpcMainService,
    private readonly sketchService: IpcMainServiceSketch,
    private readonly windows: WindowComponent,
    logger: LoggerComponent,
    private readonly displayService: DisplayService,
    private readonly runtime: Runtime,
    private readonly requests: PageRequests,
  ) {
    this.logger = logger.scope('IpcMainServiceRemoteDrawing');
  }

  initIpcHandlers() {
    const { requests } = this;
    const names = IpcRemoteDrawingNames;
    requests.answer(names.request, (request) => this.request(request), aRequest);
    requests.answer(names.closeRequest, () => this.closeRequest());
    requests.answer(names.activateCanvas, () => this.activateCanvasForRemoteDrawing());
    requests.answer(names.drawPaths, (drawn) => this.drawPaths(drawn), somePaths);
    requests.answer(names.drawTempPaths, (drawn) => this.drawTempPaths(drawn), somePaths);
    requests.answer(names.drawPrimitive, (drawn) => this.drawPrimitive(drawn), aPrimitive);
    requests.answer(names.deleteDrawerPaths, (erasure) => this.deleteDrawerPaths(erasure), anErasure);
    requests.answer(names.mouseMove, (pointer) => this.mouseMove(pointer), aPointer);
  }

  private drawPaths(drawn: DrawnPaths) {
    this.logger.info('Remote drawing draw paths', {
      case: 'drawPaths',
      drawerId: drawn.drawerId,
      count: drawn.paths.length,
    });
    void this.show(IpcSketchNames.onPaths, { ...drawn, paths: this.transformPaths(drawn) });
  }

  private drawTempPaths(drawn: DrawnPaths) {
    this.logFirst('Remote drawing draw temp paths', { case: 'drawTempPaths', drawerId: drawn.drawerId });
    void this.show(IpcSketchNames.onTempPaths, { ...drawn, paths: this.transformPaths(drawn) });
  }

  private drawPrimitive(drawn: DrawnPrimitive) {
    this.logger.info('Remote drawing draw primitive', {
      case: 'drawPrimitive',
      drawerId: drawn.drawerId,
      type: drawn.primitive.type,
    });
    const { share, display } = this.getShareBounds();
    void this.show(IpcSketchNames.onPrimitive, {
      ...drawn,
      primitive: mapPrimitive(drawn.primitive, share, display.bounds),
    });
  }

  private deleteDrawerPaths(erasure: DrawingErasure) {
    this.logger.info('Remote drawing delete peer paths', {
      case: 'deleteDrawerPaths',
      drawerId: erasure.drawerId,
      notThis: erasure.notThis,
    });
    void this.show(IpcSketchNames.onDeleteDrawerPaths, erasure);
  }

  private mouseMove(pointer: DrawerPointer) {
    this.logFirst('Remote drawing mouse move', { case: 'mouseMove', drawerId: pointer.drawerId });
    const { window } = this.windows.sketchWindow;
    window?.send(IpcSketchNames.onMouseMove, { ...pointer, ...mapPoint(pointer, this.getShareBounds().share) });
    window?.repaint();
  }

  /** Pointers and unfinished strokes come many times a second: one line for each drawer has to do. */
  private logFirst(message: string, context: { case: string; drawerId: string }) {
    const key = `${context.case} ${context.drawerId}`;
    if (this.logged.has(key)) return;
    this.logged.add(key);
    this.logger.info(message, context);
  }

  /** A participant may have finished a stroke before the drawing has opened. */
  private async show(channel: string, value: object) {
    await this.opening;
    const { window } = this.windows.sketchWindow;
    if (!window) return;
    window.send(channel, value);
    setTimeout(() => window.repaint(), repaintMs);
  }

  private transformPaths({ paths, drawerId }: DrawnPaths) {
    const { share, display, region } = this.getShareBounds();
    const scale = displayScaleFactor(display, this.runtime.platform);
    return paths.map((stroke) => ({
      ...stroke,
      strokeWidth: mapStrokeWidth(stroke.strokeWidth, display.bounds, region, scale),
      paths: stroke.paths.map((point) => mapPoint(point, share)),
      groupId: drawerId,
    }));
  }

  /** The shared part of the display as it is now: the person may move the region's frame at any time. */
  private getShareBounds() {
    const display = this.displayService.getSourceDisplay(this.ipcMainService.screenshareState?.selectedSourceId);
    const region = this.windows.screenSharingBorderWindow.rect;
    return { display, region, share: shareBounds(display.bounds, region) };
  }

  /** Opens the drawing for a participant. The person keeps the mouse unless they are drawing themselves. */
  private activateCanvasForRemoteDrawing() {
    this.logger.debug('activateCanvas()', { case: 'IpcMainServiceRemoteDrawing.activateCanvas' });
    this.logged.clear();
    const { mainWindow, sketchWindow } = this.windows;
    if (!mainWindow.window) return;
    if (!sketchWindow.canOpen) throw new Error(noLayersReason);
    this.opening = this.sketchService.openSketch().catch((error) => {
      const context = { case: 'IpcMainServiceRemoteDrawing.activateCanvas', error };
      this.logger.error('Failed to open the drawing', context);
    });
    if (!this.sketchService.isDrawingMode) sketchWindow.window?.setClickThrough(true);
  }

  /** Tells the person that somebody wants to draw. Ends when the notice has closed. */
  private async request({ name, drawerId, hostId, demoId, isForFile }: DrawingRequest) {
    const context = { case: 'IpcMainServiceRemoteDrawing.request' };
    this.logger.debug('request()', { ...context, drawerId, hostId, demoId });
    const { mainWindow, sketchWindow } = this.windows;
    const answer = (isAccepted: boolean) =>
      mainWindow.window?.send(IpcRemoteDrawingNames.requestCallback, { isAccepted, drawerId, hostId, demoId });
    if (!isForFile && !sketchWindow.canOpen) {
      answer(false);
      mainWindow.sharingErrorNotification(noLayersReason);
      return;
    }
    // The page asks again for whoever waits each time that somebody else comes or goes.
    if (this.lastRequestTime && Date.now() - this.lastRequestTime < REQUEST_THROTTLE_TIME) {
      this.logger.debug('Remote drawing request throttled', context);
      return;
    }
    this.lastRequestTime = Date.now();
    this.remoteDrawingAbortController?.abort('new request');

    const abortController = new AbortController();
    this.remoteDrawingAbortController = abortController;
    const accept = 1;
    const question: PageBox = {
      kind: 'question',
      message: text('remoteDrawing.confirmControlRequest', { name }),
      buttons: [text('remoteDrawing.reject'), text('remoteDrawing.accept')],
      defaultButton: 0,
      cancelButton: 0,
    };
    try {
      const pressed = await this.ipcMainService.showBox(text('remoteDrawing.request'), question, abortController);
      if (pressed === accept) answer(true);
    } finally {
      if (this.remoteDrawingAbortController === abortController) this.lastRequestTime = 0;
    }
  }

  private closeRequest() {
    this.logger.debug('closeRequest()', { case: 'IpcMainServiceRemoteDrawing.closeRequest' });
    this.remoteDrawingAbortController?.abort('canceled');
  }
}

/** What these requests must carry. Everything else passes on to the drawing as it is. */
const aRequest = aRecord<DrawingRequest>({
  name: aText,
  drawerId: aText,
  hostId: aText,
  demoId: aText,
  isForFile: optional(aBoolean),
});
const aPointer = aRecordWith<DrawerPointer>({ x: aNumber, y: aNumber });
const aStroke = aRecordWith<DrawnStroke>({
  paths: listOf(aRecord({ x: aNumber, y: aNumber })),
  strokeWidth: aNumber,
});
const somePaths = aRecordWith<DrawnPaths>({ drawerId: aText, paths: listOf(aStroke) });
const aPrimitive = aRecordWith<DrawnPrimitive>({
  primitive: aRecordWith<DrawnPrimitive['primitive']>({
    data: aRecordWith<DrawnPrimitive['primitive']['data']>({ x: aNumber, y: aNumber, width: aNumber, height: aNumber }),
  }),
});
const anErasure = aRecordWith<DrawingErasure>({ drawerId: aText });
