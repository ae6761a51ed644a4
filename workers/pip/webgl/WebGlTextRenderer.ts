/*
 * Draws text labels, with optional plates behind them, from a distance field atlas. loadFont puts
 * the atlas into a texture and has to finish before render. For each label, render fits the text
 * to its place, then draws the plates and after them the letters. Two caches save work between
 * frames: layouts depend on the text, place and options, while vertex buffers depend on the fitted
 * text alone and are scaled by uniforms.
 */
import {
  applyEllipsis,
  getRoom,
  makeLayoutKey,
  type PipTextRenderOptions,
  placeLabel,
  PLATE_RADIUS,
} from '../labels.ts';
import type { PipLogger, Rectangle, Size } from '../pipFrame.ts';
import { TtlCache } from '../TtlCache.ts';
import { ATLAS_FONT_PX, ATLAS_IMAGE_PX, layOutLetters, measureText } from './fontAtlas.ts';
import { type RgbaColor, ShaderProgram } from './glContext.ts';
import atlasUrl from './golosTextBold.png?no-inline';
import { uploadTexture } from './textures.ts';
import { WebGlRectRenderer } from './WebGlRectRenderer.ts';

/** Writes labels from one small picture of all letters, which holds distances to their edges: sharp at every size. */
export class WebGlTextRenderer {
  private readonly program;
  private readonly webGlRectRenderer: WebGlRectRenderer;
  private fontTexture: WebGLTexture | null = null;
  private readonly layouts = new TtlCache<string, TextLayout>();
  private readonly geometries: TtlCache<string, TextGeometry>;

  constructor(private readonly gl: WebGL2RenderingContext) {
    this.program = new ShaderProgram(gl, sources, ['u_offset', 'u_scale', 'u_color']);
    this.webGlRectRenderer = new WebGlRectRenderer(gl);
    this.geometries = new TtlCache(({ vertexArray, buffer }) => {
      gl.deleteVertexArray(vertexArray);
      gl.deleteBuffer(buffer);
    });
  }

  /** Before the first label. */
  async loadFont(logger: PipLogger) {
    try {
      const image = await loadAtlas();
      // With no earlier entry to return, a refused upload gives undefined, and reading its texture
      // throws into the catch below.
      this.fontTexture = uploadTexture(this.gl, image)!.texture;
      // The pixels are in the texture by now, so the bitmap's memory can go at once.
      image.close();
    } catch (error) {
      logger.error('PIP: Font texture load failed', { error });
      throw error;
    }
  }

  render(labels: readonly Label[]) {
    const { gl } = this;
    // Labels without text or ink drop out here, so the loops below deal only with those that have
    // a place.
    const placed = labels.flatMap(({ text, place, options }) => {
      const trimmed = text.trim();
      if (!trimmed) return [];
      const layout = this.getLayout(trimmed, place, options);
      // There is none of its letters in the atlas: an empty plate would look like a blot.
      if (!layout.width) return [];
      return { layout, options, ...placeLabel(layout, place, options) };
    });

    gl.enable(gl.BLEND);
    // Both shaders used here give colours that aren't multiplied by their alpha, unlike the
    // pictures of WebGlSlotRenderer, so the blending is set anew.
    gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
    this.webGlRectRenderer.beginRender();
    // All plates go before all letters: the program changes just once, and no plate can cover the
    // text of another label.
    for (const { plate, options } of placed) {
      if (options.frameBackground) this.webGlRectRenderer.render(plate, PLATE_RADIUS, options.frameBackground);
    }
    this.program.use();
    gl.bindTexture(gl.TEXTURE_2D, this.fontTexture);
    for (const { layout, x, y, options } of placed) this.drawText(layout, x, y, options.textColor);
    // Otherwise later changes to vertex attributes would be recorded in the array of the last
    // label.
    gl.bindVertexArray(null);
  }

  cleanupCaches(ttl: number) {
    this.layouts.cleanup(ttl);
    this.geometries.cleanup(ttl);
  }

  destroy() {
    this.geometries.clear();
    // Before loadFont has succeeded this is null, which WebGL ignores. The layouts hold only
    // strings and numbers, so they have nothing to free on the graphics card.
    this.gl.deleteTexture(this.fontTexture);
    this.program.destroy();
    this.webGlRectRenderer.destroy();
  }

  private drawText({ text, scale }: TextLayout, x: number, y: number, color: RgbaColor) {
    const { gl } = this;
    // The key is the fitted text, without size or colour: the same name in a large and a small
    // place shares one buffer.
    const geometry = this.geometries.get(text) ?? createGeometry(gl, text);
    this.geometries.set(text, geometry);
    const { u_offset, u_scale, u_color } = this.program.uniforms;
    gl.bindVertexArray(geometry.vertexArray);
    gl.uniform2f(u_offset, x, y);
    gl.uniform1f(u_scale, scale);
    gl.uniform4f(u_color, ...color);
    gl.drawArrays(gl.TRIANGLES, 0, geometry.vertexCount);
  }

