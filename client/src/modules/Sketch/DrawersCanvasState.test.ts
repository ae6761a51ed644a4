/*
 * Drives the drawing state as local and remote drawers would, with strokes in canvas pixels and
 * primitives in fractions of the shown content. Each test starts from a fresh state whose geometry
 * is already set, then reads back the visible entries, the history of each drawer and the place of
 * their name. The expected numbers all come from that starting geometry, so changing it or the
 * sample shapes shifts them throughout.
 */
import { expect, test } from 'vitest';
import { getCanvasContainPadding } from '#shared/containedPicture.ts';
import type { DrawPath, Primitive } from './drawingModel.ts';
import { DrawersCanvasState } from './DrawersCanvasState.ts';

/**
 * The single point is the middle of the content: 400 / 800 across, and (400 - 100) / 600 down,
 * since the content starts 100 pixels below the top of the canvas.
 */
const stroke = (fields: Partial<DrawPath> = {}): DrawPath => ({
  paths: [{ x: 400, y: 400 }],
  strokeWidth: 8,
  strokeColor: '#ff0000',
  drawMode: true,
  startTimestamp: 0,
  endTimestamp: 0,
  ...fields,
});
const eraser = (x: number, y: number) => stroke({ drawMode: false, paths: [{ x, y }] });
/**
 * In the starting geometry this covers 80 to 320 across and 220 to 460 down, so an eraser at (200,
 * 340) hits its centre.
 */
const figure: Primitive = {
  type: 'figureBox',
  data: { x: 0.1, y: 0.2, width: 0.3, height: 0.4, figureType: 'ellipse', strokeColor: '#f00', strokeWidth: 0.01 },
};

/** Content of 800 x 600 in a canvas of 800 x 800. */
function createState() {
  // The content fits at its full size, which leaves bands of 100 pixels above and below it.
  const state = new DrawersCanvasState();
  state.syncGeometry(getCanvasContainPadding(800, 800, 800, 600));
  return {
    state,
    draw: (drawerId: string, ...paths: DrawPath[]) => state.onPathsHandler({ paths, drawerId, name: drawerId }),
    place: (drawerId: string, primitive = figure) => state.onPrimitiveHandler({ drawerId, name: drawerId, primitive }),
  };
}
const typesOf = (state: DrawersCanvasState) => state.activeEntries.map(({ type }) => type).join();

test('a drawer steps through their own history, and a new stroke ends what was undone', () => {
  const { state, draw, place } = createState();
  draw('anna', stroke(), stroke());
  place('boris');
  const before = state.activeEntries;
  state.undo('anna');
  expect(typesOf(state)).toBe('pencil,figureBox');
  state.redo('anna');
  expect(state.activeEntries).toEqual(before);

  // Five steps are more than the two strokes there are: the surplus is ignored, and the figure of
  // the other drawer stays.
  state.onUndoRedoDrawerActionsHandler(5, 'anna');
  expect([state.canUndo('anna'), state.canRedo('anna'), typesOf(state)]).toEqual([false, true, 'figureBox']);
  expect(state.stack.get('anna')!.labelAnchor).toBeUndefined();
  draw('anna', stroke());
  expect([state.canUndo('anna'), state.canRedo('anna')]).toEqual([true, false]);

  // Undoing for an unknown drawer must not create a history for them, so the two known ones
  // remain.
  state.undo('nobody');
  expect([state.canUndo('nobody'), state.canRedo('nobody'), state.stack.size]).toEqual([false, false, 2]);
});

test('the list of entries stays the same while nothing changes in it', () => {
  const { state, draw } = createState();
  draw('anna', stroke());
  const before = state.activeEntries;
  // A message without strokes must keep the very same array, not just an equal one, so the check
  // is on identity.
  draw('boris');
  expect(state.activeEntries).toBe(before);
});

