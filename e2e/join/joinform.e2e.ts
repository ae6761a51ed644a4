/*
 * Covers the form in front of a call: the name, the contacts, the devices, the list of those
 * already inside, and entry by link or through the waiting room. Where a room needs to ask for
 * more or make everybody wait, its object on the service is changed in place before the page opens
 * it. What a person enters is judged twice, by the messages on the page and by the bodies of the
 * requests the service received. Acceptance and refusal come from decide, which acts for everybody
 * waiting in a room.
 */
import type { Page } from 'playwright-core';
import { RoomRole } from '#shared/roles.ts';
import { RoomType, WaitingRoomAudience } from '#shared/rooms.ts';
import { askAsOwner, navigate, submitSignIn } from '../support/person.ts';
import { check, expect, join, namesOn as people, waitForCall } from '../support/visitor.ts';

const name = (page: Page) => page.getByTestId('username');
/**
 * The count must be exactly 1, so a message shown twice fails just like one that is missing.
 */
const shows = (page: Page, text: string) => expect.poll(() => page.getByText(text, { exact: true }).count()).toBe(1);
/**
 * A type-only import: it takes the shape of the running service without loading its code here.
 */
type Hosted = Awaited<ReturnType<typeof import('../../service/main.ts').startService>>['hosted'];

/** What a moderator decides for everybody who waits. */
async function decide(service: Parameters<typeof askAsOwner>[0], alias: string, what: string) {
  const { id } = service.hosted.roomByAlias(alias)!;
  // A decision made for an empty waiting room would reach nobody, and the test would then wait in
  // vain. So somebody has to be present first.
  await expect.poll(() => Object.keys(service.hosted.realtime.presence(`waitroom:${id}`)).length).toBeGreaterThan(0);
  await askAsOwner(service, 'PUT', `rooms/${id}/waitroom/${what}`);
}

check('a guest corrects a name, turns the camera on and joins once', async ({ visit, service }) => {
  const boris = await visit();
  await name(boris).fill('Boris');
  await join(boris);
  await expect.poll(() => people(boris), { timeout: 10_000 }).toEqual(['Boris']);

  const anna = await visit();
  await name(anna).fill('A');
  await shows(anna, 'The name must contain at least 2 characters');
  expect(await anna.getByTestId('join').isDisabled()).toBe(true);
  // The spaces around the name are on purpose: Boris's list must show it as Anna, without them.
  await name(anna).fill(' Anna ');
  await anna.getByTestId('camera').click();
  await expect.poll(() => anna.locator('video').count()).toBe(1);
  await shows(anna, 'Join');

  // Boris's own join is on record as well. The reset clears it, so the single request counted at
  // the end is Anna's, in spite of her double click.
  await service.control('reset');
  await anna.getByTestId('join').dblclick();
  await expect.poll(() => people(boris), { timeout: 10_000 }).toEqual(['Anna', 'Boris']);
  await expect.poll(() => boris.evaluate(() => room!.roomVideoTracks.length), { timeout: 10_000 }).toBe(1);
  expect(await service.requests('POST /v1/calls/join-credentials')).toHaveLength(1);
});

check(
  'a person waits, is refused, comes back and is let in; after a reload without asking',
  async ({ visit, service }) => {
    // It is for those who need no form. Whoever came by it goes on there.
    await service.control('flags', { autoJoinWithoutJoinForm: true });
    const anna = await visit({ room: 'lobby' });
    await name(anna).fill('Anna');
    await join(anna);
    await shows(anna, 'You are in the waiting room');
    await decide(service, 'lobby', 'decline');
    await shows(anna, 'Your request to enter has been rejected');
    expect(await anna.getByText('You are in the waiting room').count()).toBe(0);

    await anna.getByTestId('back-to-devices').click();
    expect(await name(anna).inputValue()).toBe('Anna');
    // The camera is switched on only after the refusal, so the second round through the waiting
    // room has a choice of device to carry into the call.
    await anna.getByTestId('camera').click();
    await anna.locator('video').waitFor();
    await join(anna);
    await shows(anna, 'You are in the waiting room');
    await decide(service, 'lobby', 'accept');
    await expect.poll(() => people(anna), { timeout: 10_000 }).toEqual(['Anna']);
    // The notice took the picture away, but not the choice.
    await anna.waitForFunction(() => room!.rootStore.participantStore.cameraTrack?.isPublished);
    expect(await anna.getByTestId('start-conference').count()).toBe(0);

    // With the flag off the reload leads to the form again. No decision follows this time: having
    // been let in once is enough.
    await service.control('flags', { autoJoinWithoutJoinForm: false });
    await anna.reload();
    await join(anna);
    await expect.poll(() => people(anna), { timeout: 10_000 }).toEqual(['Anna']);
  },
);

