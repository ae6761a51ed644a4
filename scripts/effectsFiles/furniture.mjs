// @ts-check
import { add, createRandom, turnAround } from './shapes.mjs';

/** @typedef {import('./shapes.mjs').Shapes} Shapes */
/** @typedef {import('./shapes.mjs').Vector} Vector */
/** @typedef {import('./shapes.mjs').Material} Material */
/** @typedef {{ from: [across: number, up: number], to: [across: number, up: number], light: Vector, bars?: number }} Opening */

const brass = { color: '#a8895a', gloss: 0.8 };
const leafGreens = ['#3c5a34', '#4a6b3c', '#35523a', '#58764a'];

/**
 * Four walls, floor and ceiling, as seen by somebody who stands at the origin and looks at the wall at the back.
 * @param {Shapes} shapes
 * @param {{ wall: string, wallGrain?: number, floor?: string, back?: Opening, left?: Opening }} form
 *   `back` and `left` are windows, measured from the middle of their walls.
 * @returns {import('./light.mjs').Pane[]} The daylight that comes in.
 */
export function buildRoom(shapes, { wall, wallGrain = 4, floor = '#b08d68', back, left }) {
  const [half, front, depth, height, thick] = [2.9, 1.4, 4.2, 2.75, 0.3];
  const plaster = { color: wall, grain: wallGrain };
  const white = { color: '#e9e6df', gloss: 0.3 };
  const length = depth + front;
  const middle = (front - depth) / 2;
  const outside = /** @type {Vector} */ ([2 * half + 0.5, 0.1, length + 0.5]);
  shapes.box(outside, { color: floor, grain: 1, gloss: 0.45 }, { at: [0, -0.05, middle] }, 0, 1);
  shapes.box(outside, { color: '#efece6' }, { at: [0, height + 0.05, middle] }, 0, 1);
  shapes.box([2 * half, height, 0.1], { color: wall }, { at: [0, height / 2, front + 0.05] }, 0, 1);
  shapes.box([0.1, height, length], { color: wall, grain: 4 }, { at: [half + 0.05, height / 2, middle] }, 0, 1);
  /** @type {import('./light.mjs').Pane[]} */
  const panes = [];
  const walls = [
    {
      length: 2 * half,
      opening: back,
      turn: 0,
      at: /** @type {Vector} */ ([0, 0, -depth - thick / 2]),
      material: plaster,
    },
    {
      length,
      opening: left,
      turn: Math.PI / 2,
      at: /** @type {Vector} */ ([-half - thick / 2, 0, middle]),
      material: plaster,
    },
  ];
  for (const { length: wide, opening, turn, at, material } of walls) {
    const put = (
      /** @type {number} */ x1,
      /** @type {number} */ y1,
      /** @type {number} */ x2,
      /** @type {number} */ y2,
      /** @type {number} */ deep,
      /** @type {Material} */ look,
      /** @type {number} */ forward,
      /** @type {number} */ round,
    ) => {
      const x = (x1 + x2) / 2;
      const z = forward;
      shapes.box([x2 - x1, y2 - y1, deep], look, { at: add(at, turnAround([x, (y1 + y2) / 2, z], turn)), turn }, round);
    };
    const edge = wide / 2;
    const build = (
      /** @type {number} */ x1,
      /** @type {number} */ y1,
      /** @type {number} */ x2,
      /** @type {number} */ y2,
    ) => put(x1, y1, x2, y2, thick, material, 0, 0);
    if (!opening) build(-edge, 0, edge, height);
    else {
      const {
        from: [x1, y1],
        to: [x2, y2],
        light,
        bars = 1,
      } = opening;
      panes.push({
        corner: add(at, turnAround([x1, y1, -thick / 2], turn)),
        sides: [turnAround([x2 - x1, 0, 0], turn), [0, y2 - y1, 0]],
        light,
      });
      build(-edge, 0, x1, height);
      build(x2, 0, edge, height);
      build(x1, 0, x2, y1);
      build(x1, y2, x2, height);
      // Frame, bars and sill.
      for (let bar = 0; bar <= bars + 1; bar += 1) {
        const x = x1 + ((x2 - x1 - 0.05) * bar) / (bars + 1);
        put(x, y1, x + 0.05, y2, 0.06, white, -0.05, 0.008);
      }
      for (const y of [y1, y2 - 0.05]) put(x1, y, x2, y + 0.05, 0.06, white, -0.05, 0.008);
      put(x1 - 0.06, y1 - 0.03, x2 + 0.06, y1 + 0.005, 0.22, white, thick / 2, 0.01);
    }
    put(-edge, 0, edge, 0.1, 0.02, white, thick / 2 + 0.01, 0.005);
  }
  return panes;
}

