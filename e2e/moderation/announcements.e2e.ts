/*
 * Drives announcement banners through real pages: an owner writes one in the panel, shows it with
 * the card's action button, and the checks look at the popup on the owner's and the guests' pages.
 * The same button shows a banner and takes it off, so the order of clicks matters. Between them
 * the checks cover custom markup in a frame, payment, deletion, lost connections and a colleague's
 * banner. Most results reach the other page with a delay, which is why they are polled or waited
 * for.
 */
import type { Page } from 'playwright-core';
import { check, choose, expect, idOf, join, startPoll, waitForCall } from '../support/visitor.ts';

const popup = (page: Page) => page.locator('[data-qa-id=announcement-popup]');

/**
 * Expects the announcements panel to be open, fills a new form and saves it. It doesn't wait for
 * the result, so a caller can also use it with a link that the form refuses.
 */
async function write(
  page: Page,
  title: string,
  link: string,
  { markup, price }: { markup?: string; price?: string } = {},
) {
  await page.getByTestId('announcements-create').click();
  if (price) {
    await page.locator('#announcement-type-select').click();
    await page.getByRole('option', { name: 'Prodamus' }).click();
    await page.getByTestId('announcement-amount').fill(price);
  }
  await page.getByTestId('announcement-title').fill(title);
  await page.getByTestId('announcement-text').fill('Only today');
  await page.getByTestId('announcement-button-text').fill('Read more');
  await page.getByTestId('announcement-url').fill(link);
  if (markup) {
    // The file is made in memory, so nothing has to lie on disk.
    const file = { name: 'offer.html', mimeType: 'text/html', buffer: Buffer.from(markup) };
    const picker = page.locator('input[type=file][accept=".html"]');
    await picker.setInputFiles(file);
    await page.getByTitle('offer.html').waitFor();
    // Or the mended file couldn't be chosen.
    await expect.poll(() => picker.inputValue()).toBe('');
  }
  await page.getByTestId('announcement-save').click();
}

check('a banner is written, shown to everybody, followed and taken off', async ({ enter, service }) => {
  const olga = await enter('Olga', { isOwner: true });
  const anna = await enter('Anna', { room: 'demo?email=anna@example.com' });
  await olga.getByTestId('announcements').click();

  // A bare word is no address, so the form stays open with its error and what was typed.
  await write(olga, 'New course', 'example');
  await olga.getByText('Link url is not valid').waitFor();
  // A look elsewhere costs nothing.
  await olga.getByTestId('chat-button').click();
  await olga.getByTestId('announcements').click();
  // The form must come back with its draft after the chat has taken the panel's place.
  expect(await olga.getByTestId('announcement-title').inputValue()).toBe('New course');
  // Its frame can neither read this page nor its address.
  const markup = `<div style="height: 70px">Осталось 5 мест</div><script>
    try { document.body.append(parent.document.title) } catch { document.body.append('alone') }
    document.body.append(' at ' + document.baseURI + document.referrer)
  </script>`;
  await olga.getByTestId('announcement-cancel').click();
  // The same server under another host name, which makes it a different origin for the browser.
  const link = `${service.origin.replace('localhost', '127.0.0.1')}/v1/health`;
  // Copied with the blank before it.
  await write(olga, 'New course', ` ${link}`, { markup });
  await olga.getByTestId('announcementCard-action').click();

  await popup(anna).getByText('New course').waitFor();
  const shown = popup(anna).frameLocator('iframe').locator('body');
  await shown.getByText('Осталось 5 мест').waitFor();
  // Reading `parent.document` has to throw, which gives "alone". The pattern ends right after the
  // blob's id, so a referrer appended there would break the match.
  expect(await shown.innerText()).toMatch(/alone at blob:http:\/\/localhost:\d+\/[\w-]+$/);
  // The block alone is 70px high and the script adds text below it, so a frame that has adapted to
  // its content is higher than 70.
  await expect
    .poll(() =>
      popup(anna)
        .locator('iframe')
        .evaluate(({ clientHeight }) => clientHeight),
    )
    .toBeGreaterThan(70);

  // Listening starts before the click, or the new page could open unnoticed.
  const opened = anna.context().waitForEvent('page');
  await anna.getByTestId('announcement-action').click();
  // The address is compared without the leading blank that was typed into the form.
  await (await opened).waitForURL(link);

  await olga.getByTestId('announcementCard-action').click();
  for (const page of [olga, anna]) await expect.poll(() => popup(page).count()).toBe(0);

  // Who has shown the wrong one deletes it before it has reached the call.
  let goOn = () => {};
  const isDeleted = new Promise<void>((resolve) => (goOn = resolve));
  // Holds back the request that shows the banner until `goOn` is called, so the deletion is asked
  // for while the showing is still under way.
  await olga.route('**/calls/announcements', async (route) => {
    await isDeleted;
    await route.continue();
  });
  const isTakenOff = olga.waitForRequest((request) => request.method() === 'DELETE');
  await olga.getByTestId('announcementCard-action').click();
  await olga.getByTestId('announcement-menu').click();
  await olga.locator('#announcement-delete').click();
  await olga.getByTestId('apply-dialog-button').click();
  // Released before waiting for the DELETE: a client that sends it only after the held request is
  // answered would otherwise never get there.
  goOn();
  await isTakenOff;
  await olga.getByTestId('announcementCard-action').waitFor({ state: 'detached' });
  for (const page of [olga, anna]) await expect.poll(() => popup(page).count()).toBe(0);
});