check('a failed join can be tried again', async ({ visit, service }) => {
  const anna = await visit();
  await service.answer({ path: '/v1/calls/join-credentials', status: 403, body: { code: 'forbidden' } });
  await join(anna);
  // The second press has to come after the refused request was received, or the two might be taken
  // for one double press.
  await expect.poll(async () => (await service.requests('POST /v1/calls/join-credentials')).length).toBe(1);
  await join(anna);
  await expect.poll(() => people(anna), { timeout: 10_000 }).toEqual(['Guest']);
});

/** With what people asked to be let in. */
const asked = async (service: { requests(filter: string): Promise<{ body: unknown }[]> }) =>
  (await service.requests('POST /v1/spaces')).map(({ body }) => body);

/**
 * It changes the hosted room itself and returns it, so a caller can add join settings to the same
 * object. This has to happen before the visit, as the page reads the room on loading.
 */
const waitingStage = (hosted: Hosted) =>
  Object.assign(hosted.roomByAlias('stage')!, { waitingRoomAudience: WaitingRoomAudience.All });

check('the audience of a webinar that waits gets back in after the connection was lost', async ({ visit, service }) => {
  waitingStage(service.hosted);
  // Too short a name: the link does not have the last word.
  const anna = await visit({ room: 'stage?participantName=A' });
  // The first request to wait fails once. The page shows the waiting room nevertheless and offers
  // try-join, and the retry meets the ordinary answer.
  await service.answer({ path: '/v1/spaces/:spaceId/rooms/:roomId/waitroom/join', status: 500 });
  await join(anna, 'Anna');
  await shows(anna, 'You are in the waiting room');
  const retry = anna.getByTestId('try-join');
  await retry.waitFor({ timeout: 10_000 });
  await retry.click();
  await shows(anna, 'You are in the waiting room');
  expect(await retry.count()).toBe(0);

  const { realtime } = service.hosted;
  const waiting = () => Object.values(realtime.presence(`waitroom:${service.hosted.roomByAlias('stage')!.id}`));
  await expect.poll(waiting).toHaveLength(1);
  // The service drops the connection of the one person present. The button that had gone after the
  // first retry must come back for a second.
  realtime.disconnect(waiting()[0]!.user);
  await retry.click();
  await shows(anna, 'You are in the waiting room');

  // Whoever goes back before their turn to join stays outside.
  await anna.evaluate(() => (Math.random = () => 0.3));
  await decide(service, 'stage', 'accept');
  // Approval has arrived, but the join has not started yet. Going back has to fall into this gap.
  await expect.poll(() => anna.evaluate(() => room!.waitingRoom.joinApproval)).toBe('Approved');
  await anna.getByTestId('back-to-devices').click();
  await name(anna).waitFor();
  // A request that still followed the approval would need time to show, so the check for none
  // comes after a pause.
  await anna.waitForTimeout(2500);
  expect(await service.requests('POST /v1/calls/join-credentials')).toEqual([]);
});

/**
 * Shared by several tests, so those that need other fields build copies with map or filter. The
 * ids of the inputs follow the slugs except for userName, which is found as username.
 */
const joinFields = [
  { slug: 'userName', title: 'join.step1.field', type: 'text', enabled: true, required: true },
  { slug: 'email', title: '', type: 'email', enabled: true, required: true },
  { slug: 'phone', title: '', type: 'phone', enabled: true, required: true },
];

