import { randomUUID } from 'node:crypto';
import { gzipSync } from 'node:zlib';
import type { CloudRecord } from '#modules/Api/records.ts';
import { Access } from '../state/access.ts';
import type { Call } from '../state/calls.ts';
import type { Hosted, Room } from '../state/hosted.ts';
import { signJwt, verifyJwt } from '../state/jwt.ts';
import { Refusal, type CreateModule, type ServiceRequest } from '../http/module.ts';
import { participantChannel, roomChannel } from '../state/hosted.ts';
import { activeRecordOf, changeRecord, finishRecord, recordedMs, viewsOf } from '../state/recording.ts';
import { hasName, pageOf, pick, routeTable } from '../http/table.ts';

/**
 * Recording of calls, the list of records, and restreaming. Records go through their states, but nobody films the call:
 * all have the same few seconds of video.
 */
export const records: CreateModule = (hosted) => {
  const access = new Access(hosted);
  /** When a record was last published or withdrawn, by its id. */
  const publicationDates = new Map<string, string>();

  /** Moves the running record on; `from` are the states in which that makes sense. */
  const move = (from: string[], fields: (record: CloudRecord) => Partial<CloudRecord>) => (request: ServiceRequest) => {
    const record = current(access.roomModerator(request));
    if (!from.includes(record.state)) throw new Refusal(409, { code: 'conflict_request' });
    return changeRecord(hosted, record, fields(record));
  };
  const current = ({ id }: Room) => {
    const record = activeRecordOf(hosted, id);
    if (!record) throw new Refusal(404, { code: 'record_not_found' });
    return record;
  };
  const begin = (record: CloudRecord) =>
    changeRecord(hosted, record, { state: 'recording', startedAt: new Date().toISOString() });
  /** Recorders that are still on their way into a call. */
  const arrivals = new Set<NodeJS.Timeout>();
  const summonRecorder = (record: CloudRecord) => {
    const timer = setTimeout(() => {
      arrivals.delete(timer);
      if (hosted.records.get(record.id)?.state === 'new') begin(record);
    }, recorderDelayMs);
    arrivals.add(timer);
  };
  const endStreaming = (call: Call) => {
    call.streaming = null;
    hosted.postToRoom(call.roomId, 'roomStreaming', { recordState: 'stopped' });
  };
  const recordOf = (request: ServiceRequest) => {
    const room = access.roomModerator(request);
    const record = hosted.records.get(request.params.recordId!);
    if (record?.roomId !== room.id) throw new Refusal(404, { code: 'record_not_found' });
    return record;
  };

  hosted.calls.onEnded = ({ roomId }) => {
    const record = activeRecordOf(hosted, roomId);
    if (record) finishRecord(hosted, record);
  };

  return {
    routes: routeTable({
      'POST spaces/:spaceId/rooms/:roomId/records/start'(request) {
        const room = access.roomModerator(request);
        if (activeRecordOf(hosted, room.id)) throw new Refusal(409, { code: 'already_recording' });
        if (!hosted.calls.of(room.id)) throw new Refusal(404, { code: 'not_found' });
        const record = createRecord(room, request.origin);
        hosted.records.set(record.id, record);
        summonRecorder(record);
        return changeRecord(hosted, record, {});
      },
      'POST spaces/:spaceId/rooms/:roomId/records/pause': move(['recording'], (record) => ({
        state: 'paused',
        duration: recordedMs(record),
      })),
      'POST spaces/:spaceId/rooms/:roomId/records/resume': move(['paused'], () => ({
        state: 'recording',
        startedAt: new Date().toISOString(),
      })),
      'POST spaces/:spaceId/rooms/:roomId/records/stop'(request) {
        const record = move(['recording', 'paused'], () => ({}))(request);
        const call = hosted.calls.of(record.roomId);
        if (call?.streaming?.recordId === record.id) endStreaming(call);
        return finishRecord(hosted, record);
      },
      'GET spaces/:spaceId/rooms/:roomId/records/current'(request) {
        const room = access.room(request);
        access.visitor(room, request);
        const record = current(room);
        return { ...record, duration: recordedMs(record) };
      },
      'PUT spaces/:spaceId/rooms/:roomId/records/check-secret'(request) {
        const room = access.room(request);
        const { recordId, secret } = request.body;
        const isOfRoom = hosted.records.get(recordId)?.roomId === room.id;
        if (!isOfRoom || verifyJwt(secret, 'recorder')?.sub !== recordId) throw new Refusal(403, { code: 'forbidden' });
        return recorderTokens(hosted, room, recordId);
      },
      'GET spaces/:spaceId/records/size'(request) {
        const { id } = access.memberOf(request);
        const own = [...hosted.records.values()].filter(({ spaceId }) => spaceId === id);
        return { size: own.reduce((size, { fileSize = 0 }) => size + fileSize, 0) };
      },
      'GET spaces/:spaceId/rooms/:roomId/records'(request) {
        const room = access.roomModerator(request);
        const { query } = request;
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
        return pageOf(wanted.toReversed(), query);
      },
      'GET spaces/:spaceId/rooms/:roomId/records/download/:recordId'(request) {
        const record = recordOf(request);
        return hosted.files.has(record.id) ? `${request.origin}/v1/files/${record.id}` : '';
      },
      'PUT spaces/:spaceId/rooms/:roomId/records/:recordId'(request) {
        const record = recordOf(request);
        if (request.body.publicationStatus) publicationDates.set(record.id, new Date().toISOString());
        Object.assign(record, pick(request.body, ['name', 'publicationStatus']));
        if (record.publicationStatus === 'published') record.playbackEventAlias ??= record.id.slice(0, 8);
        return record;
      },
      'DELETE spaces/:spaceId/rooms/:roomId/records/:recordId'(request) {
        const record = recordOf(request);
        const { id, roomId } = record;
        if (record === activeRecordOf(hosted, roomId)) changeRecord(hosted, record, { state: 'deleted' });
        hosted.records.delete(id);
        hosted.files.delete(id);
      },
      'GET spaces/:spaceId/rooms/:roomId/records/:recordId/publication-meta': (request) => ({
        readinessStatusChangedAt: publicationDates.get(recordOf(request).id),
        totalViews: viewsOf(recordOf(request)),
      }),
      'GET spaces/:spaceId/rooms/:roomId/records/:recordId/transcription'(request) {
        if (recordOf(request).transcriptionStatus !== 'finished') throw new Refusal(404, { code: 'not_found' });
        const segmentsBufferString = gzipSync(JSON.stringify(segments)).toString('base64');
        return { transcription: { summary: 'A tone swells and fades.', segmentsBufferString } };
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
        hosted.postToRoom(call.roomId, 'roomStreaming', { recordState: 'recording' });
        // What is sent on is recorded too, and both end together.
        if (!activeRecordOf(hosted, room.id)) {
          const record = createRecord(room, request.origin);
          hosted.records.set(record.id, record);
          call.streaming.recordId = begin(record).id;
        }
        return call.streaming;
      },
      'POST spaces/:spaceId/rooms/:roomId/streamings/stop'(request) {
        const call = hosted.calls.of(access.roomModerator(request).id);
        if (!call?.streaming) throw new Refusal(404, { code: 'active_rtmp_streaming_not_found' });
        const record = activeRecordOf(hosted, call.roomId);
        if (record && record.id === call.streaming.recordId) finishRecord(hosted, record);
        endStreaming(call);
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
    close() {
      for (const timer of arrivals) clearTimeout(timer);
    },
    control: {
      /** With it the recorder's page lets itself in. */
      recorderSecret: ({ recordId }: { recordId: string }) => ({
        secret: signJwt({ type: 'recorder', sub: recordId }, 60 * 60),
      }),
    },
  };
};

/** How long a recorder takes to come into the call. */
const recorderDelayMs = 1500;

/** What is heard in the video. */
const segments = [
  { start: 0, end: 3, speaker: { name: 'Olga%20Owner' }, text: 'Hm…' },
  { start: 3, end: 6, speaker: { name: 'Olga%20Owner' }, text: '…hm.' },
];

function createRecord({ id: roomId, spaceId, name, alias }: Room, origin: string): CloudRecord {
  const id = randomUUID();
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

function recorderTokens(hosted: Hosted, room: Room, recordId: string) {
  const participantId = `recorder-${recordId}`;
  return {
    signalingToken: hosted.media.createJoinToken({
      participantId,
      channelId: room.id,
      role: 'host',
      producePermissions: [],
      isModerator: false,
      marks: { isBroadcaster: true },
    }),
    centrifugeToken: hosted.realtime.connectionToken({
      user: participantId,
      channels: [roomChannel(room.id), participantChannel(participantId)],
    }),
  };
}
