// @ts-check
import {
  buildRoom,
  hangCurtain,
  hangPicture,
  putBooks,
  putLamp,
  putPerson,
  putPlant,
  putShelf,
  putSideboard,
  putSofa,
  putVase,
} from './furniture.mjs';

/** @typedef {import('./shapes.mjs').Shapes} Shapes */
/** @typedef {import('./light.mjs').Lighting} Lighting */

const daylight = /** @type {import('./shapes.mjs').Vector} */ ([10, 10.6, 11]);
/**
 * Blue is nearly three times red here, and the whole is some 18 to 45 times weaker than
 * `daylight`, so a room that uses it needs lamps to be seen by.
 */
const dusk = /** @type {import('./shapes.mjs').Vector} */ ([0.22, 0.32, 0.6]);
/**
 * All rows of books get this same list, so a changed colour shows in several rooms at once.
 */
const spines = [
  '#c9bda6',
  '#8d5a3c',
  '#44586a',
  '#d9cfbd',
  '#7b8471',
  '#5b3a32',
  '#a98f62',
  '#2f3f4c',
  '#b5695a',
  '#e3dccd',
];
/**
 * The light's shader takes 0.6 of `through`: with 0.9, cloth lit straight from behind shows 0.54
 * of what it would show if lit from the front.
 */
const linen = { color: '#efe8da', through: 0.9 };

