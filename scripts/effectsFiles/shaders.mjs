// @ts-check

const noise = `
  float random(vec2 p) {
    uvec2 q = uvec2(ivec2(floor(p)) + 32768) * uvec2(1597334673u, 3812015801u);
    uint n = (q.x ^ q.y) * 1597334673u;
    n = (n ^ (n >> 15)) * 2246822519u;
    return float((n ^ (n >> 13)) >> 8) / 16777216.0;
  }
  float noise(vec2 p) {
    vec2 i = floor(p), f = p - i;
    f = f * f * f * (f * (f * 6.0 - 15.0) + 10.0);
    return mix(mix(random(i), random(i + vec2(1, 0)), f.x), mix(random(i + vec2(0, 1)), random(i + 1.0), f.x), f.y);
  }
  /** Noise with ever finer details; 0.5 on the whole. */
  float clouds(vec2 p, int octaves) {
    float sum = 0.0, size = 0.5;
    for (int i = 0; i < octaves; i++) {
      sum += size * noise(p);
      p = mat2(1.6, 1.2, -1.2, 1.6) * p + 17.3;
      size *= 0.5;
    }
    return sum + size;
  }`;

/**
 * One triangle with the corners (-1, -1), (3, -1) and (-1, 3). Its long side runs through (1, 1),
 * so it covers the whole target without a seam across the middle. The corners come from the
 * vertex's number alone: draw three vertices, and no buffer is needed. It hands nothing on, so the
 * fragment shaders that go with it find their place by `gl_FragCoord`.
 */
const screen = 'void main() { gl_Position = vec4(gl_VertexID == 1 ? 3 : -1, gl_VertexID == 2 ? 3 : -1, 0, 1); }';

/** The room's corners, for the camera and for the lights. */
const roomCorners = `
  layout(location = 0) in vec3 corner;
  layout(location = 1) in vec3 cornerNormal;
  layout(location = 2) in vec4 cornerColor;
  layout(location = 3) in vec3 cornerSurface;
  uniform mat4 camera;
  uniform vec4 lens;
  uniform float focus;
  out vec3 position, normal, surface;
  out vec4 color;
  invariant gl_Position;
  void main() {
    position = corner;
    normal = cornerNormal;
    color = cornerColor;
    surface = cornerSurface;
    gl_Position = camera * vec4(position, 1);
    gl_Position.xy += lens.xy * (gl_Position.w / focus - 1.0) + lens.zw * gl_Position.w;
  }`;

/**
 * `shade` stores how far a surface is from a light, and `light` compares with it, so both must
 * keep the same formula. A lamp 4 away gives 4 / 20 = 0.2; for the sun, a point at the origin
 * gives 10 / 20 = 0.5, and points fit while their distance along its direction stays within 10.
 * The 0.0002 taken off is 0.004 in the room's measure. `light` needs `LIGHTS` defined before it,
 * and keeps the sun in an output of its own, since `develop` multiplies it by the view's alpha.
 */
const roomShaders = {
  depth: 'void main() {}',
  shade: `
  in vec3 position;
  uniform vec4 source;
  void main() {
    // The sun has a direction only.
    gl_FragDepth = (source.w > 0.0 ? distance(position, source.xyz) : 10.0 - dot(position, source.xyz)) / 20.0;
  }`,
  light: `
  ${noise}
  in vec3 position, normal, surface;
  in vec4 color;
  uniform mat4 matrix[LIGHTS];
  uniform vec4 place[LIGHTS];
  uniform vec3 facing[LIGHTS], light[LIGHTS], eye;
  uniform float share;
  uniform sampler2DArrayShadow shadows;
  layout(location = 0) out vec4 still;
  layout(location = 1) out vec4 sunlit;

  /** Boards of a floor, wood that lies or stands, plaster, cloth. */
  float grain(vec3 p, int kind) {
    if (kind == 1) {
      float board = floor(p.x / 0.17), shift = random(vec2(board, 3)) * 9.0;
      vec2 piece = vec2(board, floor(p.z / 1.9 + shift));
      float gap = smoothstep(0.0, 0.004, abs(fract(p.x / 0.17) - 0.5) * -0.17 + 0.085);
      return (0.82 + 0.3 * random(piece) + 0.22 * (clouds(vec2(p.x * 60.0, p.z * 2.5 + shift * 7.0), 4) - 0.5)) * (0.5 + 0.5 * gap);
    }
    if (kind == 2) return 0.86 + 0.3 * clouds(vec2(p.x * 2.2, (p.y + p.z) * 55.0), 4);
    if (kind == 3) return 0.86 + 0.3 * clouds(vec2((p.x + p.z) * 55.0, p.y * 2.2), 4);
    if (kind == 4) return 0.95 + 0.1 * clouds((p.xy + p.z) * 3.0, 5);
    if (kind == 5) return 0.8 + 0.25 * noise((p.xy + p.zz) * 260.0) + 0.15 * noise((p.xy + p.zx) * 11.0);
    return 1.0;
  }

  void main() {
    vec3 toEye = normalize(eye - position), n = normalize(normal), sums[2] = vec3[2](vec3(0), vec3(0));
    if (dot(n, toEye) < 0.0) n = -n;
    vec3 albedo = color.rgb * grain(position, int(color.a + 0.5)) / 3.14159;
    for (int i = 0; i < LIGHTS; i++) {
      vec3 way = place[i].xyz - position * place[i].w;
      float far = dot(way, way), near = 1.0;
      way *= inversesqrt(far);
      // A light in a corner would be a bright spot there.
      if (place[i].w > 0.0) near = max(0.0, -dot(way, facing[i])) / max(far, 0.25);

      float side = dot(n, way);
      // Beside the surface, or it would shade itself.
      vec3 beside = position + n * sign(side) * (place[i].w > 0.0 ? 0.008 + 0.009 * sqrt(far) : 0.015);
      float depth = place[i].w > 0.0 ? distance(beside, place[i].xyz) : 10.0 - dot(beside, place[i].xyz);
      vec4 lit = matrix[i] * vec4(beside, 1);
      lit.xy = lit.xy / lit.w * 0.5 + 0.5;
      if (lit.w > 0.0 && all(lessThan(abs(lit.xy - 0.5), vec2(0.5)))) near *= texture(shadows, vec4(lit.xy, i, depth / 20.0 - 0.0002));
      else if (place[i].w > 0.0) near = 0.0;

      vec3 shown = albedo * mix(max(side, 0.0), abs(side), surface.y * 0.6);
      vec3 middle = normalize(way + toEye);
      float rough = mix(0.7, 0.24, surface.x), a = rough * rough, cosine = max(dot(n, middle), 0.0);
      float spread = a * a / (3.14159 * pow(cosine * cosine * (a * a - 1.0) + 1.0, 2.0));
      float mirror = 0.04 + 0.96 * pow(1.0 - max(dot(middle, toEye), 0.0), 5.0);
      float shine = spread * mirror * max(side, 0.0) / max(4.0 * side * max(dot(n, toEye), 0.1), 0.05);
      // Without the bright spots that single small lights near a floor would make.
      shown += min(shine, 0.5) * surface.x * smoothstep(0.2, 3.0, far);
      sums[place[i].w > 0.0 ? 0 : 1] += shown * light[i] * near;
    }
    still = vec4(sums[0] + color.rgb * surface.z * share, share);
    sunlit = vec4(sums[1], 0);
  }`,
};