check('every field says what is wrong with it, and nothing is sent before all is right', async ({ visit, service }) => {
  Object.assign(waitingStage(service.hosted), { joinSettings: { fields: joinFields } });
  const anna = await visit({ room: 'stage' });
  // Field, text and expected message, each at the edge of a rule. Three spaces count as no name at
  // all, and 101 characters are one more than allowed.
  const faults: [string, string, string][] = [
    ['username', '   ', 'The username is required'],
    ['username', 'x'.repeat(101), 'The Username cannot be longer than 100 characters'],
    ['email', 'anna@', 'The email must be a valid'],
    ['email', '', 'The email is required'],
    ['phone', '+7', 'The phone number must be a valid'],
    ['phone', '', 'The phone number is required'],
  ];
  for (const [field, text, message] of faults) {
    // A valid name or a wrong address, but in any case a different text. The fill after it is then
    // a real change, even where the tested text is empty.
    await anna.getByTestId(field).fill('other');
    await anna.getByTestId(field).fill(text);
    await shows(anna, message);
  }
  // Enter could submit the form past the button. The fields still hold the last faulty texts, so
  // neither way may send anything.
  await anna.getByTestId('email').press('Enter');
  expect(await anna.getByTestId('join').isDisabled()).toBe(true);
  expect(await service.requests('POST /v1/spaces')).toEqual([]);

  await name(anna).fill('Anna');
  await anna.getByTestId('email').fill('anna@example.com');
  await anna.getByTestId('phone').fill('+79991234567');
  // The address passes the check on the page, and it is the service that turns it down. Its 400
  // has to appear at the email field and go away as soon as that field is changed.
  await service.answer({ path: '/v1/spaces/:spaceId/rooms/:roomId/waitroom/join', status: 400 });
  await join(anna);
  await shows(anna, 'The email must be a valid');
  await anna.getByTestId('email').fill('anna@example.org');
  await expect.poll(() => anna.getByText('The email must be a valid').count()).toBe(0);
  await join(anna);
  await shows(anna, 'You are in the waiting room');
  // Both attempts are on record, the refused one and the corrected one, so the second must carry
  // the new address.
  await expect
    .poll(() => asked(service))
    .toEqual([
      { name: 'Anna', email: 'anna@example.com' },
      { name: 'Anna', email: 'anna@example.org' },
    ]);
});

check('a remembered phone that will not do says why the button is off', async ({ visit, service }) => {
  Object.assign(service.hosted.roomByAlias('stage')!, { joinSettings: { fields: joinFields } });
  const anna = await visit({ room: 'stage' });
  // Stored values are JSON, hence the quotes inside the quotes. After the reload the form starts
  // with this number, and the message must show although nobody has typed.
  await anna.evaluate(() => localStorage.setItem('phone', '"799912"'));
  await anna.reload();
  await shows(anna, 'The phone number must be a valid');
});

check('a phone that is pasted stays, whatever the page was about to draw', async ({ visit, service }) => {
  Object.assign(service.hosted.roomByAlias('stage')!, { joinSettings: { fields: joinFields } });
  // The function given to a promise runs at once, so the empty placeholder is already replaced by
  // resolve when the page is opened.
  let bringNumberingPlans = () => {};
  const arePlansComing = new Promise<void>((resolve) => (bringNumberingPlans = resolve));
  const anna = await visit({
    room: 'stage',
    // Holds the script with the numbering plans back until the test releases it, so that its
    // arrival can be placed right before the paste.
    prepare: (page) =>
      page.route(/\/phoneNumbers-/, async (route) => {
        await arePlansComing;
        await route.continue();
      }),
  });
  const plans = anna.waitForRequest(/\/phoneNumbers-/);
  await anna.getByTestId('phone').waitFor();
  // A slow computer: what is to be drawn without haste waits.
  await anna.evaluate(() => {
    // Each message sent through a port is put off by a second, and work that is scheduled through
    // such messages waits as long. Reflect.apply hands on the port and the arguments unchanged.
    const { postMessage } = MessagePort.prototype;
    MessagePort.prototype.postMessage = function (...args: unknown[]) {
      setTimeout(() => Reflect.apply(postMessage, this, args), 1000);
    };
  });
  bringNumberingPlans();
  // Importing the same address gives the module the page itself is loading, and the call returns
  // once it is there. The fill then falls between the arrival of the plans and the delayed
  // drawing.
  await anna.evaluate(`import('${(await plans).url()}')`);
  await anna.getByTestId('phone').fill('+49 170 1234567');
  // Read once, without polling, to see what the field holds straight after the paste.
  expect(await anna.getByTestId('phone').inputValue()).toBe('+49 170 1234567');
});

