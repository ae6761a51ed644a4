/*
 * Checks what a join asks of the service, and where it ends when the service refuses, the person
 * leaves or the room changes. Buttons are used where a person would press them; the page's global
 * room object is called directly where timing matters, as in leaving halfway through a join.
 * Faults are planned with service.answer before the step that is to meet them. The requests the
 * service received then show how far the join came, and a second page shows whether others saw the
 * person.
 */
import { RoomType } from '#shared/rooms.ts';
import type { PlannedAnswer } from '../../service/http/steering.ts';
import { askAsOwner, navigate } from '../support/person.ts';
import { check, expect, idOf, isInCall, join, namesOn, said, waitForCall } from '../support/visitor.ts';

check('a join asks for the room, the credentials, the events and the media, each once', async ({ visit }) => {
  const steps: string[] = [];
  const note = (address: string) => {
    // The pattern is tried on the path alone, so tokens or other parameters in the query can't
    // match. A path such as /v1/calls/join-credentials is noted as join-credentials, and addresses
    // that fit none of the four are dropped.
    const step = /room-join-data|join-credentials|connection\/websocket|v1\/channel/.exec(new URL(address).pathname);
    if (step) steps.push(step[0]);
  };
  const page = await visit({
    // The chat has a line of its own.
    room: 'demo?noChat',
    // Sockets have an event of their own in Playwright, so both are listened to. Their notes go
    // into one list, which keeps the order across the two kinds.
    prepare: (page) =>
      page.on('request', (request) => note(request.url())).on('websocket', (socket) => note(socket.url())),
  });
  await page.getByText('Demo', { exact: true }).waitFor();
  // Loading the page asks for the room as well. Emptying the list once the room's name is drawn
  // leaves the steps of the join alone.
  steps.length = 0;
  await page.getByTestId('join').dblclick();
  await waitForCall(page);
  // After the double click this is one more attempt, made when the call is already joined. Any
  // step it repeated would show up in the list.
  await page.evaluate(() => room!.joinCall(room!.rootStore.participantStore.participantInfo));
  expect(steps).toEqual(['room-join-data', 'join-credentials', 'connection/websocket', 'v1/channel']);
});

check(
  'a guest waits until a moderator lets them in, and again when the ticket is refused',
  async ({ visit, service }) => {
    const anna = await visit({ room: 'lobby' });
    const expectWaiting = () => anna.getByText('You are in the waiting room', { exact: true }).waitFor();
    const { id } = service.hosted.roomByAlias('lobby')!;
    const lobby = () => Object.keys(service.hosted.realtime.presence(`waitroom:${id}`)).length;
    // An acceptance reaches those who wait at that moment. Polling for exactly one makes sure Anna
    // is back in the waiting room before it is sent.
    const letIn = async () => {
      await expect.poll(lobby).toBe(1);
      await askAsOwner(service, 'PUT', `rooms/${id}/waitroom/accept`);
    };

    await join(anna, 'Anna');
    await expectWaiting();
    await expect.poll(lobby).toBe(1);
    expect(await service.requests('POST /v1/calls/join-credentials')).toEqual([]);

    // Whoever closes the page of the room waits no longer.
    await navigate(anna, '/auth/signin');
    await expect.poll(lobby).toBe(0);
    await anna.goBack();
    await join(anna);

    // This refusal is no failure: the ticket is worth nothing any more, so the page goes back to
    // waiting and isJoinCallFailed stays false.
    const refusal = { status: 403, body: { code: 'waitroom_invalid_ticket' } };
    await service.answer({ path: '/v1/calls/join-credentials', ...refusal });
    await letIn();
    await expect.poll(async () => (await service.requests('POST /v1/calls/join-credentials')).length).toBe(1);
    await expectWaiting();
    expect(await anna.evaluate(() => room!.roomCall!.isJoinCallFailed)).toBe(false);

    await letIn();
    await waitForCall(anna);
  },
);

