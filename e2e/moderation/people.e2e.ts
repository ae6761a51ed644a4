/*
 * Plays several people in one room, each on a page of their own, and checks that what a moderator
 * does on one page shows on another. Effects are read from the drawn cards, through `cardOf` and
 * `listed`, or from the page's global `room`. A change has to travel between the pages first, so
 * most reads are polled or waited for. Tests built on `come` begin with the people panel open,
 * while the one about the speaker's role enters by `enter` and `visit` and opens the panel later.
 */
import type { Page } from 'playwright-core';
import { message, write } from '../chat/check.ts';
import { cardOf, check as base, choose, expect, join, waitForCall } from '../support/visitor.ts';

/** `come` brings somebody into the call, with the panel of the people open. */
const check = base.extend('come', async ({ enter }) => {
  return async (...visit: Parameters<typeof enter>) => {
    const page = await enter(...visit);
    // This toggles, so it counts on the panel being closed after entry. If it were open, it would
    // shut, and the wait for the person's own card would run out.
    await page.evaluate(() => room!.rootStore.uiStore.toggleUsersPanel());
    await cardOf(page, visit[0]).waitFor();
    return page;
  };
});

/** "moderators: Olga, You | Owner" for each group in view. */
const listed = (page: Page) =>
  page.locator('li:has([data-testid=toggle-group]), li:has([data-testid=participant-card])').evaluateAll((rows) =>
    rows.map((row) => {
      // The result is one flat array in document order. A card gives its titled texts joined, so
      // "Olga" and "You | Owner" become "Olga, You | Owner". A row without such texts is taken for
      // a heading and gives the id of its first element with a test id, such as "moderators".
      const texts = [...row.querySelectorAll('[data-testid=participant-card] [title]')].map((text) => text.textContent);
      return texts.length ? texts.join(', ') : row.querySelector('[data-testid]')!.id;
    }),
  );

check('a moderator gives and takes roles, names and the right to demonstrate', async ({ come }) => {
  const olga = await come('Olga', { isOwner: true });
  const boris = await come('Boris');
  // Order counts here: a name belongs to the heading before it, so this also says that Boris
  // stands among the participants.
  await expect.poll(() => listed(olga)).toEqual(['moderators', 'Olga, You | Owner', 'participants', 'Boris']);

  await choose(olga, 'Boris', 'toggle-moderator-role');
  await expect.poll(() => listed(olga)).toContain('Boris, Moderator');
  await expect.poll(() => listed(boris)).toContain('Boris, You | Moderator');
  // Nobody keeps a role by a reload.
  await boris.reload();
  // A reload drops the call and the open panel, and `come` has done its work already, so both are
  // brought back by hand before `listed` can read Boris's page.
  await join(boris);
  await waitForCall(boris);
  await boris.getByTestId('users-button').click();
  await olga.getByTestId('moderators').getByTestId('group-extra-menu').click();
  await olga.getByTestId('revoke-all-roles-menu-item').click();
  await expect.poll(() => listed(boris)).toEqual(['moderators', 'Olga, Owner', 'participants', 'Boris, You']);

  // Read on Boris's own page, so a change counts once it has reached him and not when Olga's menu
  // was pressed.
  const mayDemonstrate = () => boris.evaluate(() => room!.myPeer!.hasScreenSharingPermission);
  expect(await mayDemonstrate()).toBe(true);
  await choose(olga, 'Boris', 'toggle-demo-permission');
  await expect.poll(mayDemonstrate).toBe(false);
  // The right is given back so that the command for the whole group has something to take.
  // Otherwise the last poll for false would pass without it.
  await choose(olga, 'Boris', 'toggle-demo-permission');
  await expect.poll(mayDemonstrate).toBe(true);
  await olga.getByTestId('participants').getByTestId('group-extra-menu').click();
  await olga.getByTestId('revoke-all-demos-menu-item').click();
  await expect.poll(mayDemonstrate).toBe(false);

  await choose(olga, 'Boris', 'rename-participant');
  // Whoever types at once changes the name, and not their own devices.
  await olga.locator('#participant-rename-input:focus').waitFor();
  // The keyboard types into whatever has the focus, hence the wait for the focused field. It holds
  // "Boris" with the caret at the end, so "lav c" makes "Borislav c".
  await olga.keyboard.type('lav c');
  await olga.locator('#participant-rename-submit-icon-button').click();
  await cardOf(boris, 'Borislav c').waitFor();
  expect(await olga.evaluate(() => room!.rootStore.participantStore.isVideoDisabled)).toBe(true);
  for (const page of [olga, boris]) await page.getByTestId('chat-button').click();
  await write(boris, 'Which Boris?');
  // The message is written after the renaming, so it must reach Olga under the new name.
  await message(olga, 'Which Boris?').getByText('Borislav c').waitFor();
});

