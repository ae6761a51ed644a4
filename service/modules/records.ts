/*
 * Records the calls of rooms, keeps the list of records and restreams calls. A recording starts
 * through the start route, through the start of a streaming, or without a request once an
 * administrator is in a call that records itself. These ways meet in `sendRecorder`, which stores
 * a new record and hands it to the recorder with a camera. Later requests find the running record
 * through `current`, or one by its id through `recordOf`. The end of the call ends the record too.
 * The recorder's page trades a signed secret for its tokens.
 */
import { randomUUID } from 'node:crypto';
import { gzipSync } from 'node:zlib';
import type { CloudRecord } from '#modules/Api/records.ts';
import { isRoomAdminRole } from '#shared/roles.ts';
import { Access } from '../state/access.ts';
import type { Hosted, Room } from '../state/hosted.ts';
import { signJwt, verifyJwt } from '../state/jwt.ts';
import { Refusal, type CreateModule, type ServiceRequest } from '../http/module.ts';
import { Clip } from '../media/Camera.ts';
import { Film } from '../media/Film.ts';
import { Recorder } from '../media/Recorder.ts';
import { participantChannel, roomChannel } from '../state/hosted.ts';
import { planOfSpace } from '../state/plans.ts';
import { activeRecordOf, endStreaming, recordedMs, recorderId, viewsOf } from '../state/recording.ts';
import { cookieNames } from '../state/tokens.ts';
import { hasName, pageOf, pick, routeTable } from '../http/table.ts';

