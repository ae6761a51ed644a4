/*
 * Checks the exact order of the calls that OverlayTools makes on a stubbed API, from opening to
 * closing. The steps depend on each other, as each result follows from what was sent before.
 */
import { expect, test, vi } from 'vitest';
import { OverlayTools } from './OverlayTools.ts';

test('the overlay hears every choice once, all of them again when it has opened, and is left without a tool', () => {
  const calls: string[] = [];
  // Whatever method is asked for becomes an async recorder, so open can attach its catch.
  const record = (_: unknown, name: string) => async (value?: unknown) =>
    void calls.push([name, value].join(' ').trim());
  vi.stubGlobal('sketchApi', new Proxy({}, { get: record }));
  // Empties the list, so each expectation sees only the calls since the last one.
  const heard = () => calls.splice(0);

  const tools = new OverlayTools();
  const chosen = { tool: 'pencil', shape: 'line', color: '#7A7D98ff', width: 16, isReady: false } as const;
  const close = tools.open(() => {});
  tools.tell(chosen);
  const all = ['startDrawing', 'setActiveTool pencil', 'setCurrentShape line', 'setColor #7A7D98ff', 'setWidth 16'];
  expect(heard()).toEqual(['openSketchLayout', ...all]);
  const ready = { ...chosen, isReady: true };
  tools.tell(ready);
  expect(heard()).toEqual(all);
  tools.tell(ready);
  expect(heard()).toEqual([]);

  tools.tell({ ...ready, tool: 'eraser' });
  expect(heard()).toEqual(['setActiveTool eraser', 'setWidth 16']);
  // The width is sent again although it is still 16, because the tool has changed.
  tools.tell({ ...ready, tool: 'pointer' });
  expect(heard()).toEqual(['stopDrawing', 'setActiveTool pointer', 'setWidth 16']);
  close();
  expect(heard()).toEqual(['stopDrawing', 'setActiveTool pointer']);
});