/** Cloth that hangs in folds. */
export function hangCurtain(
  /** @type {Shapes} */ shapes,
  /** @type {Vector} */ top,
  /** @type {number} */ width,
  /** @type {Material} */ material,
  /** @type {number} */ folds,
) {
  const drop = top[1] - 0.03;
  const shape = (/** @type {number} */ u, /** @type {number} */ v) => {
    const fold = u * folds * 2 * Math.PI;
    const deep = (0.045 + 0.02 * Math.sin(u * 17)) * (0.6 + 0.5 * v);
    return /** @type {Vector} */ ([
      width * (u - 0.5) * (1 + 0.06 * v) + 0.012 * Math.sin(fold * 2) + 0.015 * v * Math.sin(u * 9),
      -v * drop,
      deep * Math.sin(fold + 0.5 * v * Math.sin(u * 23)),
    ]);
  };
  shapes.surface(shape, [folds * 12, 12], { grain: 5, ...material }, { at: top });
}

/** Books side by side on a board. */
export function putBooks(
  /** @type {Shapes} */ shapes,
  /** @type {Vector} */ start,
  /** @type {number} */ length,
  /** @type {string[]} */ colors,
  seed = 1,
  tallest = 0.27,
) {
  const random = createRandom(seed);
  for (let x = 0; ;) {
    const [thick, height, deep] = [random(0.018, 0.048), tallest * random(0.72, 1), random(0.15, 0.2)];
    if (x + thick > length) break;
    const color = colors[Math.floor(random(0, colors.length))] ?? '#888888';
    const at = add(start, [x + thick / 2, height / 2, deep / 2 - 0.1]);
    shapes.box([thick - 0.002, height, deep], { color, gloss: random(0, 0.4) }, { at }, 0.004, 1);
    x += thick;
  }
}

