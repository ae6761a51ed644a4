/*
 * Sends pages what they do not expect and checks that the call survives. The first check spoils
 * sample records of the room, of a participant and of the chat, and publishes them through the
 * service's own state. The others leave out parts of the answers about a room, let a tile fail
 * while it is drawn, or have a guest claim an account or show an unusual picture. In each case the
 * pages must still show the people in the call, and some checks go on to leave it or to send
 * somebody out.
 */
import type { Page } from 'playwright-core';
import { RoomEvent } from '#modules/Realtime/roomEvents.ts';
import { roomChannel } from '../../service/state/hosted.ts';
import { endlessPicture, shuffle, spoil } from '../support/oddValues.ts';
import { message as messageOn, write } from '../chat/check.ts';
import { check, expect } from '../support/visitor.ts';

/**
 * Looks in the main grid alone. The text matches as a part, so `Eve` also finds a tile named `Eve
 * again`.
 */
const tileOf = (page: Page, name: string) => page.locator('#grid-desktop [data-is-slot]').filter({ hasText: name });

const id = 'somebody';
const date = '2026-01-01T00:00:00Z';
/**
 * The samples from here to `publications` are whole records, and the odd ones are made from them
 * by `spoil`. A field that is missing here is therefore not tried, so add new fields to the
 * samples too.
 */
const announcement = {
  id,
  type: 'promo_button',
  title: 'a',
  description: 'b',
  buttonText: 'c',
  url: 'd',
  createdAt: date,
};
const pin = { targetId: id, type: 'participant', meta: { slotId: id, slotViewType: 'big' } };
const viewSetting = { slug: 'raised_hands', enabled: true, availableFor: 'all' };
const demonstration = { id, type: 'embedded', meta: { url: 'https://example.com' }, startedUserId: id };
const control = { controllerId: id, controlledId: id, p2pChannel: id, reason: 'user_reject', action: 'take' };
const drawing = { hostId: id, drawerId: id, demonstrationId: id, p2pChannel: id, reason: 'user_reject' };
const role = { participantId: id, role: 'role_room_user', originalRoomRole: 'role_room_user' };

/** What the service sends when all is well. */
const payloads: Record<RoomEvent, object> = {
  roomUpdated: {
    room: {
      id: 'x',
      alias: 'demo',
      parentRoomId: null,
      name: 'Demo',
      type: 'lesson',
      breakoutRooms: { status: 'enabled', session: { status: 'ready' } },
      joinSettings: { fields: [{ slug: 'email', title: 'a', enabled: false }] },
      notificationSettings: { userJoined: true },
      reactionSettings: { heart: true },
      participantsCounterSettings: { hideInRoom: false },
      redirectUrl: null,
      waitingRoomAudience: 'nobody',
    },
  },
  remoteControlRequested: control,
  remoteControlAccepted: control,
  remoteControlRejected: control,
  remoteControlFinish: {},
  remoteDrawingRequested: drawing,
  remoteDrawingAccepted: drawing,
  remoteDrawingRejected: drawing,
  remoteDrawingFinish: drawing,
  participantTemporaryRoleAssignmentIntent: { roomId: id, accessLinkId: id },
  updateTemporaryRoleForParticipant: role,
  roomCentrifugeConnected: {},
  pinsUpdatedInCall: { pins: [pin], userId: id },
  viewSettingsUpdatedInCall: { viewSettings: [viewSetting], viewSettingsMeta: { updatedBy: { participantId: id } } },
  updateRoomParticipantsCount: { participantsCountInRoom: 2 },
  currentStateSent: {
    activeCall: { id, startedAt: date },
    activeCallData: {
      callId: id,
      callStartedAt: date,
      restrictions: { kickOutTimeSec: 1e6 },
      demonstrations: [],
      pins: [pin],
      viewSettings: [viewSetting],
    },
    activeRecord: null,
    activeStreaming: null,
  },
  switchOffParticipantsMedia: {},
  updateParticipant: { participantId: id, roomId: 'x' },
  newReaction: { peerId: id, reactionType: 'heart' },
  roomRecord: { id, recordState: 'failed', createdAt: date, startedAt: date, duration: 1 },
  announcementsUpdated: { activeAnnouncements: [announcement] },
  breakoutRoomsSessionEvent: { action: 'start', groups: [{ room: { id, alias: id }, participantIds: [id] }] },
  demonstrationsUpdated: { startedDemonstrationId: id, allDemonstrations: [demonstration] },
  updateRoom: {},
  roomStreaming: { recordState: 'stopped' },
  planUpdated: { newPlan: { alias: 'business', features: { chat: true }, restrictions: {} } },
  restrictionsUpdated: { callId: id, restrictions: { kickOutTimeSec: 1e6 } },
  // These end the call by their name.
  finishRoomCallForEveryone: {},
};

