// @ts-check

/** Mountains, as high and wide as `rise` says, in kilometres: sight goes on until it meets them. */
const mountains = `
  vec3 noiseAndSlope(vec2 p) {
    vec2 i = floor(p), f = p - i, u = f * f * f * (f * (f * 6.0 - 15.0) + 10.0), du = 30.0 * f * f * (f * (f - 2.0) + 1.0);
    float a = random(i), b = random(i + vec2(1, 0)), c = random(i + vec2(0, 1)), d = random(i + 1.0), e = a - b - c + d;
    return vec3(a + (b - a) * u.x + (c - a) * u.y + e * u.x * u.y, du * (vec2(b - a, c - a) + e * u.yx));
  }
  /** Where it is steep, there are few details, as if water had run down. */
  float rock(vec2 p, int octaves) {
    float sum = 0.0, size = 1.0;
    vec2 slope = vec2(0);
    for (int i = 0; i < octaves; i++) {
      vec3 n = noiseAndSlope(p);
      slope += n.yz;
      sum += size * n.x / (1.0 + dot(slope, slope));
      size *= 0.5;
      p = mat2(1.6, 1.2, -1.2, 1.6) * p;
    }
    return sum;
  }
  float rise(vec2 place, int octaves);
  float findMountain(vec3 eye, vec3 way, float start, float end) {
    float far = start;
    for (int i = 0; i < 190 && far < end; i++) {
      vec3 at = eye + way * far;
      float above = at.y - rise(at.xz, 7);
      if (above < 0.0006 * far) return far;
      far += max(above * 0.45, 0.0012 * far);
    }
    return far;
  }
  vec3 getNormal(vec2 at, float far) {
    vec2 step = vec2(0.0008 * far, 0);
    return normalize(vec3(rise(at - step, 11) - rise(at + step, 11), 2.0 * step.x, rise(at - step.yx, 11) - rise(at + step.yx, 11)));
  }`;

/**
 * Views as shaders: `look` answers the light from where sight goes (up is positive, 0 the horizon). What stands still and
 * takes long comes from `land`, which is drawn once, with its distance; `getLand` finds it.
 * @type {Record<string, { land?: string, look: string }>}
 */
