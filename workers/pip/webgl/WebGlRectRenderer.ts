/*
 * Draws rounded rectangles in canvas pixels, one strip of four vertices each, once beginRender has
 * made its program current; the caller sets up blending for colours that aren't multiplied by
 * their alpha.
 */
import type { Rectangle } from '../pipFrame.ts';
import { type RgbaColor, ShaderProgram } from './glContext.ts';

/** Draws plates with round corners. */
export class WebGlRectRenderer {
  private readonly program;

  constructor(private readonly gl: WebGL2RenderingContext) {
    this.program = new ShaderProgram(gl, sources, ['u_place', 'u_radius', 'u_color']);
  }

  beginRender() {
    this.program.use();
  }

  render({ x, y, width, height }: Rectangle, radius: number, color: RgbaColor) {
    const { gl } = this;
    const { u_place, u_radius, u_color } = this.program.uniforms;
    gl.uniform4f(u_place, x, y, width, height);
    // A radius of 30 on a 100 by 40 plate becomes 20; a larger one would cut into the middle of
    // the short sides.
    gl.uniform1f(u_radius, Math.min(radius, width / 2, height / 2));
    gl.uniform4f(u_color, ...color);
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
  }

  destroy() {
    this.program.destroy();
  }
}

/**
 * For a 100 by 40 plate with radius 10, the middle has an edge of -20 and full colour, the outline
 * 0 and half of it, the very corner about 4.1 and none.
 */
const sources = {
  vertex: `
uniform vec4 u_place;
out vec2 v_fromMiddle;
void main() {
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  v_fromMiddle = (corner - 0.5) * u_place.zw;
  gl_Position = toScreen(u_place.xy + corner * u_place.zw);
}`,
  // The distance to the edge, negative inside, over which the colour fades within one pixel.
  fragment: `
uniform vec4 u_place;
uniform float u_radius;
uniform vec4 u_color;
in vec2 v_fromMiddle;
void main() {
  vec2 beyond = abs(v_fromMiddle) - u_place.zw / 2.0 + u_radius;
  float edge = length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - u_radius;
  o_color = vec4(u_color.rgb, u_color.a * clamp(0.5 - edge, 0.0, 1.0));
}`,
};