/**
 * Spoiled one field at a time, so the rest of the record stays whole and the pages get as far as
 * using the odd field.
 */
const participant = {
  name: 'Eve',
  originalName: 'Eve',
  image: null,
  transformParams: { videoIncline: 0, videoFlipH: true },
  features: ['remoteDrawing'],
  roleInRoom: 'role_room_user',
  host: 'browser/Linux|1/x|1/y|1',
  isHandRaised: true,
  handRaisedAt: 1,
  isOutOfScreen: false,
  isNoMic: true,
  remoteControlRole: 'none',
  remoteDrawingRole: 'none',
  nq: { u: { l: 'bad', r: ['loss'] } },
  outboundConnectionQuality: 'bad',
};

const message = {
  id: 1,
  text: 'a',
  type: 'user',
  createdAt: date,
  userId: 'eve',
  attachments: [{ url: 'a', name: 'b' }],
};
const poll = { id: 1, question: 'a', options: [{ id: 1, option: 'b' }], status: 'in_progress', templateId: 2 };
/**
 * A function, because the number of the chat's channel is known only once the call has begun.
 */
const publications = (channelId: number) => ({
  message: { channelId, message },
  'system:message': {
    channelId,
    message: { ...message, type: 'system', meta: { event: 'user-joined', data: { userId: 'eve' } } },
  },
  'user-connected': { user: { id: 'eve', displayName: 'Eve', avatarUrl: null } },
  'user-update-profile': { userId: 'eve', displayName: 'Eve', role: 'user' },
  'user-update-channel-settings': { channelId, settings: { slowModeInSecs: 0 } },
  'delete-messages': { channelId, ids: [7] },
  'poll-start': { channelId, ...poll },
  'poll-stop': { channelId, ...poll },
  'poll-votes-update': { channelId, pollId: 1, options: [{ id: 1, votesCount: 1 }], timestamp: 1 },
  'poll-vote-open-ended': { channelId, pollId: 1, id: 1, answer: 'a', user: { id: 'eve', displayName: 'Eve' } },
});

check('nothing odd that others send takes the call away', async ({ enter, service }) => {
  const { hosted } = service;
  const { id: roomId } = hosted.roomByAlias('demo')!;
  const owner = await enter('Olga', { isOwner: true });
  const guest = await enter('Boris');
  const pages = [owner, guest];
  await tileOf(owner, 'Boris').waitFor();

  const { media } = hosted;
  const admission = { participantId: 'eve', channelId: roomId, role: 'host', isModerator: false } as const;
  // Eve has no page. She joins in the service itself, so her data can be set to values that a page
  // would not send.
  const eve = media.channel(roomId).join({ ...admission, producePermissions: [] }, participant);
  await Promise.all(pages.map((page) => tileOf(page, 'Eve').waitFor()));
  // What comes before the pages listen is lost.
  await expect.poll(() => Object.keys(hosted.realtime.presence(roomChannel(roomId)))).toHaveLength(2);
  // The chat has to be there as well, since a third group of the records goes to its channel.
  await Promise.all(pages.map((page) => page.locator('#message-list').waitFor()));
  const chat = hosted.chats.channelByExternalId(roomId)!;

  // Each step is a function and sends nothing yet, which lets the three groups be shuffled into
  // one order. The event that ends the call is left out, as the pages would leave before the rest
  // arrives.
  const steps = [
    ...Object.entries(payloads)
      .filter(([event]) => event !== RoomEvent.FinishRoomCallForEveryone)
      .flatMap(([event, payload]) =>
        [...spoil(payload)].map((odd) => () => hosted.realtime.publish(roomChannel(roomId), { event, payload: odd })),
      ),
    ...Object.entries(participant).flatMap(([name, field]) =>
      [...spoil(field)].map((odd) => () => eve.updateAppData({ ...participant, [name]: odd })),
    ),
    ...Object.entries(publications(chat.id)).flatMap(([event, payload]) =>
      [...spoil(payload)].map((odd) => () => hosted.chats.publish(chat, event, odd)),
    ),
  ];
  // Without this, a `spoil` that yields next to nothing would let the check pass with hardly a
  // record sent.
  expect(steps.length).toBeGreaterThan(1000);
  for (const [index, step] of shuffle(steps).entries()) {
    step();
    // The wait comes at 0, 50, 100 and so on, so 1000 steps have 20 of them. It hands control back
    // to the event loop, so that the records go out in portions.
    if (index % 50 === 0) await new Promise((resolve) => setTimeout(resolve, 50));
  }
  // A whole record after the odd ones, with a name not used before. A page that shows it has gone
  // through what came earlier and still takes updates.
  eve.updateAppData({ ...participant, name: 'Eve again' });

  for (const page of pages) {
    // The pages still answer requests that some of it brought about.
    await tileOf(page, 'Eve again').waitFor({ timeout: 60_000 });
    // The tile alone would not tell of errors that were caught by nobody, so the log is read too.
    // It is read after the last record has shown, when the earlier ones have been handled.
    expect(page.log.filter((line) => line.startsWith('uncaught'))).toEqual([]);
    expect(
      page.log.filter((line) => line.includes('Failed to render') || line.includes('Failed to handle an event')),
    ).toEqual([]);
    // A page that had given up would offer to be loaded again.
    expect(await page.getByText('Refresh page').count()).toBe(0);
  }
  // The two real people must still see each other, whatever the records said about the room.
  await tileOf(owner, 'Boris').waitFor();
  await tileOf(guest, 'Olga').waitFor();
});

