/*
 * Follows people into a room, between rooms and out again, judging mostly by addresses, tiles and
 * texts on the page. Flags, prepared answers and extra rooms are set on the service before the
 * page load or step that meets them. The page's global `room` is used for state that is not shown
 * and for steps taken without a button. Where a needless join would go unseen, the tests count the
 * requests for join credentials instead.
 */
import type { Page } from 'playwright-core';
import { RoomType } from '#shared/rooms.ts';
import type { startService } from '../../service/main.ts';
import { askAsOwner } from '../support/person.ts';
import { check, expect, join, leave, waitForCall } from '../support/visitor.ts';

const joinButton = (page: Page) => page.getByTestId('join');
const nameField = (page: Page) => page.getByTestId('username');
const tiles = (page: Page) => page.locator('#grid-desktop');

/** The name and the role of the person. */
const standing = (page: Page) =>
  page.evaluate(() => {
    const { participantStore } = room!.rootStore;
    // One string, such as `Star,role_room_speaker`, lets a single check compare both values as
    // they were at the same moment.
    return [participantStore.name, participantStore.getRoomRole()].join();
  });

check('a guest comes in by the link, is seen, and finds their name again', async ({ visit, enter }) => {
  const boris = await enter('Boris');
  const anna = await visit();
  await join(anna, 'Anna');
  await waitForCall(anna);
  await tiles(anna).getByText('Boris').waitFor();
  await tiles(boris).getByText('Anna').waitFor();
  expect(await anna.title()).toBe('Demo');

  await anna.reload();
  await expect.poll(() => nameField(anna).inputValue()).toBe('Anna');
});

check('who leaves is gone for the others and comes to the page after the call', async ({ enter }) => {
  const [anna, boris] = [await enter('Anna'), await enter('Boris')];
  await tiles(boris).getByText('Anna').waitFor();
  await leave(anna);
  await anna.waitForURL('**/end-call/demo?**');
  await expect.poll(() => tiles(boris).getByText('Anna').count()).toBe(0);
  // The reason and the numbers travel in the history entry, not in the address. The peak stays 2,
  // for Anna and Boris, although one of them has left.
  expect(await anna.evaluate(() => history.state.usr)).toMatchObject({
    endCallReason: 'Left',
    endCallDialog: 'feedback',
    roomType: 'lesson',
    peakParticipants: 2,
  });

  await anna.goBack();
  await joinButton(anna).waitFor();
});

check('a guest goes on to the address of the room, which can not reach back', async ({ enter, service }) => {
  service.hosted.roomByAlias('demo')!.redirectUrl = `${service.origin}/v1/health`;
  const anna = await enter('Anna');
  // The wait starts before the leaving, or a tab that opens quickly would be missed.
  const opened = anna.context().waitForEvent('page');
  await leave(anna);
  const tab = await opened;
  await tab.waitForURL('**/v1/health');
  // Without an opener the new page has no handle on the tab of the room.
  expect(await tab.evaluate(() => window.opener)).toBe(null);
  expect(new URL(anna.url()).pathname).not.toContain('/room/');

  // Browsers open no tab for whose call somebody else has ended.
  const blockTabs = (page: Page) => page.addInitScript(() => (window.open = () => null));
  // `window.open` answers null, as it does for a blocked tab, and the page has to go to the
  // address itself.
  const boris = await enter('Boris', { prepare: blockTabs });
  await leave(boris);
  await boris.waitForURL('**/v1/health');
});

check('a move changes the address and leaves the way back as it was', async ({ enter, service }) => {
  const { id, spaceId } = service.hosted.roomByAlias('demo')!;
  const side = service.hosted.addRoom({ spaceId, alias: 'room', name: 'Side', type: RoomType.Lesson });
  const anna = await enter('Anna', { room: 'demo?x=1' });
  // Taken before the moves and compared after them: a move that added a history entry instead of
  // replacing the current one would raise the number.
  const pages = await anna.evaluate(() => history.length);
  const participantId = await anna.evaluate(() => room!.rootStore.participantStore.id!);
  for (const [roomId, alias] of [
    [side.id, 'room'],
    [id, 'demo'],
  ] as const) {
    // The message must go to the room where Anna is at that moment: `demo` on the first turn, the
    // side room on the second.
    const from = alias === 'room' ? id : side.id;
    service.hosted.postToRoom(from, 'updateParticipant', { participantId, roomId });
    await anna.waitForURL(`**/room/${alias}?x=1`, { timeout: 10_000 });
    // The address can change before the new call stands, and the next move is sent to that call.
    await expect.poll(() => anna.evaluate(() => room!.isRoomJoined), { timeout: 10_000 }).toBe(true);
  }
  expect(await anna.evaluate(() => history.length)).toBe(pages);
});

