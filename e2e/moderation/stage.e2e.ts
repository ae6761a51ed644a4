/*
 * Checks on a webinar's stage when somebody is asked to become a speaker and when not. A broadcast
 * by Olga runs in the room, Vera steps on and off the stage, and `namesOn` tells from Olga's page
 * who is on it. That a question stays away is shown by giving it time to appear.
 */
import type { Page } from 'playwright-core';
import { RoomType } from '#shared/rooms.ts';
import { check as base, expect, idOf, join, namesOn, tileOf, waitForCall } from '../support/visitor.ts';

const question = (page: Page) => page.getByText('Would you like to join as a speaker?');

/** `host` brings a host to a webinar, `speak` one who begins the broadcast. */
const check = base
  .extend(
    'host',
    async ({ enter }) =>
      (name: string, room = 'stage') =>
        enter(name, { isOwner: true, room }),
  )
  .extend('speak', async ({ host }) => async (...visit: Parameters<typeof host>) => {
    const page = await host(...visit);
    await page.getByRole('button', { name: 'Start the broadcast' }).click();
    return page;
  });

check(
  'a speaker who loads the page anew is asked again, and who stays off the stage only in another room',
  async ({ host, service, speak }) => {
    const { hosted } = service;
    // A second webinar is put into the first space, so that a refusal in one room can be told
    // apart from one in the other.
    hosted.addRoom({ spaceId: [...hosted.spaces.keys()][0]!, alias: 'other', name: 'Other', type: RoomType.Webinar });
    // Olga broadcasts in both rooms. Her second page is not kept, but it is what gives Vera
    // something to be asked about in "other".
    const [olga] = [await speak('Olga'), await speak('Olga', 'other')];
    const vera = await host('Vera');
    const comeBack = async (room = 'stage') => {
      await vera.goto(`/room/${room}`);
      await join(vera);
      await waitForCall(vera);
    };

    // Two rounds, because the button has to be offered after a fresh load just as on the first
    // visit.
    for (const _ of ['at first', 'again']) {
      await vera.getByRole('button', { name: 'Become a speaker' }).click();
      await expect.poll(() => namesOn(olga)).toEqual(['Olga', 'Vera']);
      await comeBack();
    }
    const hasCamera = () => vera.evaluate(() => !room!.rootStore.participantStore.isVideoDisabled);
    await vera.getByTestId('Camera').click();
    await expect.poll(hasCamera).toBe(true);
    await vera.getByRole('button', { name: 'Continue as an administrator' }).click();
    // Or a colleague could show her before she knows.
    await expect.poll(hasCamera).toBe(false);
    await comeBack();
    // `count` answers at once, so without this pause zero would prove nothing.
    await vera.waitForTimeout(4000);
    expect(await question(vera).count()).toBe(0);
    await comeBack('other');
    await question(vera).waitFor();
  },
);

check('a speaker who was lost is on the stage again without a question', async ({ host, service, speak }) => {
  const [olga, vera] = [await speak('Olga'), await host('Vera')];
  await vera.getByRole('button', { name: 'Become a speaker' }).click();
  await expect.poll(() => namesOn(olga)).toEqual(['Olga', 'Vera']);
  await question(vera).waitFor({ state: 'detached' });
  let isAsked = false;
  // Watches in the background from here on, so even a question that shows briefly is noted. It
  // starts after the earlier one has gone, and a wait that ends without a question is the good
  // case, so its rejection is swallowed.
  void question(vera)
    .waitFor()
    .then(
      () => (isAsked = true),
      () => undefined,
    );
  await service.control('requireRejoin', { participantId: await idOf(vera) });
  // Her absence is awaited first. Otherwise the next line could pass on the state from before she
  // was lost.
  await expect.poll(() => namesOn(olga)).toEqual(['Olga']);
  await expect.poll(() => namesOn(olga)).toEqual(['Olga', 'Vera']);
  // Nor do they need one when they leave it.
  await vera.getByTestId('Microphone').click();
  await vera.waitForFunction(() => !room!.rootStore.participantStore.isAudioDisabled);
  await tileOf(vera, 'Vera').hover();
  await tileOf(vera, 'Vera').locator('button[id^=peer-settings-]').click();
  await vera.getByTestId('put-of-screen-menu-item').click();
  await expect.poll(() => namesOn(olga)).toEqual(['Olga']);
  await vera.getByText('everybody still hears you').waitFor();
  await vera.waitForTimeout(1000);
  expect(isAsked).toBe(false);
});
