// @ts-check
import { add, createRandom, cross, dot, unit } from './shapes.mjs';

/** @typedef {import('./shapes.mjs').Vector} Vector */
/** A window or a lamp: a corner and two sides; it shines to where the sides' cross product points. */
/** @typedef {{ corner: Vector, sides: [Vector, Vector], light: Vector }} Pane */
/** @typedef {{ panes: Pane[], sun?: { towards: Vector, light: Vector } }} Lighting */

const bounces = 3;
const scale = (/** @type {Vector} */ light, /** @type {number} */ by) => add([0, 0, 0], light, by);

/**
 * Many small lights that together light a room as its windows, lamps and walls do: where light falls on something, a new
 * small light takes its colour and shines on. A `place` that ends with 0 is the way to the sun.
 * @param {Lighting} lighting
 * @param {import('./shapes.mjs').Shapes} shapes
 * @param {number} count
 */
export function createLights({ panes, sun }, shapes, count) {
  const random = createRandom(7);
  const sources = panes.map(({ corner, sides, light }) => {
    const across = cross(...sides);
    const area = Math.hypot(...across);
    return { corner, sides, light, area, facing: unit(across), power: area * (light[0] + light[1] + light[2]) };
  });
  const power = sources.reduce((sum, source) => sum + source.power, 0);

  /** @type {{ place: number[], facing: Vector, light: Vector }[]} */
  const lights = [];
  const sunCount = sun ? Math.round(count * 0.16) : 0;
  if (sun) {
    for (let index = 0; index < sunCount; index += 1) {
      // The sun is a disc, here a little larger than the real one.
      const [angle, radius] = [index * 2.4, 0.006 * Math.sqrt((index + 0.5) / sunCount)];
      const [side, up] = [Math.cos(angle) * radius, Math.sin(angle) * radius];
      const towards = unit(add(unit(sun.towards), [side, up, up]));
      lights.push({ place: [...towards, 0], facing: scale(towards, -1), light: scale(sun.light, 1 / sunCount) });
    }
  }
  for (const { corner, sides, light, area, facing, power: own } of sources) {
    const parts = Math.max(1, Math.round(((count * 0.4 - sunCount) * own) / power));
    for (let index = 0; index < parts; index += 1) {
      const [u, v] = [(index + 0.5) / parts, ((index + 0.5) * 0.618034) % 1];
      const place = add(add(corner, sides[0], u), sides[1], v);
      lights.push({ place: [...place, 1], facing, light: scale(light, area / parts) });
    }
  }

  const paths = Math.ceil((count - lights.length) / bounces);
  for (let path = 0; path < paths; path += 1) {
    // Every second path is the sun's, through the same windows.
    const isSun = sun && path % 2 === 0;
    let choice = ((path * 0.754877) % 1) * power;
    const source = sources.find((one) => (choice -= one.power) < 0) ?? sources[0];
    if (!source) break;
    const { corner, sides, light, area, facing } = source;
    const expected = (source.power / power) * (sun ? paths / 2 : paths);
    let from = add(add(corner, sides[0], random()), sides[1], random());
    let way = isSun ? scale(unit(sun.towards), -1) : scatter(facing, random);
    let left = isSun
      ? scale(sun.light, (Math.max(0, dot(way, facing)) * area) / expected)
      : scale(light, (Math.PI * area) / expected);
    for (let bounce = 0; bounce < bounces; bounce += 1) {
      const hit = findHit(from, way, shapes);
      if (!hit) break;
      left = [left[0] * hit.color[0], left[1] * hit.color[1], left[2] * hit.color[2]];
      lights.push({ place: [...hit.point, 1], facing: hit.normal, light: scale(left, 1 / Math.PI) });
      [from, way] = [hit.point, scatter(hit.normal, random)];
    }
  }
  return lights.map((light) => ({ ...light, matrix: look(light) }));
}

/** More often straight ahead than to the side, as from a dull surface. */
function scatter(/** @type {Vector} */ normal, /** @type {ReturnType<typeof createRandom>} */ random) {
  const [height, angle] = [random(-1, 1), random(0, 2 * Math.PI)];
  const round = Math.sqrt(1 - height * height);
  return unit(add(normal, [round * Math.cos(angle), height, round * Math.sin(angle)], 0.999));
}

/** The nearest triangle on the way, with its colour. */
function findHit(
  /** @type {Vector} */ from,
  /** @type {Vector} */ way,
  /** @type {import('./shapes.mjs').Shapes} */ shapes,
) {
  const { corners, triangles } = shapes;
  const read = (/** @type {number} */ triangle, /** @type {number} */ corner, offset = 0) => {
    const start = (triangles[triangle + corner] ?? 0) * 13 + offset;
    return /** @type {Vector} */ ([corners[start], corners[start + 1], corners[start + 2]]);
  };
  let [nearest, found] = [Infinity, -1];
  for (let triangle = 0; triangle < triangles.length; triangle += 3) {
    const first = read(triangle, 0);
    const [u, v] = [add(read(triangle, 1), first, -1), add(read(triangle, 2), first, -1)];
    const across = cross(way, v);
    const size = dot(u, across);
    if (Math.abs(size) < 1e-12) continue;
    const start = add(from, first, -1);
    const partU = dot(start, across) / size;
    if (partU < 0 || partU > 1) continue;
    const other = cross(start, u);
    const partV = dot(way, other) / size;
    const far = dot(v, other) / size;
    if (partV >= 0 && partU + partV <= 1 && far > 1e-3 && far < nearest) [nearest, found] = [far, triangle];
  }
  if (found < 0) return;
  const normal = read(found, 0, 3);
  const side = dot(normal, way) > 0 ? -1 : 1;
  return { point: add(from, way, nearest - 1e-3), normal: add([0, 0, 0], normal, side), color: read(found, 0, 6) };
}

/** What a light sees, as a matrix: nearly half of the world, or for the sun the whole room. */
function look(/** @type {{ place: number[], facing: Vector }} */ { place: [x = 0, y = 0, z = 0, isNear], facing }) {
  const ahead = unit(facing);
  const side = unit(cross(ahead, Math.abs(ahead[1]) > 0.9 ? [1, 0, 0] : [0, 1, 0]));
  const up = cross(side, ahead);
  if (!isNear) return toMatrix([0, 1.2, -1.5], side, up, ahead, [1 / 4.5, 1 / 4.5], undefined);
  return toMatrix([x, y, z], side, up, ahead, [0.2, 0.2], [0.12, 9]);
}

/**
 * @param {Vector} eye @param {Vector} side @param {Vector} up @param {Vector} ahead @param {[number, number]} zoom
 * @param {[near: number, far: number] | undefined} range None for parallel light.
 */
export function toMatrix(eye, side, up, ahead, [zoomX, zoomY], range) {
  const [near, far] = range ?? [0, 0];
  const depth = range ? (far + near) / (far - near) : 1 / 9;
  const shift = range ? (-2 * far * near) / (far - near) : 0;
  const rows = /** @type {[Vector, number, number][]} */ ([
    [side, zoomX, 0],
    [up, zoomY, 0],
    [ahead, depth, shift],
    [ahead, range ? 1 : 0, range ? 0 : 1],
  ]);
  const lines = rows.map(([axis, factor, more]) => [...add([0, 0, 0], axis, factor), more - dot(axis, eye) * factor]);
  return [0, 1, 2, 3].flatMap((column) => lines.map((line) => line[column] ?? 0));
}
