import { personOf } from './access.ts';
import type { ServiceRequest } from '../http/module.ts';
import { findPastStarts, type Schedule } from './showings.ts';
import { createSpreadsheet } from '../http/spreadsheet.ts';

interface Showing extends Schedule {
  id: string;
  [field: string]: unknown;
}

interface Session {
  id: string;
  playbackEventId: string;
  startDate: string;
  /** Null for one that goes on. */
  endDate: string | null;
  [field: string]: unknown;
}

/** Every time that a recorded show was shown, and who came. */
export class ShowingSessions {
  private readonly visitors = new Map<string, Set<string>>();

  join(showing: Showing, startDate: string, request: ServiceRequest) {
    const id = sessionId(showing, startDate);
    if (!this.visitors.has(id)) this.visitors.set(id, new Set());
    this.visitors.get(id)!.add(personOf(request));
  }

  /** Those of the last week, the running one among them. A showing without a start has a single one. */
  list(showing: Showing, duration: number): Session[] {
    const { id: playbackEventId, type, recurrence = null, timezone, createdAt } = showing;
    const common = { playbackEventId, type, recurrence, timezone };
    const describe = (startDate: string, endDate: string | null, frequency: string): Session => {
      const id = sessionId(showing, startDate);
      return {
        ...common,
        id,
        startDate,
        endDate,
        frequency,
        uniqueParticipantsCount: this.visitors.get(id)?.size ?? 0,
      };
    };
    if (!showing.startDate) return [describe(String(createdAt), null, 'permanent')];
    return findPastStarts(showing).map((start) =>
      describe(
        new Date(start).toISOString(),
        new Date(start + duration).toISOString(),
        recurrence ? 'recurrent' : 'oneTime',
      ),
    );
  }

  select(sessions: readonly Session[], query: URLSearchParams): Session[] {
    const now = new Date().toISOString();
    const [from, to] = [query.get('dateFrom') ?? '', query.get('dateTo') ?? '9999'];
    const isFinished = query.get('group') === 'finished';
    const direction = query.get('order') === 'desc' ? -1 : 1;
    return sessions
      .filter(
        ({ startDate, endDate }) => startDate >= from && startDate <= to && (endDate ?? '9999') <= now === isFinished,
      )
      .toSorted((one, other) => one.startDate.localeCompare(other.startDate) * direction);
  }

  report({ startDate, endDate, uniqueParticipantsCount }: Session) {
    return {
      body: createSpreadsheet([
        ['Started', startDate],
        ['Finished', endDate ?? ''],
        ['Viewers', Number(uniqueParticipantsCount)],
      ]),
      headers: {
        'content-type': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
        'content-disposition': `attachment; filename="webinar-${startDate.slice(0, 10)}.xlsx"`,
      },
    };
  }
}

const sessionId = ({ id, startDate }: Showing, start: string) => (startDate ? `${id}-${Date.parse(start)}` : id);