  private getLayout(text: string, place: Size, options: PipTextRenderOptions<RgbaColor>): TextLayout {
    const key = makeLayoutKey(text, place, options);
    const layout = this.layouts.get(key) ?? fitText(text, place, options);
    this.layouts.set(key, layout);
    return layout;
  }
}

async function loadAtlas() {
  const response = await fetch(atlasUrl);
  // fetch doesn't reject on a status such as 404, so it is checked before the body is taken for an
  // image.
  if (!response.ok) throw new Error(`The letters can't be loaded: ${response.status}`);
  // They are numbers, not colours.
  return createImageBitmap(await response.blob(), { premultiplyAlpha: 'none', colorSpaceConversion: 'none' });
}

export interface Label {
  text: string;
  place: Rectangle;
  options: PipTextRenderOptions<RgbaColor>;
}

/** As much of a text as fits, and its size on the screen. */
interface TextLayout extends Size {
  text: string;
  scale: number;
}

/** The letters of a text in the measures of the atlas, so that they serve all sizes. */
interface TextGeometry {
  vertexArray: WebGLVertexArrayObject;
  buffer: WebGLBuffer;
  vertexCount: number;
}

/**
 * Picks the largest whole font size at which the text fits both ways, then holds it between the
 * two limits. With limits of 12 and 20, a largest size of 9 gives 12, 15 stays, and 31 gives 20.
 * At the lower limit the text may still be too wide, so it is shortened at the chosen scale and
 * measured again. Text without ink ends with a width of 0, by which render drops it.
 */
function fitText(text: string, place: Size, options: PipTextRenderOptions<RgbaColor>): TextLayout {
  const room = getRoom(place, options);
  const whole = measureText(layOutLetters(text));
  const largest = Math.floor(ATLAS_FONT_PX * Math.min(room.width / whole.width, room.height / whole.height));
  const scale = Math.max(options.minFontPx, Math.min(largest, options.maxFontPx)) / ATLAS_FONT_PX;
  const fitted = applyEllipsis(text, room.width, (part) => measureText(layOutLetters(part)).width * scale);
  const { width, height } = measureText(layOutLetters(fitted));
  return { text: fitted, scale, width: width * scale, height: height * scale };
}

/**
 * Makes six vertices of four numbers per letter: position, then place in the atlas as a fraction.
 * Four letters give 96 numbers and 24 vertices. Subtracting the corner of the ink box lets the
 * label's x and y mean where the ink starts, not the pen. A glyph of no width makes triangles
 * without area, which draw nothing.
 */
function createGeometry(gl: WebGL2RenderingContext, text: string): TextGeometry {
  const letters = layOutLetters(text);
  const ink = measureText(letters);
  const points = letters.flatMap(({ glyph, x, y }) =>
    corners.flatMap(([right, down]) => [
      x - ink.x + right * glyph.width,
      y - ink.y + down * glyph.height,
      (glyph.x + right * glyph.width) / ATLAS_IMAGE_PX,
      (glyph.y + down * glyph.height) / ATLAS_IMAGE_PX,
    ]),
  );
  const vertexArray = gl.createVertexArray();
  const buffer = gl.createBuffer();
  gl.bindVertexArray(vertexArray);
  gl.bindBuffer(gl.ARRAY_BUFFER, buffer);
  gl.bufferData(gl.ARRAY_BUFFER, new Float32Array(points), gl.STATIC_DRAW);
  gl.enableVertexAttribArray(0);
  // This ties the buffer bound at the moment to attribute 0 of the bound vertex array, so both
  // have to be bound before it. Four floats without gaps match a_point.
  gl.vertexAttribPointer(0, 4, gl.FLOAT, false, 0, 0);
  return { vertexArray, buffer, vertexCount: points.length / 4 };
}

/** Of the two triangles that make a rectangle. */
const corners = [
  [0, 0],
  [1, 0],
  [0, 1],
  [0, 1],
  [1, 0],
  [1, 1],
] as const;

/**
 * For distances 0.2, 0.9 and 0.6 the median is 0.6, inside the letter. Adding 0.02 moves the
 * outline from 0.5 to 0.48, which makes letters slightly bolder. fwidth tells how much the value
 * changes from one pixel to the next, so the soft edge stays about as narrow at every scale.
 */
const sources = {
  vertex: `
layout(location = 0) in vec4 a_point;
uniform vec2 u_offset;
uniform float u_scale;
out vec2 v_texture;
void main() {
  v_texture = a_point.zw;
  gl_Position = toScreen(u_offset + a_point.xy * u_scale);
}`,
  // The three colours hold three distances; their median has the sharp corners that a single one would round off.
  fragment: `
uniform sampler2D u_texture;
uniform vec4 u_color;
in vec2 v_texture;
void main() {
  vec3 t = texture(u_texture, v_texture).rgb;
  float inside = max(min(t.r, t.g), min(max(t.r, t.g), t.b)) + 0.02;
  float blur = fwidth(inside);
  o_color = vec4(u_color.rgb, u_color.a * smoothstep(0.5 - blur, 0.5 + blur, inside));
}`,
};
