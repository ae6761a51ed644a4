import type { Browser, CDPSession, Page } from 'playwright-core';
import { fakeDevices } from '../../e2e/support/launchBrowser.ts';
import { type Devices, join, waitForCall } from '../../e2e/support/person.ts';
import type { Figure } from '../bench.ts';
import { addPeople, inBrowser, type RunningService } from '../inBrowser.ts';
import { median } from '../medianTime.ts';
import { offerCamera, waitForCamera } from '../bareWebRtc.ts';

/** A call as people get it: how soon a newcomer sees somebody, and what it costs their page afterwards. */
export const measure = inBrowser(
  async (browser, service) => {
    const { origin } = service;
    const anna = await openForm(browser, origin, 'anna');
    await enter(anna, { hasDevices: true });
    return [
      await compareJoin(browser, origin),
      await measureIdleCall(browser, origin),
      await measureFullRoom(browser, service, anna),
    ];
  },
  { mode: 'production', switches: [...fakeDevices, '--autoplay-policy=no-user-gesture-required'] },
);

/**
 * Both in turns, so that what else the machine does falls on both. Whether Anna or the newcomer makes the offers is up to
 * their ids: the picture comes some 50 ms sooner when it is the newcomer, and Anna's id holds for all rounds. Only several
 * runs tell whether a change has cost anything.
 */
async function compareJoin(browser: Browser, origin: string): Promise<Figure> {
  const context = await browser.newContext({ permissions: ['camera', 'microphone'] });
  const [sender, receiver] = [await context.newPage(), await context.newPage()];
  for (const page of [sender, receiver]) await page.goto(`${origin}/v1/health`);
  await sender.evaluate(offerCamera);

  const joins: number[] = [];
  const bare: number[] = [];
  for (let round = 0; round < 7; round += 1) {
    bare.push(await receiver.evaluate(waitForCamera));
    const page = await openForm(browser, origin, `guest${round}`);
    joins.push(await page.locator('#join-icon-button:enabled').evaluate(clickAndWaitForAnna));
    await page.context().close();
  }
  await context.close();
  const [join, connection] = [median(joins), median(bare)];
  return {
    what: `from the join click to the picture of somebody else (${join.toFixed(0)} ms), as a multiple of a bare connection between two pages (${connection.toFixed(0)} ms; wanted: at most 1.5)`,
    value: (join / connection).toFixed(2),
  };
}

async function measureIdleCall(browser: Browser, origin: string): Promise<Figure> {
  const page = await openForm(browser, origin, 'boris');
  await enter(page, { hasDevices: true });
  const counter = await countScript(page);
  const times: number[] = [];
  for (let round = 0; round < 5; round += 1) times.push((await counter.during(() => page.waitForTimeout(4000))) / 4);
  await page.context().close();
  return {
    what: 'of script a second in an idle call of two with their devices on (wanted: at most 15)',
    value: `${median(times).toFixed(1)} ms`,
  };
}

async function measureFullRoom(browser: Browser, service: RunningService, anna: Page): Promise<Figure> {
  const page = await openForm(browser, service.origin, 'clara');
  await enter(page);
  await addPeople(service, 298);
  await page.getByTestId('users-button').click();
  await page.waitForTimeout(5000);

  const counter = await countScript(page);
  const changes: number[] = [];
  for (let round = 0; round < 15; round += 1) {
    const change = await counter.during(async () => {
      await anna.getByTestId('Microphone').click();
      await page.waitForTimeout(1000);
    });
    // In the same state: while she is heard, the page has more to do.
    const rest = await counter.during(() => page.waitForTimeout(1000));
    changes.push(change - rest);
  }
  return {
    what: 'of script when one of 300 people switches a microphone, with the list of people open (wanted: at most 5)',
    value: `${median(changes).toFixed(1)} ms`,
  };
}

/** Once the call has been fetched behind the form, as while somebody types their name. */
async function openForm(browser: Browser, origin: string, name: string): Promise<Page> {
  const context = await browser.newContext({ permissions: ['camera', 'microphone'] });
  const page = await context.newPage();
  await page.goto(`${origin}/room/demo?participantName=${name}`);
  await page.locator('#join-icon-button:enabled').waitFor();
  await page.waitForTimeout(3000);
  return page;
}

/** Until the chat has opened and the pictures have come. */
async function enter(page: Page, devices?: Devices) {
  await join(page, undefined, devices);
  await waitForCall(page);
  await page.waitForTimeout(8000);
}

/** Runs in the page. */
async function clickAndWaitForAnna(button: HTMLElement) {
  const start = performance.now();
  button.click();
  while (!document.querySelector<HTMLVideoElement>('[data-qa-username=anna] video')?.videoWidth) {
    await new Promise(requestAnimationFrame);
  }
  return performance.now() - start;
}

/** Tells how long the page runs its script while something happens, in milliseconds. */
async function countScript(page: Page) {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  return {
    async during(happening: () => Promise<unknown>) {
      const before = await readScriptTime(session);
      await happening();
      return (await readScriptTime(session)) - before;
    },
  };
}

async function readScriptTime(session: CDPSession) {
  const { metrics } = await session.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === 'ScriptDuration')!.value * 1000;
}
