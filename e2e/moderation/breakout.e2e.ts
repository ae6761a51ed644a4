/*
 * Sends people through breakout rooms and back, from the owner's panel and from the pages of those
 * who are moved. An assignment is made first, by number or by distribution, and takes effect when
 * the session starts; the checks then read each page's current room through `whereIs`. Moves take
 * a while, so they are polled with the longer limit of `inTime`. Refused requests, a closed panel,
 * a running lesson and a page that was away when the session ended are covered too.
 */
import type { Page } from 'playwright-core';
import { sharePdf } from '../support/pdfOf.ts';
import { check, expect, join, startPoll } from '../support/visitor.ts';

/**
 * Gives `false` while the page is joining or moving, and the room's name otherwise. Polling for a
 * name therefore waits for a finished move.
 */
const whereIs = (page: Page) => page.evaluate(() => room!.isRoomJoined && !room!.isMovingParticipant && room!.name);
/**
 * A person can be listed twice, in the list of people and under their room, so the first card is
 * taken.
 */
const card = (page: Page, name: string) =>
  page.getByTestId('breakout-participant-card').filter({ hasText: name }).first();
/**
 * Reads for example "2 room" for an assigned person and an empty string for one without a room.
 */
const roomOf = (page: Page, name: string) => card(page, name).getByRole('textbox').inputValue();
const session = (page: Page, text: string) => page.getByRole('button', { name: text, exact: true });
/** People move after a delay by chance, and join anew. */
const inTime = { timeout: 25_000 };

async function takeOut(page: Page, name: string) {
  await card(page, name).getByRole('textbox').click(inTime);
  await page.getByTestId('remove-from-room-menu-item').click();
}

/**
 * Starts from a closed people panel, and returns only when the session button is there.
 */
async function openRooms(page: Page) {
  await page.getByTestId('users-button').click();
  await page.getByTestId('breakout-rooms').click();
  await page.getByTestId('start-stop-session').waitFor();
}

check('people are sent into breakout rooms, come back, and keep their places', async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  const [anna, boris] = [await enter('Anna'), await enter('Boris', { language: 'ru' })];
  await openRooms(olga);
  await card(olga, 'Boris').waitFor();
  // With nobody assigned there is nothing to start.
  expect(await session(olga, 'Start session').isDisabled()).toBe(true);
  await olga.setViewportSize({ width: 853, height: 900 });
  // Text that is cut off has a `scrollWidth` above its `clientWidth`. The check for a width above
  // 0 keeps an element without layout from passing as whole.
  const isWhole = ({ clientWidth, scrollWidth }: Element) => clientWidth > 0 && scrollWidth <= clientWidth;
  await expect.poll(() => card(olga, 'Anna').getByTitle('Anna').evaluate(isWhole)).toBe(true);
  await olga.setViewportSize({ width: 1366, height: 625 });

  const search = olga.locator('#breakout-rooms-search-participants-input');
  // Capitals must still find "Anna".
  await search.fill('ANNA');
  await card(olga, 'Boris').waitFor({ state: 'detached' });
  // By number, and by a distribution, which leaves out who leads the call.
  await card(olga, 'Anna').getByRole('textbox').click();
  await olga.keyboard.type('2');
  await olga.keyboard.press('Enter');
  await expect.poll(() => roomOf(olga, 'Anna')).toBe('2 room');
  await search.fill('');
  await olga.getByTestId('distribution-settings-button').click();
  // On a laptop the form has room for all of it.
  const isInSight = (element: Element) => {
    // Tests the middle of the element: at x 100 and width 20 it looks at 110. Outside the window
    // `elementFromPoint` gives null, and `contains(null)` is false, so a button scrolled out of
    // view fails as a covered one does.
    const { x, y, width, height } = element.getBoundingClientRect();
    return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  };
  expect(await olga.locator('#increase-distribution-icon-button').first().evaluate(isInSight)).toBe(true);
  await olga.getByRole('button', { name: 'Distribute', exact: true }).click();
  await expect.poll(() => roomOf(olga, 'Boris')).toBe('1 room');
  await olga.setViewportSize({ width: 1280, height: 800 });
  // The owner has been left without a room, and so stays in the main one when the session starts.
  expect(await roomOf(olga, 'Olga')).toBe('');

  const title = anna.getByTestId('button-select').getByRole('button', { name: 'Participants' });
  await anna.getByTestId('users-button').click();
  // In the main room the tab shows the number of people. In a breakout room, further down, it
  // carries the title and is disabled.
  expect(await title.innerText()).toBe('3');

  await session(olga, 'Start session').click();
  // The assignment "2 room" leads to the room named "Breakout Room 2".
  await expect.poll(() => whereIs(anna), inTime).toBe('Breakout Room 2');
  await expect.poll(() => whereIs(boris), inTime).toBe('Breakout Room 1');
  await anna.getByText('You have been moved to Breakout Room 2').waitFor();
  await anna.getByText('Main room').waitFor();
  await anna.getByTestId('users-button').click();
  expect([await title.innerText(), await title.isDisabled()]).toEqual([expect.stringContaining('Participants'), true]);
  expect(await whereIs(olga)).toBe('Demo');

  // His texts are longer, and still no button lies over another.
  await boris.getByText('Администратор переместил вас в Зал 1').waitFor();
  await boris.setViewportSize({ width: 1024, height: 800 });
  // A trial click runs the usual checks, among them that no other element would receive the click,
  // but leaves the microphone as it was.
  await boris.locator('#Microphone-icon-button').click({ trial: true });

  // The moderator looks in, and finds the panel again on the way back.
  await olga.getByTestId('breakout-rooms-enter-in-room').first().click();
  await expect.poll(() => whereIs(olga), inTime).toBe('Breakout Room 1');
  await olga.getByText('Main room').click();
  await expect.poll(() => whereIs(olga), inTime).toBe('Demo');

  // One is called back before the others.
  await takeOut(olga, 'Boris');
  await expect.poll(() => whereIs(boris), inTime).toBe('Demo');
  // The other person must not be pulled along: only the one taken out of a room goes back while
  // the session runs.
  expect(await whereIs(anna)).toBe('Breakout Room 2');
  await session(olga, 'Stop session').click(inTime);
  await expect.poll(() => whereIs(anna), inTime).toBe('Demo');
  await anna.getByText('Session is over, you have been returned to Demo').waitFor();
  // The end of the session moves people but keeps their assignment for the next one.
  await expect.poll(() => roomOf(olga, 'Anna'), inTime).toBe('2 room');
});

