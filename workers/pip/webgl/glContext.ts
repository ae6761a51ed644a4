/*
 * Holds what the renderers share: getting a WebGL2 context, reading colours, and building shader
 * programs. A ShaderProgram puts common heads before the given sources, compiles and links them,
 * and looks its uniforms up once. Its owner calls use before setting uniforms or drawing, and
 * destroy at the end. Failures to get a context or build a program are thrown as errors.
 */
import type { PipCanvas } from '../PipRendererBase.ts';

export type RgbaColor = readonly [red: number, green: number, blue: number, alpha: number];

/** Takes six or eight hexadecimal digits after a hash sign. */
export function parseHexColor(text: string): RgbaColor {
  if (!/^#([\da-f]{6}|[\da-f]{8})$/i.test(text)) throw new Error('Invalid hex color');
  // Six digits leave nothing at index 7, so alpha falls back to ff, which is 1. '#ff800040' gives
  // 1, about 0.5, 0 and about 0.25.
  const part = (index: number) => Number.parseInt(text.slice(index, index + 2) || 'ff', 16) / 255;
  return [part(1), part(3), part(5), part(7)];
}

export function createWebGl2Context(canvas: PipCanvas): WebGL2RenderingContext {
  if (typeof WebGL2RenderingContext === 'undefined') throw new Error('WebGL2 is not supported in this browser');
  // Without preserveDrawingBuffer the content may be gone once it has been shown, so each frame
  // has to be drawn in full.
  const options = { alpha: false, antialias: false, depth: false, preserveDrawingBuffer: false };
  const gl = canvas.getContext('webgl2', options) as WebGL2RenderingContext | null;
  if (!gl) throw new Error("Can't get WebGL2 canvas context");
  return gl;
}

/**
 * A program with its settings by name. Both of its sources may use `toScreen`, which turns pixels from the top left
 * corner into what the hardware counts with.
 */
export class ShaderProgram<Name extends string> {
  /**
   * A name that the linked program doesn't use has null here, and WebGL silently ignores values
   * set through it.
   */
  readonly uniforms: Readonly<Record<Name, WebGLUniformLocation | null>>;
  private readonly program: WebGLProgram;
  private readonly resolution: WebGLUniformLocation | null;

  constructor(
    private readonly gl: WebGL2RenderingContext,
    sources: { vertex: string; fragment: string },
    names: readonly Name[],
  ) {
    this.program = createProgram(gl, vertexHead + sources.vertex, fragmentHead + sources.fragment);
    const find = (name: string) => gl.getUniformLocation(this.program, name);
    this.uniforms = Object.fromEntries(names.map((name) => [name, find(name)])) as typeof this.uniforms;
    this.resolution = find('u_resolution');
  }

  use() {
    this.gl.useProgram(this.program);
    // The canvas may have been resized since the last frame, so its size is passed on at each use.
    // Uniforms go to the current program, hence the order.
    this.gl.uniform2f(this.resolution, this.gl.canvas.width, this.gl.canvas.height);
  }

  destroy() {
    this.gl.deleteProgram(this.program);
  }
}

/**
 * The version has to stand at the very start of a shader, so nothing may come before it, not even
 * a line break. On a 640 by 360 canvas, toScreen turns (0, 0) into (-1, 1) and (640, 360) into (1,
 * -1).
 */
const vertexHead = `#version 300 es
precision highp float;
uniform vec2 u_resolution;
vec4 toScreen(vec2 pixel) {
  return vec4((pixel / u_resolution * 2.0 - 1.0) * vec2(1.0, -1.0), 0.0, 1.0);
}
`;
/**
 * Fragment shaders have no default precision for floats. It has to equal that of the vertex head,
 * or a uniform declared in both, such as u_place, would keep the program from linking.
 */
const fragmentHead = `#version 300 es
precision highp float;
out vec4 o_color;
`;

function createProgram(gl: WebGL2RenderingContext, vertexSource: string, fragmentSource: string) {
  const program = gl.createProgram();
  if (!program) throw new Error('Unable to create program');
  try {
    for (const [type, source] of [
      [gl.VERTEX_SHADER, vertexSource],
      [gl.FRAGMENT_SHADER, fragmentSource],
    ] as const) {
      const shader = compileShader(gl, source, type);
      gl.attachShader(program, shader);
      // It lives on as long as the program does.
      gl.deleteShader(shader);
    }
    gl.linkProgram(program);
    if (!gl.getProgramParameter(program, gl.LINK_STATUS)) {
      throw new Error(`Program link failed: ${gl.getProgramInfoLog(program)}`);
    }
    return program;
  } catch (error) {
    gl.deleteProgram(program);
    throw error;
  }
}

function compileShader(gl: WebGL2RenderingContext, source: string, type: number) {
  const shader = gl.createShader(type);
  if (!shader) throw new Error('Unable to create shader');
  gl.shaderSource(shader, source);
  gl.compileShader(shader);
  if (gl.getShaderParameter(shader, gl.COMPILE_STATUS)) return shader;
  // The log has to be read before the shader is deleted.
  const log = gl.getShaderInfoLog(shader);
  gl.deleteShader(shader);
  throw new Error(`Shader compile failed: ${log}`);
}