/** Recording of calls, the list of records, and restreaming. */
export const records: CreateModule = (hosted) => {
  const access = new Access(hosted);
  const recorder = new Recorder(hosted);
  /** When a record was last published or withdrawn, by its id. */
  const publicationDates = new Map<string, string>();
  /** Rooms whose call is recorded as soon as an administrator comes, once in each call. */
  const awaitingAdministrator = new Set<string>();

  // Turns the lack of a running record into a 404, so pause, resume, stop and the reading of the
  // current record can use the result unchecked.
  const current = ({ id }: Room) => {
    const record = activeRecordOf(hosted, id);
    if (!record) throw new Refusal(404, { code: 'record_not_found' });
    return record;
  };
  /** Sends the recorder into the call of a room. */
  const sendRecorder = (room: Room, origin: string) => {
    // Also needed when a moderator starts the recording by hand: a room left in the set would get
    // a second recorder once an administrator is found.
    awaitingAdministrator.delete(room.id);
    const record = createRecord(room, origin);
    // The record must be stored before the camera opens its page, because `check-secret` looks it
    // up here.
    hosted.records.set(record.id, record);
    // The beginning isn't awaited. The start route answers with the record at once, while a
    // streaming start waits for `begun` before it tells the room.
    const begun = recorder.begin(record, createCamera(hosted, room, record, origin));
    return { record, begun };
  };
  const isRecordedByItself = ({ isAutoRecordingAllowed, spaceId }: Room) =>
    isAutoRecordingAllowed && planOfSpace(hosted, spaceId).features.cloudRecording;
  // There is no request here to take an origin from, so the administrator's own is used for the
  // addresses. With no administrator present the room stays in the set until people change again.
  const lookForAdministrator = (room: Room) => {
    const people = hosted.calls.participantsIn(room.id);
    const administrator = people.find((one) => isRoomAdminRole(access.participantRole(room, one)));
    if (administrator) sendRecorder(room, administrator.origin);
  };
  const recordOf = (request: ServiceRequest) => {
    const room = access.roomModerator(request);
    const record = hosted.records.get(request.params.recordId!);
    // An unknown id gives an undefined room, so it fails here just like a record of another room,
    // and both get the same answer.
    if (record?.roomId !== room.id) throw new Refusal(404, { code: 'record_not_found' });
    return record;
  };

  hosted.calls.onPeopleChanged((roomId, isBeginning) => {
    recorder.followPeople(roomId);
    const room = hosted.rooms.get(roomId);
    // What is set during a call counts for the next one.
    if (isBeginning && room && isRecordedByItself(room)) awaitingAdministrator.add(roomId);
    // A guest who opens the call only puts the room in the set. When an administrator joins
    // second, `isBeginning` is false but the room is still awaited, so the recorder is sent and
    // the room leaves the set. Further arrivals then change nothing.
    if (room && awaitingAdministrator.has(roomId)) lookForAdministrator(room);
  });
  hosted.calls.onEnded = ({ roomId }, at) => {
    awaitingAdministrator.delete(roomId);
    const record = activeRecordOf(hosted, roomId);
    if (record) recorder.end(record, at);
  };

  return {
    routes: routeTable({
      'POST spaces/:spaceId/rooms/:roomId/records/start'(request) {
        const room = access.roomModerator(request);
        if (activeRecordOf(hosted, room.id)) throw new Refusal(409, { code: 'already_recording' });
        if (!hosted.calls.of(room.id)) throw new Refusal(404, { code: 'not_found' });
        return sendRecorder(room, request.origin).record;
      },
      'POST spaces/:spaceId/rooms/:roomId/records/pause': (request) =>
        recorder.pause(current(access.roomModerator(request))),
      'POST spaces/:spaceId/rooms/:roomId/records/resume': (request) =>
        recorder.resume(current(access.roomModerator(request))),
      'POST spaces/:spaceId/rooms/:roomId/records/stop'(request) {
        const running = current(access.roomModerator(request));
        // `createRecord` sets the state 'new', and a record that is still in it can't be stopped.
        if (running.state === 'new') throw new Refusal(409, { code: 'conflict_request' });
        return recorder.end(running);
      },
      'GET spaces/:spaceId/rooms/:roomId/records/current'(request) {
        const room = access.room(request);
        access.visitor(room, request);
        const record = current(room);
        // The stored duration starts at 0, so the time recorded so far is worked out for each
        // answer and put into a copy.
        return { ...record, duration: recordedMs(record) };
      },
      'PUT spaces/:spaceId/rooms/:roomId/records/check-secret'(request) {
        const room = access.room(request);
        const { recordId, secret } = request.body;
        const isOfRoom = hosted.records.get(recordId)?.roomId === room.id;
        // The secret stands in for an account here. It must name this very record, so one made for
        // another record of the same room is refused. A missing `recordId` already fails the room
        // check and can't match a missing subject.
        if (!isOfRoom || verifyJwt(secret, 'recorder')?.sub !== recordId) throw new Refusal(403, { code: 'forbidden' });
        return recorderTokens(hosted, room, hosted.records.get(recordId)!);
      },
      'GET spaces/:spaceId/records/size'(request) {
        const { id } = access.memberOf(request);
        const own = [...hosted.records.values()].filter(({ spaceId }) => spaceId === id);
        return { size: own.reduce((size, { fileSize = 0 }) => size + fileSize, 0) };
      },
      'GET spaces/:spaceId/rooms/:roomId/records'(request) {
        const room = access.roomModerator(request);
        const { query } = request;
        // Dates are compared as text. A `createdAt` starts with its year, so it sorts after the
        // empty string and before '9999', and a missing bound excludes nothing.
        const [from, to] = [query.get('dateFrom') ?? '', query.get('dateTo') ?? '9999'];
        const wanted = [...hosted.records.values()].filter(
          (record) =>
            record.roomId === room.id &&
            record.createdAt >= from &&
            record.createdAt <= to &&
            hasName(query.get('name'), record.name) &&
            [null, '', record.publicationStatus].includes(query.get('publicationStatus')) &&
            [null, '', record.id].includes(query.get('recordId')),
        );
        // The map keeps the order of insertion, so turning it round puts the newest first. This
        // has to happen before the page is cut.
        return pageOf(wanted.toReversed(), query);
      },
      'GET spaces/:spaceId/rooms/:roomId/records/download/:recordId'(request) {
        const record = recordOf(request);
        // An empty address tells the client that no file is stored under the record's id.
        return hosted.files.has(record.id) ? `${request.origin}/v1/files/${record.id}` : '';
      },
      'PUT spaces/:spaceId/rooms/:roomId/records/:recordId'(request) {
        const record = recordOf(request);
        // Changing only the name leaves the date alone.
        if (request.body.publicationStatus) publicationDates.set(record.id, new Date().toISOString());
        Object.assign(record, pick(request.body, ['name', 'publicationStatus']));
        // The alias is the first group of the UUID, eight characters. It is set once, so a record
        // that is withdrawn and published again keeps it.
        if (record.publicationStatus === 'published') record.playbackEventAlias ??= record.id.slice(0, 8);
        return record;
      },
      'DELETE spaces/:spaceId/rooms/:roomId/records/:recordId'(request) {
        const record = recordOf(request);
        // The state isn't checked, so the record may still be running. The recorder gives it up
        // before the record and its file are removed.
        recorder.discard(record);
        hosted.records.delete(record.id);
        hosted.files.delete(record.id);
      },
      'GET spaces/:spaceId/rooms/:roomId/records/:recordId/publication-meta': (request) => ({
        readinessStatusChangedAt: publicationDates.get(recordOf(request).id),
        totalViews: viewsOf(recordOf(request)),
      }),
      'GET spaces/:spaceId/rooms/:roomId/records/:recordId/transcription'(request) {
        const { id, transcriptionStatus, duration = 0 } = recordOf(request);
        if (transcriptionStatus !== 'finished') throw new Refusal(404, { code: 'not_found' });
        const isClip = hosted.files.get(id)?.type === Clip.type;
        // The duration is held in milliseconds and segments count in seconds: 90000 becomes one
        // segment from 0 to 90.
        const { summary, segments } = isClip ? wordsOfClip : nothingWritten(duration / 1000);
        // Only the segments are packed, as JSON, then gzip, then base64. A reader has to undo this
        // in reverse.
        const segmentsBufferString = gzipSync(JSON.stringify(segments)).toString('base64');
        return { transcription: { summary, segmentsBufferString } };
      },
      'POST spaces/:spaceId/rooms/:roomId/records/:recordId/transcribe'(request) {
        recordOf(request).transcriptionStatus = 'finished';
        return {};
      },

      'POST spaces/:spaceId/rooms/:roomId/streamings/start'(request) {
        const room = access.roomModerator(request);
        const call = hosted.calls.of(room.id);
        if (!call) throw new Refusal(404, { code: 'not_found' });
        call.streaming = { callId: call.id, state: 'recording' };
        const tell = () => hosted.postToRoom(call.roomId, 'roomStreaming', { recordState: 'recording' });
        // A recording that already runs is left as it is, and the streaming gets no `recordId`.
        if (activeRecordOf(hosted, room.id)) tell();
        else {
          // What is sent on is recorded too, and both begin and end together.
          const { record, begun } = sendRecorder(room, request.origin);
          call.streaming.recordId = record.id;
          // The streaming may have been stopped or replaced before the recorder has begun. The
          // room is told only if the call's streaming still belongs to this record.
          void begun.then(() => call.streaming?.recordId === record.id && tell());
        }
        return call.streaming;
      },
      'POST spaces/:spaceId/rooms/:roomId/streamings/stop'(request) {
        const call = hosted.calls.of(access.roomModerator(request).id);
        if (!call?.streaming) throw new Refusal(404, { code: 'active_rtmp_streaming_not_found' });
        const running = activeRecordOf(hosted, call.roomId);
        // A record that the streaming brought along ends with it. One that ran before has an id
        // the streaming doesn't hold, so it goes on and only the streaming ends.
        if (running && running.id === call.streaming.recordId) recorder.end(running);
        else endStreaming(hosted, call);
        return {};
      },
      'GET spaces/:spaceId/rooms/:roomId/streamings/current'(request) {
        const room = access.room(request);
        access.visitor(room, request);
        const streaming = hosted.calls.of(room.id)?.streaming;
        if (!streaming) throw new Refusal(404, { code: 'active_rtmp_streaming_not_found' });
        return streaming;
      },
    }),
    close: () => recorder.close(),
    control: {
      /** With it the recorder's page lets itself in. */
      recorderSecret: ({ recordId }: { recordId: string }) => ({ secret: createRecorderSecret(recordId) }),
    },
  };
};

