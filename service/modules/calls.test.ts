/*
 * Tests calls from end to end against one running service: requests as owner, guest or stranger,
 * events over a realtime connection, media over a WebSocket. The service is shared by all tests,
 * but each gets a new room, whose path is kept in place. Credentials alone begin no call, so a
 * test that needs one brings a simulated person or a connected member first. Where a request
 * cannot show or arrange something, the tests reach into hosted, the state of the running service.
 */
import { Centrifuge } from 'centrifuge';
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { signalingPath } from '#media-client/protocol.ts';
import type { CloudRecord } from '#modules/Api/records.ts';
import { fileNameOf } from '../../host/web/downloadFile.ts';
import type { MemberFields } from '../media/Channel.ts';
import { readJwt } from '../state/jwt.ts';
import { startTestService } from '../testService.ts';

const service = await startTestService();
const { call, hosted } = service;
const connections: Centrifuge[] = [];
afterAll(() => service.close());

/**
 * Both are set before each test, so helpers must read them when they are called and not when they
 * are defined.
 */
let place: string;
let room: { id: string; alias: string };
/**
 * The owner can be made before any room exists, because enter looks up the room only when it runs.
 */
const owner = person(service.ownerHeader());

beforeEach(async () => {
  const [spaceId] = [...hosted.spaces.keys()];
  place = `/v1/spaces/${spaceId}/rooms`;
  // With the audience 'all' a guest needs a ticket for this room. Tests in which guests walk
  // straight in set it to 'nobody' first.
  room = (await owner.ask('POST', place, { name: 'Planning', type: 'lesson', waitingRoomAudience: 'all' })).body;
  // Up to here place is the address of the list of rooms, from here on that of the one room.
  place += `/${room.id}`;
});
// splice(0) empties the list while handing out its content, so no connection is closed again after
// the next test.
afterEach(() => connections.splice(0).forEach((connection) => connection.disconnect()));

/** Somebody at a browser's tab. */
function person(header: Record<string, string>) {
  // The tab's id is drawn once per person, so all requests of one person share it. Calling person
  // again with the same header makes a second tab of the same user.
  const headers = { ...header, 'x-tab-id': crypto.randomUUID() };
  const ask = (method: string, path: string, body?: unknown, more = {}) =>
    call(method, path, body, { ...headers, ...more });
  return {
    ask,
    // Fields given by the test win over the defaults, for example a ticket or the roomId of a
    // breakout room.
    enter: (fields = {}) =>
      ask('POST', '/v1/calls/join-credentials', { roomId: room.id, participantName: 'Ann', ...fields }),
  };
}

async function guest() {
  return person({ authorization: `Bearer ${(await service.grant('client_credentials')).body.access_token}` });
}

/** The events that a realtime connection hears. */
async function listen(token: string) {
  // Only the first 'http' is replaced, which turns http into ws and https into wss.
  const endpoint = `${service.origin.replace('http', 'ws')}/connection/websocket`;
  const client = new Centrifuge([{ transport: 'websocket', endpoint }], { token, websocket: WebSocket });
  const heard: { event: string; payload: any }[] = [];
  // The handler is attached before connecting, so that what the service sends right on connection
  // is not missed.
  client.on('publication', ({ data }) => heard.push(data));
  connections.push(client);
  client.connect();
  await client.ready();
  // Events that came before the question count too. The first one of that name is returned each
  // time, so a second event of the same name cannot be seen through the same listener.
  return (event: string) =>
    vi.waitFor(() => {
      const found = heard.find((one) => one.event === event);
      if (!found) throw new Error(`no ${event} among ${heard.map((one) => one.event).join()}`);
      return found.payload;
    });
}

/** The call begins with the first one. */
const bringSomebody = () => call('POST', '/control/addSimulatedPeople', { channelId: room.id, count: 1 });

/** A guest in the call, whose media is connected. */
async function bringGuest() {
  const ann = await guest();
  // The guest has no ticket here, so the waiting room must be off before this helper is used.
  const { signalingToken: token } = (await ann.enter()).body;
  const socket = new WebSocket(service.origin.replace('http', 'ws') + signalingPath);
  // The join message can be sent only once the socket is open.
  socket.on('open', () => socket.send(JSON.stringify({ id: 1, name: 'join', body: { token, appData: {} } })));
  const member = await vi.waitFor(() => {
    // The first member is taken to be the guest, which holds only if nobody was in the room
    // before.
    const [first] = hosted.calls.membersOf(room.id);
    if (!first) throw new Error('nobody is in the call');
    return first;
  });
  // The socket is handed out because the test has to close it; afterEach looks after the realtime
  // connections only.
  return { ann, member, socket };
}