check('whom the page could not bring in without the form gets it, and comes in by it', async ({ enter, service }) => {
  const anna = await enter('Anna');
  // Set after an ordinary entry, so that it takes effect on the reload: the page then tries to
  // join without the form, and the one refused media join makes that attempt fail.
  await service.control('flags', { autoJoinWithoutJoinForm: true });
  await service.control('refuseMedia', { what: 'join', count: 1 });
  await anna.reload();
  const notice = anna.getByText('Connection error');
  await notice.waitFor();
  const help = anna.locator('[id^=join-help]');
  expect(await help.count()).toBe(1);
  // It has let others in meanwhile, and is full: no help with blocked connections makes room there.
  await service.answer({ path: '/v1/calls/join-credentials', status: 403, body: { code: 'no_free_slots' } });
  await join(anna);
  await anna.getByText('No slots available in the room').waitFor();
  await expect.poll(() => help.count()).toBe(0);
  // The planned refusal was good for one request, so the same button now leads into the call.
  await join(anna);
  await waitForCall(anna);
  await expect.poll(() => anna.getByText('No slots available').count()).toBe(0);
});

check('who goes back before the room has come does not begin to wait', async ({ visit }) => {
  const anna = await visit({ room: 'lobby' });
  await expect.poll(() => anna.getByTestId('join').isEnabled()).toBe(true);
  // Both calls are made in one turn of the page's event loop. The reset therefore comes before any
  // reply about the room can be handled, which separate calls from the test could not promise.
  await anna.evaluate(async () => {
    const joining = room!.joinCall(room!.rootStore.participantStore.participantInfo);
    room!.waitingRoom.reset();
    await joining;
  });
  expect(await isInCall(anna)).toBe(false);
  expect(await anna.getByText('You are in the waiting room').count()).toBe(0);
});

/**
 * Title, planned answer and expected reason. With null nothing is planned and a room that does not
 * exist is visited. The two 403 rows share the code forbidden and differ in subCode alone, which
 * must win over the general reason.
 */
const refusals: [string, Partial<PlannedAnswer> | null, string][] = [
  ['an unknown room', null, 'room not found by roomId'],
  ['a missing session', { status: 401 }, 'auth_error'],
  ['a closed room', { status: 403, body: { code: 'forbidden' } }, 'no_permission_for_room'],
  [
    'a link that takes rights away',
    { status: 403, body: { code: 'forbidden', subCode: 'not_allowed_to_downgrade_role' } },
    'not_allowed_to_downgrade_role',
  ],
  ['a fault of the service', { status: 400 }, 'something_went_wrong'],
];
check.for(refusals)('%s has an error page of its own', async ([, refusal, reason], { visit, service }) => {
  // Twenty times, so that the refusal still stands if the page asks again.
  if (refusal) await service.answer({ path: '/v1/spaces/room-join-data/:alias', times: 20, ...refusal });
  const page = await visit({ room: refusal ? 'demo' : 'nowhere' });
  await expect.poll(() => page.evaluate(() => globalThis.room?.roomAuthenticationFailReason)).toBe(reason);
  expect(await page.evaluate(() => globalThis.room!.rootStore.uiStore.hasPageError)).toBe(true);
});

check('a join ends where the room can no longer be loaded', async ({ visit, service }) => {
  const page = await visit();
  await page.getByTestId('join').waitFor();
  // Planned once the form is there: the first load has succeeded, and it is the load made by the
  // join that finds the room gone.
  await service.answer({ path: '/v1/spaces/room-join-data/:alias', status: 404 });
  await join(page);
  await expect.poll(() => page.evaluate(() => room!.roomAuthenticationFailReason)).toBe('room not found by roomId');
  expect(await service.requests('POST /v1/calls/join-credentials')).toEqual([]);
  expect(await page.evaluate(() => room!.roomCall!.isJoinCallFailed)).toBe(true);
});

