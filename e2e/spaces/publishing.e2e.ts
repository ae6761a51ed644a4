/*
 * Checks the publishing of recordings and the sending of a film to an autowebinar. The first check
 * puts two recordings straight into the service, publishes one, filters the list and takes it
 * back. The others start from `sendFilm`, which leaves the owner in the editor with an upload that
 * is held midway, and returns the live list of questions that the browser has asked. They then
 * reload, leave or end the session, and compare that list: a plain reload is asked about, while a
 * lost session and the desktop application are not.
 */
import type { Page } from 'playwright-core';
import { check, expect } from '../support/check.ts';
import { fakeHost } from '../support/fakeHost.ts';
import { askAsOwner, becomeOwner } from '../support/person.ts';

check('a recording that is published by a double click stays so until it is taken back', async ({ open, service }) => {
  const { id: roomId, spaceId } = service.hosted.roomByAlias('demo')!;
  const fields = { roomId, spaceId, state: 'finished', publicationStatus: 'unpublished', privateUrl: '' } as const;
  const addRecord = (id: string, createdAt: Date) =>
    service.hosted.records.set(id, { ...fields, id, name: id, createdAt: createdAt.toISOString() });
  // One recording is old and one is from today, so that the filter by date has something to leave
  // out.
  addRecord('Exam', new Date('2024-05-06'));
  addRecord('Lecture', new Date());
  const olga = await open('/v1/health');
  await becomeOwner(olga, service);
  await olga.goto('/room/demo/records');
  const records = olga.getByTestId('record-item');
  await records.getByText('Lecture').click();
  // By the second click the button offers the opposite.
  await olga.getByTestId('publish-record').dblclick({ delay: 100 });
  await records.getByText('Public').waitFor();
  // Exactly one request: the second click has not taken the publication back.
  expect(await service.requests(`PUT /v1/spaces/${spaceId}/rooms/${roomId}/records`)).toHaveLength(1);

  // Only the public ones, then all, then those of today.
  for (const count of [1, 2]) {
    // The first click turns the filter on and leaves 'Lecture'; the second turns it off and brings
    // back both.
    await olga.getByLabel('Show only published').click();
    await expect.poll(() => records.count()).toBe(count);
  }
  await olga.getByTestId('calendar').click();
  await olga.locator('[data-date][tabindex="0"]').click();
  await olga.keyboard.press('Escape');
  // Of the two, only 'Lecture' was made on the chosen day.
  await expect.poll(() => records.count()).toBe(1);
  await olga.getByTestId('close-dates').click();
  await expect.poll(() => records.count()).toBe(2);

  await records.getByText('Lecture').click();
  await olga.getByTestId('publish-record').click();
  await records.getByText('Public').waitFor({ state: 'detached' });
  expect(service.hosted.records.get('Lecture')!.publicationStatus).toBe('unpublished');
});

/** Brings the owner to the editor of an autowebinar, and a film on its way there. `arrive` lets it through. */
async function sendFilm(page: Page, service: Parameters<typeof becomeOwner>[1]) {
  await becomeOwner(page, service);
  const made = await askAsOwner(service, 'POST', 'playbacks', { name: 'Lecture' });
  const { id, spaceId } = (await made.json()) as { id: string; spaceId: string };
  await page.goto(`/space/${spaceId}/playback/${id}/edit`);
  await page.getByRole('tab', { name: 'Content' }).click();

  // The empty function only stands in until the promise is made. Its callback runs at once, so
  // `arrive` already lets the film through when it is returned.
  let arrive = () => {};
  const arrival = new Promise<void>((resolve) => (arrive = resolve));
  await page.route('**/v1/files/*', async (route) => {
    // Only the sending itself waits; any other request for a file goes on at once.
    if (route.request().method() === 'PUT') await arrival;
    await route.continue();
  });
  // Listened for before the file is chosen, so that the request can't slip by. Once it has been
  // seen, the upload is surely under way.
  const isSent = page.waitForRequest((request) => request.method() === 'PUT' && request.url().includes('/v1/files/'));
  await page.locator('#file-input').setInputFiles('service/files/record.webm');
  await isSent;

  const questions: string[] = [];
  // A dialog that has a listener stays open until it is answered. Dismissing the question about
  // leaving keeps the page, and so the upload goes on.
  page.on('dialog', (dialog) => {
    questions.push(dialog.type());
    void dialog.dismiss();
  });
  return { arrive, questions };
}

/** As the browser's own button does. */
const reload = (page: Page) => page.evaluate(() => void setTimeout(() => location.reload()));

check('whoever would lose a film on its way to an autowebinar is asked first', async ({ open, service }) => {
  const olga = await open('/v1/health');
  const { arrive, questions } = await sendFilm(olga, service);
  await reload(olga);
  // The list grows while the page runs, hence the poll.
  await expect.poll(() => questions).toEqual(['beforeunload']);

  // Moving about within the client loads no new page: the film is still on its way when the owner
  // comes back to the editor, and nothing is asked.
  await olga.getByTestId('exit-playback-edition').click();
  await olga.locator('[data-qa=playbackCard]', { hasText: 'Lecture' }).locator('#edit-playback-icon-button').click();
  await olga.getByRole('tab', { name: 'Content' }).click();
  arrive();
  await expect.poll(() => olga.getByTestId('upload-replace-video').isEnabled()).toBe(true);
  // The film has arrived, so this reload asks nothing and the single question from before stays
  // the only one.
  await olga.reload();
  await olga.getByRole('tab', { name: 'Content' }).waitFor();
  expect(questions).toHaveLength(1);
});

check.for<[string, (tab: Page) => Promise<unknown>]>([
  [
    'the person signs out in another tab',
    async (tab) => {
      await tab.locator('#basic-user-menu').click();
      await tab.locator('#profile-logout').click();
    },
  ],
  [
    'another tab finds that the session has ended',
    async (tab) => {
      // Both tabs share the cookies, so the session is gone for the one that sends the film as
      // well; the reload is how this tab finds out.
      await tab.context().clearCookies();
      await tab.reload();
    },
  ],
])('nothing holds a page that sends a film when %s', async ([, end], { open, service }) => {
  const olga = await open('/v1/health');
  const { questions } = await sendFilm(olga, service);
  // Opened in the browser context of the first page, so that both have the same session.
  const tab = await open('/', { sameAs: olga });
  // The film is still held here. A question would be dismissed and keep the page, and the load
  // that is waited for would never come.
  await Promise.all([olga.waitForEvent('load'), end(tab)]);
  expect(questions).toEqual([]);
});

check('the window of the desktop application closes while a film is sent', async ({ open, service }) => {
  const olga = await open('/v1/health');
  // Comes before `sendFilm`, which opens the editor that is to find itself in the desktop
  // application.
  await fakeHost(olga);
  const { questions } = await sendFilm(olga, service);
  // The reload takes the part of the closing window: the page has to go without a question, though
  // `arrive` was never called.
  await Promise.all([olga.waitForEvent('load'), reload(olga)]);
  expect(questions).toEqual([]);
});