/**
 * The subject of the media token is the participant's id, so tests need not ask the service for
 * it.
 */
const participantOf = ({ signalingToken }: { signalingToken: string }) => readJwt(signalingToken, 'media-join')!.sub;

test('a room is made, listed, changed for everybody in it, and deleted when its call is over', async () => {
  const listed = async (name: string) =>
    (await owner.ask('GET', `${place.replace(`/${room.id}`, '')}?name=${name}`)).body.items;
  // 'plan' finds 'Planning': the search takes part of a name and ignores case.
  expect(await listed('plan')).toContainEqual(expect.objectContaining({ id: room.id, roleInRoom: 'role_room_owner' }));

  const hear = await listen((await owner.enter()).body.centrifugeToken);
  // The owner has credentials by now, but nobody has arrived, so there is no call yet.
  expect((await owner.ask('GET', `${place}/active-call-data`)).status).toBe(404);
  await bringSomebody();
  expect(await hear('currentStateSent')).toMatchObject({ activeCall: { id: expect.any(String) }, activeRecord: null });
  // The id and spaceId in the body must not move the room; the event below still carries the old
  // id.
  await owner.ask('PUT', place, { name: 'Review', id: 'other', spaceId: 'other' });
  expect(await hear('roomUpdated')).toMatchObject({ room: { id: room.id, name: 'Review' } });
  expect(await listed('review')).toMatchObject([{ id: room.id }]);

  expect(await hear('updateRoomParticipantsCount')).toEqual({ participantsCountInRoom: 1 });
  expect(await owner.ask('DELETE', place)).toMatchObject({
    status: 409,
    body: { code: 'conflict_request', message: 'Not allowed to delete room with active call' },
  });
  // Only the simulated person kept the call alive. Once that one is gone, the same DELETE goes
  // through.
  await call('POST', '/control/removeSimulatedPeople', { channelId: room.id });
  expect((await owner.ask('DELETE', place)).status).toBe(204);
  expect((await owner.ask('GET', place)).status).toBe(404);
  expect(await listed('review')).toEqual([]);
});

test.each([
  ['PUT', '', { name: 'Mine' }],
  ['DELETE', '', undefined],
  ['POST', '/finish-call', {}],
  ['POST', '/turn-off-devices', { labels: ['camera'], peerIds: [] }],
  ['POST', '/temporary-roles', { participantId: '', role: 'role_room_co-moderator' }],
  ['POST', '/access-link', { name: 'x', role: 'role_room_co-moderator' }],
  ['GET', '/waitroom/presence', undefined],
  ['PUT', '/waitroom/accept', undefined],
  ['POST', '/records/start', undefined],
])('%s …%s is refused to guests and strangers', async (method, path, body) => {
  // A guest has a session but lacks the role, hence 403. The request below it carries no session
  // at all, hence 401.
  expect((await (await guest()).ask(method, place + path, body)).status).toBe(403);
  expect((await call(method, place + path, body)).status).toBe(401);
});

test('a guest waits for a moderator, comes in with the ticket, and not again after being sent out', async () => {
  const ann = await guest();
  expect(await ann.enter({ ticket: 'made up' })).toMatchObject({
    status: 403,
    body: { code: 'waitroom_invalid_ticket' },
  });

  const waiting = await ann.ask('POST', `${place}/waitroom/join`, { name: 'Ann' });
  const hear = await listen(waiting.body.token);
  // The owner must find the waiting guest in the presence list first, as accepting needs the
  // waitId.
  const { presence } = (await owner.ask('GET', `${place}/waitroom/presence?list=false`)).body;
  // The user field of a presence entry is itself a JSON string, so it is parsed before the waitId
  // can be read.
  const [{ waitId }] = Object.values<{ user: string }>(presence).map(({ user }) => JSON.parse(user));
  expect((await owner.ask('PUT', `${place}/waitroom/accept/${waitId}`)).status).toBe(204);

  const { ticket } = await hear('waitroomJoinRoom');
  // A new connection with the same token stands for a guest whose line broke. It must hear of the
  // ticket although it came after the acceptance.
  const hearAfterBreak = await listen(waiting.body.token);
  expect((await hearAfterBreak('waitroomJoinRoom')).ticket).toBe(ticket);
  const entered = await ann.enter({ ticket });
  expect(entered.status).toBe(200);
  const participantId = participantOf(entered.body);
  expect(participantOf((await ann.enter({ ticket })).body), 'the same after a rejoin').toBe(participantId);

  await owner.ask('POST', `${place}/participants/kick`, { participantId });
  // The ticket worked twice above, so it is being sent out that ends it, not its use.
  expect((await ann.enter({ ticket })).body).toEqual({ code: 'waitroom_invalid_ticket' });
});

