/*
 * Answers the endpoints to which pages send their logs, metrics and survey answers, and serves
 * feature flags. A metrics report feeds both the pulse, which presenters can query, and the
 * attendance of its call. Flags are one object that can be fetched once or followed over an event
 * stream, and the control function replaces it and pushes it to the open streams. All this state
 * belongs to one instance of the module.
 */
import { PassThrough } from 'node:stream';
import { isRoomPresenterRole } from '#shared/roles.ts';
import { Access } from '../state/access.ts';
import { Refusal, type CreateModule, type Route } from '../http/module.ts';
import { Pulse } from '../state/pulse.ts';

/**
 * Most of what pages report about themselves is taken and forgotten: the control API lists the requests. Flags are held,
 * and the use of calls makes their pulse and the organiser's file.
 */
export const telemetry: CreateModule = (hosted) => {
  const access = new Access(hosted);
  const pulse = new Pulse();
  // The whole object is replaced when flags change, so handlers must read this variable at the
  // time of the request and not keep a copy.
  let features: Record<string, object> = {};
  const streams = new Set<PassThrough>();
  // Only the ids of those who answered are kept, not their answers.
  const surveyed = new Set<string>();

  return {
    routes: [
      { method: 'POST', path: '/v1/log', handle: accept },
      { method: 'POST', path: '/v1/log/batch', handle: accept },
      { method: 'POST', path: '/collect', handle: accept },
      { method: 'POST', path: '/api/1/item', handle: () => ({ body: { err: 0, result: {} } }) },

      {
        method: 'GET',
        path: `${surveyPath}-submitted`,
        handle: ({ query }) => ({ body: { submitted: surveyed.has(query.get('userId') ?? '') } }),
      },
      { method: 'POST', path: surveyPath, handle: ({ body }) => void surveyed.add(body.userId) },
      {
        method: 'POST',
        path: '/v1/analytics/metrics',
        handle({ body }) {
          pulse.take(body);
          // The last reports of a call may come when it is over.
          const calls = [hosted.calls.of(body.roomId), ...hosted.calls.past];
          // The call is matched by its id and not just by the room, so a late report counts for
          // the call that is over even if a new one has begun. A report of an unknown call changes
          // no attendance but is still accepted.
          calls.find((call) => call?.id === body.callId)?.attendance.take(String(body.participantId), body);
          return accept();
        },
      },
      ...['event', 'feedback', 'qos', 'record-watch'].map((kind): Route => ({
        method: 'POST',
        path: `/v1/analytics/${kind}`,
        handle: accept,
      })),
      {
        method: 'GET',
        path: '/v1/analytics/pulse',
        handle(request) {
          const { query } = request;
          const room = hosted.rooms.get(query.get('roomId') ?? '');
          if (!room) throw new Refusal(404, { code: 'room_not_found' });
          if (!isRoomPresenterRole(access.roomRole(room, request))) throw new Refusal(403, { code: 'forbidden' });
          const [from = 0, to = 0] = ['timeFrom', 'timeTo'].map((name) => Date.parse(query.get(name) ?? ''));
          const past = hosted.calls.past.filter(({ roomId }) => roomId === room.id);
          // Past calls come before the current one, which may be absent, so that the cut below
          // takes records from the end of this order.
          const calls = [...past, hosted.calls.of(room.id)].filter((call) => call !== undefined);
          const records = calls.flatMap((call) => pulse.of(call, from, to));
          // A limit of 2 keeps the last two records. A limit of 0, or none, keeps them all,
          // because a slice from zero takes the whole list.
          return { body: records.slice(-Number(query.get('limit') ?? 0)) };
        },
      },

      {
        method: 'GET',
        path: '/api/features/:key',
        handle: () => ({
          body: { status: 200, features },
          headers: { 'x-sse-support': 'enabled', 'access-control-expose-headers': 'x-sse-support' },
        }),
      },
      {
        method: 'GET',
        path: '/sub/:key',
        handle() {
          const stream = new PassThrough();
          streams.add(stream);
          stream.on('unpipe', () => streams.delete(stream));
          // A new subscriber gets the current flags at once and need not wait for the next change.
          stream.write(eventOf(features));
          return { body: stream, headers: { 'content-type': 'text/event-stream', 'cache-control': 'no-cache' } };
        },
      },
    ],
    control: {
      /** The value of every flag that the service defines from now on. */
      flags(values: Record<string, unknown>) {
        // A value of true for a flag becomes an object with defaultValue true. Flags missing from
        // the new values are gone, since nothing is merged with the old ones.
        features = Object.fromEntries(Object.entries(values).map(([name, value]) => [name, { defaultValue: value }]));
        for (const stream of streams) stream.write(eventOf(features));
      },
    },
    close() {
      // An event stream has no end of its own, so its response would stay open if it were not
      // ended here.
      for (const stream of streams) stream.end();
    },
  };
};

const accept = () => ({ status: 202, body: {} });

const surveyPath = '/v1/analytics/vq-user-segmentation-survey-2026';

/**
 * The blank line ends the event. JSON puts no raw line breaks into the data, so one data line is
 * enough, and it has the same shape as the body of the plain GET.
 */
const eventOf = (features: object) => `event: features\ndata: ${JSON.stringify({ status: 200, features })}\n\n`;
