/*
 * Checks when the notices that pop up over a call, or over an autowebinar's editor, are shown,
 * covered, replaced or dropped. Being present in the document is not enough for several of them:
 * they ask the browser through elementFromPoint which element lies on top at chosen points. Most
 * call checks provoke notices with the owner's record button and read them on the owner's page or
 * a guest's. The two about errors use withoutCallState, which withholds the call's state from the
 * page and fails the request for it, so that the error can come at a chosen moment.
 */
import type { Locator, Page } from 'playwright-core';
import { becomeOwner } from '../support/person.ts';
import { cardOf, check, expect, leave } from '../support/visitor.ts';

/** Whether a person sees the text, and nothing over it. */
const isReadable = (page: Page, text: string) =>
  page.getByText(text).evaluate((element) => {
    const { left, right, top, bottom } = element.getBoundingClientRect();
    // Probes two points at half height, two pixels inside either edge: a text from 100 to 300 is
    // tried at 102 and 298. Outside the window elementFromPoint gives null, so a text that is cut
    // off there counts as unreadable too.
    const seen = [left + 2, right - 2].map((x) => document.elementFromPoint(x, (top + bottom) / 2));
    return seen.every((found) => found !== null && element.contains(found));
  });

check('guests can read for five seconds that they are recorded', async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  const boris = await enter('Boris');
  await olga.getByTestId('record').click();

  await boris.getByText('Meeting recording has started').waitFor();
  // The recording brings another notice.
  await boris.getByText('The administrators have disabled grid control').waitFor();
  // The pause starts when both notices have been found, so they must still be there, and
  // uncovered, three seconds later.
  await boris.waitForTimeout(3000);
  expect(await isReadable(boris, 'Meeting recording has started')).toBe(true);
  expect(await isReadable(boris, 'The administrators have disabled grid control')).toBe(true);
});

check('of a recording only the last news is told', async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  // By itself a notice goes after five seconds.
  const hearInPlaceOf = async (last: string, next: string) => {
    await olga.getByText(`Meeting recording has ${next}`).waitFor();
    // Two seconds is less than a notice lasts by itself, so the old one can be gone in time only
    // if the new one took its place.
    await expect.poll(() => olga.getByText(`Meeting recording has ${last}`).count(), { timeout: 2000 }).toBe(0);
  };
  await olga.getByTestId('record').click();
  await olga.locator('#stop-icon-button:enabled').click();
  await olga.locator('#apply-dialog-button-icon-button').click();
  await hearInPlaceOf('started', 'stopped');
  await olga.getByTestId('record').click();
  await hearInPlaceOf('stopped', 'started');
});

check('a notice that comes while the list of people is open on a phone is seen', async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true });
  const boris = await enter('Boris', { isPhone: true });
  await boris.getByTestId('more-controls-button').tap();
  await boris.locator('.popup').getByTestId('users-button').tap();
  await cardOf(boris, 'Olga').waitFor();
  await olga.getByTestId('record').click();
  const notice = 'Meeting recording has started';
  await boris.getByText(notice).waitFor();
  // waitFor is content with a text that another element covers, hence the poll until the text
  // itself is on top.
  await expect.poll(() => isReadable(boris, notice)).toBe(true);
});

check("a notice in an autowebinar's editor covers no button", async ({ open, service }) => {
  const olga = await open('/v1/health');
  await becomeOwner(olga, service);
  const [spaceId] = service.hosted.spaces.keys();
  await olga.goto(`/space/${spaceId}/playback/welcome-show/edit`);
  await olga.getByRole('tab', { name: 'Content' }).click();
  // The failing uploads are what brings up the notice, once for each width below.
  await service.answer({ method: 'PUT', path: '/v1/*', status: 500, times: 100 });
  const notice = olga.getByText('Failed to upload interactions');
  for (const width of [320, 700, 1280]) {
    await olga.setViewportSize({ width, height: 640 });
    const timeline = { duration: 1000, announcements: [], chat: { users: [], messages: [] } };
    const buffer = Buffer.from(JSON.stringify(timeline));
    await olga.locator('#timeline-input').setInputFiles({ name: 'a.json', mimeType: 'application/json', buffer });
    // It stands as long as the pointer rests on it.
    await notice.hover();
    // Polling ids rather than a count lets a failure name the covered controls. One without an id
    // adds an empty string, which still breaks the equality.
    await expect.poll(() => controlsUnder(notice)).toEqual([]);
    await notice.click();
    // The old notice has to be gone before the next upload, or the locator could match two and
    // hover would refuse to choose.
    await notice.waitFor({ state: 'detached' });
  }
});