test('a role for the call is offered, taken, known to all and withdrawn', async () => {
  await owner.ask('PUT', place, { waitingRoomAudience: 'nobody' });
  const ann = await guest();
  const credentials = (await ann.enter()).body;
  const participantId = participantOf(credentials);
  const hear = await listen(credentials.centrifugeToken);
  const roleNow = async () => (await ann.ask('GET', place)).body.roleInRoom;

  await owner.ask('POST', `${place}/temporary-roles`, { participantId, role: 'role_room_co-moderator' });
  const { accessLinkId } = await hear('participantTemporaryRoleAssignmentIntent');
  // The offer alone changes nothing; the role counts only after the guest has taken it with the
  // PUT below.
  expect(await roleNow()).toBe('role_room_guest');
  await ann.ask('PUT', `${place}/access-link/${accessLinkId}`, { participantId });
  expect(await hear('updateTemporaryRoleForParticipant')).toEqual({
    participantId,
    role: 'role_room_co-moderator',
    originalRoomRole: 'role_room_guest',
  });
  expect(await roleNow()).toBe('role_room_co-moderator');

  await owner.ask('DELETE', `${place}/temporary-roles/revoke?participantId=${participantId}`);
  expect(await roleNow()).toBe('role_room_guest');

  // An ordinary access link gives a role too, without an offer made to one person.
  const { id } = (await owner.ask('POST', `${place}/access-link`, { role: 'role_room_speaker' })).body;
  await ann.ask('PUT', `${place}/access-link/${id}`, { participantId });
  expect(await roleNow()).toBe('role_room_speaker');
  await owner.ask('POST', `${place}/temporary-roles`, { participantId, role: 'role_room_co-moderator' });
  // The listener would return the first offer again, so the newest one is read from the state: a
  // Map keeps insertion order, and its last key is the latest link.
  const offered = [...hosted.calls.links.keys()].at(-1);
  // Without a participantId the roles of all are withdrawn. The offer that is still open goes too,
  // which the 404 below shows.
  await owner.ask('DELETE', `${place}/temporary-roles`);
  expect(await roleNow(), 'of all, those included whose line is lost').toBe('role_room_guest');
  expect((await ann.ask('PUT', `${place}/access-link/${offered}`, { participantId })).status).toBe(404);
});

test('a role that is given in a breakout room holds until the call of the main room ends', async () => {
  await owner.ask('PUT', place, { waitingRoomAudience: 'nobody' });
  await owner.enter();
  await bringSomebody();
  const { items } = (await owner.ask('POST', `${place}/breakout-rooms`, { namePrefix: 'Group ', amount: 1 })).body;
  const [{ id: roomId }] = items;
  // Swapping the id in the path gives the address of the breakout room.
  const group = place.replace(room.id, roomId);
  const ann = await guest();
  const participantId = participantOf((await ann.enter({ roomId })).body);
  await call('POST', '/control/addSimulatedPeople', { channelId: roomId, count: 1 });
  await owner.ask('POST', `${group}/temporary-roles`, { participantId, role: 'role_room_co-moderator' });
  await ann.ask('PUT', `${group}/access-link/${[...hosted.calls.links.keys()].at(-1)}`, { participantId });
  const roles = async () =>
    [await ann.ask('GET', group), await ann.ask('GET', place)].map(({ body }) => body.roleInRoom);
  // The role was taken at the address of the group, yet it counts in the main room as well.
  expect(await roles()).toEqual(['role_room_co-moderator', 'role_room_co-moderator']);
  // It is the main room's call that is ended, and the role in the group goes with it.
  await owner.ask('POST', `${place}/finish-call`);
  expect(await roles()).toEqual(['role_room_guest', 'role_room_guest']);
});

