/*
 * Puts the screens of the chat through what people do with them: reading while others write,
 * moderating, sending links and files, changing settings and talking in pairs. Somebody comes in
 * by `come`, or by `enter` where an owner is needed, and `say` puts messages into the channel from
 * outside any page. The effect is mostly awaited on a second page. Where timing matters, uploads
 * are held back by a route, or the browser is driven through its debugging protocol.
 */
import type { Page, Route } from 'playwright-core';
import { check, expect, input, message, write } from './check.ts';

const list = (page: Page) => page.locator('#message-list > div');
/**
 * At the very end this is 0: a content of 5000 pixels with 600 in view and a `scrollTop` of 4400
 * leaves nothing. Rounding removes fractions of a pixel.
 */
const distanceFromEnd = (page: Page) =>
  list(page).evaluate((element) => Math.round(element.scrollHeight - element.clientHeight - element.scrollTop));
const topOf = async (page: Page, text: string) => Math.round((await message(page, text).boundingBox())?.y ?? NaN);

async function openMenu(page: Page, text: string) {
  await message(page, text).locator('#chat-message-container').hover();
  await message(page, text).locator('#more-button').click();
}

check('what somebody reads stays in place while the list changes', async ({ come, say, service, channel }) => {
  for (let number = 1; number <= 100; number += 1) say(number % 3 ? 'Boris' : 'Chen', `Number ${number}.`);
  const anna = await come('Anna');
  await message(anna, 'Number 100.').waitFor();
  await expect.poll(() => distanceFromEnd(anna)).toBe(0);
  say('Boris', 'Everybody reads this');
  await message(anna, 'Everybody reads this').waitFor();
  await expect.poll(() => distanceFromEnd(anna)).toBe(0);

  // Older pages come in above, a new message below: the row in view doesn't move.
  await list(anna).evaluate((element) => element.scrollTo(0, 320));
  await message(anna, 'Number 80.').waitFor();
  // Once more, now that the rows have their heights.
  await list(anna).evaluate((element) => element.scrollTo(0, 320));
  const before = await topOf(anna, 'Number 80.');
  // Moving the list up by 100 pixels puts the row 100 lower on the screen, hence `before + 100`
  // below.
  await list(anna).evaluate((element) => element.scrollBy(0, -100));
  // The position was about 220 after the last step. More than 800 means that older rows have come
  // in above and the list has moved its position along with them.
  await expect.poll(() => list(anna).evaluate((element) => element.scrollTop)).toBeGreaterThan(800);
  say('Chen', 'Further down');
  await expect.poll(() => topOf(anna, 'Number 80.')).toBe(before + 100);

  // Neither does it when the first row goes that is drawn, which lies out of sight.
  const [first] = /Number \d+\./.exec((await anna.locator('article').first().textContent())!)!;
  service.hosted.chats.deleteMessages(channel, [Number(channel.messages.find(({ text }) => text === first)!.id)]);
  await message(anna, first).waitFor({ state: 'detached' });
  await expect.poll(() => topOf(anna, 'Number 80.')).toBe(before + 100);
  // Of more than 100 messages fewer than 40 have a row in the page.
  expect(await anna.locator('article').count()).toBeLessThan(40);

  // Anna is reading far above, where the messages of others leave her in place. Her own one takes
  // her to the end.
  await write(anna, 'Mine');
  await message(anna, 'Mine').waitFor();
  await expect.poll(() => distanceFromEnd(anna)).toBe(0);
});

