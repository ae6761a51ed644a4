// @ts-check
import { landscapes } from './landscapes.mjs';
import { createLights, toMatrix } from './light.mjs';
import { createPainter } from './painter.mjs';
import { rooms } from './rooms.mjs';
import { createShaders } from './shaders.mjs';
import { Shapes } from './shapes.mjs';

/**
 * A landscape, or a room before it. `blur` is how far out of focus a landscape is, as part of the picture's height.
 * @typedef {{ room?: string, view: string, exposure?: number, blur?: number }} Scene
 */

/**
 * Opens a page that draws a scene at any time from 0 to 1, as JPEG.
 * @param {import('playwright-core').Browser} browser
 * @param {Scene} scene
 * @param {{ width: number, height: number }} size
 */
export async function openScene(browser, scene, size) {
  const shapes = new Shapes();
  const lighting = scene.room ? rooms[scene.room]?.(shapes) : undefined;
  shapes.cutLarge(0.42);
  const eye = /** @type {import('./shapes.mjs').Vector} */ ([0, 1.2, 0]);
  // How much is seen, where it is sharp, and how wide the lens is.
  const [reach, focus, opening] = [0.345, 1.1, 0.0075];
  const zoom = /** @type {[number, number]} */ ([size.height / size.width / reach, 1 / reach]);
  const common = {
    eye,
    focus,
    reach,
    camera: toMatrix(eye, [1, 0, 0], [0, 1, 0], [0, 0, -1], zoom, [0.05, 30]),
  };
  // The larger the picture, the more is seen of single lights.
  const lights = lighting ? createLights(lighting, shapes, size.width * 0.2) : [];
  const lightsAtOnce = 6;
  const count = Math.ceil(lights.length / lightsAtOnce);
  /** Each time some lights of every kind, seen from another point of the lens. */
  const looks = Array.from({ length: count }, (_, look) => {
    const [radius, angle] = [opening * Math.sqrt((look + 0.5) / count), look * 2.399963];
    const lens = [
      radius * Math.cos(angle) * zoom[0],
      radius * Math.sin(angle) * zoom[1],
      (((look * 0.754878) % 1) - 0.5) * (2 / size.width),
      (((look * 0.56984) % 1) - 0.5) * (2 / size.height),
    ];
    const own = Array.from({ length: lightsAtOnce }, (__, index) => lights[look + index * count]);
    const collect = (/** @type {'place' | 'facing' | 'light'} */ key) =>
      own.flatMap((light) => light?.[key] ?? (key === 'place' ? [0, 1, 0, 0] : [0, 0, 0]));
    return {
      lens,
      lights: { place: collect('place'), facing: collect('facing'), light: collect('light') },
      matrices: own.map((light) => light?.matrix ?? common.camera),
    };
  });
  const landscape = landscapes[scene.view];
  if (!landscape) throw new Error(`No view ${scene.view}`);
  const blur = scene.blur ?? (lighting ? opening / focus / reach / 2 : 0);
  const page = await browser.newPage();
  await page.evaluate(
    `window.painter = (${createPainter})(${JSON.stringify({ ...size, lightsAtOnce, isBlurred: blur > 0.005 })})`,
  );
  const run = (/** @type {string} */ method, /** @type {unknown[]} */ ...values) =>
    page.evaluate(
      ([name, given]) => /** @type {any} */ (window).painter[name](...given),
      /** @type {const} */ ([method, values]),
    );
  const pack = (/** @type {Float32Array | Uint32Array} */ list) => Buffer.from(list.buffer).toString('base64');
  const shaders = createShaders(landscape, lightsAtOnce);
  await run('load', shaders, pack(new Float32Array(shapes.corners)), pack(new Uint32Array(shapes.triangles)));
  // In pieces, so that no call takes long.
  for (let index = 0; index < count; index += 10) {
    await run('paintRoom', looks.slice(index, index + 10), { ...common, share: 1 / count }, index === 0);
  }
  if (landscape.land) await run('paintLandscape', 'land', common, 1);
  return {
    async draw(/** @type {number} */ time) {
      await run('paintLandscape', 'view', { ...common, time }, 2);
      return Buffer.from(await run('develop', { blur, exposure: scene.exposure ?? 1 }), 'base64');
    },
    close: () => page.close(),
  };
}