test('a link for a lower role is not for administrators', async () => {
  const link = (await owner.ask('POST', `${place}/access-link`, { name: 'Guest star', role: 'role_room_speaker' }))
    .body;
  const refused = { status: 403, body: { subCode: 'not_allowed_to_downgrade_role' } };
  expect(await owner.ask('PUT', `${place}/access-link/${link.id}`, {})).toMatchObject(refused);
  // The link can also come as a header when the room is opened, and that way must refuse as well.
  const opened = await owner.ask('GET', `/v1/spaces/room-join-data/${room.alias}`, undefined, {
    'x-access-link': link.id,
  });
  expect(opened).toMatchObject(refused);
});

test('a link is not changed into one for the owner', async () => {
  const { id } = (await owner.ask('POST', `${place}/access-link`, { role: 'role_room_speaker' })).body;
  const change = (role: string) => owner.ask('PATCH', `${place}/access-link/${id}`, { role });
  // The refusal concerns the owner's role alone; another change to the same link succeeds on the
  // next line.
  expect((await change('role_room_owner')).status).toBe(400);
  expect((await change('role_room_co-moderator')).body.role).toBe('role_room_co-moderator');
});

test('the recorder comes in only with the secret of a record of that room', async () => {
  await owner.enter();
  await bringSomebody();
  const { id: recordId } = (await owner.ask('POST', `${place}/records/start`)).body;
  const { secret } = (await call('POST', '/control/recorderSecret', { recordId })).body;
  // These requests carry no session, so the record's id and secret are all that can let the
  // recorder in.
  const statusAt = async (address: string, body: object) =>
    (await call('PUT', `${address}/records/check-secret`, body)).status;

  expect(await statusAt(place, { recordId, secret })).toBe(200);
  expect(await statusAt(place, {})).toBe(403);
  // The secret is right, but the path names another room, so it must not open that one.
  expect(await statusAt(place.replace(room.id, hosted.roomByAlias('demo')!.id), { recordId, secret })).toBe(403);
});

test('the recorder knows the call for a whole day, and is nobody in it', async () => {
  // The room is closed to the public so that the two requests below differ: the recorder's session
  // sees it and a guest's does not.
  await owner.ask('PUT', place, { isPublic: false });
  await owner.enter();
  await bringSomebody();
  const { id: recordId } = (await owner.ask('POST', `${place}/records/start`)).body;
  const session = hosted.tokens.open('recorder', recordId).access_token;
  const recorder = person({ authorization: `Bearer ${session}` });
  expect((await recorder.ask('GET', `/v1/spaces/room-by-alias/${room.alias}`)).status).toBe(200);
  expect((await (await guest()).ask('GET', `/v1/spaces/room-by-alias/${room.alias}`)).status).toBe(403);

  const { secret } = (await call('POST', '/control/recorderSecret', { recordId })).body;
  const tokens = (await recorder.ask('PUT', `${place}/records/check-secret`, { recordId, secret })).body;
  const lives = [readJwt(tokens.signalingToken, 'media-join')!, readJwt(tokens.centrifugeToken, 'realtime')!];
  // 86,400 seconds are 24 hours, which both tokens have to last so that a long recording is not
  // cut off.
  expect(lives.map(({ exp, iat }) => exp - Number(iat))).toEqual([86_400, 86_400]);
  const hear = await listen(tokens.centrifugeToken);
  expect(await hear('currentStateSent')).toMatchObject({ activeCall: {}, activeRecord: { id: recordId } });

  const { members } = hosted.media.channel(room.id);
  const come = async () => {
    const socket = new WebSocket(service.origin.replace('http', 'ws') + signalingPath);
    const join = { id: 1, name: 'join', body: { token: tokens.signalingToken, appData: {} } };
    socket.on('open', () => socket.send(JSON.stringify(join)));
    // The recorder's member has an id built from the record, which tells it apart from people.
    await vi.waitFor(() => expect([...members.keys()]).toContain(`recorder-${recordId}`));
    return socket;
  };
  const socket = await come();
  // The one counted is the simulated person. The recorder is connected at this moment and must not
  // add to the total.
  expect((await owner.ask('GET', `${place}/pre-join-participants`)).body.total).toBe(1);
  await call('POST', '/control/removeSimulatedPeople', { channelId: room.id });
  // Moving the last sighting back by a minute spares the test a real wait. The recorder is still
  // connected, so the 404 below shows that it does not keep a call alive.
  hosted.calls.of(room.id)!.lastSeenAt -= 60_000;
  const statusOfCall = async () => (await owner.ask('GET', `${place}/active-call-data`)).status;
  expect(await statusOfCall()).toBe(404);
  socket.close();
  // The old member must be gone first, or the next come would find its id at once without having
  // joined.
  await vi.waitFor(() => expect(members.size).toBe(0));
  (await come()).close();
  expect(await statusOfCall(), 'a recorder that comes late begins no call').toBe(404);
});

