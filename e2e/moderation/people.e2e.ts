import type { Page } from 'playwright-core';
import { check as base, expect } from '../support/visitor.ts';

/** `come` brings somebody into the call, with the panel of the people open. */
const check = base.extend('come', async ({ enter }) => {
  return async (...visit: Parameters<typeof enter>) => {
    const page = await enter(...visit);
    await page.evaluate(() => room!.rootStore.uiStore.toggleUsersPanel());
    await card(page, visit[0]).waitFor();
    return page;
  };
});

const card = (page: Page, name: string) => page.getByTestId('participant-card').filter({ hasText: name });
/** Chooses an entry of the menu on somebody's card. */
async function choose(page: Page, name: string, entry: string) {
  await card(page, name).hover();
  await card(page, name).getByTestId('participant-extra-menu').click();
  await page.getByTestId(`${entry}-menu-item`).click();
}
/** "moderators: Olga, You | Owner" for each group in view. */
const listed = (page: Page) =>
  page.locator('li:has([data-testid=toggle-group]), li:has([data-testid=participant-card])').evaluateAll((rows) =>
    rows.map((row) => {
      const texts = [...row.querySelectorAll('[data-testid=participant-card] [title]')].map((text) => text.textContent);
      return texts.length ? texts.join(', ') : row.querySelector('[data-testid]')!.id;
    }),
  );

check('a moderator gives and takes roles, names and the right to demonstrate', async ({ come }) => {
  const olga = await come('Olga', { isOwner: true });
  const boris = await come('Boris');
  await expect.poll(() => listed(olga)).toEqual(['moderators', 'Olga, You | Owner', 'participants', 'Boris']);

  await choose(olga, 'Boris', 'toggle-moderator-role');
  await expect.poll(() => listed(olga)).toContain('Boris, Moderator');
  await expect.poll(() => listed(boris)).toContain('Boris, You | Moderator');
  await choose(olga, 'Boris', 'toggle-moderator-role');
  await expect.poll(() => listed(boris)).toEqual(['moderators', 'Olga, Owner', 'participants', 'Boris, You']);

  const mayDemonstrate = () => boris.evaluate(() => room!.myPeer!.hasScreenSharingPermission);
  expect(await mayDemonstrate()).toBe(true);
  await choose(olga, 'Boris', 'toggle-demo-permission');
  await expect.poll(mayDemonstrate).toBe(false);
  await choose(olga, 'Boris', 'toggle-demo-permission');
  await expect.poll(mayDemonstrate).toBe(true);
  await olga.getByTestId('participants').getByTestId('group-extra-menu').click();
  await olga.getByTestId('revoke-all-demos-menu-item').click();
  await expect.poll(mayDemonstrate).toBe(false);

  await choose(olga, 'Boris', 'rename-participant');
  // Whoever types at once changes the name, and not their own devices.
  await olga.locator('#participant-rename-input:focus').waitFor();
  await olga.keyboard.type('lav c');
  await olga.locator('#participant-rename-submit-icon-button').click();
  await card(boris, 'Borislav c').waitFor();
  expect(await olga.evaluate(() => room!.rootStore.participantStore.isVideoDisabled)).toBe(true);
});

check('a moderator silences one, then all of a group, and sends somebody out', async ({ come }) => {
  const olga = await come('Olga', { isOwner: true });
  const people = [await come('Anna'), await come('Boris')];
  const heard = () =>
    olga.evaluate(() =>
      room!.participantsWithActiveMics
        .map(({ name }) => name)
        .toSorted()
        .join(),
    );
  const speak = () =>
    Promise.all(
      people.map(async (page) => {
        if (await page.evaluate(() => room!.rootStore.participantStore.isAudioDisabled)) {
          await card(page, 'You').getByTestId('toggle-microphone').click();
        }
      }),
    );
  await card(olga, 'You').getByTestId('toggle-microphone').waitFor();
  if ((await heard()).includes('Olga')) await card(olga, 'You').getByTestId('toggle-microphone').click();

  await speak();
  await expect.poll(heard, { timeout: 15_000 }).toBe('Anna,Boris');
  await card(olga, 'Anna').getByTestId('toggle-microphone').click();
  await expect.poll(heard).toBe('Boris');
  await speak();
  await expect.poll(heard, { timeout: 15_000 }).toBe('Anna,Boris');
  await olga.getByTestId('participants').getByTestId('turn-off-all-microphones').click();
  await expect.poll(heard).toBe('');

  await olga.evaluate(() => {
    const { id: roomId, spaceId, roomCall, participantPeers } = room!;
    const { peerId: participantId } = participantPeers.find(({ name }) => name === 'Boris')!;
    return roomCall!.moderation.kickParticipant({ participantId, roomId: roomId!, spaceId: spaceId! });
  });
  await people[1]!.waitForURL('**/end-call/**');
  await expect.poll(() => card(olga, 'Boris').count()).toBe(0);
});

check('a guest sees everybody, and can change nothing but their own devices', async ({ come }) => {
  const [, anna] = [await come('Olga', { isOwner: true }), await come('Anna')];
  const buttons = (name: string) =>
    card(anna, name)
      .getByRole('button')
      .evaluateAll((all) => all.map((one) => `${one.dataset.testid} ${(one as HTMLButtonElement).disabled}`));
  expect(await buttons('Olga')).toEqual([
    'participant-extra-menu false',
    'toggle-camera true',
    'toggle-microphone true',
  ]);
  expect(await buttons('Anna')).toEqual(['toggle-camera false', 'toggle-microphone false']);
  await card(anna, 'Olga').hover();
  await card(anna, 'Olga').getByTestId('participant-extra-menu').click();
  await anna.getByTestId('start-direct-chat-menu-item').waitFor();
  expect(await anna.locator('.popup li button').count()).toBe(1);
  expect(await anna.getByTestId('turn-off-all-microphones').count()).toBe(0);
});

check.for([[false], [true]])(
  'of 300 people only those in view are drawn, on a phone: %s',
  async ([isPhone], { come }) => {
    const anna = await come('Anna', { isPhone });
    await anna.evaluate(() => {
      const { roomCall, myPeer, type, rootStore } = room!;
      const Peer = Object.getPrototypeOf(myPeer!.constructor);
      const observer = { on() {}, removeAllListeners() {} };
      for (let number = 100; number < 400; number += 1) {
        const appData = { name: `Person ${number}` };
        const sdkPeer = {
          id: `~${number}`,
          observer,
          appData,
          producePermissions: [],
          publishedMedia: [],
          isMe: false,
        };
        roomCall!.peers.setPeer(new Peer({ client: rootStore.participantStore.client, sdkPeer, roomType: type }));
      }
    });
    await card(anna, 'Person 100').waitFor();
    expect(await anna.getByTestId('participant-card').count()).toBeLessThan(30);
    expect(await card(anna, 'Person 399').count()).toBe(0);
    await anna.locator('ul:has([data-testid=participant-card])').evaluate(({ parentElement: list }) => {
      list!.scrollTop = list!.scrollHeight;
    });
    await expect.poll(() => card(anna, 'Person 399').isVisible()).toBe(true);
    expect(await anna.getByTestId('participant-card').count()).toBeLessThan(30);
  },
);