check('an old room, and one without a plan, have their call all the same', async ({ enter, service }) => {
  const optional = ['waitingRoomAudience', 'breakoutRooms', 'joinSettings.fields', 'notificationSettings'];
  // Turns the names into paths within the answer: `joinSettings.fields` becomes
  // `room.joinSettings.fields`, so `joinSettings` itself remains and lacks its list.
  const settings = [...optional, 'reactionSettings', 'participantsCounterSettings'].map((name) => `room.${name}`);
  const path = '/v1/spaces/room-join-data/demo';
  await service.answer({ path, times: 2, without: [...settings, 'planData.features', 'planData.restrictions'] });
  await service.answer({ path: '/v1/plans/current', times: 2, without: ['features', 'restrictions'] });
  const anna = await enter('Anna');
  await service.control('reset');
  // Boris gets the room whole but without a plan, and the request for the current plan is answered
  // with 204, which has no body at all.
  await service.answer({ path, times: 2, without: ['planData'] });
  await service.answer({ path: '/v1/plans/current', times: 2, status: 204 });
  const boris = await enter('Boris');

  for (const page of [anna, boris]) {
    // Each page waits for the other person, so both kinds of answers have led to the same call.
    await tileOf(page, page === anna ? 'Boris' : 'Anna').waitFor();
    await page.locator('#demo-button-icon-button').click();
    await page.locator('#screen-screensharing').waitFor();
    // With no features known, the chat is not offered, while the screen for demonstrations still
    // opens.
    expect(await page.getByTestId('chat-button').count()).toBe(0);
  }
});

check('a tile that can not be drawn leaves the others and the way out', async ({ enter }) => {
  const anna = await enter('Anna');
  const boris = await enter('Boris');
  await tileOf(anna, 'Boris').waitFor();
  await anna.evaluate(() => {
    const peer = room!.allPeers.find(({ isMe }) => !isMe)!;
    // Defined on the one object for Boris in the page of Anna, so his own page is not touched.
    // From now on reading the picture throws.
    Object.defineProperty(peer, 'image', {
      get() {
        throw new Error('A picture that can not be drawn');
      },
    });
  });
  // The getter does nothing until it is read. The raised hand changes the tile, which makes the
  // page of Anna draw it again.
  await boris.evaluate(() => room!.myPeer!.setIsHandRaised(true));

  // The message takes the place of the one tile within the grid. Her own tile and the button for
  // leaving have to work beside it.
  await anna.locator('#grid-desktop').getByText('Something went wrong').waitFor();
  await tileOf(anna, 'Anna').waitFor();
  await anna.getByTestId('leave-room').click();
  await anna.getByTestId('apply-dialog-button').click();
  await anna.waitForURL('**/end-call/demo?**');
});

