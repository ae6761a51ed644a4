/*
 * Plays a remote drawer's strokes into a view with no canvas and reads back which of them the open
 * page keeps. Pieces and finished strokes belong together by their start timestamp, so the first
 * number passed to the stroke helper decides what is joined, left out or taken back.
 */
import { expect, test, vi } from 'vitest';
import { DrawersCanvasState } from '../DrawersCanvasState.ts';
import type { DrawPath } from '../drawingModel.ts';
import { SketchCanvasView } from './SketchCanvasView.ts';

const drawer = { drawerId: 'boris', name: 'Boris' };
const stroke = (startTimestamp: number, ...xs: number[]): DrawPath => ({
  paths: xs.map((x) => ({ x, y: 100 })),
  strokeWidth: 8,
  strokeColor: '#ff0000',
  drawMode: true,
  startTimestamp,
  endTimestamp: 0,
});

/** The own file, and where on it the strokes are that are kept. */
function showFile() {
  // Changes ask for a frame. This one never comes, so nothing is drawn.
  vi.stubGlobal('requestAnimationFrame', () => 0);
  const state = new DrawersCanvasState();
  const content = { imageWidth: 800, imageHeight: 600, offsetX: 0, offsetY: 0 };
  const view = new SketchCanvasView();
  const inputs = { myPeerId: 'olga', myPeerName: 'Olga', strokeColor: '', strokeWidth: 8 };
  view.setInputs({ ...inputs, state, isDrawingMode: false, isErasingMode: false, measureContent: () => content });
  const seen = () =>
    state.activeEntries.map((entry) => entry.type === 'pencil' && entry.data.path.paths.map(({ x }) => Math.round(x)));
  return { state, view, seen };
}

test('a stroke that somebody else draws stays on the page where it was begun', () => {
  const { state, view, seen } = showFile();
  // The first one is finished, but is handed over only later.
  view.tempPaths({ ...drawer, paths: [stroke(1, 10, 20)] });
  view.tempPaths({ ...drawer, paths: [stroke(2, 30, 40)] });
  view.tempPaths({ ...drawer, paths: [stroke(2, 40, 50)] });
  view.endStrokes();
  state.openPage(1, 0);
  view.tempPaths({ ...drawer, paths: [stroke(2, 50, 60)] });
  // Both strokes ended with the first page, so their finished forms are left out here, and the 60
  // is kept nowhere.
  view.paths({ ...drawer, paths: [stroke(1, 10, 20)] });
  view.paths({ ...drawer, paths: [stroke(2, 30, 40, 50, 60)] });
  view.endStrokes();
  expect(seen()).toEqual([]);

  view.paths({ ...drawer, paths: [stroke(3, 70)] });
  expect(seen()).toEqual([[70]]);
  state.openPage(0, 0);
  // The two pieces of stroke 2 are joined as they came, hence 40 twice.
  expect(seen()).toEqual([
    [10, 20],
    [30, 40, 40, 50],
  ]);
});

test('what somebody else takes back of a stroke stays nowhere, and the finished one before it stays', () => {
  const { view, seen } = showFile();
  view.tempPaths({ ...drawer, paths: [stroke(1, 10, 20)] });
  view.tempPaths({ ...drawer, paths: [stroke(2, 30)] });
  view.tempPaths({ ...drawer, paths: [stroke(2, 30, 40)] });
  // Without paths, both pieces that share the last start, 2, go. Stroke 1 stays open until the
  // next call hands it over.
  view.paths({ ...drawer, paths: [] });
  view.endStrokes();
  expect(seen()).toEqual([[10, 20]]);
});