check('whoever has too few rooms for a distribution is asked, and gets more', async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  for (const name of ['Anna', 'Boris']) await enter(name);
  await openRooms(olga);
  // The old number goes first.
  await olga.getByLabel('Number of rooms').fill('');
  await olga.keyboard.type('1');
  await olga.keyboard.press('Enter');
  await olga.getByTestId('distribution-settings-button').click();
  await olga.locator('#increase-distribution-icon-button').click();
  // One room is too few for two people at one per room, so even a double click must end at the
  // question and not at a distribution.
  await olga.getByRole('button', { name: 'Distribute by 1', exact: true }).dblclick({ delay: 200 });
  await olga.getByRole('button', { name: 'Create rooms and distribute by 1' }).click();
  // Who gets which is left to chance.
  const roomsOfBoth = async () => [await roomOf(olga, 'Anna'), await roomOf(olga, 'Boris')].toSorted();
  // Sorted, the pair reads the same whichever of the two was given room 1.
  await expect.poll(roomsOfBoth).toEqual(['1 room', '2 room']);

  // Under the rooms too the people are listed, until these are folded.
  for (const places of [2, 1]) {
    // The first press unfolds the rooms, and the name is found in the list and under its room. The
    // second folds them and leaves only the list.
    await olga.getByTestId('breakout-rooms-room-all-sections-toggle').click();
    await expect.poll(() => olga.getByTestId('breakout-participant-card').getByTitle('Anna').count()).toBe(places);
  }
  await takeOut(olga, 'Anna');
  await expect.poll(() => roomOf(olga, 'Anna')).toBe('');
  await olga.getByTestId('remove-all-participants').click();
  await expect.poll(roomsOfBoth).toEqual(['', '']);
});