test('remote erasers hide the own primitives of their drawer, the local one hides all that it touches', () => {
  const { state, draw, place } = createState();
  place('anna');
  place('boris');
  // Both figures lie under this point, yet only that of the drawer who erases disappears.
  draw('anna', eraser(200, 340));
  expect(state.drawingPrimitives.map(({ groupId }) => groupId)).toEqual(['boris']);
  expect(state.stack.get('anna')!.labelAnchor, 'nothing of anna is left to be named').toBeUndefined();

  const paths = [eraser(200, 340), eraser(210, 340)];
  state.onPathsHandler({ paths, drawerId: 'me', name: 'Me' }, { canEraseAnyPrimitive: true });
  expect(state.drawingPrimitives).toEqual([]);
  // Eraser strokes are kept as pencil entries. The two of them share one erase entry for the
  // primitives they hide, and it comes last, so a single undo brings those back.
  expect(state.stack.get('me')!.entries.map(({ type }) => type)).toEqual(['pencil', 'pencil', 'erase']);
  state.undo('me');
  // The figure of anna stays hidden, because her own eraser still covers it.
  expect(state.drawingPrimitives.map(({ groupId }) => groupId)).toEqual(['boris']);
});

test('peers place only primitives', () => {
  const { state, place } = createState();
  place('anna', { type: 'pencil', data: {} } as unknown as Primitive);
  state.onPrimitiveHandler({ drawerId: 'anna', name: 'Anna' });
  expect(state.stack.size).toBe(0);
});

test('names stand off a line by its width, and at the corner of a figure', () => {
  const { state, place } = createState();
  place('anna');
  expect(state.stack.get('anna')!.labelAnchor).toEqual({
    x: 320,
    y: expect.closeTo(460),
    align: 'right',
    valign: 'top',
  });
  const line = { x: 0.5, y: 0.5, width: 0.1, height: 0.1, color: '#f00', strokeWidth: 0.01 };
  place('anna', { type: 'line', data: { ...line, direction: 'topLeftToBottomRight', arrowheads: 'none' } });
  // The name now belongs to the newer line. Its stroke is 0.01 of the content width, 8 pixels, so
  // the name stands at 400 - 8 = 392.
  expect(state.stack.get('anna')!.labelAnchor).toEqual({ x: 400, y: 392, align: 'left', valign: 'bottom' });
});

test('strokes move with their content once it has moved by half a pixel', () => {
  const { state, draw } = createState();
  draw('anna', stroke(), stroke());
  state.undo('anna');
  const content = state.referenceRect!;
  // Content without a width gives no scale to convert by, so it is refused and the former geometry
  // stays.
  expect(state.syncGeometry({ ...content, imageWidth: 0 })).toBe(false);
  expect(state.syncGeometry({ ...content, offsetX: 0.4 })).toBe(false);
  expect(state.referenceRect).toBe(content);

  // The content shrinks to 400 x 300 with 200 pixels free on either side. Its middle moves to (200
  // + 200, 150), and the stroke width halves from 8 to 4.
  expect(state.syncGeometry(getCanvasContainPadding(800, 300, 800, 600))).toBe(true);
  const { entries, labelAnchor } = state.stack.get('anna')!;
  for (const entry of entries) {
    expect(entry.data).toMatchObject({ path: { paths: [{ x: 400, y: 150 }], strokeWidth: 4 } });
  }
  expect(labelAnchor).toEqual({ x: 400, y: 150, align: 'center' });
});