/** Light on film: the view behind the room out of focus, soft highlights, a little grain against steps in soft colours. */
const develop = `${noise}
  uniform sampler2D still, sunlit, view;
  uniform vec2 size;
  uniform float blur, exposure;
  out vec4 result;
  void main() {
    vec2 at = gl_FragCoord.xy / size;
    vec4 room = texture(still, at), sun = texture(sunlit, at), behind = vec4(0);
    if (room.a < 0.999 || sun.r > 0.001) {
      float count = clamp(2.0 * pow(blur * size.y, 2.0), 1.0, 220.0), turn = 6.28 * random(gl_FragCoord.xy);
      for (float i = 0.0; i < count; i++) {
        vec2 shift = sqrt((i + 0.5) / count) * vec2(cos(i * 2.4 + turn), sin(i * 2.4 + turn));
        behind += texture(view, at + shift * blur * vec2(size.y / size.x, 1)) / count;
      }
    }
    vec3 color = room.rgb + sun.rgb * behind.a + behind.rgb * (1.0 - room.a);
    vec2 rim = at - 0.5;
    color *= exposure * (1.0 - 0.35 * dot(rim, rim));
    // As film does: soft in the shadows and in the lights, where colours pale.
    color = mat3(0.59719, 0.076, 0.0284, 0.35458, 0.90834, 0.13383, 0.04823, 0.01566, 0.83777) * color;
    color = (color * (color + 0.0245786) - 0.000090537) / (color * (0.983729 * color + 0.432951) + 0.238081);
    color = mat3(1.60475, -0.10208, -0.00327, -0.53108, 1.10813, -0.07276, -0.07367, -0.00605, 1.07602) * color;
    color = pow(clamp(color, 0.0, 1.0), vec3(1.0 / 2.2));
    result = vec4(color + (random(gl_FragCoord.xy) + random(gl_FragCoord.yx + 999.0) - 1.0) / 160.0, 1);
  }`;

/** Draws a landscape by the functions in `code`, of which `result` calls one. */
const paintLandscape = (/** @type {string} */ code, /** @type {string} */ result) => `${noise}
  uniform vec2 size, shift;
  uniform float time, reach, part;
  uniform sampler2D stored;
  out vec4 result;
  #define TURN 6.2831853
  /** Clouds that drift, and have come back after the time. */
  float drift(vec2 p, vec2 way, int octaves) {
    float both = mix(clouds(p - way * time, octaves), clouds(p - way * (time - 1.0), octaves), time);
    return 0.5 + (both - 0.5) * inversesqrt(time * time + (1.0 - time) * (1.0 - time));
  }
  vec4 getLand(vec2 p) {
    vec2 whole = vec2(textureSize(stored, 0)), at = (p / reach * whole.y + whole) * 0.5;
    return texelFetch(stored, ivec2(clamp(at, vec2(0), whole - 1.0)), 0);
  }
  ${code}
  void main() {
    vec2 p = ((gl_FragCoord.xy - 0.5 + shift) * 2.0 - size) / size.y * reach;
    result = part * ${result};
  }`;

/** All programs: what they draw on, and how. @returns {Record<string, [vertex: string, fragment: string]>} */
export const createShaders = (
  /** @type {{ land?: string, look: string }} */ { land, look },
  /** @type {number} */ lightsAtOnce,
) => ({
  depth: [roomCorners, roomShaders.depth],
  shade: [roomCorners, roomShaders.shade],
  light: [roomCorners, `#define LIGHTS ${lightsAtOnce}\n${roomShaders.light}`],
  ...(land && { land: [screen, paintLandscape(land, 'land(p)')] }),
  view: [screen, paintLandscape(look, look.includes('float shade(') ? 'vec4(look(p), shade(p))' : 'vec4(look(p), 1)')],
  develop: [screen, develop],
});
