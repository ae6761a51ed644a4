/*
 * Draws video and still pictures into rectangles of the canvas, cropped to cover them, mirrored
 * and turned. For each picture, render refreshes the texture cached under its key, works out the
 * crop from the size of that texture and draws four vertices. beginRender has to come first,
 * because render relies on its program and blending.
 */
import type { PipPicture, PipTransform, Rectangle } from '../pipFrame.ts';
import { cropToCover } from '../placeSlots.ts';
import { TtlCache } from '../TtlCache.ts';
import { ShaderProgram } from './glContext.ts';
import { type TextureEntry, uploadTexture } from './textures.ts';

/** Draws pictures. Each fills its place with its middle. */
export class WebGlSlotRenderer {
  private readonly program;
  private readonly texturesCache: TtlCache<string, TextureEntry>;

  constructor(private readonly gl: WebGL2RenderingContext) {
    this.program = new ShaderProgram(gl, sources, ['u_place', 'u_crop', 'u_mirror', 'u_angle']);
    this.texturesCache = new TtlCache(({ texture }) => gl.deleteTexture(texture));
  }

  beginRender() {
    const { gl } = this;
    this.program.use();
    gl.enable(gl.BLEND);
    // Pictures come with their colours multiplied by their opacity.
    gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA);
  }

  /** The key tells whose picture it is: the next one takes the place of the last. */
  render(key: string, source: PipPicture, place: Rectangle, transform: PipTransform) {
    const { gl, texturesCache } = this;
    const entry = uploadTexture(gl, source, texturesCache.get(key));
    // There is no earlier texture to fall back on, and the picture isn't ready or was refused: its
    // place is left undrawn.
    if (!entry) return;
    texturesCache.set(key, entry);

    const { u_place, u_crop, u_mirror, u_angle } = this.program.uniforms;
    const crop = cropToCover(entry, place);
    // uploadTexture returns without binding anything when the video time hasn't changed, so the
    // texture is bound here in each case.
    gl.bindTexture(gl.TEXTURE_2D, entry.texture);
    gl.uniform4f(u_place, place.x, place.y, place.width, place.height);
    // The crop is in pixels of the picture, the shader wants fractions: an x of 240 in a width of
    // 1920 becomes 0.125.
    gl.uniform4f(
      u_crop,
      crop.x / entry.width,
      crop.y / entry.height,
      crop.width / entry.width,
      crop.height / entry.height,
    );
    gl.uniform2f(u_mirror, transform.videoFlipH ? -1 : 1, transform.videoFlipV ? -1 : 1);
    gl.uniform1f(u_angle, (transform.videoIncline * Math.PI) / 180);
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
  }

  cleanupCaches(ttl: number) {
    this.texturesCache.cleanup(ttl);
  }

  destroy() {
    this.texturesCache.clear();
    this.program.destroy();
  }
}

/**
 * Places stay upright; the texture coordinates are turned back instead, in pixels, so that a place
 * that isn't square doesn't skew the picture. With a quarter turn and no crop, the bottom right
 * corner of a 200 by 100 place reads from (0.75, -0.5), outside the picture, and is discarded.
 * Mirroring applies to the turned picture, so a single flip also reverses the turn that is seen.
 */
const sources = {
  // The four corners come from their numbers: there is nothing to store.
  vertex: `
uniform vec4 u_place;
uniform vec4 u_crop;
uniform vec2 u_mirror;
uniform float u_angle;
out vec2 v_texture;
void main() {
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  vec2 fromMiddle = (corner - 0.5) * u_place.zw * u_mirror;
  float c = cos(u_angle);
  float s = sin(u_angle);
  vec2 unturned = vec2(c * fromMiddle.x + s * fromMiddle.y, c * fromMiddle.y - s * fromMiddle.x);
  v_texture = u_crop.xy + (unturned / u_place.zw + 0.5) * u_crop.zw;
  gl_Position = toScreen(u_place.xy + corner * u_place.zw);
}`,
  fragment: `
uniform sampler2D u_texture;
in vec2 v_texture;
void main() {
  if (any(notEqual(clamp(v_texture, 0.0, 1.0), v_texture))) discard;
  o_color = texture(u_texture, v_texture);
}`,
};