/** The controls whose middle lies under the notice. */
const controlsUnder = (notice: Locator) =>
  notice.evaluate((text) => {
    // The text is only a part of the box, and the whole box can cover a control.
    const toast = text.closest('.Toastify__toast')!;
    const isUnder = (control: Element) => {
      const { left, top, width, height } = control.getBoundingClientRect();
      // For a middle outside the window elementFromPoint gives null, and contains(null) is false,
      // so controls scrolled out of sight do not count.
      return toast.contains(document.elementFromPoint(left + width / 2, top + height / 2));
    };
    return [...document.querySelectorAll('button, a, input')].filter(isUnder).map(({ id }) => id);
  });

/** The state of the call does not come by itself, and loading it fails when it is time. */
async function withoutCallState(page: Page, time?: Promise<void>) {
  await page.routeWebSocket(/connection\/websocket/, (socket) => {
    const server = socket.connectToServer();
    // Once onMessage is set, messages from the server reach the page only if they are passed on
    // here. Those from the page still go to the server by themselves.
    server.onMessage((message) => {
      if (!String(message).includes('currentStateSent')) socket.send(message);
    });
  });
  await page.route('**/active-call-data', async (route) => {
    // Without `time` this goes on at once. With it, the request hangs until the promise is
    // resolved.
    await time;
    await route.fulfill({ status: 403 });
  });
}
const failure = 'Failed to load call information';
const copied = 'Link copied to clipboard';

async function copyRoomLink(page: Page) {
  await page.getByTestId('invite').click();
  await page.getByTestId('copy-link').click();
}

check('an error that stays closes on a click, and what waited behind it is shown', async ({ enter }) => {
  const olga = await enter('Olga', { isOwner: true, prepare: (page) => withoutCallState(page) });
  await olga.getByText(failure).waitFor();
  await copyRoomLink(olga);
  // Read once, without polling, while the error is still up: the second notice must be waiting,
  // not standing beside it.
  expect(await olga.getByText(copied).count()).toBe(0);
  await olga.getByText(failure).click();
  await olga.getByText(copied).waitFor();
});

check('an error that is over before its turn is never shown', async ({ enter }) => {
  let fail = () => {};
  // The executor runs at once, so `fail` already is the resolver when the page is prepared.
  const time = new Promise<void>((resolve) => (fail = resolve));
  const olga = await enter('Olga', { isOwner: true, prepare: (page) => withoutCallState(page, time) });
  // Listening starts before fail() lets the answer go, so the response cannot slip by.
  const failed = olga.waitForResponse(/active-call-data/);
  await copyRoomLink(olga);
  // It stands as long as the pointer rests on it.
  await olga.getByText(copied).hover();
  fail();
  await failed;
  // A key press leaves the pointer where it is, on the notice, which therefore stays up and keeps
  // the error waiting.
  await olga.getByTestId('dialog-close').press('Enter');
  await leave(olga);
  await olga.waitForURL(/end-call/);
  await olga.getByText(copied).waitFor({ state: 'detached' });
  // Absence cannot be waited for, so an error still in the queue gets a second to show itself
  // after the notice before it has gone.
  await olga.waitForTimeout(1000);
  expect(await olga.getByText(failure).count()).toBe(0);
});
