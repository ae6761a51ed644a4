// Every pass fills its whole target from pictures whose rows come from the top. `v_at` goes from 0 to 1.

const vertex = `
out vec2 v_at;
void main() {
  v_at = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  gl_Position = vec4(v_at * 2.0 - 1.0, 0.0, 1.0);
}`;

/** On the screen of a canvas the first row is the lowest. */
const vertexForCanvas = vertex.replace('v_at * 2.0 - 1.0', 'v_at.x * 2.0 - 1.0, 1.0 - v_at.y * 2.0');

/** A small copy. Each of its points is the mean of what it covers. */
export const shrinkShader = {
  vertex,
  fragment: `
uniform sampler2D u_camera;
uniform vec2 u_point;
in vec2 v_at;
void main() {
  o_color = vec4(0.0);
  for (int x = 0; x < 4; x += 1) {
    for (int y = 0; y < 4; y += 1) {
      o_color += texture(u_camera, v_at + (vec2(x, y) - 1.5) / 4.0 * u_point) / 16.0;
    }
  }
}`,
};

/** How much of a point is a person: see \`outlinePeople\`. */
const personShare = `
uniform sampler2D u_outline;
float personShare(vec2 at, vec3 color) {
  return smoothstep(0.2, 0.6, dot(texture(u_outline, at), vec4(color, 1.0)));
}`;

/** The room without the people in it: what is theirs has no opacity. */
export const roomShader = {
  vertex,
  fragment: `
uniform sampler2D u_camera;
uniform vec2 u_point;
uniform int u_samples;
in vec2 v_at;
${personShare}
void main() {
  float count = float(u_samples);
  o_color = vec4(0.0);
  for (int x = 0; x < u_samples; x += 1) {
    for (int y = 0; y < u_samples; y += 1) {
      vec2 at = v_at + ((vec2(x, y) + 0.5) / count - 0.5) * u_point;
      vec3 color = texture(u_camera, at).rgb;
      o_color += vec4(color, 1.0) * (1.0 - personShare(at, color));
    }
  }
  o_color /= count * count;
}`,
};

/** Spreads every point along a line. */
export const blurShader = {
  vertex,
  fragment: `
uniform sampler2D u_room;
uniform vec2 u_reach;
in vec2 v_at;
void main() {
  o_color = vec4(0.0);
  float sum = 0.0;
  for (int step = -8; step <= 8; step += 1) {
    float distance = float(step) / 3.0;
    float weight = exp(-distance * distance / 2.0);
    o_color += texture(u_room, v_at + distance * u_reach) * weight;
    sum += weight;
  }
  o_color /= sum;
}`,
};

/** What the last pass can do. Only what is on gets compiled: without a graphics card every branch costs its time. */
export type Feature =
  /** People are known. */
  | 'PEOPLE'
  /** The room is blurred, or covered by something else. */
  | 'BLURRED'
  | 'COVERED'
  | 'SMOOTH_SKIN'
  | 'SHARPENED'
  | 'OTHER_LIGHT'
  | 'COLOR_TABLE'
  | 'TITLE';

/**
 * Builds the last pass for one set of features. Each name becomes a define line ahead of the
 * shared text, so ['PEOPLE', 'BLURRED'] starts with "#define PEOPLE" and "#define BLURRED", and
 * the #ifdef blocks keep just those parts. A uniform exists only when its feature is on.
 * SMOOTH_SKIN needs PEOPLE beside it, because smoothSkin calls personShare, which is declared
 * under PEOPLE alone. With both BLURRED and COVERED the cover wins. Without PEOPLE either of them
 * replaces the whole picture. The text holds no #version line and does not declare o_color, so
 * both must stand before the defines when it is compiled.
 */
export const finishShader = (features: readonly Feature[], isForCanvas: boolean) => ({
  vertex: isForCanvas ? vertexForCanvas : vertex,
  fragment: features.map((feature) => `#define ${feature}\n`).join('') + finish,
});

/**
 * The order matters: skin is compared with u_skin before the light changes, and personShare gets
 * the untouched camera colour. A blurred room still carries the weight of its visible points, so
 * rgb 0.3 with opacity 0.5 gives back 0.6; the floor of 0.001 prevents a division by zero. relight
 * keeps 0 and 1 in place: with a lift of 2, 0.5 becomes 1 / 1.5 = 0.67. The colour table is read
 * at the centres of its cells, for a size of 33 from 0.5 / 33 to 32.5 / 33. The title uses v_at,
 * so the crop of u_view doesn't move it.
 */
