/*
 * Measures in a real browser what pointer moves and releases cost on an empty and on a full page,
 * how the cost of a stroke grows with the number before it, and what memory strokes take. The
 * first and last of these steer a whole room with synthetic pointer events on its canvas, the
 * second a sketch alone. Functions given to page.evaluate travel as source text, so they can use
 * nothing of this module and repeat their helpers.
 */
import { readFile } from 'node:fs/promises';
import type { Browser, CDPSession, Page } from 'playwright-core';
import { loadSketch } from '../../e2e/sharing/loadSketch.ts';
import { pdfOf } from '../../e2e/support/pdfOf.ts';
import { becomeOwner } from '../../e2e/support/person.ts';
import type { Figure } from '../bench.ts';
import { inBrowser, type RunningService } from '../inBrowser.ts';
import { median } from '../medianTime.ts';

/** In a real browser, on the own shared file: what drawing costs where much is drawn already, beside an empty page. */
export const measure = inBrowser(
  async (browser, service) => {
    const page = await openFile(browser, service);
    const times = await measureTimes(page);
    // Closed before memory is weighed, because that sum covers the processes of the whole browser.
    await page.context().close();
    const growth = await measureGrowth(await browser.newPage({ baseURL: service.origin }));
    return [...times, ...growth, ...(await measureMemory(browser, await openFile(browser, service)))];
  },
  { mode: 'production' },
);

async function measureTimes(page: Page): Promise<Figure[]> {
  const thread = await page.context().newCDPSession(page);
  // Counts processor time of the thread instead of time on the clock, so waiting for the next
  // frame adds nothing to TaskDuration.
  await thread.send('Performance.enable', { timeDomain: 'threadTicks' });
  const measureAll = async () => {
    await take(page, 'pencil');
    const move = await timeMoves(page, thread);
    // Takes the pencil stroke back, so that the eraser meets the page as it was before the moves.
    await page.locator('#undo-icon-button').click();
    await take(page, 'eraser');
    const releases = [];
    for (let round = 0; round < 5; round += 1) {
      releases.push(await page.evaluate(endShortStroke, round));
      await page.waitForTimeout(200);
    }
    return { move, release: median(releases) };
  };
  const empty = await measureAll();
  await take(page, 'pencil');
  await page.evaluate(drawStrokes, { count: 500, size: 0.15 });
  await take(page, 'eraser');
  await page.evaluate(drawStrokes, { count: 50, size: 0.15 });
  const full = await measureAll();

  return [
    { what: 'a move of the pencil on an empty page, on the thread of the page', value: ms(empty.move) },
    { what: '… over 500 strokes and 50 of the eraser (wanted: at most 1.5 times as much)', value: ms(full.move) },
    { what: 'the page stands still after a short stroke of the eraser on an empty page', value: ms(empty.release) },
    { what: '… over 500 strokes and 50 of the eraser (wanted: under 100)', value: ms(full.release) },
  ];
}

/** On a canvas alone: drawing so much on a whole page would take minutes. */
async function measureGrowth(page: Page): Promise<Figure[]> {
  await page.goto('/v1/health');
  await loadSketch(page);
  const [few, many] = await page.evaluate(timeStrokes, [100, 10_000]);
  await page.close();
  return [
    { what: 'a finished stroke where three people have drawn 100', value: ms(few!) },
    { what: '… where they have drawn 10,000 (wanted: at most 3 times as much)', value: ms(many!) },
  ];
}

