/*
 * Serves the history of calls from the list of past calls in the hosted state, so a call still
 * going on appears in neither route. Members of a space may list the calls of a room, while the
 * report of one call asks for a space admin. The report is a download made by the call's own
 * attendance record.
 */
import { Access } from '../state/access.ts';
import { Refusal, type CreateModule } from '../http/module.ts';
import { routeTable } from '../http/table.ts';

/** What is known of a room's past calls: a list, and a report of each. */
export const statistics: CreateModule = (hosted) => {
  const access = new Access(hosted);

  return {
    routes: [
      ...routeTable({
        'GET spaces/:spaceId/analytics/calls'(request) {
          access.memberOf(request);
          const { query } = request;
          const from = query.get('date') ?? '';
          // Without an end it is the day that begins at `date`.
          const to = query.get('dateTo') ?? (from ? new Date(Date.parse(from) + DAY_MS).toISOString() : '9999');
          // Times are compared as text, which puts ISO timestamps in order of time. Both ends are
          // included, and the fallback end of 9999 sorts after any four-digit year before it.
          const items = hosted.calls.past.filter(
            ({ roomId, startedAt }) => roomId === query.get('roomId') && startedAt >= from && startedAt <= to,
          );
          return {
            items: items.map(({ id, startedAt, finishedAt, attendance }) => ({
              id,
              startedAt,
              finishedAt,
              uniqueParticipantsCount: attendance.size,
            })),
          };
        },
      }),
      {
        method: 'GET',
        path: '/v1/spaces/:spaceId/analytics/report',
        handle(request) {
          const { id: spaceId } = access.spaceAdmin(request);
          const call = hosted.calls.past.find(({ id }) => id === request.query.get('callId'));
          // An unknown call has no space id, so it gets the same 404 as a call of another space.
          if (call?.spaceId !== spaceId) throw new Refusal(404, { code: 'not_found' });
          return call.attendance.download('call', call.startedAt, call.finishedAt!);
        },
      },
    ],
  };
};

const DAY_MS = 24 * 60 * 60 * 1000;