/** A pot with one of four plants. */
export function putPlant(
  /** @type {Shapes} */ shapes,
  /** @type {Vector} */ at,
  /** @type {'fig' | 'palm' | 'blades' | 'trailing'} */ kind,
  size = 1,
  pot = '#d9d2c5',
  seed = 1,
) {
  const random = createRandom(seed);
  const potSize = kind === 'trailing' ? 0.09 : 0.17 * Math.sqrt(size);
  const profile = '0 0, 0.7 0.01, 0.78 0.1, 0.95 1, 1 1.6, 0.97 1.66, 0.9 1.6, 0.88 1.45, 0 1.45';
  shapes.turned(profile, { color: pot, gloss: 0.35 }, { at }, potSize);
  const soil = add(at, [0, potSize * 1.45, 0]);
  const green = () => ({ color: leafGreens[Math.floor(random(0, 4))] ?? '', gloss: 0.25, through: 0.5 });
  const bark = { color: '#6d5a45' };

  if (kind === 'fig') {
    for (let stem = 0; stem < 3; stem += 1) {
      let point = add(soil, [random(-0.04, 0.04), 0, random(-0.04, 0.04)]);
      const lean = [random(-0.12, 0.12), random(-0.12, 0.12)];
      for (let knot = 0; knot < 16; knot += 1) {
        const next = add(point, [
          (lean[0] ?? 0) * 0.3 + random(-0.015, 0.015),
          0.075 * size,
          (lean[1] ?? 0) * 0.3 + random(-0.015, 0.015),
        ]);
        shapes.stick(point, next, 0.009 * size, bark);
        point = next;
        if (knot < 3) continue;
        for (let leaf = 0; leaf < 2; leaf += 1) {
          const form = {
            length: random(0.2, 0.3) * size,
            width: random(0.11, 0.16) * size,
            rise: random(0.2, 0.9),
            bend: random(0.8, 1.8),
          };
          shapes.leaf(green(), { at: point, turn: knot * 2.4 + leaf * 2.8 + random(0, 0.7) }, form);
        }
      }
    }
  }
  if (kind === 'palm') {
    for (let frond = 0; frond < 13; frond += 1) {
      const [turn, rise, length] = [frond * 2.4, random(0.85, 1.45), random(0.9, 1.35) * size];
      const color = green();
      const on = (/** @type {number} */ part) => {
        const angle = rise - part * part * 1.1;
        const [out, up] = [Math.cos(angle) * part * length, Math.sin(angle) * part * length];
        return add(soil, [out * Math.cos(turn), up, -out * Math.sin(turn)]);
      };
      for (let part = 0; part < 22; part += 1) {
        shapes.stick(on(part / 22), on((part + 1) / 22), 0.005 * size, { color: '#5f7445' });
        if (part < 7) continue;
        for (const side of [-1, 1]) {
          const reach = Math.sin(Math.PI * ((part - 4) / 20) ** 0.8) * 0.36 * size + 0.05;
          shapes.leaf(
            color,
            { at: on(part / 22), turn: turn + side * random(0.75, 1.05) },
            { length: reach, width: 0.035 * size, rise: rise - part / 16 - 0.1, bend: random(0.7, 1.3) },
          );
        }
      }
    }
  }
  if (kind === 'blades') {
    for (let blade = 0; blade < 15; blade += 1) {
      const place = add(soil, [
        Math.cos(blade * 2.4) * 0.012 * blade * size ** 0.5 * 0.7,
        -0.02,
        Math.sin(blade * 2.4) * 0.008 * blade,
      ]);
      shapes.leaf(
        green(),
        { at: place, turn: blade * 2.4 },
        { length: random(0.4, 0.75) * size, width: 0.075 * size, rise: random(1.3, 1.55), bend: random(-0.1, 0.2) },
      );
    }
  }
  if (kind === 'trailing') {
    for (let vine = 0; vine < 9; vine += 1) {
      const turn = random(-0.6, Math.PI + 0.6);
      let point = soil;
      let out = 0.035;
      for (let knot = 0; knot < random(6, 15); knot += 1) {
        const next = add(point, [Math.cos(turn) * out, knot < 3 ? 0.012 : -0.045 * size, Math.sin(turn) * out + 0.004]);
        shapes.stick(point, next, 0.002, { color: '#5f7445' });
        [point, out] = [next, knot < 3 ? 0.035 : random(-0.008, 0.01)];
        shapes.leaf(
          green(),
          { at: point, turn: random(0, 6.3) },
          { length: random(0.06, 0.1) * size, width: 0.06 * size, rise: random(-0.4, 0.5), bend: 1.2 },
        );
      }
    }
  }
}

const vases = {
  bottle: '0 0, 0.06 0.005, 0.085 0.06, 0.08 0.13, 0.035 0.2, 0.022 0.26, 0.026 0.3, 0.018 0.29',
  round: '0 0, 0.05 0.005, 0.1 0.07, 0.105 0.13, 0.07 0.19, 0.045 0.21, 0.055 0.23, 0.04 0.215',
  tall: '0 0, 0.05 0.004, 0.062 0.1, 0.075 0.24, 0.06 0.34, 0.045 0.38, 0.052 0.4, 0.04 0.385',
  bowl: '0 0, 0.05 0.004, 0.055 0.015, 0.1 0.04, 0.14 0.09, 0.132 0.088, 0.08 0.04, 0 0.025',
};