check('a moderator silences one, then all of a group, and sends somebody out', async ({ come }) => {
  const olga = await come('Olga', { isOwner: true });
  // The awaits run one after another, so `people[0]` is Anna and `people[1]` is Boris.
  const people = [await come('Anna'), await come('Boris')];
  // Gives the open microphones as Olga's page knows them. Sorting makes the text independent of
  // who spoke first: "Anna,Boris" for both, and an empty text for nobody.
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
        // The button toggles, so it is pressed just where the microphone is off. On the second
        // call Boris still speaks and is left alone, while Anna, who was silenced, is switched on
        // again.
        if (await page.evaluate(() => room!.rootStore.participantStore.isAudioDisabled)) {
          await cardOf(page, 'You').getByTestId('toggle-microphone').click();
        }
      }),
    );
  await cardOf(olga, 'You').getByTestId('toggle-microphone').waitFor();
  // Olga must be silent herself, or the exact texts compared below would hold her name too.
  if ((await heard()).includes('Olga')) await cardOf(olga, 'You').getByTestId('toggle-microphone').click();

  await speak();
  await expect.poll(heard, { timeout: 15_000 }).toBe('Anna,Boris');
  await cardOf(olga, 'Anna').getByTestId('toggle-microphone').click();
  await expect.poll(heard).toBe('Boris');
  await cardOf(people[0]!, 'You').getByTestId('toggle-camera').click();
  // The attribute is part of the locator, so the click waits until Olga's page shows Anna's camera
  // as on. A click before that would meet a camera that is still off.
  await cardOf(olga, 'Anna').locator('[data-testid=toggle-camera][data-qa-enable=true]').click();
  await people[0]!.waitForFunction(() => room!.rootStore.participantStore.isVideoDisabled);
  // A press that follows at once was meant to do the same.
  await olga.waitForTimeout(1000);
  await speak();
  await expect.poll(heard, { timeout: 15_000 }).toBe('Anna,Boris');
  await olga.getByTestId('participants').getByTestId('turn-off-all-microphones').click();
  await expect.poll(heard).toBe('');

  const turnOffCameras = olga.getByTestId('participants').getByTestId('turn-off-all-cameras');
  await cardOf(people[0]!, 'You').getByTestId('toggle-camera').click();
  await turnOffCameras.click();
  await people[0]!.waitForFunction(() => room!.rootStore.participantStore.isVideoDisabled);

  // The call is made inside Olga's page and thus in her name. The peer's `peerId` is what the
  // request takes as `participantId`; without a Boris the destructuring throws and the test fails.
  await olga.evaluate(() => {
    const { id: roomId, spaceId, roomCall, participantPeers } = room!;
    const { peerId: participantId } = participantPeers.find(({ name }) => name === 'Boris')!;
    return roomCall!.moderation.kickParticipant({ participantId, roomId: roomId!, spaceId: spaceId! });
  });
  await people[1]!.waitForURL('**/end-call/**');
  await expect.poll(() => cardOf(olga, 'Boris').count()).toBe(0);
});

check('a guest sees everybody, and can change nothing but their own devices', async ({ come }) => {
  // Olga has to be in the room as its owner, but everything is read on Anna's page, so Olga's page
  // is not kept.
  const [, anna] = [await come('Olga', { isOwner: true }), await come('Anna')];
  // Describes each button by its test id and its disabled state: "toggle-camera true" is a button
  // that is drawn but cannot be pressed.
  const buttons = (name: string) =>
    cardOf(anna, name)
      .getByRole('button')
      .evaluateAll((all) => all.map((one) => `${one.dataset.testid} ${(one as HTMLButtonElement).disabled}`));
  // The whole list is compared, so one more control on somebody else's card would fail the test as
  // well.
  expect(await buttons('Olga')).toEqual([
    'participant-extra-menu false',
    'toggle-camera true',
    'toggle-microphone true',
  ]);
  expect(await buttons('Anna')).toEqual(['toggle-camera false', 'toggle-microphone false']);
  await cardOf(anna, 'Olga').hover();
  await cardOf(anna, 'Olga').getByTestId('participant-extra-menu').click();
  await anna.getByTestId('start-direct-chat-menu-item').waitFor();
  // `count` does not wait, which is why the entry for the direct chat is awaited first. A count of
  // one then says that it is the whole menu.
  expect(await anna.locator('.popup li button').count()).toBe(1);
  expect(await anna.getByTestId('turn-off-all-microphones').count()).toBe(0);
});