test('four quarter turns bring everything back', () => {
  const { state, place } = createState();
  const box = { x: 0.1, y: 0.2, width: 0.3, height: 0.4 };
  const text = { lines: ['Hello'], fontSize: 0.1, lineHeight: 0.12, color: '#000', bgColor: '#fff', rotation: 270 };
  const line = { color: '#f00', strokeWidth: 0.02, direction: 'bottomLeftToTopRight', arrowheads: 'end' } as const;
  const primitives: Primitive[] = [
    figure,
    { type: 'textBox', data: { ...box, ...text } },
    { type: 'line', data: { ...box, ...line } },
  ];
  for (const primitive of primitives) place('anna', primitive);

  const size = { width: 800, height: 600 };
  // The size is that of the content before the turn. Clockwise, the new left is 1 - 0.2 - 0.4 =
  // 0.4, the new top is the old left, and width and height change places.
  state.applyRotation(size);
  const turned = { x: 0.4, y: 0.1, width: 0.4, height: 0.3 };
  const [turnedFigure, turnedText, turnedLine] = state.drawingPrimitives.map(({ data }) => data);
  for (const [side, value] of Object.entries(turned)) {
    expect(turnedFigure![side as keyof typeof turned], side).toBeCloseTo(value);
  }
  // The stroke keeps its 8 pixels, now measured against a width of 600. The text likewise keeps
  // its 60 pixels against a height of 800, which gives 0.075.
  expect(turnedFigure).toMatchObject({ strokeWidth: expect.closeTo(0.01 * (800 / 600)) });
  expect(turnedText).toMatchObject({ rotation: 0, fontSize: expect.closeTo(0.075) });
  expect(turnedLine).toMatchObject({ direction: 'topLeftToBottomRight' });

  // Each turn swaps the sides, so the size before it alternates between 600 x 800 and 800 x 600.
  for (const width of [600, 800, 600]) state.applyRotation({ width, height: 1400 - width });
  state.drawingPrimitives.forEach(({ data }, index) => {
    for (const [field, value] of Object.entries(primitives[index]!.data)) {
      expect(data[field as 'x']).toEqual(typeof value === 'number' ? expect.closeTo(value) : value);
    }
  });
});

test('each page keeps its own drawing and history, which follow its size and turns when it is shown again', () => {
  const { state, draw, place } = createState();
  draw('anna', stroke(), stroke());
  state.undo('anna');
  place('boris');
  expect(state.openPage(1, 0)).toBe(0);
  expect([state.activeEntries, state.canUndo('anna'), state.canRedo('anna')]).toEqual([[], false, false]);

  draw('anna', eraser(200, 340));
  expect(state.syncGeometry(getCanvasContainPadding(800, 300, 800, 600))).toBe(true);
  expect(state.openPage(1, 90), 'a turn of the open page').toBe(0);
  expect(state.openPage(0, 90), 'a turn that this page has missed').toBe(0);
  expect(typesOf(state)).toBe('pencil,figureBox');
  // The same geometry counts as a change once more, since this page was left before the content
  // shrank and its strokes still have to follow.
  expect(state.syncGeometry(getCanvasContainPadding(800, 300, 800, 600))).toBe(true);
  expect(state.activeEntries[0]!.data).toMatchObject({ path: { paths: [{ x: 400, y: 150 }], strokeWidth: 4 } });
  state.redo('anna');
  expect(typesOf(state)).toBe('pencil,pencil,figureBox');

  state.deleteFromAllPages({ drawerId: 'anna', notThis: false });
  expect([typesOf(state), state.hasDrawingOf('anna'), state.hasDrawingOf('boris')]).toEqual(['figureBox', false, true]);
  // Page 1 was first opened at 0 degrees and is now shown at 90, and that difference is returned.
  // It held only an eraser stroke of anna, so nothing is left there.
  expect(state.openPage(1, 90)).toBe(90);
  expect(state.stack.size).toBe(0);
  state.clearPages();
  // The figure of boris was still on this page before the clearing, so an empty stack shows that
  // kept pages are dropped too.
  expect(state.openPage(0, 0)).toBe(0);
  expect(state.stack.size).toBe(0);
});

test('the width of what is drawn follows the tool from the first choice on', () => {
  const { state } = createState();
  expect(state.strokeWidth).toBe(16);
  state.openAnnotationsPanel();
  expect(state).toMatchObject({
    strokeWidth: 8,
    isDrawingMode: true,
    isErasingMode: false,
    isPencilSettingsVisible: true,
  });
  // Each colour channel is at least 60 in hexadecimal, so the first colour is never a dark one.
  expect(state.strokeColor).toMatch(/^#([6-9a-f][\da-f]){3}$/);

  state.setActiveTool('eraser');
  state.setEraseWidth(30);
  expect(state).toMatchObject({ strokeWidth: 30, isDrawingMode: true, isErasingMode: true });
  // Opaque black is moved by one step in each channel, while its alpha stays as given.
  state.setStrokeColor('#000000FF');
  expect(state.strokeColor, 'no ink has the colour of erasers').toBe('#010101FF');
  state.closeAnnotationsPanel();
  expect(state).toMatchObject({ strokeWidth: 8, isDrawingMode: false, isPencilSettingsVisible: false });
});
