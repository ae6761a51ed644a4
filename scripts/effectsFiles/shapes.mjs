// @ts-check

/** @typedef {[number, number, number]} Vector */
/**
 * What a thing is made of. `gloss` and `through` (light that shines through leaves and cloth) go from 0 to 1, `glow` is
 * light of its own, `grain` one of the patterns of the light's shader.
 * @typedef {{ color: string, gloss?: number, through?: number, glow?: number, grain?: number }} Material
 */
/** @typedef {{ at?: Vector, turn?: number, lean?: number }} Place */

export const add = (/** @type {Vector} */ a, /** @type {Vector} */ b, scale = 1) =>
  /** @type {Vector} */ ([a[0] + b[0] * scale, a[1] + b[1] * scale, a[2] + b[2] * scale]);
export const dot = (/** @type {Vector} */ a, /** @type {Vector} */ b) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
export const cross = (/** @type {Vector} */ a, /** @type {Vector} */ b) =>
  /** @type {Vector} */ ([a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]]);
export const unit = (/** @type {Vector} */ a) => add([0, 0, 0], a, 1 / (Math.hypot(...a) || 1));

export const turnAround = (/** @type {Vector} */ [x, y, z], /** @type {number} */ turn) =>
  /** @type {Vector} */ ([x * Math.cos(turn) + z * Math.sin(turn), y, z * Math.cos(turn) - x * Math.sin(turn)]);

/** The same numbers at every run. */
export function createRandom(seed = 1) {
  let state = seed * 2654435761;
  return (from = 0, to = 1) => {
    state = (Math.imul(state ^ (state >>> 15), 0x2c1b3c6d) + 0x9e3779b9) | 0;
    const mixed = Math.imul(state ^ (state >>> 13), 0x297a2d39);
    return from + (((mixed ^ (mixed >>> 16)) >>> 0) / 2 ** 32) * (to - from);
  };
}

/** "#ff8000" as amounts of light. */
export const parseColor = (/** @type {string} */ color) =>
  /** @type {Vector} */ ([1, 3, 5].map((at) => (Number.parseInt(color.slice(at, at + 2), 16) / 255) ** 2.2));

/** All things of a room, as triangles. */
export class Shapes {
  /** Each corner: place, normal, colour and grain, gloss, through, glow. */
  corners = /** @type {number[]} */ ([]);
  /** Three corners each. */
  triangles = /** @type {number[]} */ ([]);

  /**
   * A net of points with their normals.
   * @param {[number, number]} cells
   * @param {(column: number, row: number) => [point: Vector, normal: Vector]} knot
   * @param {Material} material
   * @param {Place} place
   */
  net([columns, rows], knot, material, { at = [0, 0, 0], turn = 0, lean = 0 } = {}) {
    const { color, gloss = 0, through = 0, glow = 0, grain = 0 } = material;
    const [cosLean, sinLean, cosTurn, sinTurn] = [Math.cos(lean), Math.sin(lean), Math.cos(turn), Math.sin(turn)];
    const rotate = (/** @type {Vector} */ [x, y, z]) => {
      const [side, up] = [x * cosLean - y * sinLean, x * sinLean + y * cosLean];
      return /** @type {Vector} */ ([side * cosTurn + z * sinTurn, up, z * cosTurn - side * sinTurn]);
    };
    const start = this.corners.length / 13;
    for (let row = 0; row <= rows; row += 1) {
      for (let column = 0; column <= columns; column += 1) {
        const [point, normal] = knot(column, row);
        const look = [...parseColor(color), grain, gloss, through, glow];
        this.corners.push(...add(rotate(point), at), ...rotate(normal), ...look);
        if (!row || !column) continue;
        const last = start + row * (columns + 1) + column;
        const above = last - columns - 1;
        this.triangles.push(above - 1, above, last - 1, last - 1, above, last);
      }
    }
  }

  /**
   * A surface whose points `shape` finds for two numbers from 0 to 1.
   * @param {(u: number, v: number) => Vector} shape
   * @param {[number, number]} cells
   * @param {Material} material
   * @param {Place} [place]
   */
  surface(shape, cells, material, place) {
    const knot = (/** @type {number} */ column, /** @type {number} */ row) => {
      const [u, v] = [column / cells[0], row / cells[1]];
      const point = shape(u, v);
      // Towards the middle, since beyond the rim there is nothing.
      const [du, dv] = [u > 0.5 ? -1e-4 : 1e-4, v > 0.5 ? -1e-4 : 1e-4];
      const [along, across] = [add(shape(u + du, v), point, -1), add(shape(u, v + dv), point, -1)];
      const normal = add([0, 0, 0], unit(cross(along, across)), Math.sign(du * dv));
      return /** @type {[Vector, Vector]} */ ([point, normal]);
    };
    this.net(cells, knot, material, place);
  }