check(
  'who pays goes on when the call ends, and the service hears of the offer that they took',
  async ({ enter, service }) => {
    const thanks = `${service.origin.replace('localhost', '127.0.0.1')}/v1/health`;
    // Set before anybody enters. It is the page that must open once the payment form is closed at
    // the end.
    service.hosted.roomByAlias('demo')!.redirectUrl = thanks;
    const olga = await enter('Olga', { isOwner: true });
    const anna = await enter('Anna');
    await olga.getByTestId('announcements').click();
    await write(olga, 'New course', 'shop.vortaxel.example', { price: '4900' });
    await olga.getByTestId('announcementCard-action').click();
    // Both open the payment form, so that one can be abandoned and the other paid.
    for (const page of [olga, anna]) {
      await popup(page).getByTestId('announcement-action').click();
      await page.frameLocator('#pay-form').getByText('4900 RUB').waitFor();
    }
    // This one goes without a word, and must not hold her.
    await olga.locator('#pay-form').evaluate((form) => form.remove());
    // Taking the banner off removes the popup, but the guest's payment form has to outlive it, and
    // the end of the call too.
    await olga.getByTestId('announcementCard-action').click();
    await popup(anna).waitFor({ state: 'detached' });

    await olga.getByTestId('leave-room').click();
    await olga.locator('#end-call').click();
    await olga.getByTestId('apply-dialog-button').click();
    await olga.waitForURL(/\/end-call\/demo/);
    await anna.waitForFunction(() => room!.rootStore.uiStore.isRoomLeft);
    const form = anna.frameLocator('#pay-form');
    await form.getByRole('button', { name: 'Pay' }).click();
    await form.getByRole('button', { name: 'Paid' }).waitFor();
    // Still a single page: the redirect must wait until the form is closed.
    expect(anna.context().pages()).toHaveLength(1);
    const told = async () => (await service.requests('POST /v1/analytics/event')).map(({ body }) => body);
    const payment = { event: 'announcement.prodamus.success', valueNum: 4900 };
    // The service may have recorded other events and fields, so one matching entry is enough. The
    // price typed as '4900' has to arrive as a number.
    await expect.poll(told).toContainEqual(expect.objectContaining(payment));
    const opened = anna.context().waitForEvent('page');
    // The new page is proof enough that the click worked. The race goes on without the click's own
    // promise, which may be slow to settle when its frame goes away.
    await Promise.race([opened, form.getByRole('button', { name: 'Close' }).click()]);
    await (await opened).waitForURL(thanks);
  },
);

check('markup that a busy browser lays out late is seen all the same', async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  const anna = await enter('Anna');
  // An iframe with `display: none` has no layout, so its content has no height to report until the
  // style is removed.
  const hiding = await anna.addStyleTag({ content: 'iframe { display: none }' });
  await olga.getByTestId('announcements').click();
  await write(olga, 'New course', 'example.com', { markup: '<div style="height: 70px">Five seats left</div>' });
  await olga.getByTestId('announcementCard-action').click();
  const frame = popup(anna).locator('iframe');
  await frame.waitFor({ state: 'attached' });
  await anna.waitForTimeout(4000);
  await hiding.evaluate((style: HTMLStyleElement) => style.remove());
  // The comparison is strict: a frame of exactly the block's 70px would cut off the margins around
  // it and doesn't pass.
  await expect.poll(() => frame.evaluate(({ clientHeight }) => clientHeight)).toBeGreaterThan(70);
});

