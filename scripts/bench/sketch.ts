import { loadSketch } from '../../e2e/sharing/loadSketch.ts';
import type { Figure } from '../bench.ts';
import { launchBrowser } from '../../e2e/support/launchBrowser.ts';

/** In a real browser: what a frame of a full canvas costs. */
export async function measure(): Promise<Figure[]> {
  const browser = await launchBrowser();
  try {
    const page = await browser.newPage();
    await loadSketch(page);
    const { first, next, added } = await page.evaluate(drawThousandStrokes);
    return [
      { what: 'the first frame of 1,000 strokes on 1920 x 1080', value: `${first.toFixed(1)} ms` },
      { what: 'every frame after it (wanted: under 16)', value: `${median(next).toFixed(1)} ms` },
      { what: '… with a new stroke in it (wanted: under 16)', value: `${median(added).toFixed(1)} ms` },
    ];
  } finally {
    await browser.close();
  }
}

/** Runs in the page. */
function drawThousandStrokes() {
  const sketch = createSketch();
  Object.assign(sketch.canvas, { width: 1920, height: 1080 });
  const draw = (index: number) => {
    const [left, top] = [(index * 37) % 1700, (index * 91) % 1000];
    const wave = Array.from({ length: 100 }, (_, step) => ({ x: left + 2 * step, y: top + 40 * Math.sin(step / 8) }));
    sketch.stroke(wave, { strokeWidth: 8 });
  };
  const time = (change = () => {}) => {
    const start = performance.now();
    change();
    sketch.paint();
    // Reading a pixel waits until all of them are there.
    sketch.colorAt(0, 0);
    return performance.now() - start;
  };

  for (let index = 0; index < 1000; index += 1) draw(index);
  const first = time();
  const next = Array.from({ length: 30 }, () => time());
  const added = Array.from({ length: 30 }, (_, index) => time(() => draw(index)));
  return { first, next, added };
}

function median(times: number[]): number {
  return times.toSorted((one, other) => one - other)[Math.floor(times.length / 2)]!;
}
