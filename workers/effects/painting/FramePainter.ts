import type { Rectangle } from '../../pip/pipFrame.ts';
import { cropToCover } from '../../pip/placeSlots.ts';
import { createWebGl2Context, ShaderProgram } from '../../pip/webgl/glContext.ts';
import type { ColorTable } from '../colorTable.ts';
import type { Light } from '../light.ts';
import { OUTLINE } from '../outline.ts';
import { VIEW } from '../PersonFinder.ts';
import type { Skin } from '../skin.ts';
import { blurShader, type Feature, finishShader, roomShader, shrinkShader } from './shaders.ts';
import { Texture } from './Texture.ts';

/** How one picture is to look. What is absent is off. */
export interface Look {
  /** The part of the camera's picture that fills the frame. */
  view: Rectangle;
  /** Tells people from the room: see `outlinePeople`. Without it there is nobody. */
  outline?: Float32Array;
  /** The deviation, in parts of the picture's width. */
  blur?: number;
  /** Whether the background lies over the room. */
  isCovered?: boolean;
  sharpness?: number;
  skin?: Skin & { smoothness: number };
  light?: Light;
  filterPower?: number;
  hasTitle?: boolean;
}

/**
 * Paints a camera's pictures anew, on the graphics card. Where there is none, the browser emulates one, to which
 * whole pictures travel faster as bytes.
 */
export class FramePainter {
  private readonly canvas = new OffscreenCanvas(1, 1);
  private readonly gl = createWebGl2Context(this.canvas);
  private readonly isEmulated = isEmulated(this.gl);
  private readonly camera = new Texture(this.gl);
  private readonly small = new Texture(this.gl);
  private readonly outline = new Texture(this.gl);
  private readonly room = new Texture(this.gl);
  private readonly halfBlurred = new Texture(this.gl);
  private readonly background = new Texture(this.gl);
  private readonly title = new Texture(this.gl);
  private readonly colorTable = this.gl.createTexture();
  private readonly smallBytes = new Uint8Array(VIEW.width * VIEW.height * 4);
  private readonly shrinking = new ShaderProgram(this.gl, shrinkShader, ['u_camera', 'u_point']);
  private readonly emptying = new ShaderProgram(this.gl, roomShader, ['u_camera', 'u_outline', 'u_point', 'u_samples']);
  private readonly blurring = new ShaderProgram(this.gl, blurShader, ['u_room', 'u_reach']);
  private bytes = new Uint8Array(0);
  private finishing?: { features: string; program: ShaderProgram<(typeof finishNames)[number]> };

  /** The graphics card was taken away, as when the computer sleeps: a new painter is needed. */
  get isLost() {
    return this.gl.isContextLost();
  }

  /** All that follows is about this picture. */
  async take(frame: VideoFrame) {
    await this.fill(this.camera, frame);
  }

  /** The picture in the size in which people are looked for: red, green, blue and opacity of every point. */
  view(): Uint8Array {
    const { gl, shrinking, smallBytes } = this;
    this.small.paintOn(VIEW);
    shrinking.use();
    this.camera.use(0);
    gl.uniform2f(shrinking.uniforms.u_point, 1 / VIEW.width, 1 / VIEW.height);
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
    gl.readPixels(0, 0, VIEW.width, VIEW.height, gl.RGBA, gl.UNSIGNED_BYTE, smallBytes);
    return smallBytes;
  }

  async setBackground(background: ImageBitmap | VideoFrame | number) {
    if (typeof background === 'number') {
      const color = [background >> 16, (background >> 8) & 255, background & 255, 255];
      this.background.fillWithBytes(new Uint8Array(color), { width: 1, height: 1 });
    } else if ('timestamp' in background) {
      await this.fill(this.background, background);
    } else {
      this.background.fill(background, background);
    }
  }

  setTitle(title: OffscreenCanvas) {
    this.title.fill(title, title);
  }

  setColorTable({ size, colors }: ColorTable) {
    const { gl } = this;
    gl.activeTexture(gl.TEXTURE0 + units.u_colorTable);
    gl.bindTexture(gl.TEXTURE_3D, this.colorTable);
    for (const side of [gl.TEXTURE_WRAP_S, gl.TEXTURE_WRAP_T, gl.TEXTURE_WRAP_R]) {
      gl.texParameteri(gl.TEXTURE_3D, side, gl.CLAMP_TO_EDGE);
    }
    gl.texParameteri(gl.TEXTURE_3D, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
    gl.texImage3D(gl.TEXTURE_3D, 0, gl.RGBA16F, size, size, size, 0, gl.RGBA, gl.FLOAT, colors);
    gl.activeTexture(gl.TEXTURE0);
  }

  paint(look: Look, { timestamp }: VideoFrame): VideoFrame {
    const { gl, canvas, camera } = this;
    const { width, height } = camera;
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
    if (look.outline) this.outline.fillWithNumbers(look.outline, OUTLINE);
    if (look.blur && !look.isCovered) this.blurRoom(look.blur, Boolean(look.outline));

    gl.bindFramebuffer(gl.FRAMEBUFFER, null);
    gl.viewport(0, 0, width, height);
    this.finish(look);
    if (!this.isEmulated) return new VideoFrame(canvas, { timestamp });
    const bytes = this.reserveBytes(width * height * 4);
    gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, bytes);
    return new VideoFrame(bytes, { format: 'RGBX', codedWidth: width, codedHeight: height, timestamp });
  }

  /** Gives back the graphics memory at once. */
  destroy() {
    this.gl.getExtension('WEBGL_lose_context')?.loseContext();
  }