/** Each room is furnished, and answers its light. @type {Record<string, (shapes: Shapes) => Lighting>} */
export const rooms = {
  // Adds its things to the caller's `shapes` and answers only the light, as the other rooms do.
  // Nothing here empties `shapes`, so a second call with the same object would draw the rod and
  // its neighbours twice.
  livingRoom(shapes) {
    const panes = buildRoom(shapes, {
      wall: '#e4ddd0',
      back: { from: [-2.35, 0.75], to: [-1.05, 2.3], light: daylight },
      left: { from: [-2.2, 0.4], to: [0, 2.5], light: daylight },
    });
    // The back opening begins at x -2.35. This curtain is put 0.25 further out, half of the 0.5
    // passed as the next number, so it hangs beside the glass. Move both curtains and the rod with
    // the opening.
    hangCurtain(shapes, [-2.6, 2.5, -4.05], 0.5, linen, 6);
    hangCurtain(shapes, [-0.82, 2.5, -4.05], 0.5, linen, 6);
    // The rod shares the curtains' z. Its middle is at 2.52 and its radius 0.012, so its
    // underside, at 2.508, just clears their 2.5.
    shapes.stick([-2.85, 2.52, -4.05], [-0.5, 2.52, -4.05], 0.012, { color: '#a8895a', gloss: 0.8 });
    putSofa(shapes, [-1.95, 0, -3.35], 1.8, '#a9a596', ['#a4663f', '#7f8a74', '#e5dccb'], 0.12);
    // The height 0.78 comes back as the y of the vases, the books and the lamp below. Change them
    // together, or they float or sink in.
    putSideboard(shapes, [1.75, 0, -3.93], [1.9, 0.78, 0.44]);
    hangPicture(shapes, [1.35, 1.58, -4.2], [0.6, 0.78], ['#e6d3b8', '#c58f66', '#6f7f78', '#3f5456']);
    hangPicture(shapes, [2.08, 1.5, -4.2], [0.46, 0.6], ['#dfe3dc', '#a9b8a6', '#5e7360'], '#3a332c');
    putVase(shapes, [1.05, 0.78, -3.95], 'round', '#cfc3ae', 1.1, 7);
    putBooks(shapes, [1.42, 0.78, -3.95], 0.3, spines, 3, 0.24);
    putVase(shapes, [1.95, 0.78, -3.88], 'bowl', '#8a9a95', 1);
    // `putLamp` also answers light, which has to be joined to the panes in the return value. The
    // power 0.06 is small beside the 0.4 to 1.1 of the other rooms' lamps, as daylight does the
    // work here.
    const lamp = putLamp(shapes, [2.4, 0.78, -3.95], { height: 0.52, foot: '#d8cfbf', power: 0.06 });
    // Points to the sun, not along its rays: they fall to the right and towards the back wall,
    // only about 9 degrees steep, and so reach far into the room.
    return { panes: [...panes, ...lamp], sun: { towards: [-1, 0.2, 0.75], light: [12, 9.6, 6.8] } };
  },

  study(shapes) {
    const panes = buildRoom(shapes, {
      wall: '#71827a',
      floor: '#8a6444',
      left: { from: [-2.2, 0.4], to: [0.3, 2.5], light: [9, 9.5, 10] },
    });
    const heights = putShelf(shapes, [1.95, 0.1, -4.02], [1.6, 2.4, 0.32], 7, '#8b6543');
    // The last height is left out, so nothing is put there. The remainders of `board` vary the
    // boards without chance.
    for (const [board, y] of heights.slice(0, -1).entries()) {
      // Odd boards start their books 0.22 further right, which leaves room for the vase at 1.3.
      const start = board % 2 ? 1.42 : 1.2;
      // Rows end at 2.5 whatever their start: 1.2 + 1.3 or 1.42 + 1.08. Boards 1 and 4 get only
      // 0.95 and end at 2.37 and 2.15, to leave a place for the bowl at 2.52.
      putBooks(shapes, [start, y, -4.0], board % 3 === 1 ? 0.95 : 1.3 - (start - 1.2), spines, board + 2, 0.3);
      if (board % 2) putVase(shapes, [1.3, y, -3.97], board === 3 ? 'round' : 'bottle', '#c9b99a', 0.75);
      // Uses the same condition as the short row above; if only one of them changes, bowl and
      // books meet. Board 1 has both a bottle and a bowl.
      if (board % 3 === 1) putVase(shapes, [2.52, y, -3.97], 'bowl', '#7d8f8d', 0.8);
    }
    putSofa(shapes, [-1.75, 0, -3.3], 0.98, '#8c5a3a', ['#d8cbb2'], 0.5);
    const lamp = putLamp(shapes, [-2.28, 0, -3.85], { height: 1.6, shade: 0.19, power: 0.4 });
    hangPicture(shapes, [-1.45, 1.62, -4.2], [0.8, 0.6], ['#d8c7a6', '#a98a62', '#5c6a5c', '#2f3c38'], '#b08a52');
    putPlant(shapes, [-0.95, 0, -3.75], 'blades', 1.45, '#c2b49c', 4);
    return { panes: [...panes, ...lamp] };
  },

  office(shapes) {
    const panes = buildRoom(shapes, {
      wall: '#edeae4',
      floor: '#c9ad86',
      left: { from: [-2.4, 0.3], to: [0.5, 2.55], light: daylight },
    });
    // Two levels: things stand at 1.32 and at 1.32 + 0.46 = 1.78. Both numbers are repeated below,
    // so a moved shelf needs its things moved too.
    putShelf(shapes, [1.75, 1.32, -4.06], [1.5, 0.46, 0.26], 2, '#c39b6c', false);
    putBooks(shapes, [1.1, 1.32, -4.03], 0.42, spines, 5, 0.25);
    putVase(shapes, [1.75, 1.32, -4.05], 'tall', '#a9b5ae', 0.7);
    putPlant(shapes, [2.25, 1.32, -4.03], 'blades', 0.42, '#e8e2d6', 3);
    putPlant(shapes, [1.3, 1.78, -4.03], 'trailing', 1.2, '#e8e2d6', 2);
    putBooks(shapes, [1.75, 1.78, -4.03], 0.36, spines, 9, 0.23);
    putVase(shapes, [2.32, 1.78, -4.05], 'round', '#c77f5b', 0.75);
    putSideboard(shapes, [1.75, 0, -3.93], [1.7, 0.72, 0.44], '#c39b6c');
    putVase(shapes, [1.25, 0.72, -3.9], 'bowl', '#56706e', 1.1);
    putPlant(shapes, [-1.75, 0, -3.55], 'fig', 1.45, '#d9d2c5', 2);
    putPlant(shapes, [-2.5, 0, -3.7], 'blades', 1.2, '#8d9a90', 5);
    return { panes };
  },

  /** The sun on a plain wall. */
  shade(shapes) {
    // About half as bright as `daylight`, so that the patches of sun stand out against the rest of
    // the wall.
    const panes = buildRoom(shapes, {
      wall: '#e8dccb',
      floor: '#c4a37c',
      left: { from: [-2.6, 0.3], to: [0.2, 2.6], light: [5, 5.6, 6.2], bars: 2 },
    });
    putShelf(shapes, [1.85, 0.45, -3.95], [1.5, 0, 0.36], 1, '#a9825a', false);
    // Two legs, 0.42 high with their middle at 0.21, stand exactly on the floor and end 0.03 below
    // the level of the vases. Grain 3 is drawn out along y, as suits upright wood.
    for (const x of [1.2, 2.5])
      shapes.box([0.05, 0.42, 0.32], { color: '#a9825a', grain: 3 }, { at: [x, 0.21, -3.95] });
    putVase(shapes, [1.45, 0.45, -3.95], 'tall', '#f0e9dd', 1.3, 8);
    putVase(shapes, [1.85, 0.45, -3.9], 'round', '#b9714c', 1);
    putBooks(shapes, [2.1, 0.45, -3.95], 0.3, spines, 12, 0.24);
    return { panes, sun: { towards: [-1, 0.26, 0.8], light: [13, 10.5, 7.4] } };
  },

  /** An evening at home: lamps, and the window is blue. */
  evening(shapes) {
    const panes = buildRoom(shapes, {
      wall: '#d6cab8',
      floor: '#8f6a48',
      back: { from: [0.95, 0.8], to: [2.5, 2.25], light: dusk },
    });
    // Thicker than `linen`: from behind it shows 0.5 * 0.6 = 0.3 of the light.
    const cloth = { color: '#b7a78e', through: 0.5 };
    hangCurtain(shapes, [0.78, 2.5, -4.03], 0.42, cloth, 5);
    hangCurtain(shapes, [2.68, 2.5, -4.03], 0.42, cloth, 5);
    shapes.stick([0.5, 2.52, -4.03], [2.88, 2.52, -4.03], 0.012, { color: '#a8895a', gloss: 0.8 });
    putSideboard(shapes, [-1.8, 0, -3.93], [1.9, 0.74, 0.44], '#8b6543');
    const lamp = putLamp(shapes, [-2.35, 0.74, -3.92], { height: 0.55, foot: '#5f7672', power: 0.4 });
    putBooks(shapes, [-2.05, 0.74, -3.95], 0.38, spines, 8, 0.25);
    putVase(shapes, [-1.3, 0.74, -3.92], 'round', '#b9714c', 1, 6);
    hangPicture(shapes, [-1.6, 1.65, -4.2], [0.8, 0.6], ['#e0d2b8', '#b78d63', '#74806f', '#3d4c49'], '#5a4230');
    // Stands in the window: z -4.2 is where pictures hang on the back wall, and y 0.805 is just
    // above the opening's lower edge at 0.8. Raise both together.
    putPlant(shapes, [1.35, 0.805, -4.2], 'blades', 0.4, '#d9d2c5', 3);
    const second = putLamp(shapes, [2.62, 0, -3.3], { height: 1.5, shade: 0.19, power: 0.6 });
    // Both lamps must be in the list; with the window at dusk they give most of the light.
    return { panes: [...panes, ...lamp, ...second] };
  },

  /** High above the town at night. */
  loft(shapes) {
    // The wide window gives hardly any light, so the two lamps below have the highest powers of
    // all the rooms.
    const panes = buildRoom(shapes, {
      wall: '#7d766c',
      floor: '#8a6a4e',
      back: { from: [-2.7, 0.45], to: [2.7, 2.55], light: [0.1, 0.12, 0.2], bars: 3 },
    });
    putSideboard(shapes, [-1.9, 0, -3.8], [1.5, 0.6, 0.42], '#5d4433');
    const lamp = putLamp(shapes, [-2.3, 0.6, -3.8], { height: 0.5, foot: '#a98f62', power: 1.1 });
    putBooks(shapes, [-1.95, 0.6, -3.82], 0.3, spines, 8, 0.22);
    putPlant(shapes, [2.2, 0, -3.6], 'fig', 1.15, '#3c3a38', 6);
    const second = putLamp(shapes, [1.55, 0, -3.75], { height: 1.45, shade: 0.18, power: 0.9 });
    return { panes: [...panes, ...lamp, ...second] };
  },

  /** A wide window to the sea. */
  terrace(shapes) {
    const panes = buildRoom(shapes, {
      wall: '#ece7dd',
      floor: '#cdb08a',
      back: { from: [-2.2, 0.4], to: [2.2, 2.45], light: [6, 6.3, 6.6], bars: 1 },
      left: { from: [-1.4, 0.4], to: [0.8, 2.5], light: daylight },
    });
    // The opening reaches to 2.2 on both sides, and the curtains are put at 2.4, mirrored, under a
    // rod that runs on to 2.88.
    hangCurtain(shapes, [-2.4, 2.58, -4.03], 0.8, linen, 8);
    hangCurtain(shapes, [2.4, 2.58, -4.03], 0.8, linen, 8);
    shapes.stick([-2.88, 2.6, -4.03], [2.88, 2.6, -4.03], 0.012, { color: '#a8895a', gloss: 0.8 });
    putSofa(shapes, [-1.85, 0, -3.2], 0.98, '#cfc6b6', ['#5f8288'], 0.5);
    putPlant(shapes, [1.95, 0, -3.35], 'palm', 1, '#b7a58c', 3);
    return { panes };
  },

  /** A hut in the mountains. */
  hut(shapes) {
    // Grain 2 is fine across and drawn out along x, like boards that lie.
    const panes = buildRoom(shapes, {
      wall: '#c7a27a',
      wallGrain: 2,
      floor: '#9a7350',
      back: { from: [0.75, 0.75], to: [2.65, 2.3], light: [6, 6, 6], bars: 1 },
      left: { from: [-1.6, 0.5], to: [0.6, 2.4], light: daylight },
    });
    putShelf(shapes, [-1.8, 1.5, -4.06], [1.5, 0, 0.26], 1, '#7c5738', false);
    putBooks(shapes, [-2.45, 1.5, -4.03], 0.5, spines, 15, 0.25);
    putVase(shapes, [-1.65, 1.5, -4.05], 'bottle', '#e6ddcc', 0.9);
    putVase(shapes, [-1.3, 1.5, -4.05], 'bowl', '#6f8a86', 0.8);
    putSofa(shapes, [-1.75, 0, -3.35], 1.7, '#7d7a70', ['#e3dccd', '#a4563c'], 0.1);
    // On the lower edge of the back opening again: 0.75 and a little more.
    putPlant(shapes, [1.1, 0.755, -4.2], 'blades', 0.42, '#d9d2c5', 3);
    return { panes };
  },

  /** Somebody at home: skin, plants and cloth show what a colour filter does. */
  portrait(shapes) {
    const panes = buildRoom(shapes, {
      wall: '#c9d0cb',
      left: { from: [-2.4, 0.4], to: [0.2, 2.5], light: daylight },
    });
    putPlant(shapes, [-1.15, 0, -3.1], 'fig', 1.2, '#d9d2c5', 4);
    putShelf(shapes, [1.05, 1.12, -4.06], [1.1, 0, 0.26], 1, '#a9825a', false);
    putBooks(shapes, [0.95, 1.12, -4.03], 0.5, spines, 5, 0.27);
    putVase(shapes, [0.72, 1.12, -4.05], 'round', '#c2663c', 1);
    hangPicture(shapes, [1.0, 1.85, -4.2], [0.7, 0.5], ['#e6d3b8', '#c58f66', '#6f7f78', '#3f5456']);
    // Far in front of the rest, 3.3 from the back wall, so plants and shelf remain behind the
    // person.
    putPerson(shapes, [0, 1.2, -0.9]);
    // Higher than the other suns, about 20 degrees, and little more than half as strong.
    return { panes, sun: { towards: [-1, 0.5, 0.9], light: [7, 5.8, 4.4] } };
  },
};