export const landscapes = {
  /** Morning mountains, with mist in the valleys. */
  hills: {
    land: `${mountains}
    float rise(vec2 p, int octaves) { return 0.62 * rock(p * 0.55 + vec2(3.1, 7.4), octaves) * smoothstep(0.2, 3.0, p.y) - 0.1; }
    vec4 land(vec2 p) {
      vec3 eye = vec3(0, 0.62, 0), way = normalize(vec3(p.x, p.y - 0.06, 1)), sun = normalize(vec3(-0.55, 0.22, 0.6));
      float far = findMountain(eye, way, 0.3, 26.0);
      if (far >= 26.0) return vec4(0);
      vec3 at = eye + way * far, n = getNormal(at.xz, far);
      float lit = max(dot(n, sun), 0.0) * smoothstep(0.0, 0.06, at.y + 0.12 * sun.y - rise(at.xz + sun.xz * 0.12, 5) + 0.03);
      vec3 wood = mix(vec3(0.045, 0.06, 0.03), vec3(0.13, 0.12, 0.06), smoothstep(0.3, 0.7, clouds(at.xz * 9.0, 4)));
      wood = mix(wood, vec3(0.16, 0.14, 0.12), smoothstep(0.75, 0.6, n.y)) * (0.6 + 0.8 * noise(at.xz * 130.0));
      return vec4(wood * (lit * vec3(5.2, 3.3, 1.8) + (0.5 + 0.5 * n.y) * vec3(0.5, 0.62, 0.85)), far);
    }`,
    look: `
    vec3 look(vec2 p) {
      vec2 sun = vec2(-0.52, 0.2);
      float glow = exp(-2.6 * length((p - sun) * vec2(1, 1.4)));
      vec3 sky = mix(vec3(1.0, 0.78, 0.58), vec3(0.34, 0.5, 0.74), smoothstep(0.02, 0.34, p.y)) + glow * vec3(1.6, 0.95, 0.45);
      float veil = drift(vec2(p.x, p.y * 4.0) * 2.4 + 4.0, vec2(0.3, 0), 5);
      sky += smoothstep(0.5, 0.85, veil) * vec3(0.6, 0.46, 0.38) * (0.4 + glow);
      vec4 land = getLand(p);
      float far = land.a;
      if (far < 0.01) return sky * 0.7;
      float height = 0.62 + (p.y - 0.06) * far;
      vec3 haze = mix(vec3(0.62, 0.6, 0.62), vec3(1.0, 0.78, 0.58), smoothstep(2.0, 16.0, far)) + glow * vec3(1.3, 0.75, 0.34);
      float mist = drift(vec2(p.x * far * 0.7, far * 0.8) + height * 3.0, vec2(0.35, 0.1), 5);
      float low = smoothstep(0.36, 0.06, height - 0.5 * (mist - 0.45)) * smoothstep(0.7, 3.0, far);
      float thick = 1.0 - exp(-far * 0.07) * (1.0 - 0.92 * low);
      return mix(land.rgb, haze * 0.92, thick) * 0.7;
    }`,
  },

  /** A lake between mountains, after sunset. */
  lake: {
    land: `${mountains}
    float rise(vec2 p, int octaves) {
      float shore = abs(p.x - 0.25 * sin(p.y * 0.9)) - 0.35 + 0.12 * noise(p * 3.0);
      float high = smoothstep(0.0, 2.6, max(shore, (p.y - 5.5) * 0.7));
      return high * (0.25 + 1.15 * rock(p * 0.75 + vec2(8.3, 1.7), octaves)) - 0.004;
    }
    vec4 land(vec2 p) {
      vec3 eye = vec3(0, 0.006, 0), way = normalize(vec3(p.x, max(p.y, 0.0005), 1)), sun = normalize(vec3(0.5, 0.3, -0.2));
      float far = findMountain(eye, way, 0.2, 22.0);
      if (far >= 22.0) return vec4(0);
      vec3 at = eye + way * far, n = getNormal(at.xz, far);
      float snow = smoothstep(0.55, 0.8, at.y + 0.25 * (n.y - 0.7) + 0.2 * (clouds(at.xz * 6.0, 4) - 0.5)) * smoothstep(0.5, 0.75, n.y);
      vec3 stone = mix(vec3(0.03, 0.042, 0.032), vec3(0.12, 0.105, 0.1), smoothstep(0.25, 0.6, at.y + 0.4 * (0.75 - n.y)));
      stone = mix(stone * (0.6 + 0.8 * noise(at.xz * 160.0)), vec3(0.75), snow);
      vec3 light = (0.45 + 0.55 * n.y) * vec3(0.42, 0.46, 0.72) + max(dot(n, sun), 0.0) * vec3(1.25, 0.62, 0.5) * smoothstep(0.1, 0.9, at.y);
      return vec4(mix(stone * light, vec3(0.5, 0.36, 0.4), 1.0 - exp(-far * 0.055)), far);
    }`,
    look: `
    vec3 above(vec2 p) {
      vec4 land = getLand(p);
      float glow = exp(-3.0 * length((p - vec2(0.08, 0.0)) * vec2(0.8, 1.6)));
      vec3 sky = mix(vec3(0.85, 0.5, 0.38), vec3(0.14, 0.22, 0.42), smoothstep(0.0, 0.36, p.y)) + glow * vec3(0.9, 0.42, 0.16);
      float veil = drift(vec2(p.x, p.y * 3.5) * 2.2 + 1.0, vec2(0.22, 0), 6);
      sky = mix(sky, vec3(1.0, 0.5, 0.4) * (0.5 + glow), smoothstep(0.48, 0.8, veil) * 0.7);
      float mist = smoothstep(0.035, 0.0, p.y - 0.03 * drift(vec2(p.x * 4.0, 3), vec2(0.3, 0), 4)) * smoothstep(0.5, 3.0, land.a);
      return mix(land.a < 0.01 ? sky : land.rgb, vec3(0.5, 0.4, 0.46), mist * 0.5);
    }
    vec3 look(vec2 p) {
      if (p.y > 0.0) return above(p);
      vec2 water = vec2(p.x, 1) / max(-p.y, 0.002);
      vec2 waves = vec2(drift(water * vec2(2.0, 3.5), vec2(0.5, 1), 4), drift(water * vec2(2.0, 3.5) + 40.0, vec2(-0.5, 1), 4)) - 0.5;
      float wind = 0.3 + 0.9 * smoothstep(0.4, 0.6, clouds(vec2(p.x * 2.0, water.y * 0.25), 3));
      vec2 mirrored = vec2(p.x, -p.y) + waves * vec2(0.02, 0.09) * wind * smoothstep(0.0, 0.12, -p.y);
      return above(vec2(mirrored.x, abs(mirrored.y))) * (0.38 + 0.5 * exp(p.y * 5.0)) + vec3(0.006, 0.012, 0.018);
    }`,
  },

  /** The sea on a mild day, low sun. */
  sea: {
    look: `
    vec3 air(vec2 p) {
      float glow = exp(-3.0 * length((p - vec2(0.4, 0.12)) * vec2(0.9, 1.4)));
      return mix(vec3(0.9, 0.74, 0.62), vec3(0.2, 0.38, 0.66), smoothstep(-0.02, 0.36, p.y)) + glow * vec3(1.3, 0.75, 0.38);
    }
    vec3 sky(vec2 p) {
      // Clouds as seen from below: the farther, the flatter.
      vec2 high = vec2(p.x, 0.6) / (0.1 + max(p.y, 0.0));
      float thick = smoothstep(0.46, 0.7, drift(high * vec2(0.8, 1.1) + 9.0, vec2(0.25, 0), 6)) * smoothstep(0.0, 0.1, p.y);
      float lit = smoothstep(0.75, 0.4, clouds(high * vec2(0.8, 1.1) + 9.25, 4));
      return mix(air(p), mix(vec3(0.62, 0.56, 0.6), vec3(1.4, 1.15, 0.96), lit), thick * 0.75);
    }
    vec3 look(vec2 p) {
      if (p.y > 0.0) {
        vec3 color = sky(p);
        // A coast in the haze at both sides.
        for (float i = 0.0; i < 3.0; i++) {
          float rise = smoothstep(0.1 + 0.1 * i, 0.8, abs(p.x + 0.1 - 0.07 * i)) * (0.085 - 0.02 * i);
          float top = rise * (0.35 + 1.2 * clouds(vec2(p.x * 6.0 + i * 8.0, i), 8)), slopes = clouds(p * vec2(30, 60) + i * 5.0, 5);
          vec3 land = mix(vec3(0.6, 0.57, 0.6), vec3(0.3, 0.35, 0.38), i / 2.0) + (slopes - 0.5) * 0.12;
          land = mix(land, vec3(0.85, 0.72, 0.64), 0.6 * smoothstep(0.03, 0.0, p.y));
          color = mix(color, land, smoothstep(0.0, 0.0015, top - p.y));
        }
        return color;
      }
      float far = 1.6 / max(-p.y, 0.0015);
      vec2 place = vec2(p.x * far, far), slope = vec2(0);
      for (float i = 0.0; i < 26.0; i++) {
        // Each wave comes as often as its length wants, in whole turns.
        float turns = 1.0 + floor(i * 0.25), wave = turns * turns * 0.17 * (0.8 + 0.4 * random(vec2(i, 8)));
        float angle = 1.2 + 1.5 * (random(vec2(i, 5)) - 0.5) * 2.0;
        vec2 way = vec2(cos(angle), -sin(angle));
        float phase = dot(way, place) * wave - turns * TURN * time + i * 2.3;
        float fade = exp(-wave * far * far * 0.0016);
        slope += way * cos(phase + 0.6 * sin(phase)) * 0.035 * fade;
      }
      slope += (vec2(drift(place * 1.4, vec2(0.8, -1.6), 4), drift(place * 1.4 + 30.0, vec2(0.8, -1.6), 4)) - 0.5) * 0.2 * exp(-far * 0.03);
      vec3 n = normalize(vec3(-slope.x, 1, -slope.y)), sight = normalize(vec3(p.x, p.y, 1));
      vec3 up = reflect(sight, n);
      float mirror = 0.03 + 0.97 * pow(1.0 - max(dot(n, -sight), 0.0), 5.0);
      vec3 deep = mix(vec3(0.02, 0.09, 0.12), vec3(0.06, 0.2, 0.2), clamp(slope.y * 3.0 + 0.4, 0.0, 1.0));
      vec3 color = mix(deep, air(vec2(up.x, abs(up.y) + 0.03) / max(up.z, 0.3)), mirror);
      return mix(color, vec3(0.8, 0.7, 0.64), smoothstep(60.0, 700.0, far) * 0.6);
    }`,
  },

  /** The edge of a wood with the sun behind its leaves. */
  forest: {
    look: `
    vec3 look(vec2 p) {
      vec2 sun = vec2(-0.36, 0.22);
      float glow = exp(-3.0 * length(p - sun));
      vec3 color = vec3(1.5, 1.75, 0.9) + glow * vec3(9, 7, 3);
      for (float i = 0.0; i < 6.0; i++) {
        float near = i / 5.0, size = 60.0 - 36.0 * near, many = 8.0 - 5.0 * near;
        vec2 wind = 0.003 * (1.0 + near) * vec2(sin(TURN * time + i * 2.0 + p.x * 5.0), 0.6 * cos(TURN * time + i + p.x * 7.0));
        vec2 q = p + i * 7.7;
        // Trunks, then the leaves before them.
        float column = floor(q.x * many), middle = (column + 0.3 + 0.4 * random(vec2(column, i))) / many;
        float wide = (0.003 + 0.012 * near) * (0.6 + 0.8 * random(vec2(column, i + 9.0)));
        float lean = (p.y + 0.2) * 0.15 * (random(vec2(column, i + 4.0)) - 0.5);
        vec3 bark = mix(vec3(0.55, 0.6, 0.3), vec3(0.05, 0.042, 0.026), pow(near, 0.6)) * (0.6 + 0.8 * noise(q * vec2(200, 12)));
        bark += glow * vec3(0.5, 0.36, 0.13) * smoothstep(-wide, wide, middle + lean - q.x);
        color = mix(color, bark, step(abs(q.x - middle - lean), wide));
        q += wind;
        float crowns = clouds(q * 3.5, 4), high = smoothstep(-0.2, 0.25, p.y);
        float dense = 0.27 + 0.42 * smoothstep(0.35, 0.65, crowns) * (0.35 + 0.65 * high) - 0.10 * glow;
        float sunny = smoothstep(0.42, 0.72, 0.5 * clouds(q * size * 1.3 + 5.0, 2) + 0.5 * clouds(q * 7.0 + 2.0, 3) + glow * 0.25);
        vec3 leaf = mix(vec3(0.10, 0.17, 0.04), vec3(0.95, 1.1, 0.2) * (0.8 + 2.6 * glow), sunny);
        leaf = mix(vec3(0.9, 1.1, 0.45), leaf, 0.45 + 0.55 * near);
        color = mix(color, leaf, step(clouds(q * size, 4), dense));
      }
      float ground = -0.16 + 0.05 * clouds(vec2(p.x * 3.0, 1), 3);
      vec2 far = vec2(p.x, 0.35) / (0.12 - min(p.y, 0.0));
      float sunny = smoothstep(0.45, 0.7, clouds(far * 1.6 + 4.0, 5));
      vec3 grass = mix(vec3(0.07, 0.12, 0.025), vec3(0.9, 0.95, 0.24), sunny) * (0.5 + clouds(p * vec2(150, 60), 3));
      color = mix(color, grass, smoothstep(0.03, -0.03, p.y - ground + 0.03 * noise(p * 60.0)));
      return color * 0.5 + glow * vec3(0.6, 0.46, 0.2);
    }`,
  },

  /** What stands before a window by day; its leaves move before the sun, too. */
  garden: {
    look: `
    vec3 look(vec2 p) {
      p += 0.004 * vec2(sin(TURN * time + p.y * 9.0), cos(TURN * time + p.x * 8.0));
      float leaves = clouds(p * 60.0 + 3.0, 4), crowns = clouds(p * 5.0 + 3.0, 4);
      float sunny = smoothstep(0.4, 0.65, clouds(p * 45.0, 3) * 0.5 + clouds(p * 9.0 + 8.0, 3) * 0.5);
      vec3 green = mix(vec3(0.9, 1.15, 0.55), vec3(2.6, 2.8, 1.4), sunny);
      return mix(green, vec3(5.2, 5.6, 5.8), smoothstep(-0.05, 0.1, leaves * 0.7 + crowns * 0.9 + p.y * 1.1 - 0.95));
    }
    float shade(vec2 p) {
      float light = 1.0;
      for (float i = 0.0; i < 3.0; i++) {
        vec2 q = p * (13.0 - 3.0 * i) + vec2(3.0 * p.y, 0) + i * 21.7, cell = floor(q);
        for (int y = -1; y <= 1; y++) for (int x = -1; x <= 1; x++) {
          vec2 at = cell + vec2(x, y);
          if (random(at + 40.0) > 0.2 + 0.75 * smoothstep(0.35, 0.65, clouds(at * 0.23 + i, 2))) continue;
          float phase = random(at + 9.0), swing = TURN * (time + phase);
          float angle = 2.4 + 1.6 * (phase - 0.5) + 0.16 * sin(swing) + 0.07 * sin(2.0 * swing);
          vec2 away = q - at - vec2(random(at), random(at + 5.0)) - 0.09 * vec2(sin(TURN * time + 0.6 * at.x), cos(swing));
          vec2 leaf = vec2(dot(away, vec2(cos(angle), sin(angle))), dot(away, vec2(-sin(angle), cos(angle)))) / vec2(0.75, 0.2);
          float rim = 1.0 - leaf.x * leaf.x - abs(leaf.y);
          light *= 1.0 - 0.82 * smoothstep(-0.1 - 0.1 * i, 0.3 + 0.12 * i, rim);
        }
      }
      return light;
    }`,
  },

  /** Snow falls on a garden in the blue of the evening. */
  snow: {
    look: `
    vec3 look(vec2 p) {
      float ground = -0.1 + 0.03 * clouds(vec2(p.x * 3.0, 4), 3);
      vec3 color = mix(vec3(0.2, 0.27, 0.42), vec3(0.1, 0.15, 0.28), smoothstep(0.0, 0.35, p.y));
      for (float i = 0.0; i < 4.0; i++) {
        float column = floor(p.x * (9.0 - i) + i * 5.3), middle = (column + 0.5 - i * 5.3) / (9.0 - i);
        float tall = 0.1 + 0.22 * random(vec2(column, i)), up = (p.y - ground) / tall;
        float wide = 0.055 * (1.0 - up) * (0.7 + 0.5 * fract(up * 6.0)) + 0.01 * noise(p * 150.0);
        if (up > 0.0 && up < 1.0 && abs(p.x - middle) < wide) {
          float white = smoothstep(0.4, 0.6, noise(p * vec2(60, 130)) * 0.6 + fract(up * 6.0) * 0.4);
          color = mix(vec3(0.03, 0.05, 0.075), vec3(0.26, 0.33, 0.47), white * 0.8) + (3.0 - i) * vec3(0.025, 0.035, 0.055);
        }
      }
      if (p.y < ground) color = vec3(0.3, 0.37, 0.52) * (0.7 + 0.5 * clouds(p * vec2(6, 30), 4));
      for (float i = 1.0; i < 5.0; i++) {
        float size = 9.0 + 5.0 * i, falls = floor(3.0 + i * 0.4);
        vec2 q = p * size + vec2(0.35 * sin(TURN * (time + p.y) + i), 0) + i * 9.1;
        q.y += falls * time;
        vec2 cell = floor(q), place = vec2(cell.x, mod(cell.y, falls));
        vec2 flake = 0.2 + 0.6 * vec2(random(place + i * 40.0), random(place + i * 70.0 + 5.0));
        color += vec3(1.3, 1.5, 1.8) * (1.0 - smoothstep(0.03, 0.07, length(q - cell - flake)));
      }
      return color;
    }`,
  },

  /** A town at night, far below. */
  city: {
    look: `
    vec3 look(vec2 p) {
      vec3 color = mix(vec3(0.11, 0.075, 0.075), vec3(0.012, 0.018, 0.045), smoothstep(-0.05, 0.3, p.y));
      for (float i = 0.0; i < 5.0; i++) {
        float many = 16.0 - 2.2 * i, column = floor(p.x * many + i * 3.7);
        float top = 0.1 - 0.06 * i + 0.16 * pow(random(vec2(column, i + 2.0)), 2.0);
        if (p.y > top) continue;
        color = vec3(0.014, 0.018, 0.032) + vec3(0.03, 0.022, 0.024) * (1.0 - i / 4.0);
        vec2 grid = vec2(fract(p.x * many + i * 3.7) * 7.0, (top - p.y) * (120.0 - 14.0 * i));
        vec2 window = floor(grid), inside = fract(grid);
        float chance = random(window + vec2(column * 17.0, i * 31.0)), life = random(window + column);
        float lit = step(0.88, chance) * step(0.3, inside.x) * step(0.4, inside.y) * step(0.5, window.x);
        float twinkle = 0.85 + 0.15 * sin(TURN * (time * floor(1.0 + 2.0 * life) + life));
        color += lit * twinkle * mix(vec3(6, 3.2, 1.2), vec3(2.4, 3.4, 4.6), step(0.8, life)) * (0.4 + life);
      }
      // Cars on two roads.
      for (float i = 0.0; i < 2.0; i++) {
        float road = abs(p.y + 0.16 + 0.07 * i + p.x * (0.06 - 0.1 * i)), way = 1.0 - 2.0 * i;
        float at = p.x * 9.0 - way * time * 3.0, car = floor(at), place = mod(car, 3.0);
        float lamp = step(length(vec2(fract(at) - 0.3 - 0.4 * random(vec2(place, i)), road * 9.0)), 0.035);
        color += lamp * mix(vec3(22, 18, 12), vec3(20, 2.0, 0.8), i);
      }
      return color;
    }`,
  },
};