check('a contact that was taken out of the form is not sent', async ({ visit, service }) => {
  // Copies with required set to false, so that an emptied field does not block the join.
  const optional = joinFields.map((field) => ({ ...field, required: false }));
  Object.assign(waitingStage(service.hosted), { joinSettings: { fields: optional } });
  const anna = await visit({ room: 'stage' });
  await anna.evaluate(() => localStorage.setItem('email', '"old@example.com"'));
  await anna.reload();
  expect(await anna.getByTestId('email').inputValue()).toBe('old@example.com');
  await anna.getByTestId('email').fill('');
  await join(anna);
  await shows(anna, 'You are in the waiting room');
  // Neither the old address nor an empty one may be sent: the key is left out. Guest is the name
  // used when none was entered.
  await expect.poll(() => asked(service)).toEqual([{ name: 'Guest' }]);
});

check('who comes after somebody else does not go by their contacts', async ({ visit, service }) => {
  const withoutPhone = joinFields.filter(({ slug }) => slug !== 'phone');
  Object.assign(waitingStage(service.hosted), { joinSettings: { fields: withoutPhone } });
  const page = await visit({ room: 'stage' });
  await page.getByTestId('email').fill('anna@example.com');
  await join(page, 'Anna');
  const anna = { name: 'Anna', email: 'anna@example.com' };
  await expect.poll(() => asked(service)).toEqual([anna]);
  // This room asks for the name only.
  await page.goto('/room/lobby');
  await join(page);
  // The name is still Anna, so the address she gave for the other room goes along although this
  // form has no field for it.
  await expect.poll(() => asked(service)).toEqual([anna, anna]);
  await page.reload();
  await join(page, 'Boris');
  // Another name means another person. The remembered address is dropped, and the third request
  // has the name alone.
  await expect.poll(() => asked(service)).toEqual([anna, anna, { name: 'Boris' }]);
});

check('the list shows who is in the call, and belongs to its room', async ({ visit, service }) => {
  const { spaceId } = service.hosted.roomByAlias('demo')!;
  const side = service.hosted.addRoom({ spaceId, alias: 'side', name: 'Side', type: RoomType.Lesson });
  // Twenty entries against a total of 25: the button and the heading must take the total, while
  // the dialog draws the 20 it was given.
  const items = Array.from({ length: 20 }, (_, n) => ({
    id: `${n}`,
    name: `Person ${n}`,
    roomRole: 'role_room_guest',
  }));
  // With ':roomId' the planned answer fits whichever room is asked for; with the id of Side it
  // fits that room alone.
  const pathOf = (roomId: string) => `/v1/spaces/:spaceId/rooms/${roomId}/pre-join-participants`;
  await service.answer({
    path: pathOf(':roomId'),
    status: 200,
    body: { items, counters: { role_room_guest: 25 }, total: 25 },
  });

  const anna = await visit({ isPhone: true });
  const list = anna.getByTestId('pre-join-participant-list');
  await expect.poll(() => list.textContent()).toBe('25');
  await list.click();
  await shows(anna, '25 participants on the event');
  await shows(anna, 'Maximum displaying participants in preview - 20');
  expect(await anna.getByText(/^Person \d+$/).count()).toBe(20);
  await anna.getByTestId('dialog-close').click();

  await navigate(anna, '/auth/signin');
  await anna.getByTestId('sign-in').waitFor();
  // The list for Side is refused once, which switches the button off. It has to recover by itself
  // within twelve seconds and show 0; 25 would be the number of the room visited before.
  await service.answer({ path: pathOf(side.id), status: 403 });
  await navigate(anna, '/room/side');
  await shows(anna, 'Side');
  await expect.poll(() => list.isDisabled()).toBe(true);
  await expect.poll(() => list.isEnabled(), { timeout: 12_000 }).toBe(true);
  expect(await list.textContent()).toBe('0');
  expect(await anna.getByTestId('join').textContent()).toBe('Start conference');
});