check(
  'without the form: one join for who was here before, the form when an e-mail is missing',
  async ({ enter, service }) => {
    const anna = await enter('Anna');
    // Set after Anna's first entry, so that she has come in by the form once and the browser knows
    // her.
    await service.control('flags', { autoJoinWithoutJoinForm: true });
    const joins = async () => (await service.requests('POST /v1/calls/join-credentials')).length;
    const before = await joins();

    await anna.reload();
    const start = anna.locator('#start-conference-icon-button');
    await start.click({ timeout: 15_000 });
    await expect.poll(() => start.count()).toBe(0);
    await tiles(anna).getByText('Anna').waitFor();
    // Exactly one more than before the reload. A second join would leave the tiles as they are and
    // show up here alone.
    expect(await joins()).toBe(before + 1);

    // A required field that Anna has never filled in: being known is no longer enough, and the
    // form has to come without any attempt to join.
    const email = { slug: 'email', title: 'email', type: 'email', enabled: true, required: true };
    service.hosted.roomByAlias('demo')!.joinSettings = { fields: [email] };
    await anna.reload();
    await joinButton(anna).waitFor({ timeout: 15_000 });
    expect(await joins()).toBe(before + 1);
  },
);

check('who has begun with the form comes in by it, though others join without', async ({ enter, service }) => {
  const anna = await enter('Anna');
  await service.control('flags', { autoJoinWithoutJoinForm: true });
  // The page hears of it late.
  let tellFlags = () => {};
  // The function given to a promise runs at once, so `tellFlags` is already the resolver when the
  // route is set up below.
  const areFlagsTold = new Promise<void>((resolve) => (tellFlags = resolve));
  // The flag was set after the entry and may be cached by now. Removing the cache at each load
  // makes the page start without knowing it.
  await anna.addInitScript(() => localStorage.removeItem('gbFeaturesCache'));
  await anna.route(/\/(api\/features|sub)\//, async (route) => {
    await areFlagsTold;
    await route.continue();
  });
  await anna.reload();
  // The caret goes behind the remembered `Anna`, so typing `bel` makes `Annabel`. The name and the
  // camera choice are what a switch to the other way of joining could lose.
  await nameField(anna).press('End');
  await anna.keyboard.type('bel');
  await anna.waitForFunction(() => room!.rootStore.participantStore.deviceStore.isDevicesLoaded);
  await anna.getByTestId('camera').click();
  tellFlags();
  // The flag must have reached the page before the join, or the test would pass without testing
  // the change.
  await anna.waitForFunction(() => localStorage.getItem('gbFeaturesCache')?.includes('autoJoinWithoutJoinForm'));

  await join(anna);
  await waitForCall(anna);
  await tiles(anna).getByText('Annabel').waitFor();
  await anna.waitForFunction(() => room!.rootStore.participantStore.cameraTrack?.isPublished);
  expect(await anna.locator('#start-conference-icon-button').count()).toBe(0);
});

/** Makes a link of the room for a speaker; answers its id and the path that activates it. */
async function addSpeakerLink(service: Awaited<ReturnType<typeof startService>>) {
  const { id: roomId, spaceId } = service.hosted.roomByAlias('demo')!;
  const links = `rooms/${roomId}/access-link`;
  const speaker = { name: 'Star', role: 'role_room_speaker', type: 'permanent' };
  const { id } = (await (await askAsOwner(service, 'POST', links, speaker)).json()) as { id: string };
  // The path keeps `:id` as a pattern, in the form that `service.answer` takes, while the room and
  // the space are filled in.
  return { id, path: `/v1/spaces/${spaceId}/${links}/:id` };
}