check('a moderator pins, mutes and deletes; a pin leads far up', async ({ come, enter, say, service, channel }) => {
  const rules = say('Boris', 'The rules');
  for (let number = 1; number <= 90; number += 1) say('Chen', `Number ${number}.`);
  const anna = await enter('Anna', { isOwner: true });
  const boris = await come('Visitor');

  await openMenu(anna, 'Number 90.');
  // The pointer only rests on the entry here. The new message that follows moves the rows while
  // the menu is open.
  await anna.getByText('Pin message').hover();
  say('Boris', 'Just then');
  await message(anna, 'Just then').waitFor();
  // So long a menu may take to follow its message.
  await anna.waitForTimeout(300);
  // Bare presses act where the pointer already is, while `click()` would look for the entry again.
  // Only so does this show that the menu has kept its place beside the message.
  await anna.mouse.down();
  await anna.mouse.up();
  const bar = anna.locator('#last-pinned-message');
  await bar.getByText('Number 90.').waitFor();
  await bar.getByRole('button', { name: 'Unpin message' }).click();
  await bar.waitFor({ state: 'detached' });
  // Each entry is paired with what the bar must do: pinning shows it, unpinning removes it. `as
  // const` keeps the states as the literal types that `waitFor` asks for.
  for (const [name, state] of [['Pin message', 'visible'] as const, ['Unpin message', 'detached'] as const]) {
    await openMenu(anna, 'Number 90.');
    // Without `exact`, 'Pin message' would also match 'Unpin message', since text is then compared
    // by part and regardless of case.
    await anna.getByText(name, { exact: true }).click();
    await bar.waitFor({ state });
  }

  service.hosted.chats.pin(channel, Number(rules.id));
  await boris.locator('#last-pinned-message').getByText('The rules').click();
  await message(boris, 'The rules').waitFor();

  await openMenu(anna, 'Number 90.');
  await anna.getByText('Mute user').click();
  // The menu is opened again to see that the entry has turned into its opposite; the deletion then
  // uses this same open menu.
  await openMenu(anna, 'Number 90.');
  await anna.getByText('Unmute user').waitFor();
  await anna.getByText('Delete message').click();
  await message(anna, 'Number 90.').waitFor({ state: 'detached' });
  expect(await boris.locator('#more-button').count()).toBe(0);

  // The button stays in sight beside a message that is longer than the list.
  say('Dana', 'Buy here! '.repeat(500));
  const placeOfButton = () => message(anna, 'Buy here!').locator('#more-button').boundingBox();
  const { y, height } = (await list(anna).boundingBox())!;
  // A button without a box gives NaN, for which no comparison holds, so the polling goes on and
  // doesn't take it for position 0.
  await expect.poll(async () => ((await placeOfButton())?.y ?? NaN) - y).toBeGreaterThan(0);
  expect((await placeOfButton())!.y).toBeLessThan(y + height);
});

check('what others write is text, and only web and mail addresses are links', async ({ enter, say, service }) => {
  // An address that fits this pattern opens in a frame beside the call. The flag is set before
  // Anna enters, so that her page starts with it.
  await service.control('flags', { chatExcludedLinkPatterns: ['^https://inside\\.example/'] });
  // The name and the text both hold markup, which has to appear letter by letter. The
  // `javascript:` part must not become a link, and the web address must end before the `<`.
  say('<img src=x onerror=alert(1)>', '<b>bold</b> javascript:alert(1) https://a.example/?q=<i> ask@a.example');
  say('Boris', 'https://inside.example/room');
  const anna = await enter('Anna');
  await anna.getByText('<img src=x onerror=alert(1)>').waitFor();
  // `getAttribute` gives the address as it was written, while the property `href` would give it
  // resolved by the browser.
  const links = await anna.locator('article a').evaluateAll((all) => all.map((link) => link.getAttribute('href')));
  expect(links).toEqual(['https://a.example/?q=', 'mailto:ask@a.example', 'https://inside.example/room']);

  // Some open beside the call.
  await anna.getByText('https://inside.example/room').click();
  await anna.locator('iframe[src="https://inside.example/room"]').waitFor();
  // One page in the context means that the click opened the frame and no tab.
  expect(anna.context().pages()).toHaveLength(1);
  await anna.getByTestId('open-link-close').click();

  // A window of the chat's own has no room for them.
  const opened = () => anna.context().waitForEvent('page');
  // The elements of the array are evaluated in order, so the listening begins before the click and
  // the new page can't be missed.
  const [popup] = await Promise.all([opened(), anna.locator('[data-stats=ui_chat_popup_window]').click()]);
  await Promise.all([opened(), popup.getByText('https://inside.example/room').click()]);
});

check(
  'a text without end takes the pages of others no time: its beginning is drawn, in parts',
  async ({ come, say, service, channel }) => {
    const anna = await come('Anna');
    const { id } = say('Boris', 'y'.repeat(1_000_000));
    const text = message(anna, 'yyy').locator('[data-qa=chat-msg]');
    const parts = await text.evaluate(({ childNodes }) => [...childNodes].map((part) => part.textContent!.length));
    // Of a million characters 50,001 are in the page. With fewer than 1000 in each node that takes
    // at least 51 nodes.
    expect(parts.reduce((sum, length) => sum + length)).toBe(50_001);
    expect(Math.max(...parts)).toBeLessThan(1000);
    // A line of it is drawn in one piece.
    service.hosted.chats.pin(channel, Number(id));
    const line = anna.locator('#last-pinned-message').getByText('yyy');
    expect((await line.textContent())!.length).toBeLessThan(1000);
  },
);