check.for([[false], [true]])(
  'of 300 people only those in view are drawn, and each has a menu, on a phone: %s',
  async ([isPhone], { come }) => {
    const anna = await come('Anna', { isPhone, isOwner: true });
    await anna.evaluate(() => {
      const { roomCall, myPeer, type, rootStore } = room!;
      // The prototype of a class's constructor is the class it extends. The made-up people are
      // built from that parent, not from the class of one's own peer.
      const Peer = Object.getPrototypeOf(myPeer!.constructor);
      // The peers get an observer that accepts listeners and emits nothing, since no connection
      // stands behind them.
      const observer = { on() {}, removeAllListeners() {} };
      // Runs from 100 to 399, which makes 300 people. With three digits in every number, no name
      // is the beginning of another.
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
    await cardOf(anna, 'Person 100').waitFor();
    // With Anna there are 301 people, so fewer than 30 cards means that the rest are not in the
    // document at all, as the missing Person 399 confirms.
    expect(await anna.getByTestId('participant-card').count()).toBeLessThan(30);
    expect(await cardOf(anna, 'Person 399').count()).toBe(0);
    // The element that scrolls is the parent of the `ul`, not the `ul` itself.
    await anna.locator('ul:has([data-testid=participant-card])').evaluate(({ parentElement: list }) => {
      list!.scrollTop = list!.scrollHeight;
    });
    await expect.poll(() => cardOf(anna, 'Person 399').isVisible()).toBe(true);
    // Still few after scrolling: cards that leave the view are taken out, not merely added to.
    expect(await anna.getByTestId('participant-card').count()).toBeLessThan(30);
    await choose(anna, 'Person 399', 'rename-participant');
    await anna.locator('#participant-rename-input').waitFor();
  },
);

check("taking a speaker's role back leaves alone what somebody else shows, and lasts", async ({ enter, visit }) => {
  const olga = await enter('Olga', { isOwner: true, room: 'stage' });
  // Olga shows something before Vera comes. Its player is awaited on Vera's page before her role
  // is taken, and on both pages afterwards.
  await olga.getByTestId('demo-button').click();
  await olga.locator('#broadcast').click();
  await olga.locator('#dialog-close-icon-button').click();

  await olga.getByTestId('invite').click();
  await olga.getByTestId('create-link').click();
  const nameField = olga.locator('#add-participant-link-name-input');
  await nameField.fill('Vera');
  // The next one is begun before it is stored, and stays open.
  await olga.route('**/access-link', async (route) => {
    // Storing Vera's link is held back until the form already says "Boris". Other requests to the
    // same address, such as loading the list, go straight on.
    if (route.request().method() === 'POST') await expect.poll(() => nameField.inputValue()).toBe('Boris');
    await route.continue();
  });
  // Begun before the save, because `waitForResponse` does not see what has already passed.
  const isListLoaded = olga.waitForResponse(
    (response) => response.url().endsWith('/access-link') && response.request().method() === 'GET',
  );
  await olga.getByTestId('save-participant-role-link').click();
  await olga.locator('#dialog-close-icon-button').click();
  await olga.getByTestId('create-link').click();
  await nameField.fill('Boris');
  await isListLoaded;
  // Had the arriving list closed the form, there would be no button left to press here.
  await olga.locator('#dialog-close-icon-button').click();
  await olga.getByTestId('copy-participant-link').click();
  await olga.getByText('Link copied to clipboard').waitFor();
  // What follows "/room/" is handed on together with the query: "/room/abc?x=1" would become
  // "abc?x=1".
  const { pathname, search } = new URL(await olga.evaluate(() => navigator.clipboard.readText()));
  const vera = await visit({ room: `${pathname.replace('/room/', '')}${search}` });
  await join(vera);
  await waitForCall(vera);
  await vera.locator('#kinescope-player').waitFor();
  await olga.locator('#dialog-close-icon-button').click();

  // Whom a colleague puts on the stage is not asked any more.
  const question = vera.getByText('Would you like to join as a speaker?');
  await question.waitFor();
  await olga.getByTestId('users-button').click();
  await cardOf(olga, 'Vera').getByTestId('toggle-off-screen').click();
  await question.waitFor({ state: 'detached' });
  await choose(olga, 'Vera', 'toggle-speaker-role');
  await expect.poll(() => vera.evaluate(() => room!.roleInRoom), { timeout: 30_000 }).toBe('role_room_guest');
  await waitForCall(vera);
  for (const page of [olga, vera]) await page.locator('#kinescope-player').waitFor();

  // Nor does the role come back with a reload.
  await vera.reload();
  await join(vera, 'Vera');
  await waitForCall(vera);
  expect(await vera.evaluate(() => room!.roleInRoom)).toBe('role_room_guest');

  await olga.getByTestId('invite').click();
  await olga.getByTestId('access-link-card').locator('[id$=extra-menu-icon-button]').click();
  await olga.locator('#delete-link').click();
  // The same link is tried once more below, so its card has to be gone first.
  await olga.getByTestId('access-link-card').waitFor({ state: 'detached' });
  const late = await visit({ room: `${pathname.replace('/room/', '')}${search}` });
  await late.getByText('Access Denied').waitFor();
});