/** @param {Shapes} shapes @param {Vector} at @param {keyof typeof vases} kind @param {string} color */
export function putVase(shapes, at, kind, color, size = 1, twigs = 0) {
  shapes.turned(vases[kind], { color, gloss: 0.35 }, { at }, size);
  const random = createRandom(twigs + size * 10);
  const mouth = add(at, [0, Number(vases[kind].split(' ').at(-1)) * size * 0.95, 0]);
  for (let twig = 0; twig < twigs; twig += 1) {
    const lean = [random(-0.35, 0.35), random(-0.3, 0.3)];
    let point = mouth;
    for (let knot = 1; knot <= 12; knot += 1) {
      const next = add(point, [(lean[0] ?? 0) * 0.012 * knot ** 0.7, 0.042, (lean[1] ?? 0) * 0.012 * knot ** 0.7]);
      shapes.stick(point, next, 0.0022, { color: '#7a6a52' });
      point = next;
      if (knot < 4) continue;
      for (const side of [0, 3.1]) {
        shapes.leaf(
          { color: '#8d9c82', through: 0.4 },
          { at: point, turn: twig + knot * 1.3 + side },
          { length: 0.055, width: 0.036, rise: random(0.1, 0.8), bend: 0.5 },
        );
      }
    }
  }
}

/** A picture on the wall: soft fields of colour under a paper edge. */
export function hangPicture(
  /** @type {Shapes} */ shapes,
  /** @type {Vector} */ at,
  /** @type {[number, number]} */ [width, height],
  /** @type {string[]} */ colors,
  frame = '#8c6f4e',
) {
  shapes.box([width, height, 0.025], { color: frame, grain: 2, gloss: 0.3 }, { at: add(at, [0, 0, 0.0125]) }, 0.004);
  shapes.box([width - 0.04, height - 0.04, 0.004], { color: '#f0ece2' }, { at: add(at, [0, 0, 0.026]) }, 0.001);
  const [inner, tall] = [width * 0.66, height * 0.7];
  const [ground = '#ccc', ...forms] = colors;
  shapes.box([inner, tall, 0.002], { color: ground }, { at: add(at, [0, 0, 0.0295]) }, 0.0005);
  for (const [index, color] of forms.entries()) {
    // Hills, one before the other.
    const top = tall * (0.62 - index * 0.2);
    const shape = (/** @type {number} */ u, /** @type {number} */ v) => {
      const ridge = top + tall * 0.09 * Math.sin(u * (3 + index) + index * 2.1);
      return /** @type {Vector} */ ([inner * (u - 0.5), v * ridge - tall / 2, 0]);
    };
    shapes.surface(shape, [16, 1], { color }, { at: add(at, [0, 0, 0.032 + index * 0.001]) });
  }
}

/**
 * A lamp whose shade shines; answers the light that it gives to the room.
 * @returns {import('./light.mjs').Pane[]}
 */
export function putLamp(
  /** @type {Shapes} */ shapes,
  /** @type {Vector} */ at,
  /** @type {{ height: number, power: number, shade?: number, foot?: string }} */
  { height, power, shade = 0.17, foot },
) {
  const top = height - shade * 0.75;
  if (foot) {
    const profile = '0 0, 0.055 0.004, 0.09 0.07, 0.085 0.13, 0.03 0.2, 0.014 0.23';
    shapes.turned(`${profile}, 0.012 ${top + 0.05}`, { color: foot, gloss: 0.5 }, { at });
  } else {
    shapes.turned('0 0, 0.13 0.002, 0.13 0.018, 0.02 0.024, 0 0.024', brass, { at });
    shapes.stick(at, add(at, [0, top + 0.05, 0]), 0.009, brass);
  }
  const cloth = { color: '#ffd9a8', through: 0.3, glow: 2.2 * Math.sqrt(power) };
  shapes.turned('1 0, 0.94 0.5, 0.88 1, 0.82 1.5', cloth, { at: add(at, [0, top, 0]) }, shade);
  const shine = (
    /** @type {Vector} */ corner,
    /** @type {Vector} */ across,
    /** @type {Vector} */ up,
    /** @type {number} */ share,
  ) => ({
    corner: add(add(at, [0, top, 0]), corner),
    sides: /** @type {[Vector, Vector]} */ ([across, up]),
    light: add([0, 0, 0], [260, 185, 118], power * share),
  });
  const half = shade * 0.6;
  return [
    shine([-half, -0.01, -half], [2 * half, 0, 0], [0, 0, 2 * half], 1),
    shine([-half, shade * 1.52, -half], [0, 0, 2 * half], [2 * half, 0, 0], 1),
    // Through the cloth to all sides.
    ...[0, 1, 2, 3].map((side) => {
      const turn = (side * Math.PI) / 2;
      const [corner, across] = [turnAround([-shade, 0, shade * 1.02], turn), turnAround([2 * shade, 0, 0], turn)];
      return shine(corner, across, [0, 1.5 * shade, 0], 0.25);
    }),
  ];
}

