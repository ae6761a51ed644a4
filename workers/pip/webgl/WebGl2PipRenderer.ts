/*
 * Draws frames with WebGL2: first the pictures, then the names on top of them. init has to finish
 * before the first frame, as it creates the context and both helpers and loads the font. A frame
 * is then placed by placeSlots and handed to the picture helper and the text helper. Colours are
 * parsed beforehand and kept between frames, and setThemeColors replaces them.
 */
import { makeNoCamTextRenderOptions, makeSlotTextRenderOptions } from '../labels.ts';
import type { PipFrameData, PipThemeColors, PipTransform } from '../pipFrame.ts';
import { type PipCanvas, PipRendererBase, type PipRendererParams } from '../PipRendererBase.ts';
import { placeInMiddle, placeSlots, wholeBand } from '../placeSlots.ts';
import { createWebGl2Context, parseHexColor } from './glContext.ts';
import { WebGlSlotRenderer } from './WebGlSlotRenderer.ts';
import { type Label, WebGlTextRenderer } from './WebGlTextRenderer.ts';

/** Lets the graphics card draw. */
export class WebGl2PipRenderer extends PipRendererBase {
  /**
   * Context and helpers are set and dropped together, so one null check covers all three.
   */
  private drawing: { gl: WebGL2RenderingContext; pictures: WebGlSlotRenderer; texts: WebGlTextRenderer } | null = null;
  private colors: ReturnType<typeof this.pickColors>;

  constructor(params: PipRendererParams, canvas: PipCanvas = document.createElement('canvas')) {
    super(params, canvas);
    // Has to follow super, because pickColors reads the colour keys from `this.params`.
    this.colors = this.pickColors(params.themeColors);
  }

  override async init() {
    const gl = createWebGl2Context(this.canvas);
    this.setSize();
    const { logger } = this.params;
    try {
      this.drawing = { gl, pictures: new WebGlSlotRenderer(gl), texts: new WebGlTextRenderer(gl) };
    } catch (error) {
      logger.error('PIP: WebGL program initialization failed', { error });
      throw error;
    }
    // Both are waited for together. Text measured before the font is there would get the widths of
    // a substitute.
    await Promise.all([super.init(), this.drawing.texts.loadFont(logger)]);
  }

  setThemeColors(colors: PipThemeColors) {
    // Nothing is redrawn here; the next frame uses the new colours.
    this.colors = this.pickColors(colors);
  }

  override destroy() {
    super.destroy();
    this.drawing?.pictures.destroy();
    this.drawing?.texts.destroy();
    this.drawing = null;
  }

  protected doRenderFrame(frameData: PipFrameData) {
    if (!this.drawing) throw new Error('PiPRenderer: Pip canvas is not initialized');
    const { gl, pictures, texts } = this.drawing;
    const { colors, speakerImage } = this;
    const placed = placeSlots(frameData);
    this.setSize(frameData.outputHeight);
    // WebGL doesn't adapt the viewport when the canvas changes size, and the height can differ
    // from frame to frame.
    gl.viewport(0, 0, this.canvas.width, this.canvas.height);
    gl.clearColor(...colors.background);
    gl.clear(gl.COLOR_BUFFER_BIT);

    pictures.beginRender();
    for (const { slot, place, picture } of placed) {
      // Without a picture the speaker icon stands in the middle of the tile, at its own size and
      // unturned. All such tiles share the key 'speaker', as they show the same bitmap. If the
      // icon couldn't be loaded either, just the name is drawn.
      if (picture) pictures.render(slot.slotId, picture, place, slot.transformParams);
      else if (speakerImage) pictures.render('speaker', speakerImage, placeInMiddle(speakerImage, place), untouched);
    }
    const labels: Label[] = placed.map(({ slot, place }) => ({ text: slot.peer.name, place, options: colors.name }));
    // With nobody to show, the one label is the text for a missing camera, centred in the band.
    if (placed.length === 0) labels.push({ text: this.noCamText, place: wholeBand, options: colors.noCam });
    texts.render(labels);
    // Asked once for the whole frame, so the message doesn't tell which call failed. It is logged
    // and not thrown, and drawing goes on with the next frame.
    const error = gl.getError();
    if (error !== gl.NO_ERROR) console.error('PIP: WebGL Error:', error);
  }

  protected override cleanupCaches(ttl: number) {
    super.cleanupCaches(ttl);
    this.drawing?.pictures.cleanupCaches(ttl);
    this.drawing?.texts.cleanupCaches(ttl);
  }

  private pickColors(themeColors: PipThemeColors) {
    const { slot, noCam } = this.params.colorKeys;
    // The `!` only quiets the compiler: the theme has to contain each name listed in colorKeys.
    const pick = (key: string) => parseHexColor(themeColors[key]!);
    return {
      background: pick(slot.background),
      name: makeSlotTextRenderOptions(pick(slot.text), pick(slot.frameBackground)),
      noCam: makeNoCamTextRenderOptions(pick(noCam.text)),
    };
  }
}

const untouched: PipTransform = { videoIncline: 0, videoFlipH: false, videoFlipV: false };
