/*
 * Runs the chat of an event in real browser pages, one page for each person, against a service
 * whose chat data the checks can also change directly. `eventId` records an event that starts now,
 * and `arrive` builds on it: it opens a page, takes the owner's role if asked, sends the name form
 * and returns once the chat input is there. The checks then act on one person's page and wait for
 * the effect on another's, so these waits hold the order between the pages. Polls are written and
 * started through `ask`.
 */
import { createServer, request as sendRequest } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import type { Page } from 'playwright-core';
import { onTestFinished } from 'vitest';
import { check as base, expect } from '../support/check.ts';
import { endlessPicture } from '../support/oddValues.ts';
import { askAsOwner, becomeOwner } from '../support/person.ts';
import { input, message, write } from './check.ts';

/** `arrive` brings somebody to a webinar that has just begun. */
const check = base
  .extend('eventId', async ({ service }) => {
    const showing = { playbackId: 'welcome-show', startDate: new Date() };
    const response = await askAsOwner(service, 'POST', 'playback-events', showing);
    return ((await response.json()) as { id: string }).id;
  })
  .extend('arrive', async ({ open, service, eventId }) => {
    return async (name: string, { isOwner = false, isPhone = false, origin = service.origin } = {}) => {
      // The owner's role is taken on this plain address of the same origin, before the event page
      // loads, so the event page meets it from its start. Another `origin` brings one person in
      // through a proxy while the rest go straight to the service.
      const page = await open(`${origin}/v1/health`, { isPhone });
      if (isOwner) await becomeOwner(page, service);
      await page.goto(`${origin}/event/${eventId}`);
      await page.locator('#username-input').fill(name);
      await page.locator('button[type=submit]').click();
      // On a phone the input is reached only after this button is clicked; without the click the
      // wait below would run out.
      if (isPhone) await page.locator('#chat-button-icon-button').click();
      await input(page).waitFor();
      return page;
    };
  });

/**
 * Without `exact` a name also matches as a part and in any case: 'Poll' would find 'Create Poll'
 * and '+ New poll' too, and a click on a locator with several matches fails.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/** The second click of a double one, so late that another button may stand there. */
const slowly = { delay: 200 };

/** Writes a poll in the list of them and starts it. Without options the answers are free text. */
async function ask(page: Page, question: string, options: string[] = []) {
  await button(page, '+ New poll').click();
  if (!options.length) await button(page, 'Open ended').click();
  await page.getByPlaceholder('Enter your question').fill(question);
  // The fields are filled by position and one after the other: 'Soup' goes into field 0, 'Rice'
  // into 1 and 'Cake' into 2. `fill` waits for its field, so one that appears late is still found.
  for (const [index, option] of options.entries()) await page.getByPlaceholder('Enter option').nth(index).fill(option);
  // Chosen once more, the kind of the poll takes nothing that is written.
  await button(page, options.length ? 'Poll' : 'Open ended').click();
  // Three options make a poll with several answers, two keep it at one. The check that votes for
  // both Cake and Soup depends on this, and so does the one where Rice replaces Soup.
  if (options.length > 2) await page.getByText('Several').click();
  await button(page, 'Create Poll').click();
  // The second click falls on whatever has taken the button's place by then. It must not end the
  // poll, since the callers go on with a running one.
  await button(page, 'Start poll').dblclick(slowly);
}

check('an administrator leads the chat of an event', async ({ arrive }) => {
  const olga = await arrive('Olga', { isOwner: true });
  const anna = await arrive('Anna');

  await write(anna, 'When is the break?');
  // A locator looks its element up again at each use, so this one serves for the menu here and for
  // the wait at the end, when the message has to be gone.
  const question = message(olga, 'When is the break?');
  await question.locator('#chat-message-container').hover();
  await question.locator('#more-button').click();
  await olga.getByText('Pin message').click();
  await anna.locator('#last-pinned-message').getByText('When is the break?').waitFor();
  // `count()` doesn't wait. It comes after the pinned message has reached Anna's page, so that a
  // page still loading can't pass for one without the button.
  expect(await anna.locator('#more-button').count()).toBe(0);
  // It was written when the event was recorded.
  await message(olga, 'Welcome!').waitFor();
  expect(await message(olga, 'Welcome!').locator('#more-button').count()).toBe(0);

  // Olga writes only after Anna's chat is closed, so that her message counts as unread and the 1
  // appears on the button's state.
  await anna.locator('[data-qa=close-chat-button]').click();
  await write(olga, 'In ten minutes');
  await anna.locator('[data-stats=ui_room_chat_panel_state]').getByText('1', { exact: true }).waitFor();

  // She stays after all, and then goes.
  for (const choice of ['Cancel', 'Leave']) {
    // After 'Cancel' the same button must still be there for the second round; 'Leave' then takes
    // the video away.
    await anna.getByTestId('leave-room').click();
    await anna.getByRole('dialog').getByRole('button', { name: choice }).click();
  }
  await anna.locator('video').waitFor({ state: 'detached' });

  await olga.locator('[data-qa=settings-button]').click();
  await button(olga, 'Delete all messages in chat').click();
  await question.waitFor({ state: 'detached' });
  expect(await message(olga, 'Welcome!').count()).toBe(1);
});