check('a photograph that a phone has only marked as turned stands upright', async ({ come }) => {
  const anna = await come('Anna');
  const mark = Buffer.from('ffe100224578696600004d4d002a00000008000101120003000000010006000000000000', 'hex');
  // Both shapes come with and without the mark, so that neither a picture always turned nor one
  // never turned could pass.
  for (const [width, height, isTurned] of [
    [2400, 1800, true],
    [1800, 2400, true],
    [2400, 1800, false],
    [1800, 2400, false],
  ] as const) {
    // The page's canvas makes the JPEG. A data URL is plain text and so can leave the page as the
    // result; what follows its comma is the content in base64.
    const picture = await anna.evaluate(
      (size) => Object.assign(document.createElement('canvas'), size).toDataURL('image/jpeg'),
      { width, height },
    );
    const jpeg = Buffer.from(picture.split(',')[1]!, 'base64');
    // The mark goes in after the first two bytes of the file. The picture's own data stays the
    // same, so only a reader that heeds the mark shows it turned.
    const buffer = Buffer.concat([jpeg.subarray(0, 2), ...(isTurned ? [mark] : []), jpeg.subarray(2)]);
    const name = `${width} × ${height}${isTurned ? ', turned' : ''}.jpg`;
    await anna.locator('[data-qa=file-input]').setInputFiles({ name, mimeType: 'image/jpeg', buffer });
    await write(anna, `Our garden, ${name}`);
    const shown = (await message(anna, name).getByAltText(name).boundingBox())!;
    // Marked as turned, 2400 × 1800 must show as 1800 / 2400 = 0.75, and without the mark as 1.33.
    // One digit allows a difference below 0.05, and the name tells which case failed.
    expect(shown.width / shown.height, name).toBeCloseTo(isTurned ? height / width : width / height, 1);
  }
});

check.for(['Chromium', 'Safari'])(
  'a sign stays while a file is over the chat, by the events of %s',
  async (browser, { come }) => {
    const anna = await come('Anna');
    await write(anna, 'Hello');
    if (browser === 'Safari') {
      // With this on the prototype, drag events no longer tell which element the pointer comes
      // from or goes to. Nothing else differs between the two runs.
      await anna.evaluate(() => void Object.defineProperty(DragEvent.prototype, 'relatedTarget', { value: null }));
    }
    // Such a session exists only in Chromium, so both cases run there. It can drag a file in from
    // outside the page, which the mouse of Playwright can't.
    const driver = await anna.context().newCDPSession(anna);
    const data = { items: [], files: [import.meta.filename], dragOperationsMask: 1 };
    // Without a place the point is 5, 5, in the corner of the page and outside the chat. The sign
    // has to go there.
    const drag = (type: 'dragEnter' | 'dragOver' | 'drop', { x, y } = { x: 0, y: 0 }) =>
      driver.send('Input.dispatchDragEvent', { type, x: x + 5, y: y + 5, data });
    const sign = anna.getByText('Drag and drop file to send');

    const text = (await message(anna, 'Hello').boundingBox())!;
    const field = (await input(anna).boundingBox())!;
    await drag('dragEnter', text);
    // Going from the field to the text and back crosses elements inside the chat. The sign must
    // outlast these crossings.
    for (const place of [field, text, field]) {
      await drag('dragOver', place);
      await sign.waitFor();
    }
    await drag('dragOver');
    await sign.waitFor({ state: 'detached' });
    await drag('dragOver', field);
    await sign.waitFor();
    // The driver can't drag out of the window. This is all that browsers tell of it.
    await input(anna).dispatchEvent('dragleave');
    await sign.waitFor({ state: 'detached' });

    await drag('dragOver');
    await drag('dragOver', field);
    await sign.waitFor();
    await drag('drop', field);
    // The dragged file is this one itself, which is why its own name is awaited in the input.
    await anna.locator('[data-qa=message-input]').getByText('screens.e2e.ts').waitFor();
    await sign.waitFor({ state: 'detached' });
  },
);