check('markup that leaves the pages around it no time goes, and the banner stays', async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  const anna = await enter('Anna');
  await olga.getByTestId('announcements').click();
  // `top` is the outermost window, so the nested frame floods the call page directly with 1000
  // messages per tick, past the banner's own frame.
  const flood = "setInterval(() => { for (let i = 0; i < 1000; i += 1) top.postMessage(i, '*') })";
  await write(olga, 'New course', 'example.com', { markup: `<iframe srcdoc="<script>${flood}</script>"></iframe>` });
  await olga.getByTestId('announcementCard-action').click();
  for (const page of [olga, anna]) {
    await popup(page).getByText('New course').waitFor();
    // Only the frame has to go, on the owner's page as well as on the guest's.
    await popup(page).locator('iframe').waitFor({ state: 'detached' });
  }
});

check('a poll that fills a phone can be made smaller under a banner', async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  const anna = await enter('Anna', { isPhone: true });
  await olga.getByTestId('announcements').click();
  await write(olga, 'New course', 'example.com');
  await olga.getByTestId('announcementCard-action').click();
  await popup(anna).getByText('New course').waitFor();
  await startPoll(olga, 'Two and two?', 'A / B / C / D');
  await anna.locator('#expand-polls-icon-button').click({ timeout: 15_000 });
  // The control is looked for inside the popup, and the poll must be usable after it: an option is
  // tapped and the answer sent.
  await popup(anna).getByTestId('collapse-expand').click({ timeout: 15_000 });
  const sheet = anna.locator('[data-panel-name=polls]');
  await sheet.getByText('B', { exact: true }).tap();
  await sheet.getByTestId('poll-question-submit').tap();
  await sheet.getByText('Thank you').waitFor();
});

check('who had no line for five seconds sees the banner of that moment, or none', async ({ enter, service }) => {
  const olga = await enter('Olga', { isOwner: true });
  const anna = await enter('Anna');
  const participantId = await idOf(anna);
  // Offline comes first, so that the page can't reconnect at once when the service drops its link.
  // `happen` then falls into the gap, and the page learns of it only after coming back.
  const miss = async (happen: () => Promise<void>) => {
    await anna.context().setOffline(true);
    await service.control('loseRealtime', { user: participantId });
    await happen();
    await anna.waitForTimeout(5000);
    await anna.context().setOffline(false);
  };
  await olga.getByTestId('announcements').click();
  await write(olga, 'New course', 'example.com');

  // The first gap hides the showing of the banner, the second its removal, so both directions of
  // catching up are checked.
  await miss(() => olga.getByTestId('announcementCard-action').click());
  await popup(anna).getByText('New course').waitFor();
  await miss(() => olga.getByTestId('announcementCard-action').click());
  await popup(anna).waitFor({ state: 'detached' });
});

check("who joins while a colleague's banner is up can show their own", async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  const anna = await enter('Anna');
  await olga.getByTestId('users-button').click();
  await choose(olga, 'Anna', 'toggle-moderator-role');
  // The button appears once the new role has reached the guest's page.
  await anna.getByTestId('announcements').waitFor();

  await olga.getByTestId('announcements').click();
  await write(olga, 'New course', 'example.com');
  await olga.getByTestId('announcementCard-action').click();
  await popup(anna).getByText('New course').waitFor();

  await anna.getByTestId('announcements').click();
  await write(anna, 'Seats', 'example.com');
  await anna.getByTestId('announcement-menu').click();
  await anna.locator('#announcement-edit').click();
  await anna.getByTestId('announcement-title').fill('Seats left');
  await anna.getByTestId('announcement-save').click();

  // The reload happens while the colleague's banner is up, so the page has to learn of that banner
  // and of its own card afresh.
  await anna.reload();
  await join(anna);
  await waitForCall(anna);
  await anna.getByTestId('announcements').click();
  await anna.getByTestId('announcementCard-action').click();
  // "Seats left" doesn't match the first title "Seats", so this also shows that the edit was
  // saved.
  for (const page of [olga, anna]) await popup(page).getByText('Seats left').waitFor();
});
