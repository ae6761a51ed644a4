import { Access } from '../access.ts';
import type { Call } from '../calls.ts';
import { Refusal, type CreateModule } from '../module.ts';
import { createSpreadsheet } from '../spreadsheet.ts';
import { routeTable } from '../table.ts';

/** What is known of a room's past calls: a list, a report of each, and how lively it was. */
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
          const items = hosted.calls.past.filter(
            ({ roomId, startedAt }) => roomId === query.get('roomId') && startedAt >= from && startedAt <= to,
          );
          return {
            items: items.map(({ id, startedAt, finishedAt, participantIds }) => ({
              id,
              startedAt,
              finishedAt,
              uniqueParticipantsCount: participantIds.size,
            })),
          };
        },
        /** Who came counts as there for the whole call: more is not kept here. */
        'GET analytics/pulse'(request) {
          const room = hosted.rooms.get(request.query.get('roomId') ?? '');
          if (!room) throw new Refusal(404, { code: 'room_not_found' });
          access.spaceAdmin({ ...request, params: { spaceId: room.spaceId } });
          const [from = 0, to = 0] = ['timeFrom', 'timeTo'].map((name) => Date.parse(request.query.get(name) ?? ''));
          const calls = hosted.calls.past.filter(({ roomId }) => roomId === room.id);
          return calls.flatMap(pulseOf).filter(({ timestamp }) => {
            const time = Date.parse(timestamp);
            return time >= from && time <= to;
          });
        },
      }),
      {
        method: 'GET',
        path: '/v1/spaces/:spaceId/analytics/report',
        handle(request) {
          const { id: spaceId } = access.spaceAdmin(request);
          const call = hosted.calls.past.find(({ id }) => id === request.query.get('callId'));
          if (call?.spaceId !== spaceId) throw new Refusal(404, { code: 'not_found' });
          const people = [...call.participantIds].map((id) => [hosted.calls.participants.get(id)?.name ?? '']);
          return {
            body: createSpreadsheet([
              ['Started', call.startedAt],
              ['Finished', call.finishedAt!],
              ['Participants'],
              ...people,
            ]),
            headers: {
              'content-type': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
              'content-disposition': `attachment; filename="call-${call.startedAt.slice(0, 10)}.xlsx"`,
            },
          };
        },
      },
    ],
  };
};

const DAY_MS = 24 * 60 * 60 * 1000;
const PULSE_MS = 30_000;

function pulseOf({ startedAt, finishedAt, participantIds: { size } }: Call) {
  const start = Date.parse(startedAt);
  const count = Math.ceil((Date.parse(finishedAt!) - start) / PULSE_MS);
  return Array.from({ length: count }, (_, index) => ({
    timestamp: new Date(start + index * PULSE_MS).toISOString(),
    participantsInRoom: size,
    participantsWithActiveTab: size,
    participantsWithActivities: 0,
  }));
}