async function measureMemory(browser: Browser, page: Page): Promise<Figure[]> {
  const devtools = await browser.newBrowserCDPSession();
  const collector = await page.context().newCDPSession(page);
  const weigh = async () => {
    await page.waitForTimeout(1000);
    // Without a collection, garbage from drawing would be weighed along with what the strokes
    // keep. The pause after it leaves the browser time to hand memory back.
    await collector.send('HeapProfiler.collectGarbage');
    await page.waitForTimeout(1000);
    const { processInfo } = await devtools.send('SystemInfo.getProcessInfo');
    const sizes = await Promise.all(processInfo.map(({ id }) => sizeOf(id)));
    return sizes.reduce((sum, size) => sum + size, 0);
  };
  const empty = await weigh();
  await page.evaluate(drawStrokes, { count: 80, size: 0.95 });
  const after80 = await weigh();
  // Adds to the 80 already there: 80 + 720 = 800. Both differences are taken from the empty page.
  await page.evaluate(drawStrokes, { count: 720, size: 0.95 });
  const after800 = await weigh();
  return [
    { what: 'the browser with an empty page', value: megabytes(empty) },
    { what: '80 strokes across the page add (wanted: under 100)', value: megabytes(after80 - empty) },
    { what: '800 strokes across the page add (wanted: under 100)', value: megabytes(after800 - empty) },
  ];
}

/** Somebody alone in a call who shares a file and has the tools for drawing open. */
async function openFile(browser: Browser, service: RunningService): Promise<Page> {
  const context = await browser.newContext({
    viewport: { width: 1920, height: 1080 },
    deviceScaleFactor: 2,
    baseURL: service.origin,
  });
  const page = await context.newPage();
  await becomeOwner(page, service);
  await page.goto('/room/demo?participantName=Olga');
  await page.locator('#join-icon-button').click();
  // Waiting has to begin before the clicks, or the event could pass unheard.
  const chooser = page.waitForEvent('filechooser');
  await page.locator('#demo-button-icon-button').click();
  await page.locator('#File-sharing').click();
  await (await chooser).setFiles({ name: 'Plan.pdf', mimeType: 'application/pdf', buffer: pdfOf(['1 1 1']) });
  await page.locator('[data-testid=pdf-page] canvas').first().waitFor();
  await page.locator('#in-slot-take-demo-drawing-toggle-annotations-panel-icon-button').click();
  await page.waitForTimeout(1000);
  return page;
}

const take = (page: Page, tool: 'pencil' | 'eraser') => page.locator(`#${tool}-tool-icon-button`).click();

/** Of the thread of the page, for one frame each. */
async function timeMoves(page: Page, thread: CDPSession): Promise<number> {
  // TaskDuration is a running total in seconds, so timeMoves takes the difference of two readings:
  // 0.36 s more over 120 frames is 360 / 120 = 3 ms a frame.
  const timeSpent = async () => {
    const { metrics } = await thread.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
  };
  const before = await timeSpent();
  const frames = await page.evaluate(moveForTwoSeconds);
  return ((await timeSpent()) - before) / frames;
}

/** Runs in the page: one move of the pencil for every frame. */
async function moveForTwoSeconds() {
  const canvas = document.querySelector('#main-canvas')!;
  const { left, top, width, height } = canvas.getBoundingClientRect();
  const point = (type: string, frame: number) => {
    // Goes right from 0.3 to 0.6 of the width and down in ramps of 20 frames, from 0.4 to 0.495 of
    // the height, so that successive moves differ in place.
    const at = { clientX: left + width * (0.3 + frame / 400), clientY: top + height * (0.4 + (frame % 20) / 200) };
    canvas.dispatchEvent(new PointerEvent(type, { ...at, bubbles: true, pointerType: 'mouse' }));
  };
  point('pointerdown', 0);
  for (let frame = 0; frame < 120; frame += 1) {
    await new Promise(requestAnimationFrame);
    point('pointermove', frame);
  }
  point('pointerup', 120);
  return 120;
}

/** Runs in the page: how long nothing else could run after the stroke. */
async function endShortStroke(round: number) {
  const canvas = document.querySelector('#main-canvas')!;
  const { left, top, width, height } = canvas.getBoundingClientRect();
  const point = (type: string, shift: number) => {
    const at = { clientX: left + width * (0.3 + round / 10) + shift, clientY: top + height / 2 };
    canvas.dispatchEvent(new PointerEvent(type, { ...at, bubbles: true, pointerType: 'mouse' }));
  };
  point('pointerdown', 0);
  point('pointermove', 30);
  // Lets the work of the move settle, so that it isn't counted with the release.
  await new Promise((resolve) => setTimeout(resolve, 300));
  // The clock starts before the release, so work done inside its handlers falls into the first
  // gap. After that each timer ends one gap, and the longest is the standstill: gaps of 4, 70 and
  // 5 ms give 70.
  let [last, longest] = [performance.now(), 0];
  const end = last + 500;
  point('pointerup', 30);
  while (last < end) {
    await new Promise((resolve) => setTimeout(resolve));
    const now = performance.now();
    longest = Math.max(longest, now - last);
    last = now;
  }
  return longest;
}