check('an access link gives its role once, none when refused, and may be tried anew', async ({ visit, service }) => {
  const link = await addSpeakerLink(service);
  const anna = await visit({ room: `demo?x=1&accessLink=${link.id}` });
  // The link is taken out of the address once it is accepted, and the rest of the query stays. The
  // reload below therefore shows that the role is remembered without it.
  await anna.waitForURL('**/room/demo?x=1');
  expect(await standing(anna)).toBe('Star,role_room_speaker');
  await anna.reload();
  // `standing` reads `room` without a guard, so the reloaded page must have one first.
  await expect.poll(() => anna.evaluate(() => globalThis.room?.isInitialRoomInfoFetched)).toBe(true);
  await expect.poll(() => standing(anna)).toBe('Star,role_room_speaker');

  // Five refusals, so that a repeated request does not slip through to a real answer.
  await service.answer({ path: link.path, method: 'PUT', status: 403, times: 5 });
  const boris = await visit({ room: `demo?accessLink=${link.id}` });
  await boris.getByText('Access Denied').waitFor();
  expect(await standing(boris)).toBe('Guest,role_room_guest');

  await service.control('reset');
  // Unlike the 403 before, this answer is about the moment, not about the link. The link must
  // survive it: after the refresh Boris gets the role.
  await service.answer({ path: link.path, method: 'PUT', status: 429 });
  await boris.reload();
  await boris.getByText('Something went wrong').waitFor();
  await boris.getByRole('button', { name: 'Refresh page' }).click();
  await boris.waitForURL('**/room/demo');
  expect(await standing(boris)).toBe('Star,role_room_speaker');
});

check('nobody joins without the form while their link may still be refused', async ({ enter, service }) => {
  const link = await addSpeakerLink(service);
  const anna = await enter('Anna');
  await service.control('flags', { autoJoinWithoutJoinForm: true });
  // For three seconds the page knows that it may join by itself but not yet that the link is
  // refused.
  await service.answer({ path: link.path, method: 'PUT', status: 403, delayMs: 3000 });
  await anna.goto(`/room/demo?accessLink=${link.id}`);
  await anna.getByText('Access Denied').waitFor({ timeout: 15_000 });
  // The one request is that of Anna's first entry by the form.
  expect(await service.requests('POST /v1/calls/join-credentials')).toHaveLength(1);
});

check('who leaves a breakout room returns to the meeting in its main room', async ({ enter, service }) => {
  const { id, spaceId } = service.hosted.roomByAlias('demo')!;
  const side = service.hosted.addRoom({
    spaceId,
    alias: 'side',
    name: 'Side',
    type: RoomType.Lesson,
    parentRoomId: id,
  });
  const [boris, anna] = [await enter('Boris'), await enter('Anna', { room: 'demo?x=1' })];
  // Called directly, as the test needs her in the side room and not the way there.
  await anna.evaluate((roomId) => room!.moveToRoom(roomId), side.id);
  // Its own button leads to the main room, but the call may end here too.
  await anna.evaluate(() => room!.rootStore.uiStore.leaveRoom('Left'));
  await anna.waitForURL('**/end-call/side?**');

  // The call ended at `side`, yet the way back leads to the parent room, with the query of the
  // first address.
  await anna.getByTestId('feedback-return').click();
  await anna.waitForURL('**/room/demo?x=1');
  await join(anna);
  await waitForCall(anna);
  await tiles(anna).getByText('Boris').waitFor();
  // Seen from both sides, this shows that the two are in the same call and not just at the same
  // address.
  await tiles(boris).getByText('Anna').waitFor();
});

check('a room that can not be loaded says why', async ({ visit, service }) => {
  // Twenty answers outlast repeated attempts, so the page has to give up and say something. The
  // two statuses must lead to different texts.
  await service.answer({ path: '/v1/spaces/room-join-data/:alias', status: 500, times: 20 });
  const anna = await visit();
  await anna.getByText('Something went wrong').waitFor({ timeout: 15_000 });
  await service.control('reset');
  await service.answer({ path: '/v1/spaces/room-join-data/:alias', status: 403, times: 20 });
  await anna.reload();
  await anna.getByText('permission').first().waitFor({ timeout: 15_000 });
});