check("a viewer's picture does not stop the pages of an event", async ({ arrive, service, eventId }) => {
  const { chats } = service.hosted;
  const anna = await arrive('Anna');
  await write(anna, 'Who is here?');
  await message(anna, 'Who is here?').waitFor();
  // Nobody but Anna has written since the event was recorded, so the newest message of the channel
  // leads to her.
  const author = chats.channelByExternalId(eventId)!.messages.at(-1)!.userId;
  chats.changeProfile(chats.personById(author)!, { avatarUrl: endlessPicture });

  const boris = await arrive('Boris');
  // Boris sees the letter A in place of the picture. The two messages after it show that both
  // pages still send and receive.
  await message(boris, 'Who is here?').getByText('A', { exact: true }).waitFor();
  await write(boris, 'I am, Anna');
  await message(anna, 'I am, Anna').waitFor();
});

check('the chat of an event asks, counts and keeps the results', async ({ arrive }) => {
  const olga = await arrive('Olga', { isOwner: true });
  const anna = await arrive('Anna');
  const sheet = anna.locator('#poll');

  await button(olga, 'Polls').click();
  await ask(olga, 'What to eat?', ['Soup', 'Rice', 'Cake']);
  // Cake is chosen before Soup, yet the result keeps the order of the options: Soup 1, Rice 0,
  // Cake 1. The `\s+` in the pattern takes the line breaks that `innerText` puts between them.
  for (const option of ['Cake', 'Soup']) await button(anna, option).click();
  await button(anna, 'Reply').click();
  await expect.poll(() => sheet.innerText()).toMatch(/Soup\s+1\s+Rice\s+0\s+Cake\s+1/);

  await button(olga, 'Complete poll').click();
  await sheet.waitFor({ state: 'detached' });
  await button(olga, 'See results').click();
  // `[^]+` also runs across line breaks, which a dot would not, so the day may stand well above
  // the numbers.
  await expect.poll(() => olga.locator('article').innerText()).toMatch(/Today[^]+Soup\s+1\s+Rice\s+0\s+Cake\s+1/);
  // Each double click may do the work of one click only. If the second half of 'Start poll' ended
  // the poll, 'Complete poll' would be missing in the next round; if the second half of that
  // started it again, the wait below would fail.
  for (const name of ['Start poll', 'Complete poll']) await button(olga, name).dblclick(slowly);
  await button(olga, 'Start poll').waitFor();
  await button(olga, 'Back').click();

  await ask(olga, 'What is missing?');
  // An answer of one blank is turned down with a hint. `fill` then replaces the blank, so the same
  // field can take the real answer.
  await anna.getByPlaceholder('Your reply').fill(' ');
  await anna.getByText('Answer must be longer').waitFor();
  await anna.getByPlaceholder('Your reply').fill('More light');
  await button(anna, 'Reply').click();
  await anna.getByText('Your answer has been accepted').waitFor();

  await button(olga, 'Complete poll').click();
  // The second 'See results' belongs to the poll just ended. Waiting for it keeps the reload from
  // cutting that step off.
  await button(olga, 'See results').nth(1).waitFor();
  await olga.reload();
  // The form is sent as the reload left it; the name isn't typed again.
  await olga.locator('button[type=submit]').click();
  await button(olga, 'Polls').click();
  // The list has the newest poll first: the answer found below belongs to the second question.
  await button(olga, 'See results').first().click();
  await button(olga, '1 answer').click();
  await expect.poll(() => olga.locator('article').innerText()).toMatch(/Anna[^]+More light/);
});

check('a viewer answers a poll over the chat that fills the phone', async ({ arrive }) => {
  const olga = await arrive('Olga', { isOwner: true });
  const anna = await arrive('Anna', { isPhone: true });
  await button(anna, 'Expand the chat').click();
  await button(olga, 'Polls').click();
  await ask(olga, 'What to eat?', ['Soup', 'Rice']);
  // A touch of the sheet moves nothing.
  await anna.locator('[data-qa=poll-drag-handle]').tap();
  // The second choice takes the place of the first.
  for (const option of ['Soup', 'Rice']) await button(anna, option).click();
  await button(anna, 'Reply').click();
  await expect.poll(() => anna.locator('#poll').innerText()).toMatch(/Soup\s+0\s+Rice\s+1/);
});