  /**
   * A box with round edges; with much `round` a cushion.
   * @param {Vector} size
   * @param {Material} material
   * @param {Place} place Its middle.
   */
  box(size, material, place, round = 0.006, steps = 2) {
    const radius = Math.min(round, ...size.map((length) => length / 2));
    // A ball whose eight parts are moved to the corners: the flat faces are what lies between them.
    const part = (/** @type {number} */ index) => Math.floor(index / (steps + 1));
    const angle = (/** @type {number} */ index) => ((part(index) + (index % (steps + 1)) / steps) * Math.PI) / 2;
    const knot = (/** @type {number} */ column, /** @type {number} */ row) => {
      const [quarter, lastRow] = [part(column) % 4, 2 * steps + 3];
      const isMiddle = row === 0 || row === lastRow;
      const up = Math.PI / 2 - angle(Math.min(Math.max(row - 1, 0), lastRow - 2));
      const [around, out] = [angle(column), Math.cos(up)];
      const normal = /** @type {Vector} */ ([out * Math.cos(around), Math.sin(up), out * Math.sin(around)]);
      const signs = [quarter % 3 ? -1 : 1, row < lastRow / 2 ? 1 : -1, quarter < 2 ? 1 : -1];
      const point = normal.map((length, axis) =>
        isMiddle && axis !== 1 ? 0 : (signs[axis] ?? 1) * ((size[axis] ?? 0) / 2 - radius) + length * radius,
      );
      return /** @type {[Vector, Vector]} */ ([point, normal]);
    };
    this.net([4 * steps + 4, 2 * steps + 3], knot, material, place);
  }

  /** Cuts large triangles into small ones: the shadows that they throw near a light are not exact. */
  cutLarge(/** @type {number} */ longest) {
    const rest = this.triangles;
    this.triangles = [];
    while (rest.length) {
      const [a = 0, b = 0, c = 0] = rest.splice(-3);
      const sides = /** @type {const} */ ([
        [a, b, c],
        [b, c, a],
        [c, a, b],
      ]).map(([from, to, other]) => {
        const side = add(this.#getPoint(to), this.#getPoint(from), -1);
        return { from, to, other, side, length: Math.hypot(...side) };
      });
      const { from, to, other, side, length } = sides.reduce((one, next) => (next.length > one.length ? next : one));
      const area = Math.hypot(...cross(side, add(this.#getPoint(other), this.#getPoint(from), -1)));
      // The edge of a sharp box has no width.
      if (area < 1e-9) continue;
      if (length <= longest) this.triangles.push(a, b, c);
      else {
        const middle = Array.from(
          { length: 13 },
          (_, index) => ((this.corners[from * 13 + index] ?? 0) + (this.corners[to * 13 + index] ?? 0)) / 2,
        );
        const cut = this.corners.push(...middle) / 13 - 1;
        rest.push(from, cut, other, cut, to, other);
      }
    }
  }

  #getPoint(/** @type {number} */ corner) {
    const [x = 0, y = 0, z = 0] = this.corners.slice(corner * 13, corner * 13 + 3);
    return /** @type {Vector} */ ([x, y, z]);
  }

  /**
   * What a potter's wheel makes.
   * @param {string} profile Radii and heights from the bottom to the top: "0 0, 0.1 0.02, 0.08 0.3".
   * @param {Material} material
   * @param {Place} place
   */
  turned(profile, material, place, size = 1) {
    const knots = profile.split(', ').map((knot) => knot.split(' ').map((length) => Number(length) * size));
    const shape = (/** @type {number} */ u, /** @type {number} */ v) => {
      const at = Math.min(Math.max(v, 0), 0.99999) * (knots.length - 1);
      const [part, index] = [at % 1, Math.floor(at)];
      const points = [-1, 0, 1, 2].map(
        (step) => knots[Math.min(Math.max(index + step, 0), knots.length - 1)] ?? [0, 0],
      );
      // A smooth line through all points.
      const [radius = 0, height = 0] = [0, 1].map((axis) => {
        const [a = 0, b = 0, c = 0, d = 0] = points.map((point) => point[axis] ?? 0);
        return b + 0.5 * part * (c - a + part * (2 * a - 5 * b + 4 * c - d + part * (3 * (b - c) + d - a)));
      });
      return /** @type {Vector} */ ([radius * Math.cos(u * 2 * Math.PI), height, -radius * Math.sin(u * 2 * Math.PI)]);
    };
    this.surface(shape, [24, (knots.length - 1) * 3], material, place);
  }

  /**
   * A leaf that rises, and bends down under its weight.
   * @param {Material} material
   * @param {Place} place
   * @param {{ length: number, width: number, rise: number, bend: number }} form
   */
  leaf(material, place, { length, width, rise, bend }) {
    const shape = (/** @type {number} */ u, /** @type {number} */ v) => {
      const angle = rise - (bend * v) / 2;
      const half = width * Math.sin(Math.PI * Math.min(Math.max(v, 0.001), 0.999) ** 0.8) ** 0.8 * (u - 0.5);
      const [out, up] = [Math.cos(angle) * v * length, Math.sin(angle) * v * length + Math.abs(half) * 0.25];
      return /** @type {Vector} */ ([out, up, half]);
    };
    this.surface(shape, [2, 4], material, place);
  }

  /** A twig or a leg between two points. */
  stick(
    /** @type {Vector} */ from,
    /** @type {Vector} */ to,
    /** @type {number} */ radius,
    /** @type {Material} */ material,
  ) {
    const along = add(to, from, -1);
    const side = unit(cross(along, Math.abs(along[1]) > Math.abs(along[0]) ? [1, 0, 0] : [0, 1, 0]));
    const other = unit(cross(along, side));
    this.surface(
      (u, v) =>
        add(
          add(add(from, along, v), side, radius * Math.cos(u * 2 * Math.PI)),
          other,
          radius * Math.sin(u * 2 * Math.PI),
        ),
      [5, 1],
      material,
    );
  }
}
