/*
 * Fills a chat with messages, lets one thing happen to it in a page and reports the longest task
 * that this caused on the page's main thread. One case writes straight into the chats of the
 * running service, the other stores a timeline and starts a showing of it. Both prepare their page
 * first and then hand `longestTask` a function that must not resolve before the change can be
 * seen. They run one after the other, each in a page of its own.
 */
import type { Browser, Page } from 'playwright-core';
import { fakeDevices } from '../../e2e/support/launchBrowser.ts';
import { askAsOwner } from '../../e2e/support/person.ts';
import type { Figure } from '../bench.ts';
import { inBrowser, type RunningService } from '../inBrowser.ts';

/** In a real browser: how long a chat with many messages holds up the page of the call or the event. */
export const measure = inBrowser(
  async (browser, service) => [await deleteFirstDrawn(browser, service), await joinLate(browser, service)],
  { mode: 'production', switches: [...fakeDevices, '--autoplay-policy=no-user-gesture-required'] },
);

async function deleteFirstDrawn(browser: Browser, { hosted, origin }: RunningService): Promise<Figure> {
  const { chats } = hosted;
  const room = hosted.roomByAlias('demo')!;
  const channel = chats.channelOf(room.id, room.name);
  const boris = chats.person('boris');
  chats.join(boris, channel);
  for (let number = 0; number < 2000; number += 1) chats.write(boris, channel, { text: `Number ${number}.` });
  // The oldest message is pinned, so that going to it makes the page load all 2,000.
  chats.pin(channel, Number(channel.messages[0]!.id));

  const page = await browser.newPage();
  await page.goto(`${origin}/room/demo?participantName=Anna`);
  await page.locator('#join-icon-button').click();
  // The way to a pinned message loads all that stands between.
  await page.locator('#last-pinned-message button').click();
  const first = page.locator('article').first();
  // Waits until the first message is really drawn, and puts the pointer over the list, since the
  // wheel scrolls what lies under it.
  await first.filter({ hasText: 'Number 0.' }).hover();
  // Far more than the list is high, so it ends at the newest message.
  await page.mouse.wheel(0, 1_000_000);
  await page.locator('article').filter({ hasText: 'Number 1999.' }).waitFor();

  // After the scrolling another message may be the first one drawn, so the page is asked which it
  // is. The full stop belongs to the match: it keeps `Number 1.` apart from `Number 19.`.
  const [text] = /Number \d+\./.exec(await first.innerText())!;
  const block = await longestTask(browser, page, async () => {
    // Deleted at the service and not by a click, so the task measured is that of a page which
    // hears of the deletion.
    chats.deleteMessages(channel, [Number(channel.messages.find((message) => message.text === text)!.id)]);
    await page.locator('article').filter({ hasText: text }).waitFor({ state: 'detached' });
  });
  await page.close();
  return { what: 'the first drawn of 2,000 messages is deleted (wanted: under 200)', value: block };
}

async function joinLate(browser: Browser, service: RunningService): Promise<Figure> {
  // The offsets run from 0 to 99,990. The showing below is put back by 120,000 and lasts 240,000,
  // so all messages are already due when the guest joins, and it is still going on.
  const messages = Array.from({ length: 10_000 }, (_, index) => ({
    offset: index * 10,
    data: { id: `m${index}`, userId: `u${index % 50}`, text: `Number ${index}.` },
  }));
  const users = Array.from({ length: 50 }, (_, index) => ({ id: `u${index}`, displayName: `Person ${index}` }));
  const timeline = { duration: 240_000, announcements: [], chat: { users, messages } };
  await askAsOwner(service, 'PUT', 'playbacks/welcome-show/timeline', timeline);
  const showing = { playbackId: 'welcome-show', startDate: new Date(Date.now() - 120_000) };
  const answer = await askAsOwner(service, 'POST', 'playback-events', showing);
  const { id } = (await answer.json()) as { id: string };

  const page = await browser.newPage();
  await page.goto(`${service.origin}/event/${id}`);
  await page.locator('#username-input').fill('Anna');
  // The name has been filled in before the trace starts, so only the joining is measured, up to
  // the newest message.
  const block = await longestTask(browser, page, async () => {
    await page.locator('button[type=submit]').click();
    await page.locator('article').filter({ hasText: 'Number 9999.' }).waitFor();
  });
  await page.close();
  return { what: 'somebody joins a showing after 10,000 messages (wanted: under 200)', value: block };
}

/** The processor time of the page's longest task while something happens, and just after it. */
async function longestTask(browser: Browser, page: Page, happen: () => Promise<void>): Promise<string> {
  await browser.startTracing(page, { categories: ['toplevel', 'disabled-by-default-devtools.timeline'] });
  await happen();
  // Work that follows the visible change, such as late rendering, still gets into the trace.
  await page.waitForTimeout(1000);
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: TraceEvent[] };
  // A thread's number is told together with its process, as a trace covers several processes.
  const threadOf = ({ pid, tid }: TraceEvent) => `${pid} ${tid}`;
  const isMain = ({ name, args }: TraceEvent) => name === 'thread_name' && args?.name === 'CrRendererMain';
  // The names of threads come as events of their own, so they are gathered first and the tasks are
  // then picked by thread.
  const mainThreads = new Set(traceEvents.filter(isMain).map(threadOf));
  const tasks = traceEvents.filter((event) => event.name === 'RunTask' && mainThreads.has(threadOf(event)));
  // Without this, the maximum of an empty list would be reported as minus infinity.
  if (!tasks.length) throw new Error('The browser told of no tasks');
  // A task without a processor time counts as 0. Microseconds become whole milliseconds: 153,400
  // gives `153 ms`.
  return `${(Math.max(...tasks.map(({ tdur = 0 }) => tdur)) / 1000).toFixed(0)} ms`;
}

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** Of the processor, in microseconds. */
  tdur?: number;
  args?: { name?: string };
}