test('a record runs on when everybody has left the call, but grows only while somebody is there', async () => {
  await owner.enter();
  await bringSomebody();
  const { id } = (await owner.ask('POST', `${place}/records/start`)).body;
  // The record does not run at once after the start, so the test waits up to five seconds for it
  // before touching the clock.
  await vi.waitFor(() => expect(hosted.records.get(id)!.state).toBe('recording'), 5000);
  const current = async () => (await owner.ask('GET', `${place}/records/current`)).body;
  const now = vi.spyOn(Date, 'now');
  // Date.now() is evaluated before the new value is set, so each use adds ten seconds to the last
  // frozen time. In between the clock stands still, which allows exact comparisons.
  const passTenSeconds = () => now.mockReturnValue(Date.now() + 10_000);

  passTenSeconds();
  await call('POST', '/control/removeSimulatedPeople', { channelId: room.id });
  const left = await current();
  // Some real time ran before the clock was frozen, so only a lower bound can be given here.
  expect(left.duration).toBeGreaterThanOrEqual(10_000);
  passTenSeconds();
  // Ten seconds without anybody leave the duration as it was, and the record is still the current
  // one.
  expect(await current()).toEqual(left);
  await bringSomebody();
  passTenSeconds();
  // Of the twenty seconds since the person left, only the ten after the return are added.
  expect(await current()).toEqual({ ...left, duration: left.duration + 10_000 });
  // Without this the clock would stay frozen for the tests that follow.
  now.mockRestore();
});

test('a call is recorded by itself once, from when an administrator comes', async () => {
  // Joins the media channel directly, without a socket, and tells whether the room then has a
  // current record. The owner asks, whoever came.
  const come = async (who: typeof owner, roomId = room.id) => {
    const participantId = participantOf((await who.enter({ roomId })).body);
    const admission: MemberFields = { participantId, role: 'host', producePermissions: [], isModerator: false };
    hosted.media.channel(roomId).join(admission, {});
    return (await owner.ask('GET', `${place.replace(room.id, roomId)}/records/current`)).status === 200;
  };
  const set = (isAutoRecordingAllowed: boolean) =>
    owner.ask('PUT', place, { waitingRoomAudience: 'nobody', isAutoRecordingAllowed });
  const end = () => owner.ask('POST', `${place}/finish-call`);

  await set(true);
  // The guest begins the call unrecorded; the recording starts when the owner joins that same
  // call.
  expect(await come(await guest())).toBe(false);
  expect(await come(owner)).toBe(true);
  // Stopping is tried again until it succeeds, for up to five seconds.
  await vi.waitFor(async () => expect((await owner.ask('POST', `${place}/records/stop`)).status).toBe(200), 5000);
  expect(await come(owner), 'stopped by hand').toBe(false);
  // A second tab of the administrator must not start what was stopped by hand either.
  expect(await come(person(service.ownerHeader()))).toBe(false);
  const { items } = (await owner.ask('POST', `${place}/breakout-rooms`, { namePrefix: 'Group ', amount: 1 })).body;
  // Breakout rooms are created with automatic recording off, although their parent has it on.
  expect(await come(owner, items[0].id), 'nobody could stop it there').toBe(false);

  await end();
  expect(await come(owner), 'the next call').toBe(true);
  await end();
  const user = hosted.userByEmail(service.owner.email)!;
  // The plan is changed on the stored user, and taken back below so that later tests have the
  // owner as before.
  user.planId = 'vortaxel_free';
  expect(await come(owner), 'a plan without recordings').toBe(false);
  user.planId = undefined;
  // The owner has just begun a call. It must end first, so that the next one begins with the
  // setting off.
  await end();
  await set(false);
  await come(await guest());
  await set(true);
  // The guest began this call while the setting was off, so turning it on later has no effect
  // until the next call.
  expect(await come(owner), 'set during the call').toBe(false);
});