/** A low cupboard with doors, on legs. */
export function putSideboard(
  /** @type {Shapes} */ shapes,
  /** @type {Vector} */ at,
  /** @type {[number, number, number]} */ [width, height, depth],
  /** @type {string} */ color = '#a9825a',
) {
  const wood = { color, grain: 2, gloss: 0.35 };
  const legs = 0.14;
  shapes.box([width, height - legs, depth], wood, { at: add(at, [0, (height + legs) / 2, 0]) }, 0.008);
  const doors = Math.max(2, Math.round(width / 0.5));
  for (let door = 0; door < doors; door += 1) {
    const x = ((door + 0.5) / doors - 0.5) * (width - 0.03);
    const size = /** @type {Vector} */ ([(width - 0.03) / doors - 0.008, height - legs - 0.04, 0.018]);
    shapes.box(size, wood, { at: add(at, [x, (height + legs) / 2, depth / 2 + 0.01]) }, 0.004);
    shapes.box(
      [0.012, 0.12, 0.02],
      brass,
      { at: add(at, [x + (door % 2 ? -1 : 1) * (size[0] / 2 - 0.04), (height + legs) / 2 + 0.06, depth / 2 + 0.03]) },
      0.005,
    );
  }
  for (const x of [-1, 1])
    for (const z of [-1, 1]) {
      const foot = add(at, [x * (width / 2 - 0.08), 0, z * (depth / 2 - 0.06)]);
      shapes.stick(foot, add(foot, [0, legs, 0]), 0.016, wood);
    }
}

/** A sofa or an armchair, seen from the front when `turn` is 0. */
export function putSofa(
  /** @type {Shapes} */ shapes,
  /** @type {Vector} */ at,
  /** @type {number} */ width,
  /** @type {string} */ color,
  /** @type {string[]} */ cushions = [],
  turn = 0,
) {
  const cloth = { color, grain: 5 };
  const put = (
    /** @type {Vector} */ size,
    /** @type {Vector} */ [x, y, z],
    look = cloth,
    round = 0.07,
    lean = 0,
    own = 0,
  ) => {
    shapes.box(size, look, { at: add(at, turnAround([x, y, z], turn)), turn: turn + own, lean }, round, 3);
  };
  const seats = Math.max(1, Math.round(width / 0.8));
  const inner = width - 0.36;
  put([width, 0.2, 0.86], [0, 0.22, 0], cloth, 0.05);
  put([width, 0.52, 0.2], [0, 0.53, -0.34], cloth, 0.09);
  for (const side of [-1, 1]) put([0.18, 0.42, 0.86], [side * (width / 2 - 0.09), 0.42, 0], cloth, 0.08);
  for (let seat = 0; seat < seats; seat += 1) {
    const x = ((seat + 0.5) / seats - 0.5) * inner;
    put([inner / seats - 0.01, 0.17, 0.66], [x, 0.4, 0.08], cloth, 0.06);
    put([inner / seats - 0.02, 0.4, 0.17], [x, 0.66, -0.2], cloth, 0.08);
  }
  for (const [index, own] of cushions.entries()) {
    const x = (index % 2 ? 1 : -1) * (inner / 2 - 0.2 - 0.28 * Math.floor(index / 2));
    put(
      [0.44, 0.42, 0.17],
      [x, 0.69, 0.02],
      { color: own, grain: 5 },
      0.085,
      (index % 2 ? 1 : -1) * 0.12,
      index * 0.3 - 0.2,
    );
  }
  for (const x of [-1, 1])
    for (const z of [-1, 1])
      put([0.04, 0.13, 0.04], [x * (width / 2 - 0.1), 0.065, z * 0.34], { color: '#6b5039', grain: 3 }, 0.01);
}