check('on a tablet the chat stands below the video, and closes when turned', async ({ arrive, eventId }) => {
  // The page arrives with the chat open and takes the size of a tablet afterwards, so the layout
  // has to change around an open chat.
  const anna = await arrive('Anna', { isPhone: true });
  const placeOf = async (selector: string) => (await anna.locator(selector).boundingBox())!;

  await anna.setViewportSize({ width: 820, height: 1180 });
  // More than 700 of 820 pixels leaves no room for a chat beside the video. The width is polled
  // because the layout follows the new size with a delay.
  await expect.poll(async () => (await placeOf('video')).width).toBeGreaterThan(700);
  const upright = await placeOf('video');
  expect(upright.y + upright.height).toBeLessThanOrEqual((await placeOf('[data-panel-name=chat]')).y);

  // It makes room for a video that fills the page.
  await anna.locator('#event-slot-fullscreen-icon-button').click();
  await input(anna).waitFor({ state: 'hidden' });
  // Leaving the full page is followed by a click on the chat button, which brings the input back.
  await anna.locator('#event-slot-fullscreen-icon-button').click();
  await anna.locator('#chat-button-icon-button').click();
  await input(anna).waitFor();

  await anna.setViewportSize({ width: 1180, height: 746 });
  await input(anna).waitFor({ state: 'hidden' });

  // By the link of a recording one comes in without a form.
  await anna.goto(`/play/${eventId.slice(0, 8)}`);
  await anna.locator('video').waitFor();
  // The input is in the page but not shown. Waiting for 'attached' first gives the next line a
  // meaning, since `isVisible()` is also false for an element that hasn't come yet.
  await input(anna).waitFor({ state: 'attached' });
  expect(await input(anna).isVisible()).toBe(false);
  await anna.locator('#chat-button-icon-button').click();
  await input(anna).waitFor();
});

check('the chat of an event comes back from its window', async ({ arrive }) => {
  const anna = await arrive('Anna');
  // The wait starts before the click and is awaited after it; begun later, it could miss the
  // window.
  const opened = anna.waitForEvent('popup');
  await anna.locator('[data-stats=ui_chat_popup_window]').click();
  const popup = await opened;
  await input(popup).waitFor();
  await input(anna).waitFor({ state: 'hidden' });
  await popup.close();
  await input(anna).waitFor();
});

check('whoever scrolls up in an event misses nobody', async ({ arrive, service, eventId }) => {
  const { chats } = service.hosted;
  const channel = chats.channelOf(eventId, '');
  // Each text is also the name of its writer, so a skipped row means a skipped person. The full
  // stop keeps 'Number 7.' from matching 'Number 70.'.
  const numbers = Array.from({ length: 70 }, (_, index) => `Number ${index + 1}.`);
  for (const text of numbers) {
    const viewer = chats.person(text);
    chats.join(viewer, channel);
    // Later than the host's "Welcome!".
    chats.write(viewer, channel, { text }).createdAt = new Date(Date.now() + 5000).toISOString();
  }

  const anna = await arrive('Anna');
  await message(anna, 'Number 70.').hover();
  const video = anna.locator('video');
  await expect.poll(() => video.evaluate((element: HTMLVideoElement) => element.currentTime)).toBeGreaterThan(3);
  // Half a second of delay against steps of at least 50 ms lets up to ten steps of scrolling fall
  // into one answer, so the scroll can run ahead of the messages.
  await service.answer({ path: '/v1/chat/channels/:id/messages', delayMs: 500, times: 9 });
  const read = new Set<string>();
  // A step notes the rows that are drawn now and then moves 200 pixels up; the set takes in rows
  // seen more than once. The result says whether 'Welcome!', which lies above the numbers, is in
  // view, and that ends the polling.
  const scrollUp = async () => {
    for (const text of await anna.locator('article [data-qa=chat-msg]').allInnerTexts()) read.add(text);
    await anna.mouse.wheel(0, -200);
    await anna.waitForTimeout(50);
    return message(anna, 'Welcome!').isVisible();
  };
  await expect.poll(scrollUp).toBe(true);
  // Comparing the missing texts with an empty list makes a failure name the rows that were
  // skipped.
  expect(numbers.filter((text) => !read.has(text))).toEqual([]);
});

