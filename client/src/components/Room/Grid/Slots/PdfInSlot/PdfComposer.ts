import { compareShallow } from 'mobx';
import type { PdfSharing } from '#modules/Sharing/PdfSharing.ts';
import { measureShownCanvas } from '#modules/Sketch/canvas/measureShownCanvas.ts';
import type { SketchController } from '#modules/Sketch/canvas/SketchController.ts';
import { keepThinLines } from './keepThinLines.ts';

const INTERVAL_MS = 100;

interface ShownPage {
  index: number;
  picture: HTMLCanvasElement;
  /** In degrees. */
  rotate: number;
}

/** Sends the open page to the others with all that is drawn on it, and keeps the drawing where it belongs on the page. */
export class PdfComposer {
  private page: ShownPage | null = null;
  /** All that the last picture was made of. */
  private sent: readonly unknown[] = [];

  constructor(
    private readonly pdfSharing: PdfSharing,
    private readonly controller: SketchController,
    /** Holds the picture of the page. */
    private readonly holder: Element,
  ) {}

  /** Until the returned function is called. After that the others go on seeing the last picture. */
  start() {
    const timer = setInterval(() => this.captureFrame(), INTERVAL_MS);
    return () => clearInterval(timer);
  }

  /** A page has been drawn and is in its place. Its own drawing comes with it, and turns as it does. */
  showPage(next: ShownPage) {
    const { state } = this.controller;
    const lastRotate = state.openPage(next.index, next.rotate);
    const { referenceRect } = state;
    const quarterTurns = ((next.rotate - lastRotate + 360) % 360) / 90;
    this.page = next;
    this.syncGeometry();
    if (referenceRect) {
      let size = { width: referenceRect.imageWidth, height: referenceRect.imageHeight };
      for (let turn = 0; turn < quarterTurns; turn += 1) {
        state.applyRotation(size);
        size = { width: size.height, height: size.width };
      }
    }
    this.captureFrame();
  }

  /** Only when something has changed; between changes the last picture is repeated. */
  private captureFrame() {
    const { page, controller } = this;
    const place = page && this.syncGeometry();
    if (!place) return;
    keepThinLines(page.picture, place.scale * devicePixelRatio * (visualViewport?.scale || 1));

    const sketch = controller.sketchRef.current;
    const now = [
      page.picture,
      controller.state.activeEntries,
      sketch?.getCanvasVersion(),
      JSON.stringify(sketch?.getLabels()),
    ];
    if (compareShallow(now, this.sent)) return;
    const { padLeft: left, padRight: right, padTop: top, padBottom: bottom } = place;
    if (!controller.captureCanvas(page.picture, { left, right, top, bottom })) return;

    this.sent = now;
    this.pdfSharing.updateCanvas(controller.canvas);
    // Who comes later sees it too.
    this.pdfSharing.startLastFrameSender();
  }

  private syncGeometry() {
    const place = measureShownCanvas(this.holder);
    if (place && this.controller.state.syncGeometry(place)) this.controller.sketchRef.current?.reload();
    return place;
  }
}