check('a moderator goes along with the session though the panel is closed', async ({ enter, service }) => {
  const olga = await enter('Olga', { isOwner: true });
  // The narrow window is set before the guest enters, so the page is laid out for it from the
  // start.
  const anna = await enter('Anna', { prepare: (page) => page.setViewportSize({ width: 640, height: 800 }) });
  const path = '/v1/spaces/:spaceId/rooms/:roomId/breakout-rooms';
  // The panel's first request for the rooms is refused, so the clicks below need the longer limit
  // while the page tries again.
  await service.answer({ path, method: 'GET', status: 403 });
  await openRooms(olga);
  // The next try brings them.
  for (const name of ['Olga', 'Anna']) {
    await card(olga, name).getByRole('textbox').click(inTime);
    await olga.keyboard.type('1');
    await olga.keyboard.press('Enter');
    await expect.poll(() => roomOf(olga, name)).toBe('1 room');
  }

  // The first start is refused, which is why the button is pressed twice. The second try is
  // answered two seconds late, leaving time to open the chat.
  await service.answer({ path: `${path}/session`, method: 'POST', status: 403 });
  // It begins only when she has the chat in the panel's place: in a breakout room it opens by itself.
  await service.answer({ path: `${path}/session`, method: 'POST', delayMs: 2000 });
  await session(olga, 'Start session').click();
  await session(olga, 'Start session').click(inTime);
  await olga.getByTestId('chat-button').click();
  for (const page of [olga, anna]) await expect.poll(() => whereIs(page), inTime).toBe('Breakout Room 1');
  // In her narrow window the chat would lie over the people: it counts on its button instead.
  await anna.locator('[data-qa=input-message]').waitFor({ state: 'attached' });
  await olga.locator('[data-qa=input-message]').fill('Hello');
  await olga.keyboard.press('Enter');
  await anna.getByTestId('chat-button').getByText('1', { exact: true }).waitFor();
  // The message was counted on the button, and the panel must not have opened by itself.
  expect(await anna.locator('#side-panel').isVisible()).toBe(false);

  await olga.getByText('Main room').click();
  await expect.poll(() => whereIs(olga), inTime).toBe('Demo');
  // The owner's return alone doesn't end the session, so the button still offers to stop it.
  await session(olga, 'Stop session').waitFor(inTime);
  await olga.getByTestId('chat-button').click();
  await olga.getByTestId('users-button').click();
  await olga.getByTestId('breakout-rooms').getByText('Session is progress').waitFor();

  await olga.getByTestId('breakout-rooms').click();
  await service.answer({ path: `${path}/session`, method: 'DELETE', status: 403 });
  await session(olga, 'Stop session').click(inTime);
  // After the refused DELETE the button has to offer the stop again, as the session goes on.
  await session(olga, 'Stop session').waitFor(inTime);
});

// Several moves, each allowed up to 25 seconds, come on top of a shared document, a recording and
// a poll, hence the longer limit.
check('a move and the way back take nothing from a lesson in full swing', { timeout: 240_000 }, async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  const [anna, boris] = [await enter('Anna'), await enter('Boris')];
  const chat = (page: Page) => page.locator('[data-panel-name=chat]');
  const write = async (page: Page, text: string) => {
    await chat(page).getByRole('textbox').fill(text);
    await page.keyboard.press('Enter');
  };
  await write(boris, 'Hello all');
  // A click on the author's name opens a private conversation, recognised by the heading with that
  // name.
  await chat(anna).getByRole('button', { name: 'Boris' }).click();
  await chat(anna).getByRole('heading', { name: 'Boris' }).waitFor();
  await write(anna, 'Only for you');

  await sharePdf(olga, ['0 1 0']);
  await olga.locator('#record-icon-button').click();
  await startPoll(olga, 'Ready?', 'A / B / C / D');
  await anna.locator('[data-panel-name=polls]').getByText('B', { exact: true }).click();
  await anna.getByTestId('poll-question-submit').click();
  await anna.getByText('Thank you').waitFor();

  await openRooms(olga);
  await card(olga, 'Anna').getByRole('textbox').click();
  await olga.keyboard.type('1');
  await olga.keyboard.press('Enter');
  await session(olga, 'Start session').click(inTime);
  await expect.poll(() => whereIs(anna), inTime).toBe('Breakout Room 1');
  // The two may go on talking from there.
  await chat(anna).getByRole('heading', { name: 'Boris' }).waitFor();
  await chat(anna).getByText('Only for you').waitFor();

  // The guest goes back without the owner, while the session is still running.
  await anna.getByText('Main room').click();
  await expect.poll(() => whereIs(anna), inTime).toBe('Demo');
  // The poll must remember the answer after the return and not ask again.
  await anna.getByText('Thank you').waitFor();
  await anna.getByTestId('record-indicator').waitFor();
  // `videoWidth` is 0 until a video knows its picture's size, so this waits for a wide picture and
  // not just for an element.
  await anna.waitForFunction(() => [...document.querySelectorAll('video')].some(({ videoWidth }) => videoWidth > 1000));
});

check('a page that loads while its session ends leads back to the main room', async ({ enter }) => {
  const [olga, anna] = [await enter('Olga', { isOwner: true }), await enter('Anna')];
  await openRooms(olga);
  await card(olga, 'Anna').getByRole('textbox').click();
  await olga.keyboard.type('1');
  await olga.keyboard.press('Enter');
  await session(olga, 'Start session').click();
  await expect.poll(() => whereIs(anna), inTime).toBe('Breakout Room 1');

  // Kept while the guest is in the breakout room, so it is that room's address that is opened
  // again later.
  const address = anna.url();
  // Leaving for a blank page means that no code of the call is there to hear the session end.
  await anna.goto('about:blank');
  await session(olga, 'Stop session').click(inTime);
  // The stop has gone through once the button offers a start again. Coming back sooner could find
  // the session still open.
  await session(olga, 'Start session').waitFor(inTime);
  await anna.goto(address);
  await join(anna);
  await anna.getByText('Session is over, you have been returned to Demo').waitFor(inTime);
  expect(await whereIs(anna)).toBe('Demo');
});