test('a film is saved under the name of its record', async () => {
  const id = 'film';
  // The name holds what a file name or header may not carry: quotes, a slash, letters beyond ASCII
  // and, at its end, half of a surrogate pair.
  hosted.records.set(id, { id, name: `Bo's "Plan" / Итоги 🎉\ud83c` } as CloudRecord);
  hosted.files.set(id, { bytes: Buffer.from('film'), type: 'video/mp4' });
  const { url, headers } = await fetch(`${service.origin}/v1/files/${id}`);
  // Each quote and the slash become an underscore, while letters and the whole emoji survive. The
  // lone half cannot be written in UTF-8 and turns into the replacement character U+FFFD.
  expect(fileNameOf(url, headers)).toBe(`Bo's _Plan_ _ Итоги 🎉\ufffd.mp4`);
});

test('who ends a call for everybody ends its record and its breakout session too', async () => {
  await owner.enter();
  await bringSomebody();
  const { id } = (await owner.ask('POST', `${place}/records/start`)).body;
  await vi.waitFor(() => expect(hosted.records.get(id)!.state).toBe('recording'), 5000);
  const { items } = (await owner.ask('POST', `${place}/breakout-rooms`, { namePrefix: 'Group ', amount: 1 })).body;
  // Empty groups will do, because only the status of the session matters here.
  await owner.ask('POST', `${place}/breakout-rooms/session`, { groups: [] });
  const ann = await guest();
  // The guest listens from the breakout room and must still hear that the call of the main room
  // was ended.
  const hear = await listen((await ann.enter({ roomId: items[0].id })).body.centrifugeToken);

  await owner.ask('POST', `${place}/finish-call`);
  expect(await hear('finishRoomCallForEveryone')).toEqual({ code: 'finishCallForEveryone' });
  expect((await owner.ask('GET', `${place}/records`)).body.items).toMatchObject([{ state: 'finished' }]);
  expect((await owner.ask('GET', `${place}/breakout-rooms`)).body.session).toEqual({ status: 'stopped' });
});

test('those who leave a call that was ended for everybody begin no new one, and who comes after it does', async () => {
  await owner.enter();
  await bringSomebody();
  await bringSomebody();
  await owner.ask('POST', `${place}/finish-call`);
  // One of two leaves after the end while the other is still connected; neither may bring the call
  // back to life.
  hosted.calls.membersOf(room.id)[0]!.leave();
  const statusOfCall = async () => (await owner.ask('GET', `${place}/active-call-data`)).status;
  expect(await statusOfCall()).toBe(404);
  // A newcomer, unlike those left over, does begin a call.
  await bringSomebody();
  expect(await statusOfCall()).toBe(200);
});

test('a broadcast ends also when the record that ran before it is gone', async () => {
  await owner.enter();
  await bringSomebody();
  const { id } = (await owner.ask('POST', `${place}/records/start`)).body;
  await owner.ask('POST', `${place}/streamings/start`, {});
  // The record is deleted while the broadcast still runs, so stopping must manage without it.
  await owner.ask('DELETE', `${place}/records/${id}`);
  expect((await owner.ask('POST', `${place}/streamings/stop`)).status).toBeLessThan(300);
});

test('what a moderator forbade one person stays when the settings change, but for what changes for all', async () => {
  await owner.ask('PUT', place, { waitingRoomAudience: 'nobody', isScreenMediaPublishingAllowed: true });
  const { member, socket } = await bringGuest();
  // Takes one permission from one person, apart from the settings that hold for the whole room.
  member.setPermission('microphone', false);
  await owner.ask('PUT', place, { name: 'Review', isScreenMediaPublishingAllowed: false });
  // The microphone stays forbidden to this guest, and the screen tracks are gone for all through
  // the new setting. Camera and custom tracks are as before.
  expect(member.state().permissions).toEqual(['camera', 'custom-video', 'custom-audio']);
  socket.close();
});

test('whom a moderator lets show something may open a link, and still announces nothing', async () => {
  await owner.ask('PUT', place, { waitingRoomAudience: 'nobody', isScreenMediaPublishingAllowed: false });
  const { ann, member, socket } = await bringGuest();
  const send = async (path: string) => (await ann.ask('POST', `${place}/${path}`, {})).status;
  // Neither the guest's role nor the room's setting allows it yet, so the personal permission
  // alone makes the difference below.
  expect(await send('demonstrations/embedded/start')).toBe(403);
  member.setPermission('screen-video', true);
  expect(await send('demonstrations/embedded/start')).toBe(200);
  // Announcements go by role only, so the right to share a screen does not help here.
  expect(await send('calls/announcements')).toBe(403);
  socket.close();
});