/** Boards on the wall, or a bookcase when it has sides; answers the height of each board. */
export function putShelf(
  /** @type {Shapes} */ shapes,
  /** @type {Vector} */ at,
  /** @type {[number, number, number]} */ [width, height, depth],
  /** @type {number} */ boards,
  /** @type {string} */ color = '#a9825a',
  hasSides = true,
) {
  const wood = { color, grain: 2, gloss: 0.3 };
  const heights = Array.from({ length: boards }, (_, board) => at[1] + (height * board) / Math.max(1, boards - 1));
  for (const y of heights) shapes.box([width, 0.03, depth], wood, { at: [at[0], y - 0.015, at[2]] }, 0.004);
  if (hasSides) {
    for (const side of [-1, 1]) {
      const place = add(at, [(side * (width - 0.03)) / 2, height / 2 - 0.015, 0]);
      shapes.box([0.032, height + 0.03, depth + 0.004], { ...wood, grain: 3 }, { at: place }, 0.004);
    }
    shapes.box(
      [width, height, 0.012],
      { ...wood, grain: 3 },
      { at: add(at, [0, height / 2, -depth / 2 + 0.006]) },
      0.001,
    );
  }
  return heights;
}

/** Head and shoulders, in a pullover. */
export function putPerson(/** @type {Shapes} */ shapes, /** @type {Vector} */ at) {
  const skin = { color: '#dba283', through: 0.2, gloss: 0.2 };
  const [wool, hairColor] = [
    { color: '#4a6c86', grain: 5 },
    { color: '#543726', gloss: 0.35 },
  ];
  const put = (
    /** @type {Vector} */ size,
    /** @type {Vector} */ place,
    /** @type {Material} */ look,
    /** @type {number} */ round,
    lean = 0,
  ) => shapes.box(size, look, { at: add(at, place), lean }, round, 5);
  shapes.turned(
    '0 -0.112, 0.034 -0.107, 0.058 -0.075, 0.073 -0.02, 0.077 0.035, 0.068 0.085, 0.04 0.108, 0 0.115',
    skin,
    { at },
  );
  put([0.088, 0.18, 0.088], [0, -0.14, -0.018], skin, 0.044);
  put([0.41, 0.5, 0.2], [0, -0.42, -0.03], wool, 0.1);
  put([0.125, 0.045, 0.12], [0, -0.165, -0.02], wool, 0.022);
  // Hair: whole above the forehead, and open at the face.
  const hair = (/** @type {number} */ u, /** @type {number} */ v) => {
    const down = v * 2.05;
    const open = 0.95 * Math.min(Math.max((down - 0.95) / 0.3, 0), 1);
    const around = Math.PI / 2 - open - u * 2 * (Math.PI - open);
    const out = (0.089 + 0.002 * Math.sin(u * 60)) * Math.sin(Math.min(down, 1.75));
    return /** @type {Vector} */ ([out * Math.cos(around), 0.108 * Math.cos(down) + 0.022, -out * Math.sin(-around)]);
  };
  shapes.surface(hair, [48, 20], hairColor, { at });
  for (const side of [-1, 1]) {
    put([0.019, 0.013, 0.012], [side * 0.029, 0.006, 0.07], { color: '#2e211b', gloss: 0.8 }, 0.006);
    put([0.03, 0.005, 0.01], [side * 0.03, 0.03, 0.07], hairColor, 0.002, side * -0.12);
    put([0.022, 0.008, 0.012], [side * 0.009, -0.049, 0.062], { color: '#b9685c' }, 0.004, side * 0.28);
  }
  put([0.017, 0.034, 0.018], [0, -0.016, 0.074], skin, 0.008);
}
