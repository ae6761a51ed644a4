// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { DraftPlacement } from './DraftPlacement.ts';

test('a cancelled pointer, which tells no position, leaves the draft where it was dragged to', () => {
  const surface = document.body.appendChild(document.createElement('div'));
  surface.setPointerCapture = vi.fn();
  surface.getBoundingClientRect = () => new DOMRect(0, 0, 300, 200);
  const placement = new DraftPlacement();
  const size = { width: 20, height: 20 };
  const tool = { component: () => null, defaultSize: size, minSize: size };
  placement.setInputs({ activeTool: 'rectangle', tool, onCommit: vi.fn() });
  const end = placement.listen(surface);
  const send = (type: string, clientX = 0, clientY = 0) =>
    surface.dispatchEvent(new PointerEvent(type, { bubbles: true, isPrimary: true, pointerId: 1, clientX, clientY }));

  send('pointerdown', 100, 100);
  send('pointermove', 160, 150);
  send('pointercancel');
  expect(placement.draft?.geometry).toMatchObject({ x: 100, y: 100, width: 60, height: 50 });
  end();
});