/** The recorder's page can't renew what lets it in, and no call is recorded for longer. */
const longestRecordingSeconds = 24 * 60 * 60;

/**
 * The subject is the record's id, which `check-secret` compares with the one it is asked about.
 */
const createRecorderSecret = (recordId: string) =>
  signJwt({ type: 'recorder', sub: recordId }, longestRecordingSeconds);

function createCamera({ browser, tokens }: Hosted, { alias }: Room, { id }: CloudRecord, origin: string) {
  // Without a browser there is no page to film, so neither a secret nor a session is needed.
  if (!browser) return new Clip();
  // The session is opened under the record's id and reaches the page as cookies, while the secret
  // travels in its address.
  const { access_token, refresh_token } = tokens.open('recorder', id);
  return new Film(browser, {
    address: `${origin}/record/${encodeURIComponent(alias)}?secret=${createRecorderSecret(id)}`,
    cookies: [
      { name: cookieNames.access, value: access_token, url: origin },
      { name: cookieNames.refresh, value: refresh_token, url: origin },
    ],
  });
}

/**
 * Speaker names are percent-encoded, so a space is written as %20.
 */
const wordsOfClip = {
  summary: 'A tone swells and fades.',
  segments: [
    { start: 0, end: 3, speaker: { name: 'Olga%20Owner' }, text: 'Hm…' },
    { start: 3, end: 6, speaker: { name: 'Olga%20Owner' }, text: '…hm.' },
  ],
};

const nothingWritten = (end: number) => {
  const text = 'The local service writes down nothing of what is said.';
  return { summary: text, segments: [{ start: 0, end, speaker: { name: 'Vortaxel' }, text }] };
};

function createRecord({ id: roomId, spaceId, name, alias }: Room, origin: string): CloudRecord {
  const id = randomUUID();
  // ISO text in UTC has a fixed width, which lets the list filter compare dates as strings.
  const createdAt = new Date().toISOString();
  const privateUrl = `${origin}/room/${alias}/records?recordId=${id}`;
  return {
    id,
    roomId,
    spaceId,
    name,
    createdAt,
    state: 'new',
    duration: 0,
    publicationStatus: 'unpublished',
    privateUrl,
  };
}

/**
 * Both tokens carry the same participant id, so the recorder is one person to media and realtime
 * alike. It has a host's role but an empty list of things it may produce. Its channels are the
 * room's and its own.
 */
function recorderTokens({ media, realtime }: Hosted, room: Room, record: CloudRecord) {
  const participantId = recorderId(record);
  return {
    signalingToken: media.createJoinToken(
      {
        participantId,
        channelId: room.id,
        role: 'host',
        producePermissions: [],
        isModerator: false,
        marks: { isBroadcaster: true },
      },
      longestRecordingSeconds,
    ),
    centrifugeToken: realtime.connectionToken({
      user: participantId,
      channels: [roomChannel(room.id), participantChannel(participantId)],
      lifetimeSeconds: longestRecordingSeconds,
    }),
  };
}
