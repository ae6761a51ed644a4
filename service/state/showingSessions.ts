/*
 * Keeps in memory who attended each session of a recorded show, while the sessions themselves are
 * worked out anew from the schedule whenever they are listed. Joining creates the attendance for a
 * session id, and later reports and counts find it under that same id. The ids must therefore come
 * out the same as those of `sessionId`, or a listed session shows no participants.
 */
import { sessionOf, type ServiceRequest } from '../http/module.ts';
import { Attendance, type ChatPart } from './attendance.ts';
import { findPastStarts, type Schedule } from './showings.ts';

interface Showing extends Schedule {
  id: string;
  [field: string]: unknown;
}

export interface Session {
  id: string;
  playbackEventId: string;
  startDate: string;
  /** Null for one that goes on. */
  endDate: string | null;
  [field: string]: unknown;
}

/** Every time that a recorded show was shown, and who came. */
export class ShowingSessions {
  private readonly attendances = new Map<string, Attendance>();

  join({ startDate }: Showing, { id, endDate }: { id: string; endDate: string }, request: ServiceRequest) {
    // One without a start begins and ends for each viewer apart.
    const end = startDate ? Date.parse(endDate) : Infinity;
    // The first to join fixes the end for the session, and those who follow share that attendance.
    if (!this.attendances.has(id)) this.attendances.set(id, new Attendance(end));
    this.attendances.get(id)!.add(tabOf(request), sessionOf(request).subject);
  }

  takeReport(request: ServiceRequest) {
    // A report for a session that nobody has joined is dropped silently.
    this.attendances.get(request.body.playbackEventSessionId)?.take(tabOf(request), request.body);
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
        uniqueParticipantsCount: this.attendances.get(id)?.size ?? 0,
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

  /**
   * Dates are compared as text, which follows time because ISO strings in UTC sort that way. A
   * missing bound becomes '' or '9999', before or after every such date, and a null end counts as
   * '9999', so it is never finished. Without the group 'finished' only sessions that have not
   * ended remain.
   */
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

  /**
   * A session without attendance still gets a report, from an empty one.
   */
  report({ id, startDate, endDate }: Session, chatOf: (subject: string) => ChatPart) {
    return (this.attendances.get(id) ?? new Attendance()).download('webinar', startDate, endDate ?? '', chatOf);
  }
}

/** Reports come without an access token. */
const tabOf = ({ headers, body }: ServiceRequest) => `${body.clientUniqueId} ${headers['x-tab-id']}`;

/**
 * For the id 'welcome' and a start at 2025-01-01T00:00:00.000Z this gives 'welcome-1735689600000';
 * a showing without a start keeps its bare id.
 */
export const sessionId = ({ id, startDate }: Showing, start: string) => (startDate ? `${id}-${Date.parse(start)}` : id);