check('a file goes out with its text; one that failed is sent with a second try', async ({ come, service }) => {
  const anna = await come('Anna');
  const boris = await come('Boris');
  const choose = (name: string) =>
    anna
      .locator('[data-qa=file-input]')
      .setInputFiles({ name, mimeType: 'text/plain', buffer: Buffer.from('The minutes') });

  await choose('minutes.txt');
  await write(anna, 'As promised');
  await message(boris, 'As promised').getByText('minutes.txt').hover();
  // The download is listened for before the click that starts it.
  const download = boris.waitForEvent('download');
  await message(boris, 'As promised').getByRole('button', { name: 'Download file' }).click();
  expect((await download).suggestedFilename()).toBe('minutes.txt');

  await service.answer({ path: '/v1/chat/uploads', status: 500 });
  await choose('plan.txt');
  await anna.locator('[data-qa=send-button]').click();
  await message(anna, 'plan.txt').getByText('Failed to send message').waitFor();
  // While it goes out once more, it can't be sent from the input too.
  const held: Route[] = [];
  // The handler neither answers nor continues, so the request hangs until the check lets it go.
  // That gives the time to look at the page in between.
  await anna.route('**/v1/chat/uploads', (route) => void held.push(route));
  const retry = message(anna, 'plan.txt').getByRole('button', { name: 'Retry' });
  const send = anna.locator('[data-qa=send-button]');
  await retry.click();
  await expect.poll(() => held.length).toBe(1);
  expect(await send.isDisabled()).toBe(true);
  await held[0]!.continue();
  await message(boris, 'plan.txt').waitFor();
  await expect.poll(() => message(anna, 'plan.txt').getByText('Failed to send message').count()).toBe(0);
  // The second try has to turn the failed message into the sent one, not add another beside it.
  expect(await message(anna, 'plan.txt').count()).toBe(1);

  await choose('draft.txt');
  // Else the browser tells nothing when the same file is chosen again.
  expect(await anna.locator('[data-qa=file-input]').inputValue()).toBe('');
  // The route still holds uploads back, so this one stays on its way until it is cancelled.
  await send.click();
  await message(anna, 'draft.txt').getByRole('button', { name: 'Cancel message' }).click();
  await anna.getByText('Upload aborted').waitFor();
  await send.click();
  await message(anna, 'draft.txt').getByText('Sending message').waitFor();
  // The cancelled file stayed in the input and was sent again. Removing it there must also
  // withdraw the message that is going out.
  await anna.getByRole('button', { name: 'Remove file' }).click();
  await message(anna, 'draft.txt').waitFor({ state: 'detached' });
});

check('a file comes by a double click too', async ({ come }) => {
  const anna = await come('Anna');
  // At 200,000 bytes a second, the limit set below, 500,000 bytes take about 2.5 seconds, long
  // enough for the second click to fall into the download.
  const file = { name: 'minutes.txt', mimeType: 'text/plain', buffer: Buffer.alloc(500_000, 'The minutes') };
  await anna.locator('[data-qa=file-input]').setInputFiles(file);
  // Until it has gone out there is nothing to fetch.
  const sent = anna.waitForResponse('**/v1/chat/uploads');
  await write(anna, 'As promised');
  await sent;
  await anna.reload();
  const line = await anna.context().newCDPSession(anna);
  const speed = { offline: false, latency: 0, downloadThroughput: 200_000, uploadThroughput: -1 };
  await line.send('Network.emulateNetworkConditions', speed);

  await message(anna, 'As promised').getByText('minutes.txt').hover();
  const download = anna.waitForEvent('download');
  await message(anna, 'As promised').getByRole('button', { name: 'Download file' }).click();
  await message(anna, 'As promised').getByText('Uploading').waitFor();
  // By the second click the same place gives up the download.
  await anna.mouse.down({ clickCount: 2 });
  await anna.mouse.up({ clickCount: 2 });
  await download;
});

check('cells of a spreadsheet are pasted as text, a picture as a file', async ({ come }) => {
  const anna = await come('Anna');
  const paste = async (texts: Record<string, string>) => {
    await anna.evaluate(async (texts) => {
      const picture = await new OffscreenCanvas(9, 9).getContext('2d')!.canvas.convertToBlob();
      // Each paste also carries a picture, as a spreadsheet does, so only the texts beside it can
      // decide what is taken.
      await navigator.clipboard.write([new ClipboardItem({ ...texts, 'image/png': picture })]);
    }, texts);
    await input(anna).press('Control+V');
  };
  await paste({ 'text/plain': 'Rice\t2', 'text/html': '<table><tr><td>Rice</td><td>2</td></tr></table>' });
  await expect.poll(() => input(anna).inputValue()).toBe('Rice\t2');
  const file = anna.locator('[data-qa=message-input]').getByText('image.png');
  // The count is read after the text has arrived, when the paste has been dealt with; before that,
  // 0 would say nothing.
  expect(await file.count()).toBe(0);
  // HTML with nothing but an image in it and no plain text leaves the picture as the thing to
  // paste.
  await paste({ 'text/html': '<img src="rice.png">' });
  await file.waitFor();
});

