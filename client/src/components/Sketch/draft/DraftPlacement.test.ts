// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { DraftPlacement } from './DraftPlacement.ts';
import type { DraftState } from './draftStates.ts';

/**
 * Replaced by `start`, so that after each test the listeners on the shared document go and don't
 * hear the next test's events.
 */
let end = () => {};
afterEach(() => {
  end();
  vi.unstubAllGlobals();
});

/** A surface of 300 x 200 on which rectangles are placed. */
function start() {
  // Filled by the stub when `listen` makes its observer, so `resize` can be called only after
  // that.
  let tellSize: (entries: object[]) => void;
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(listener: typeof tellSize) {
        tellSize = listener;
      }
      observe() {}
      disconnect() {}
    },
  );
  const surface = document.body.appendChild(document.createElement('div'));
  surface.setPointerCapture = vi.fn();
  // Both have to change together: presses read the rectangle, while the observer's entry makes the
  // placement scale what is open.
  const resize = (width: number, height: number) => {
    surface.getBoundingClientRect = () => new DOMRect(0, 0, width, height);
    tellSize([{ contentRect: { width, height } }]);
  };
  const placement = new DraftPlacement();
  const size = { width: 20, height: 20 };
  const tool = { component: () => null, defaultSize: size, minSize: size };
  const onCommit = vi.fn();
  placement.setInputs({ activeTool: 'rectangle', tool, onCommit });
  end = placement.listen(surface);
  // The first size is merely remembered. Later ones are compared with it.
  resize(300, 200);
  // Returns false when a listener prevented the default of a cancelable event. The coordinates
  // come last, so `pointer` can't override them.
  const send = (type: string, clientX = 0, clientY = 0, pointer: PointerEventInit = { pointerId: 1 }) =>
    surface.dispatchEvent(new PointerEvent(type, { bubbles: true, isPrimary: true, ...pointer, clientX, clientY }));
  return { placement, resize, send, onCommit, surface };
}

test('a cancelled pointer, which tells no position, leaves the draft where it was dragged to', () => {
  const { placement, send } = start();
  send('pointerdown', 100, 100);
  send('pointermove', 160, 150);
  // Sent at 0, 0, which must not become the second corner: that stays at 160, 150 and gives 60 x
  // 50.
  send('pointercancel');
  expect(placement.draft?.geometry).toMatchObject({ x: 100, y: 100, width: 60, height: 50 });
});

test('a draft that is being dragged out keeps its first corner when the surface changes its size', () => {
  const { placement, send, resize } = start();
  send('pointerdown', 100, 100);
  send('pointermove', 160, 150);
  // Half the size moves the first corner from 100, 100 to 50, 50. The pointer then ends at 100,
  // 90, which makes 50 x 40.
  resize(150, 100);
  send('pointermove', 100, 90);
  send('pointerup', 100, 90);
  expect(placement.draft?.geometry).toMatchObject({ x: 50, y: 50, width: 50, height: 40 });
});

test('a pen drags a figure out while the hand rests beside it, whichever comes first', () => {
  const { placement, send, onCommit } = start();
  const pen = { pointerId: 1, pointerType: 'pen' };
  const palm = { pointerId: 2, pointerType: 'touch' };
  send('pointerdown', 250, 150, palm);
  send('pointermove', 280, 180, palm);
  // The pen's press forgets the one the palm began, without a commit. Until the pen lifts, further
  // presses of the palm are stopped before the placement handles them.
  send('pointerdown', 100, 100, pen);
  send('pointerup', 280, 180, palm);
  send('pointerdown', 250, 150, palm);
  send('pointermove', 160, 150, pen);
  send('pointerup', 160, 150, pen);
  expect(placement.draft?.geometry).toMatchObject({ x: 100, y: 100, width: 60, height: 50 });
  expect(onCommit).not.toHaveBeenCalled();
});

test('the system makes neither handwriting nor a menu of a figure that a pen drags out, but may of a text', () => {
  const { send, surface } = start();
  const text = surface.appendChild(document.createElement('textarea'));
  // Lists the events whose default was not prevented, that is, those left to the system.
  const findLeft = (target: Element) =>
    ['touchmove', 'contextmenu'].filter((type) =>
      target.dispatchEvent(new Event(type, { bubbles: true, cancelable: true })),
    );
  expect(findLeft(surface)).toEqual(['touchmove', 'contextmenu']);
  send('pointerdown', 100, 100, { pointerId: 1, pointerType: 'pen' });
  expect([findLeft(surface), findLeft(text)]).toEqual([[], ['touchmove', 'contextmenu']]);
});

test('once there is a pen, a touch that the system ends was the hand, and places nothing', () => {
  const { placement, send } = start();
  // The pen only hovers here and never presses, yet the palm's drag of 30 x 30 must leave no
  // draft.
  send('pointerover', 100, 100, { pointerId: 1, pointerType: 'pen' });
  const palm = { pointerId: 2, pointerType: 'touch' };
  send('pointerdown', 250, 150, palm);
  send('pointermove', 280, 180, palm);
  send('pointercancel', 0, 0, palm);
  expect(placement.draft).toBeNull();
});

test('a pen pulls at the box while the hand rests beside it, and then a finger places it', () => {
  const { placement, send, onCommit, surface } = start();
  send('pointerdown', 100, 100);
  send('pointerup', 100, 100);
  // The placement looks at no more than the type. Without a state the draft would count as empty,
  // and the last press would commit nothing.
  placement.setState({ type: 'figureBox' } as DraftState);
  const box = surface.appendChild(document.createElement('div'));
  box.dataset['draftWidget'] = '';
  // The press on the box makes this pointer the known pen but starts no placing, because the box
  // takes its own presses.
  box.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, pointerId: 1, pointerType: 'pen' }));
  const palm = { pointerId: 2, pointerType: 'touch', cancelable: true };
  expect(send('pointerdown', 250, 150, palm), 'it would take the keyboard from a note').toBe(false);
  send('pointerup', 250, 150, palm);
  expect(onCommit).not.toHaveBeenCalled();
  // The default pointer has the pen's id 1, so this lifts the pen, and the same touch then counts
  // as a finger.
  send('pointerup');
  send('pointerdown', 250, 150, palm);
  expect(onCommit).toHaveBeenCalledOnce();
});

test.each([
  ['a written note is placed, where it was written', 'textBox', 1],
  ['a figure goes', 'figureBox', 0],
])('with another tool %s', (_, type, placed) => {
  const { placement, send, onCommit } = start();
  send('pointerdown', 100, 100);
  send('pointerup', 100, 100);
  placement.setState({ type } as DraftState);
  const onLaterCommit = vi.fn();
  // The note has to go to the first `onCommit`, as it is placed before the new inputs take over.
  // The figure is discarded and reaches neither.
  placement.setInputs({ activeTool: 'none', tool: null, onCommit: onLaterCommit });
  expect(placement.draft).toBeNull();
  expect(onCommit).toHaveBeenCalledTimes(placed);
  expect(onLaterCommit).not.toHaveBeenCalled();
});
