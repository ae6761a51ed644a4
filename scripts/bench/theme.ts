import { inBrowser } from '../inBrowser.ts';
import { median } from '../medianTime.ts';

/** The kit page holds every piece of the kit and 49 avatars. */
export const measure = inBrowser(async (browser, { origin }) => {
  const page = await browser.newPage();
  await page.goto(`${origin}/kit`);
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
});

/** Runs in the page. */
async function timeToNextFrame(button: HTMLElement) {
  const start = performance.now();
  button.click();
  await new Promise(requestAnimationFrame);
  // The frame is laid out and painted before the next task.
  await new Promise((resolve) => setTimeout(resolve));
  return performance.now() - start;
}
