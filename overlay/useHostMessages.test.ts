// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { SketchController } from '#modules/Sketch/canvas/SketchController.ts';
import { DrawersCanvasState } from '#modules/Sketch/DrawersCanvasState.ts';
import { listen } from './useHostMessages.ts';

/** The page, as it hears the host. */
function openPage() {
  // The proxy below answers a subscribing function for whatever name `listen` reads, so the host's
  // messages need no list here. Each listener is kept under the name it was subscribed by, and
  // `hear` calls it as the host would; a name that nobody subscribed to throws.
  const listeners = new Map<string, (value?: unknown) => void>();
  const subscribe = (_: unknown, name: string) => (listener: () => void) => {
    listeners.set(name, listener);
    return () => {};
  };
  const controller = new SketchController(new DrawersCanvasState(), { current: null });
  // Without further word there is no draft to discard, so undo goes on to the strokes.
  const drawer = { peerId: 'me', discardDraft: vi.fn(() => false) };
  listen(new Proxy({}, { get: subscribe }) as Parameters<typeof listen>[0], controller, () => drawer);
  return { controller, drawer, hear: (name: string, value?: unknown) => listeners.get(name)!(value) };
}

test('a width goes to the tool that is in use', () => {
  const { controller, hear } = openPage();
  hear('onSetWidth', 10);
  // The first width came before this and went to the pen; from here on the same message sets the
  // eraser's, and the pen keeps its 10.
  hear('onSetActiveTool', 'eraser');
  hear('onSetWidth', 24);
  const { penWidth, eraseWidth } = controller.state;
  expect([penWidth, eraseWidth]).toEqual([10, 24]);
});

test('undo takes an open draft first, then the own last stroke, and nothing while the person is unknown', () => {
  const { controller, drawer, hear } = openPage();
  const undo = vi.spyOn(controller, 'undoDrawing');
  // Holds for one call only: the first undo finds a draft, the second gets false again.
  drawer.discardDraft.mockReturnValueOnce(true);
  hear('onUndoDrawing');
  expect(undo).not.toHaveBeenCalled();
  hear('onUndoDrawing');
  expect(undo).toHaveBeenCalledWith('me');

  // `listen` was given a function that answers this same object, so the next message already sees
  // the empty id. The count of calls staying at 1 shows that nothing more was undone.
  drawer.peerId = '';
  hear('onUndoDrawing');
  expect(undo).toHaveBeenCalledTimes(1);
});

test('what somebody has drawn is kept until the page knows who the person is and shows it', () => {
  const { controller, hear } = openPage();
  const stroke = { paths: [{ x: 1, y: 1 }], strokeWidth: 8, strokeColor: '#ff0000', drawMode: true };
  hear('onPaths', { drawerId: 'anna', name: 'Anna', paths: [stroke] });
  expect(controller.state.activeEntries).toHaveLength(1);
});

test('the window’s title speaks the panel’s language', () => {
  const { hear } = openPage();
  hear('onSetUserLanguage', 'ru');
  expect(document.title).toBe('Доска');
  hear('onSetUserLanguage', 'en');
  expect(document.title).toBe('Board');
});
