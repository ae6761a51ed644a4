/*
 * Paints each frame of the call on a 2D canvas: first the background, then for each placed tile
 * its picture or the speaker icon with the name over it, or one text when there is no tile. The
 * theme's colours are looked up at the start and again when the theme changes, so a frame only
 * reads them. The base class closes the pictures once a frame is drawn, so nothing here may keep
 * one. In a worker the font is loaded during init, before the first labels need it.
 */
import latinFont from '@fontsource/golos-text/files/golos-text-latin-500-normal.woff2?url';
import cyrillicFont from '@fontsource/golos-text/files/golos-text-cyrillic-500-normal.woff2?url';
import { type CanvasContext, drawFittedText, type LabelLayout } from './drawFittedText.ts';
import { makeNoCamTextRenderOptions, makeSlotTextRenderOptions } from './labels.ts';
import {
  getSourceSize,
  type PipFrameData,
  type PipPicture,
  type PipThemeColors,
  type PipTransform,
  type Rectangle,
} from './pipFrame.ts';
import { type PipCanvas, PipRendererBase, type PipRendererParams } from './PipRendererBase.ts';
import { cropToCover, placeInMiddle, placeSlots, wholeBand } from './placeSlots.ts';

/** Draws with the plain means that every browser has. */
export class CanvasPipRenderer extends PipRendererBase {
  private readonly context: CanvasContext;
  private readonly labels = new Map<string, LabelLayout>();
  private colors: ReturnType<typeof this.pickColors>;

  constructor(params: PipRendererParams, canvas: PipCanvas = document.createElement('canvas')) {
    // The base stores params and canvas first; pickColors and setSize read them.
    super(params, canvas);
    const context = canvas.getContext('2d', { alpha: false }) as CanvasContext | null;
    if (!context) throw new Error("Can't get canvas context");
    this.context = context;
    this.colors = this.pickColors(params.themeColors);
    this.setSize();
  }

  override async init() {
    // Icon and font load side by side. A font that fails is only logged, so it doesn't make init
    // fail.
    await Promise.all([super.init(), this.loadWorkerFont()]);
  }

  setThemeColors(colors: PipThemeColors) {
    this.colors = this.pickColors(colors);
  }

  protected doRenderFrame(frameData: PipFrameData) {
    const placed = placeSlots(frameData);
    const { context, colors, labels } = this;
    // The size comes before any drawing: a change of it empties the canvas and resets its state,
    // the fill colour included.
    this.setSize(frameData.outputHeight);
    context.fillStyle = colors.background;
    context.fillRect(0, 0, this.canvas.width, this.canvas.height);

    for (const { slot, place, picture } of placed) {
      if (picture) drawPicture(context, picture, place, slot.transformParams);
      else this.drawSpeakerImage(place);
      drawFittedText(context, labels, slot.peer.name, place, makeSlotTextRenderOptions(colors.text, colors.plate));
    }
    if (placed.length === 0) {
      drawFittedText(context, labels, this.noCamText, wholeBand, makeNoCamTextRenderOptions(colors.noCamText));
    }
  }

  private drawSpeakerImage(place: Rectangle) {
    // Until an icon has arrived the tile shows just background and name.
    if (!this.speakerImage) return;
    const { x, y } = placeInMiddle(this.speakerImage, place);
    this.context.drawImage(this.speakerImage, x, y);
  }

  private pickColors(themeColors: PipThemeColors) {
    const { slot, noCam } = this.params.colorKeys;
    return {
      text: themeColors[slot.text]!,
      background: themeColors[slot.background]!,
      plate: themeColors[slot.frameBackground]!,
      noCamText: themeColors[noCam.text]!,
    };
  }

  /** A worker knows none of the page's fonts. */
  private async loadWorkerFont() {
    const { fonts } = globalThis as { fonts?: FontFaceSet };
    // On a page, or where fonts can't be added by script, nothing is loaded.
    if (typeof document !== 'undefined' || !fonts || typeof FontFace === 'undefined') return;
    try {
      const faces = fontFiles.map(({ url, unicodeRange }) => {
        const address = new URL(url, globalThis.location.href).href;
        return new FontFace('PTRootUIWebMedium', `url(${address})`, { weight: '100 900', unicodeRange });
      });
      // Faces are added only after all have loaded, so one failure leaves none of them in use.
      for (const face of await Promise.all(faces.map((face) => face.load()))) fonts.add(face);
    } catch (error) {
      this.params.logger.error('PiP: Worker font load failed', { error });
    }
  }
}

/** Fills the place with the middle of the picture, turned and mirrored as the person wants it. */
function drawPicture(context: CanvasContext, picture: PipPicture, place: Rectangle, transform: PipTransform) {
  const size = getSourceSize(picture);
  // A picture that has no size yet is left out; its label is still drawn.
  if (!size.width || !size.height) return;
  const crop = cropToCover(size, place);
  const { width, height } = place;
  context.save();
  // The origin moves to the middle of the place, so that turning and mirroring happen around it.
  // For a place of 320 by 480 at x 320, y 0 the origin is 480, 240 and the picture starts at -160,
  // -240. The picture is turned first and mirrored after that, since canvas transforms apply to it
  // in reverse order of the calls.
  context.translate(place.x + width / 2, place.y + height / 2);
  context.scale(transform.videoFlipH ? -1 : 1, transform.videoFlipV ? -1 : 1);
  context.rotate((transform.videoIncline * Math.PI) / 180);
  context.drawImage(picture, crop.x, crop.y, crop.width, crop.height, -width / 2, -height / 2, width, height);
  context.restore();
}

const fontFiles = [
  { url: latinFont, unicodeRange: 'U+0000-00FF, U+2000-206F' },
  { url: cyrillicFont, unicodeRange: 'U+0301, U+0400-045F, U+0490-0491, U+04B0-04B1, U+2116' },
];