check('settings hold for everybody as soon as the panel closes', async ({ come, enter }) => {
  const anna = await enter('Anna', { isOwner: true });
  const boris = await come('Boris');
  // A click on a label turns its setting over, so naming the same label in a later call switches
  // it off again.
  const change = async (...labels: string[]) => {
    await anna.locator('[data-qa=settings-button]').click();
    for (const label of labels) await anna.getByText(label).click();
    await anna.locator('[data-qa=close-chat-settings]').click();
  };

  await change('Only messages from administrator in public chat');
  await input(boris).waitFor({ state: 'detached' });
  const others = [
    'Limit messages rate',
    'Forbid file sending',
    'Forbid links in messages',
    'Direct chats are available only for administrators',
  ];
  // This call gives everybody the right to write back and switches the four limits on.
  await change('Only messages from administrator in public chat', ...others);
  await input(boris).waitFor();
  expect(await boris.locator('[data-qa=upload-button]').isDisabled()).toBe(true);

  // The wait doesn't run out, however long the rest takes.
  await boris.clock.setFixedTime(Date.now());
  await write(boris, 'One https://a.example');
  await boris.getByText(/You can send a message in \d+ seconds/).waitFor();
  await message(boris, 'One').getByText('Link removed').waitFor();
  await input(boris).fill('Two');
  expect(await boris.locator('[data-qa=send-button]').isDisabled()).toBe(true);
  await write(anna, 'Not for me');
  await message(boris, 'Not for me').waitFor();
  // Anna has just written and sees no waiting time, so the limit passes over the owner.
  expect(await anna.getByText(/You can send a message in/).count()).toBe(0);
  // With direct chats kept for administrators, a name is no button for Boris and leads nowhere.
  expect(await message(boris, 'Not for me').getByRole('button', { name: 'Anna' }).count()).toBe(0);

  await change(...others, 'Delete all messages in chat');
  await message(boris, 'Not for me').waitFor({ state: 'detached' });
  await write(anna, 'As you like');
  await message(boris, 'As you like').getByRole('button', { name: 'Anna' }).waitFor();
  expect(await boris.locator('[data-qa=upload-button]').isDisabled()).toBe(false);
  // Boris's clock stands still, so the notice can't go by running out. It goes because the limit
  // has been switched off.
  await boris.getByText(/You can send a message in/).waitFor({ state: 'detached' });
  await write(boris, 'Two https://a.example');
  await message(anna, 'Two').getByRole('link').waitFor();
});

check('a name leads to a conversation of two, and what is unread there shows', async ({ come }) => {
  const anna = await come('Anna');
  const boris = await come('Boris', { isPhone: true });
  await write(anna, 'Hello all');
  await message(boris, 'Hello all').getByRole('button', { name: 'Anna' }).click();
  await boris.getByRole('heading', { name: 'Anna' }).waitFor();
  await write(boris, 'Only for you');
  await message(boris, 'Only for you').waitFor();

  // The 1 is the unread message that Boris wrote in the conversation of two.
  await anna.getByRole('button', { name: 'Direct 1' }).click();
  await anna.getByText('Only for you').click();
  await message(anna, 'Only for you').waitFor();
  await write(anna, 'Thank you');
  await message(boris, 'Thank you').waitFor();

  // Through the list of conversations, back to everybody.
  await anna.getByRole('button', { name: 'Back' }).click();
  await anna.getByRole('tab', { name: 'Direct' }).waitFor();
  await anna.getByRole('button', { name: 'Back' }).click();
  await message(anna, 'Hello all').waitFor();

  // Who looks elsewhere while a file is on its way can't send it once more.
  const held: Route[] = [];
  await anna.route('**/v1/chat/uploads', (route) => void held.push(route));
  const buffer = Buffer.from('The minutes');
  await anna.locator('[data-qa=file-input]').setInputFiles({ name: 'minutes.txt', mimeType: 'text/plain', buffer });
  await anna.locator('[data-qa=send-button]').click();
  // Anna leaves the view only after the upload is truly under way, or there would be nothing to
  // find again on her return.
  await expect.poll(() => held.length).toBe(1);
  await anna.getByRole('button', { name: /^Direct/ }).click();
  await anna.getByRole('button', { name: 'Back' }).click();
  await anna.locator('[data-qa=message-input]').getByText('minutes.txt').waitFor();
  // The file is in the input again, but the button stays shut until the held request goes on and
  // the file has left.
  expect(await anna.locator('[data-qa=send-button]').isDisabled()).toBe(true);
  await held[0]!.continue();
  await anna.locator('[data-qa=message-input]').getByText('minutes.txt').waitFor({ state: 'detached' });
});