check('somebody who leaves while joining is not in the call afterwards', async ({ visit, enter }) => {
  const boris = await enter('Boris');
  const anna = await visit();
  await anna.getByTestId('join').waitFor();
  await anna.evaluate(async () => {
    const joining = room!.joinCall(room!.rootStore.participantStore.participantInfo);
    // The empty timeout gives the page room to work between two looks at the flag, so that leave
    // falls in the middle of the join. Awaiting the join afterwards lets a late success show
    // itself.
    while (!room!.isRoomJoining) await new Promise((resolve) => setTimeout(resolve));
    await room!.leave();
    await joining;
  });
  expect(await isInCall(anna)).toBe(false);
  await expect.poll(() => namesOn(boris)).toEqual(['Boris']);
});

check('the role in a call counts as long as the call, and is not taken to the next room', async ({ enter }) => {
  const anna = await enter('Anna');
  const roleOnceOwner = () =>
    anna.evaluate(() => {
      // The same update is tried twice. During the call it changes nothing and the role stays
      // guest; after leaving it takes effect.
      room!.updateRoom({ roleInRoom: 'role_room_owner' });
      return room!.roleInRoom;
    });
  expect(await roleOnceOwner()).toBe('role_room_guest');
  await anna.evaluate(() => room!.leave());
  expect(await roleOnceOwner()).toBe('role_room_owner');
});

check('people are moved to another room, and stay when it can not be had', async ({ enter, service }) => {
  const { id: demoId, spaceId } = service.hosted.roomByAlias('demo')!;
  const { id: sideId } = service.hosted.addRoom({ spaceId, alias: 'side', name: 'Side', type: RoomType.Lesson });
  const [anna, boris] = [await enter('Anna'), await enter('Boris')];
  // The event goes to the old room, names one participant and carries the id of the new room. The
  // page has to do the move itself.
  const move = async (page: typeof anna) =>
    service.hosted.postToRoom(demoId, 'updateParticipant', { participantId: await idOf(page), roomId: sideId });
  const placeOf = async (page: typeof anna) => [await isInCall(page), await page.title()];

  await service.answer({ path: `/v1/spaces/:spaceId/rooms/${sideId}`, status: 500, times: 20 });
  await move(anna);
  await expect.poll(() => said(anna, 'Failed to join participant to another room'), { timeout: 10_000 }).toBe(1);
  expect(await placeOf(anna)).toEqual([true, 'Demo']);
  expect(await namesOn(boris)).toEqual(['Anna', 'Boris']);

  // Takes back what is left of the twenty planned faults, which would also stop the moves that
  // follow.
  await service.control('reset');
  await Promise.all([move(anna), move(boris)]);
  for (const page of [anna, boris]) {
    await expect.poll(() => placeOf(page), { timeout: 10_000 }).toEqual([true, 'Side']);
    await expect.poll(() => namesOn(page), { timeout: 10_000 }).toEqual(['Anna', 'Boris']);
  }
  expect(service.hosted.calls.membersOf(demoId)).toEqual([]);

  // One after another, so that the last one counts.
  await anna.evaluate((ids) => Promise.all(ids.map((id) => room!.moveToRoom(id))), [demoId, sideId, demoId]);
  // Three moves were started without waiting for one another: demo, side, demo. She has to end
  // where the last one led, and Boris must not see her linger in Side.
  expect(await placeOf(anna)).toEqual([true, 'Demo']);
  await expect.poll(() => namesOn(boris)).toEqual(['Boris']);
});

check('a moderator who can not end the call for all stays in it', async ({ enter, service }) => {
  const olga = await enter('Olga', { isOwner: true });
  const anna = await enter('Anna');
  const finish = async () => {
    await olga.getByTestId('leave-room').click();
    await olga.locator('#end-call').click();
    await olga.getByTestId('apply-dialog-button').click();
  };
  // Good for one request: the first attempt fails and leaves both in the call, the second ends it
  // for both.
  await service.answer({ path: '/v1/spaces/:spaceId/rooms/:roomId/finish-call', status: 500 });
  await finish();
  await olga.getByText('Something went wrong').waitFor();
  expect([await isInCall(olga), await isInCall(anna)]).toEqual([true, true]);

  await finish();
  for (const page of [olga, anna]) await expect.poll(() => isInCall(page)).toBe(false);
});