check('what people write shows at once, also beside a paused video', async ({ arrive }) => {
  const olga = await arrive('Olga', { isOwner: true });
  const anna = await arrive('Anna');
  const video = olga.locator('video');
  // The video has to be playing before the click, or the click could start it where it is meant to
  // pause it.
  await expect.poll(() => video.evaluate((element: HTMLVideoElement) => element.currentTime)).toBeGreaterThan(2);
  await video.click();
  await expect.poll(() => video.evaluate((element: HTMLVideoElement) => element.paused)).toBe(true);

  await write(anna, 'When is the break?');
  await message(olga, 'When is the break?').waitFor();
  await write(olga, 'In ten minutes');
  for (const page of [olga, anna]) await message(page, 'In ten minutes').waitFor();

  // A window of its own gets no time from a player that stands still.
  await olga.context().addInitScript(measureLate);
  const opened = olga.waitForEvent('popup');
  await olga.locator('[data-stats=ui_chat_popup_window]').click();
  await message(await opened, 'Welcome! Write your questions here').waitFor();
});

/** Runs in the page: messages can be there before their list knows its height. */
function measureLate() {
  // The function is sent to the page as source text, so it can use only what it finds there. The
  // real class is kept under a local name before the global one is replaced.
  const { ResizeObserver } = globalThis;
  globalThis.ResizeObserver = class extends ResizeObserver {
    constructor(tell: ResizeObserverCallback) {
      // The callback gets its usual arguments, 150 ms late.
      super((...sizes) => void setTimeout(() => tell(...sizes), 150));
    }
  };
}

check('a talk of two beside an event outlives a reload', async ({ arrive }) => {
  const anna = await arrive('Anna');
  const boris = await arrive('Boris');
  await write(anna, 'Hello all');
  await message(boris, 'Hello all').getByRole('button', { name: 'Anna' }).click();
  await boris.getByRole('heading', { name: 'Anna' }).waitFor();
  await write(boris, 'Only for you');
  // The exact name 'Direct 1' holds the count: one unread message for Anna.
  await button(anna, 'Direct 1').waitFor();

  await anna.reload();
  // Boris writes while Anna's reloaded page still waits at the form, so she finds this message on
  // coming back and doesn't receive it live.
  await write(boris, 'Are you there?');
  await anna.locator('button[type=submit]').click();
  // The count after 'Direct' is left open here, so only the beginning of the name is matched.
  await anna.getByRole('button', { name: /^Direct/ }).click();
  await anna.getByRole('button', { name: /Are you there/ }).click();
  await message(anna, 'Only for you').waitFor();
});

check('the chat of an event opens although its space did not come at first', async ({ arrive, service }) => {
  await service.answer({ path: '/v1/spaces/:space', method: 'GET', status: 403 });
  // Arriving is the whole test: `arrive` returns only when the chat input is there, and fails
  // otherwise.
  await arrive('Anna');
});

// The first entry fills the `%s` of the title, the second treats the socket of an upgrade. An
// empty function leaves that socket open without a byte, so the page gets neither a yes nor a no.
check.for<[string, (socket: Duplex) => unknown]>([
  ['refuses', (socket) => socket.end('HTTP/1.1 403 Forbidden\r\n\r\n')],
  ['never answers', () => {}],
])('the chat of an event works behind a proxy that %s WebSockets', async ([, handleSocket], { arrive, service }) => {
  const proxy = createServer((request, response) => {
    const { url, method, headers } = request;
    const passedOn = sendRequest(service.origin + url, { method, headers }, (answer) => {
      response.writeHead(answer.statusCode!, answer.headers);
      answer.pipe(response);
    });
    request.pipe(passedOn);
  });
  // With this listener Node hands upgrade requests over here and not to the handler above, so
  // plain requests pass and no WebSocket does.
  proxy.on('upgrade', (_, socket) => handleSocket(socket));
  // Port 0 lets the system choose a free one. It is known only once the server listens, hence the
  // wait before `address()` is read.
  await new Promise<void>((resolve) => proxy.listen(0, '127.0.0.1', resolve));
  // The end of closing isn't awaited: it comes only when all connections have ended, and the
  // silent case leaves its sockets open.
  onTestFinished(() => void proxy.close());

  // Only Anna goes through the proxy. The messages in both directions show that she can send and
  // receive without a WebSocket.
  const anna = await arrive('Anna', { origin: `http://localhost:${(proxy.address() as AddressInfo).port}` });
  const boris = await arrive('Boris');
  await write(anna, 'Hello Boris');
  await message(boris, 'Hello Boris').waitFor();
  await write(boris, 'Hello Anna');
  await message(anna, 'Hello Anna').waitFor();
});