check(
  'a link gives its name and role, also after a reload; one that is gone opens nothing',
  async ({ visit, service }) => {
    const { id: roomId } = service.hosted.roomByAlias('lobby')!;
    const link = { id: 'guest-star', roomId, name: 'Guest star', role: RoomRole.Speaker, type: 'permanent' as const };
    service.hosted.calls.links.set(link.id, link);
    const anna = await visit({ room: 'lobby?accessLink=guest-star' });
    await anna.getByTestId('join').waitFor();
    expect(await name(anna).count()).toBe(0);
    // The link leaves the address bar, so the reload that follows can't read it there and has to
    // rely on what the page remembered.
    await expect.poll(() => anna.url()).not.toContain('accessLink');

    await anna.reload();
    await join(anna);
    // Nobody was asked to accept: a link with the role of speaker leads past the waiting room,
    // under the name written in the link.
    await expect.poll(() => people(anna), { timeout: 10_000 }).toEqual(['Guest star']);

    const boris = await visit({ room: 'lobby?accessLink=gone' });
    await shows(boris, 'Access Denied');
  },
);

check(
  'who signs in above the form keeps the role of their link, or leads their own room',
  async ({ visit, service }) => {
    const { id: roomId } = service.hosted.roomByAlias('stage')!;
    const link = { id: 'star', roomId, name: 'Star', role: RoomRole.Speaker, type: 'permanent' as const };
    service.hosted.calls.links.set(link.id, link);
    const vera = { email: 'vera@a.example', username: 'Vera', password: 'pa55-word' };
    service.hosted.addUser(vera);
    // Vera has an account but no rights here, so the link still decides her name and role. For the
    // owner their own name and role win over the same link. Vera's round also covers the phone
    // layout.
    for (const [account, expected] of [
      [vera, ['Star', RoomRole.Speaker]],
      [service.owner, ['Olga Owner', RoomRole.Owner]],
    ] as const) {
      const page = await visit({ room: 'stage?accessLink=star', isPhone: account === vera });
      await expect.poll(() => page.url()).not.toContain('accessLink');
      await page.getByTestId('login').click();
      await page.getByTestId('sign-in').click();
      await submitSignIn(page, account);
      await join(page);
      await waitForCall(page);
      await expect.poll(() => page.evaluate(() => [room!.myPeer?.name, room!.roleInRoom])).toEqual(expected);
    }
  },
);

check("a speaker's link to a webinar leads to the devices, however late it is accepted", async ({ visit, service }) => {
  const { id: roomId } = service.hosted.roomByAlias('stage')!;
  service.hosted.calls.links.set('star', {
    id: 'star',
    roomId,
    name: 'Star',
    role: RoomRole.Speaker,
    type: 'permanent',
  });
  // No status or body is planned, just a delay, so accepting the link works but takes a second
  // longer.
  await service.answer({ method: 'PUT', path: '/v1/spaces/:spaceId/rooms/:roomId/access-link/:linkId', delayMs: 1000 });
  const anna = await visit({ room: 'stage?accessLink=star' });
  await anna.getByTestId('join').waitFor();
  // Both are read once, as soon as the join button exists. The form must be right when it first
  // appears, with the camera and without a name field, and not turn into that later.
  expect([await anna.getByTestId('camera').count(), await name(anna).count()]).toEqual([1, 0]);
});
