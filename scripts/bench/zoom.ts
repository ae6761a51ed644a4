import { chromium } from 'playwright-core';
import { drawScreen, share, sharedPicture } from '../../e2e/gridview/sharedScreen.ts';
import { buildClient } from '../../e2e/buildClient.ts';
import { startService } from '../../service/main.ts';
import type { Figure } from '../bench.ts';
import { findChromium } from '../chromium.mjs';

/** In a real browser: what it costs the page to magnify a shared screen and to move it about. */
export async function measure(): Promise<Figure[]> {
  const client = await buildClient();
  const service = await startService({ port: 0, clientDirectory: client.directory, isSteered: true });
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: ['--no-sandbox', '--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  });
  const enter = async (name: string) => {
    const context = await browser.newContext({ viewport: { width: 1280, height: 800 } });
    await context.addInitScript(drawScreen);
    const page = await context.newPage();
    await page.goto(`${service.origin}/bench/Grid?room=demo&participantName=${name}`);
    await page.locator('[data-slot-id]').first().waitFor();
    return page;
  };
  try {
    const [anna, boris] = [await enter('anna'), await enter('boris')];
    await share(anna);
    const [x, y] = (await sharedPicture(boris)).centre;
    const costs = await boris.evaluate(measureGestures, { x, y });
    return [
      {
        what: 'a turn of the wheel, with the layout after it (wanted: under 4)',
        value: `${median(costs.wheel).toFixed(2)} ms`,
      },
      { what: 'a move of the magnified picture (wanted: under 4)', value: `${median(costs.move).toFixed(2)} ms` },
      { what: 'elements that were added or removed meanwhile (wanted: 0)', value: String(costs.changedElements) },
    ];
  } finally {
    await browser.close();
    await service.close();
    await client.remove();
  }
}

/** Runs in the page. */
function measureGestures({ x, y }: { x: number; y: number }) {
  const at = { clientX: x, clientY: y, bubbles: true, cancelable: true };
  const target = document.querySelector('[data-is-demo-slot] video')!;
  const time = (event: Event) => {
    const start = performance.now();
    target.dispatchEvent(event);
    target.getBoundingClientRect();
    return performance.now() - start;
  };
  const turns = Array.from({ length: 200 }, (_, index) => (Math.floor(index / 20) % 2 ? 4 : -4));
  // Out of the whole picture and into its buttons, once.
  time(new WheelEvent('wheel', { ...at, deltaY: -30 }));

  let changedElements = 0;
  const changes = new MutationObserver((records) => {
    for (const { addedNodes, removedNodes } of records) changedElements += addedNodes.length + removedNodes.length;
  });
  changes.observe(target.closest('[data-slot-id]')!, { childList: true, subtree: true });
  const wheel = turns.map((deltaY) => time(new WheelEvent('wheel', { ...at, deltaY })));

  const mouse = { ...at, pointerId: 1, pointerType: 'mouse' };
  Element.prototype.setPointerCapture = () => {};
  Element.prototype.releasePointerCapture = () => {};
  time(new PointerEvent('pointerdown', mouse));
  const move = turns.map((_, index) => time(new PointerEvent('pointermove', { ...mouse, clientX: x + index })));
  time(new PointerEvent('pointerup', mouse));
  changes.disconnect();
  return { wheel, move, changedElements };
}

const median = (times: number[]) => times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)]!;
