import { buildClient } from '../../e2e/support/buildClient.ts';
import { launchBrowser } from '../../e2e/support/launchBrowser.ts';
import { startService } from '../../service/main.ts';
import type { Figure } from '../bench.ts';
import { median } from '../medianTime.ts';

/** The kit page holds every piece of the kit and 49 avatars. */
export async function measure(): Promise<Figure[]> {
  const client = await buildClient();
  const service = await startService({ port: 0, clientDirectory: client.directory });
  const browser = await launchBrowser();
  try {
    const page = await browser.newPage();
    await page.goto(`${service.origin}/kit`);
    await page.getByText('49 people').evaluate((title) => title.scrollIntoView({ block: 'center' }));

    const times: number[] = [];
    for (let turn = 0; turn < 9; turn += 1) {
      await page.waitForTimeout(500);
      times.push(await page.getByTestId('kit-theme').evaluate(timeToNextFrame));
    }
    return [
      {
        what: 'from a switch of the theme to the next frame (wanted: under 50)',
        value: `${median(times).toFixed(0)} ms`,
      },
    ];
  } finally {
    await browser.close();
    await service.close();
    await client.remove();
  }
}

/** Runs in the page. */
async function timeToNextFrame(button: HTMLElement) {
  const start = performance.now();
  button.click();
  await new Promise(requestAnimationFrame);
  // The frame is laid out and painted before the next task.
  await new Promise((resolve) => setTimeout(resolve));
  return performance.now() - start;
}