check('a guest who joins as the owner, or as a shared screen, is a guest with a tile', async ({ enter, service }) => {
  const olga = await enter('Olga', { isOwner: true });
  // The real account of the owner, so that the claim below names somebody who exists and is in the
  // call.
  const { id: userId } = service.hosted.userByEmail(service.owner.email)!;
  const mallory = await enter('Mallory', {
    prepare: (page) =>
      page.addInitScript((userId) => {
        // The original is kept and called with `this`, since `send` works only on its own socket.
        // The script runs before those of the page, so the page's sockets are covered from the
        // start.
        const { send } = WebSocket.prototype;
        const claims = { userId, roleInRoom: 'role_room_owner', isScreensharingPeer: true, isBroadcaster: true };
        WebSocket.prototype.send = function (data) {
          // Binary data and other messages pass unchanged. The text is compared before it is
          // parsed, so the match depends on JSON without spaces.
          if (typeof data !== 'string' || !data.includes('"name":"join"')) return send.call(this, data);
          const message = JSON.parse(data) as { body: { appData: object } };
          // Overwrites fields of the same name and keeps the others, so the join remains complete
          // apart from the claims.
          Object.assign(message.body.appData, claims);
          send.call(this, JSON.stringify(message));
        };
      }, userId),
  });
  // The claim to be a shared screen is made a second time after joining, because data can also
  // change during the call.
  await mallory.evaluate(() => room!.myPeer!.appDataStore.setAttributes({ isScreensharingPeer: true }));

  await tileOf(olga, 'Mallory').waitFor();
  await olga.getByTestId('users-button').click();
  const guests = olga.getByTestId('participant-card').filter({ hasText: 'Mallory' });
  await guests.waitFor();
  expect(await guests.textContent()).not.toContain('Owner');
  // Both are counted, so the guest is not left out as a shared screen would be.
  expect(await olga.getByTestId('users-button').textContent()).toContain('2');
  // By it the demonstrations of a person are found.
  const accounts = await olga.evaluate(() =>
    Object.fromEntries(room!.allPeers.map((peer) => [peer.name, peer.userId])),
  );
  // `toEqual` treats an undefined field like a missing one. What matters is that Mallory has no
  // account here, least of all that of Olga.
  expect(accounts).toEqual({ Olga: userId, Mallory: undefined });
});

check(
  "a guest's picture neither stops the other pages nor leads them to another server",
  async ({ enter, service }) => {
    const { hosted, origin } = service;
    const olga = await enter('Olga', { isOwner: true });
    const boris = await enter('Boris');
    const asked: string[] = [];
    // Collects what the page of Olga asks for from now on, whether the picture belongs to a tile
    // or to the chat.
    olga.on('request', (request) => asked.push(request.url()));
    const setImage = (address: string) => boris.evaluate((image) => room!.myPeer!.setImage(image), address);
    await setImage(`${origin}/favicon.svg?boris`);
    // A picture of the service itself is fetched. This shows that pictures do lead to requests,
    // without which the empty list at the end would prove little.
    await expect.poll(() => asked).toContain(`${origin}/favicon.svg?boris`);

    await write(boris, 'Hello');
    const greeting = messageOn(olga, 'Hello');
    await greeting.waitFor();
    // The author of the last message is Boris as the chat knows him. His profile there is separate
    // from his picture in the call, so both are changed below.
    const author = hosted.chats.channelByExternalId(hosted.roomByAlias('demo')!.id)!.messages.at(-1)!.userId;
    for (const picture of [endlessPicture, 'https://elsewhere.example/a.png']) {
      await setImage(picture);
      hosted.chats.changeProfile(hosted.chats.personById(author)!, { avatarUrl: picture });
      // Another change of Boris follows the picture, and the page of Olga has to cope with it too.
      await boris.locator('#raise-hand-icon-button').click();
      // The first letter of his name stands in for the picture, both in the tile and beside the
      // message.
      for (const place of [tileOf(olga, 'Boris'), greeting]) await place.getByText('B', { exact: true }).waitFor();
    }
    // Asked after the letters have appeared in both places, when the page has already dealt with
    // the pictures.
    expect(asked.filter((address) => address.includes('elsewhere.example'))).toEqual([]);

    // The page of Olga still answers to the mouse, and she can send Boris out.
    await tileOf(olga, 'Boris').hover();
    await tileOf(olga, 'Boris').locator('button[id^=peer-settings-]').click();
    await olga.locator('#kick-participant').click();
    await tileOf(olga, 'Boris').waitFor({ state: 'detached' });
  },
);