check('a moderator gives somebody another name, but not any text', async ({ enter }) => {
  const [olga, anna] = [await enter('Olga', { isOwner: true }), await enter('Anna')];
  const annasId = await anna.evaluate(() => room!.rootStore.participantStore.id!);
  await tiles(olga).getByText('Anna').waitFor();
  const open = () => olga.evaluate((id) => room!.rootStore.uiStore.setParticipantRenameDialogPeerId(id), annasId);
  await open();
  const field = olga.locator('#participant-rename-input');
  const rename = olga.locator('#participant-rename-submit-icon-button');
  // In turn: the name she already has, nothing but spaces, one character, and 101 characters.
  for (const name of ['Anna', '   ', 'x', 'x'.repeat(101)]) {
    await field.fill(name);
    expect(await rename.isDisabled(), name).toBe(true);
  }
  await field.fill('  Ann ');
  await rename.click();
  // `exact` matters here, because `Ann` is also found within `Anna`, the name from before.
  for (const page of [olga, anna]) await tiles(page).getByText('Ann', { exact: true }).waitFor();
  await field.waitFor({ state: 'detached' });
  await open();
  await olga.locator('#participant-rename-reset-icon-button').click();
  await rename.click();
  for (const page of [olga, anna]) await tiles(page).getByText('Anna', { exact: true }).waitFor();
});

check(
  'who opens the main room during a breakout session is taken back, once and if possible',
  async ({ open, service }) => {
    const demo = service.hosted.roomByAlias('demo')!;
    const side = { spaceId: demo.spaceId, alias: 'side', name: 'Side', type: RoomType.Lesson, parentRoomId: demo.id };
    const { id } = service.hosted.addRoom(side);
    service.hosted.calls.breakoutSessions.set(demo.id, 'started');
    // A plain page of the service is enough to write to the storage before the app is loaded for
    // the first time.
    const anna = await open('/v1/health');
    const openMainRoom = async (query = '', callStartedAt?: Date) => {
      // `JSON.stringify` leaves out an undefined `callStartedAt` and writes a date as ISO text, so
      // the first record has no start time at all.
      const record = JSON.stringify({ parentRoomId: demo.id, callStartedAt, breakoutRoom: { id, alias: 'side' } });
      await anna.evaluate((text) => localStorage.setItem('zk_breakout_rooms', text), record);
      await anna.goto(`/room/demo${query}`);
    };
    await openMainRoom();
    await anna.waitForURL('**/room/side');
    // The link of the main room, which is still being accepted, opens no other one.
    const link = await addSpeakerLink(service);
    // The answer to the link comes three seconds late, so the way to the side room is taken while
    // the link is still pending.
    await service.answer({ path: link.path, method: 'PUT', delayMs: 3000 });
    const query = '?participantName=Anna+Klein&iswhitelabel=1';
    await openMainRoom(`${query}&accessLink=${link.id}`, new Date(Date.now() - 3_600_000));
    // The query arrives unchanged except for the access link, which belongs to the main room. A
    // call that began an hour ago still counts.
    await anna.waitForURL(`**/room/side${query}`);
    // The lesson of the day before.
    await openMainRoom('', new Date(Date.now() - 24 * 3_600_000));
    await joinButton(anna).waitFor();
    expect(new URL(anna.url()).pathname).toBe('/room/demo');
    // No new record is written this time: the address is simply opened again, and she can stay and
    // join.
    await anna.goto('/room/demo');
    await join(anna);
    await waitForCall(anna);

    // The record is fresh again, but the details of the main room can not be fetched. She must
    // then be able to join where she is.
    await service.answer({ path: `/v1/spaces/:spaceId/rooms/${demo.id}`, status: 500, times: 20 });
    await openMainRoom();
    await join(anna);
    await waitForCall(anna);
    expect(new URL(anna.url()).pathname).toBe('/room/demo');
  },
);

check('a link that is dropped beside the text field of the chat opens nothing', async ({ enter, service }) => {
  const anna = await enter('Anna');
  const field = anna.locator('[data-qa=input-message]');
  await field.waitFor();
  const { x, y } = (await field.boundingBox())!;
  const mouse = await anna.context().newCDPSession(anna);
  const link = `${service.origin}/v1/health`;
  // The same address in two formats, as a dragged link carries it.
  const items = ['text/uri-list', 'text/plain'].map((mimeType) => ({ mimeType, data: link }));
  const drop = async (height: number) => {
    for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
      await mouse.send('Input.dispatchDragEvent', {
        type,
        x: x + 10,
        y: height,
        data: { items, dragOperationsMask: 1 },
      });
    }
  };
  // The first drop lands 200 pixels above the field, the second inside it. The field must then
  // hold the address once, and if the first drop had led the page away there would be no field.
  await drop(y - 200);
  await drop(y + 10);
  await expect.poll(() => field.inputValue()).toBe(link);
  expect(anna.context().pages()).toHaveLength(1);
});