/** Runs in the page: strokes of 200 points, all over the page, each so large a part of it. */
async function drawStrokes({ count, size }: { count: number; size: number }) {
  const canvas = document.querySelector('#main-canvas')!;
  const { left, top, width, height } = canvas.getBoundingClientRect();
  for (let index = 0; index < count; index += 1) {
    // The remainders scatter the strokes, yet in the same way on every run. Scaling by 1 - size
    // keeps them on the canvas: at size 0.15 a stroke starts at about 0.84 of the width at most
    // and ends below 1.
    const [x, y] = [((index * 37) % 101) / 101, ((index * 61) % 103) / 103].map((part) => part! * (1 - size));
    const point = (type: string, step: number, coalescedEvents: PointerEvent[] = []) => {
      const at = {
        clientX: left + width * (x! + (size * step) / 200),
        clientY: top + height * (y! + size * (0.5 + 0.5 * Math.sin(step / 16 + index))),
      };
      return new PointerEvent(type, { ...at, bubbles: true, pointerType: 'mouse', coalescedEvents });
    };
    canvas.dispatchEvent(point('pointerdown', 0));
    // With pointerdown at step 0 these make 200 points. A single pointermove carries them as its
    // coalesced events, the way a browser bundles fast input, so the moves of a stroke need one
    // dispatch.
    const samples = Array.from({ length: 199 }, (_, step) => point('pointermove', step + 1));
    canvas.dispatchEvent(point('pointermove', 199, samples));
    canvas.dispatchEvent(point('pointerup', 199));
    // Gives the page a frame at index 0, 10, 20 and so on; otherwise the whole loop would be one
    // task.
    if (index % 10 === 0) await new Promise(requestAnimationFrame);
  }
}

/** Runs in the page: what a stroke costs after so many, every fiftieth of which is one of the eraser. */
function timeStrokes(counts: readonly number[]) {
  const sketch = createSketch();
  const draw = (index: number) => {
    const [x, y] = [(index * 37) % 380, (index * 61) % 290];
    const points = Array.from({ length: 30 }, (_, step) => ({ x: x + step / 2, y: y + 5 * Math.sin(step / 5) }));
    const fields = { strokeWidth: 2, drawMode: index % 50 < 49, startTimestamp: 1000 * index };
    sketch.stroke(points, fields, ['me', 'anna', 'boris'][index % 3]);
  };
  // Shared by the counts, which must ascend because the one sketch keeps growing. For 100 it draws
  // 0 to 99 and times 100 to 148; for 10,000 it goes on from 149.
  let next = 0;
  return counts.map((count) => {
    for (; next < count; next += 1) draw(next);
    // Paints what was drawn untimed, so that the clock sees only the new strokes.
    sketch.paint();
    const start = performance.now();
    // A fiftieth stroke would be index 149, which has drawMode false. With 49 neither pass times
    // such a stroke.
    for (; next < count + 49; next += 1) {
      draw(next);
      sketch.paint();
    }
    return (performance.now() - start) / 49;
  });
}

/** What a process takes for itself, and its part of what it shares, in kilobytes. */
async function sizeOf(processId: number): Promise<number> {
  // A process that has ended meanwhile, or a system without /proc, gives an empty report and
  // counts as 0.
  const report = await readFile(`/proc/${processId}/smaps_rollup`, 'utf8').catch(() => '');
  return Number(/^Pss:\s+(\d+)/m.exec(report)?.[1] ?? 0);
}

const ms = (time: number) => `${time.toFixed(1)} ms`;
const megabytes = (kilobytes: number) => `${Math.round(kilobytes / 1024)} MB`;