const finish = `
precision highp sampler3D;
uniform sampler2D u_camera;
uniform vec2 u_pixel;
uniform vec4 u_view;
in vec2 v_at;

#ifdef PEOPLE
${personShare}
#endif

#ifdef SMOOTH_SKIN
uniform float u_smoothness;
uniform vec3 u_skin;
/** Mixes skin with what has the same colour around it. Eyes, brows and hair have another one, and a wall is no person. */
vec3 smoothSkin(vec2 at, vec3 color) {
  vec3 difference = color - u_skin;
  float brightness = dot(difference, vec3(0.333));
  float isSkin = 1.0 - smoothstep(0.05, 0.12, length(difference - brightness));
  isSkin *= (1.0 - smoothstep(0.2, 0.35, abs(brightness))) * personShare(at, color);
  vec4 sum = vec4(color, 1.0);
  for (int step = 0; step < 16; step += 1) {
    // Along a spiral, so that no direction is left out.
    float turn = float(step) * 2.4;
    vec2 offset = vec2(cos(turn), sin(turn)) * sqrt(float(step) + 1.0) * 2.5;
    vec3 near = texture(u_camera, at + offset * u_pixel).rgb;
    vec3 change = near - color;
    sum += vec4(near, 1.0) * exp(-dot(change, change) * 150.0);
  }
  return mix(color, sum.rgb / sum.a, isSkin * u_smoothness);
}
#endif

#ifdef SHARPENED
uniform float u_sharpness;
vec3 findDetail(vec2 at, vec3 color) {
  vec3 around = texture(u_camera, at + vec2(u_pixel.x, 0.0)).rgb + texture(u_camera, at - vec2(u_pixel.x, 0.0)).rgb
    + texture(u_camera, at + vec2(0.0, u_pixel.y)).rgb + texture(u_camera, at - vec2(0.0, u_pixel.y)).rgb;
  return (color * 4.0 - around) * u_sharpness;
}
#endif

#ifdef OTHER_LIGHT
uniform vec3 u_balance;
uniform float u_lift;
vec3 relight(vec3 color) {
  vec3 balanced = clamp(color * u_balance, 0.0, 1.0);
  return balanced * u_lift / (1.0 + balanced * (u_lift - 1.0));
}
#endif
#ifdef BLURRED
uniform sampler2D u_room;
#endif
#ifdef COVERED
uniform sampler2D u_background;
uniform vec4 u_backgroundView;
#endif
#ifdef COLOR_TABLE
uniform sampler3D u_colorTable;
uniform float u_filterPower;
#endif
#ifdef TITLE
uniform sampler2D u_title;
#endif

/** What the camera sees, in a better light. */
vec3 improve(vec2 at, vec3 color) {
  vec3 better = color;
#ifdef SMOOTH_SKIN
  better = smoothSkin(at, color);
#endif
#ifdef SHARPENED
  better += findDetail(at, color);
#endif
#ifdef OTHER_LIGHT
  better = relight(better);
#endif
  return better;
}

void main() {
  vec2 at = u_view.xy + v_at * u_view.zw;
  vec3 seen = texture(u_camera, at).rgb;
  vec3 color = improve(at, seen);

#if defined(BLURRED) || defined(COVERED)
#ifdef COVERED
  vec3 room = texture(u_background, u_backgroundView.xy + v_at * u_backgroundView.zw).rgb;
#else
  vec4 blurred = texture(u_room, at);
  vec3 room = blurred.rgb / max(blurred.a, 0.001);
#ifdef OTHER_LIGHT
  room = relight(room);
#endif
#endif
#ifdef PEOPLE
  // Beyond the camera's picture there is nobody.
  bool isInside = at == clamp(at, 0.0, 1.0);
  color = mix(room, color, isInside ? personShare(at, seen) : 0.0);
#else
  color = room;
#endif
#endif

#ifdef COLOR_TABLE
  float size = float(textureSize(u_colorTable, 0).x);
  vec3 cell = (clamp(color, 0.0, 1.0) * (size - 1.0) + 0.5) / size;
  color = mix(color, texture(u_colorTable, cell).rgb, u_filterPower);
#endif
#ifdef TITLE
  vec4 title = texture(u_title, v_at);
  color = mix(color, title.rgb, title.a);
#endif
  o_color = vec4(color, 1.0);
}`;