  private async fill(texture: Texture, frame: VideoFrame) {
    const size = { width: frame.displayWidth, height: frame.displayHeight };
    const { width, height } = frame.visibleRect!;
    const format = { format: 'RGBA' } as const;
    // Older browsers know no such format and answer with another length.
    if (!this.isEmulated || frame.allocationSize(format) !== width * height * 4) return texture.fill(frame, size);
    const bytes = this.reserveBytes(width * height * 4);
    await frame.copyTo(bytes, format);
    texture.fillWithBytes(bytes, { width, height });
  }

  /** The same memory for every picture: the system takes its time to give some megabytes. */
  private reserveBytes(length: number) {
    if (this.bytes.length < length) this.bytes = new Uint8Array(length);
    return this.bytes.subarray(0, length);
  }

  /** A quarter of the size is enough for what is blurred, and strong blur needs less. */
  private blurRoom(blur: number, hasPeople: boolean) {
    const { gl, camera, emptying, blurring } = this;
    // The steps of the blur are a third of its deviation. A longer one than a point would leave stripes.
    const pointWidth = Math.max((blur * camera.width) / 3, 4);
    // Each sample is the mean of two points a side.
    const samples = Math.ceil(pointWidth / 2);
    const size = { width: Math.ceil(camera.width / 2 / samples), height: Math.ceil(camera.height / 2 / samples) };
    if (!hasPeople) this.outline.fillWithNumbers(new Float32Array(4), { width: 1, height: 1 });
    this.room.paintOn(size);
    emptying.use();
    camera.use(0);
    this.outline.use(1);
    gl.uniform1i(emptying.uniforms.u_outline, 1);
    gl.uniform2f(emptying.uniforms.u_point, 1 / size.width, 1 / size.height);
    gl.uniform1i(emptying.uniforms.u_samples, samples);
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);

    blurring.use();
    const aspect = size.width / size.height;
    for (const [from, to, x, y] of [
      [this.room, this.halfBlurred, blur, 0],
      [this.halfBlurred, this.room, 0, blur * aspect],
    ] as const) {
      to.paintOn(size);
      from.use(0);
      gl.uniform2f(blurring.uniforms.u_reach, x, y);
      gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
    }
  }

  private finish(look: Look) {
    const { gl, camera, background } = this;
    const program = this.prepareFinish(look);
    const { uniforms } = program;
    program.use();
    camera.use(units.u_camera);
    this.outline.use(units.u_outline);
    this.room.use(units.u_room);
    background.use(units.u_background);
    this.title.use(units.u_title);
    for (const name of unitNames) gl.uniform1i(uniforms[name], units[name]);
    gl.uniform2f(uniforms.u_pixel, 1 / camera.width, 1 / camera.height);
    gl.uniform4f(uniforms.u_view, ...listSides(look.view));
    const { x, y, width, height } = cropToCover(background, camera);
    gl.uniform4f(
      uniforms.u_backgroundView,
      x / background.width,
      y / background.height,
      width / background.width,
      height / background.height,
    );
    if (look.sharpness) gl.uniform1f(uniforms.u_sharpness, look.sharpness);
    if (look.skin) {
      gl.uniform1f(uniforms.u_smoothness, look.skin.smoothness);
      gl.uniform3f(uniforms.u_skin, look.skin.red, look.skin.green, look.skin.blue);
    }
    if (look.light) {
      gl.uniform3f(uniforms.u_balance, look.light.red, look.light.green, look.light.blue);
      gl.uniform1f(uniforms.u_lift, look.light.lift);
    }
    if (look.filterPower) gl.uniform1f(uniforms.u_filterPower, look.filterPower);
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
  }

  /** Compiled anew only when an effect is switched, not when its strength changes. */
  private prepareFinish(look: Look) {
    const features = listFeatures(look);
    const key = features.join();
    if (this.finishing?.features !== key) {
      this.finishing?.program.destroy();
      const program = new ShaderProgram(this.gl, finishShader(features, !this.isEmulated), finishNames);
      this.finishing = { features: key, program };
    }
    return this.finishing.program;
  }
}

/** Where the last pass finds its pictures. */
const units = { u_camera: 0, u_outline: 1, u_room: 2, u_background: 3, u_title: 4, u_colorTable: 5 } as const;
const unitNames = Object.keys(units) as (keyof typeof units)[];
const finishNames = [
  ...unitNames,
  'u_pixel',
  'u_view',
  'u_backgroundView',
  'u_sharpness',
  'u_smoothness',
  'u_skin',
  'u_balance',
  'u_lift',
  'u_filterPower',
] as const;

function listFeatures({ outline, isCovered, blur, skin, sharpness, light, filterPower, hasTitle }: Look): Feature[] {
  const isOn: Record<Feature, unknown> = {
    PEOPLE: outline,
    BLURRED: blur && !isCovered,
    COVERED: isCovered,
    SMOOTH_SKIN: skin,
    SHARPENED: sharpness,
    OTHER_LIGHT: light,
    COLOR_TABLE: filterPower,
    TITLE: hasTitle,
  };
  return (Object.keys(isOn) as Feature[]).filter((feature) => isOn[feature]);
}

const listSides = ({ x, y, width, height }: Rectangle) => [x, y, width, height] as const;

/** The processor does the work of a graphics card. */
function isEmulated(gl: WebGL2RenderingContext) {
  const info = gl.getExtension('WEBGL_debug_renderer_info');
  const name = String(gl.getParameter(info ? info.UNMASKED_RENDERER_WEBGL : gl.RENDERER));
  return /SwiftShader|llvmpipe|Basic Render/i.test(name);
}
