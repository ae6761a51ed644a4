/*
 * Turns scheduled showings into the sessions still to come and hands them out in pages. The
 * builder takes up to one page of starts from each showing, sorts them together, cuts the page and
 * then narrows the stretch of time in `remaining`, so successive calls to `nextSessions` go on
 * where the last one ended. Setting a date range or resetting begins that stretch anew. Showings
 * with a recurrence get their starts from an iterator over the parsed rule.
 */
import {
  type PlaybackEvent,
  PlaybackSessionFrequency,
  type PlaybackEventSession,
} from '../Api/families/PlaybackEventsApi.ts';
import { findOccurrences, parseRecurrence, type Stretch } from './recurrence.ts';

export type SortOrder = 'asc' | 'desc';

export interface SessionsDateRange {
  startDate: Date;
  endDate: Date;
}

/** Lists the sessions to come of scheduled showings, page by page. */
export class PlaybackScheduleBuilder {
  private dateRange: SessionsDateRange | null = null;
  /** The time whose sessions were not listed yet. */
  private remaining: Stretch = { from: Date.now(), to: Infinity };

  constructor(private readonly params: { events: readonly PlaybackEvent[]; limit: number }) {}

  /** Sessions that start together stay together, so a page may be a little longer than its limit. */
  nextSessions(order: SortOrder): PlaybackEventSession[] {
    const { events, limit } = this.params;
    // What never ends has no last session to begin with.
    const isDescending = order === 'desc' && !events.some(({ recurrence, endDate }) => recurrence && !endDate);
    // One page of starts per showing is enough, since a page could at most be filled by a single
    // showing.
    const sessions = events
      .flatMap((event) => this.findSessions(event, isDescending))
      .toSorted((one, other) => (startOf(one) - startOf(other)) * (isDescending ? -1 : 1));

    // With a limit of 2 and starts at 10, 20, 20 and 30, `last` starts at 20: the page holds 10,
    // 20 and 20, and `from` becomes 21. Without sessions the index is -1 and `last` undefined.
    const last = sessions[Math.min(limit, sessions.length) - 1];
    if (!last) return [];
    const end = startOf(last);
    // `to` is exclusive and `from` inclusive, hence the 1 ms added only when going forward.
    if (isDescending) this.remaining.to = end;
    else this.remaining.from = end + 1;
    return sessions.filter((session, index) => index < limit || startOf(session) === end);
  }

  setDateRange(range: SessionsDateRange | null) {
    this.dateRange = range;
    this.reset();
  }

  /** Begins anew, with what has not started by now. */
  reset() {
    const { startDate, endDate } = this.dateRange ?? {};
    this.remaining = { from: Math.max(Date.now(), Number(startDate ?? 0)), to: endDate?.getTime() ?? Infinity };
  }

  makeSession({ id, type, startDate, endDate, recurrence, timezone }: PlaybackEvent): PlaybackEventSession {
    if (!startDate) throw new Error('Schedule error: playback event is permanent');
    // Callers must sort out showings without a start first; `findSessions` does.
    return {
      id: `${id}-${startDate.getTime()}`,
      playbackEventId: id,
      type,
      startDate,
      endDate,
      recurrence,
      timezone,
      uniqueParticipantsCount: 0,
      frequency: recurrence ? PlaybackSessionFrequency.Recurrent : PlaybackSessionFrequency.OneTime,
    };
  }

  private findSessions(event: PlaybackEvent, isDescending: boolean): PlaybackEventSession[] {
    const { startDate, recurrence } = event;
    const { from, to } = this.remaining;
    if (!startDate) return [];
    if (!recurrence) {
      const start = startDate.getTime();
      return start >= from && start < to ? [this.makeSession(event)] : [];
    }
    const sessions = new RecurrentSessionIterator(event, this.remaining, isDescending);
    // The start of the occurrence replaces that of the showing, which also gives each session an
    // id of its own.
    return sessions.nextSessions(this.params.limit).map((start) => this.makeSession({ ...event, startDate: start }));
  }
}

/** The starts of one showing that comes again. A rule that can't be read has none. */
export class RecurrentSessionIterator {
  private readonly starts: Iterator<number>;

  constructor({ recurrence, startDate, endDate }: PlaybackEvent, within: Stretch, isDescending = false) {
    if (!recurrence || !startDate) throw new Error('PlaybackEvent: event must be recurrent');
    const rule = parseRecurrence(recurrence);
    // No start comes before the showing's first one. The extra millisecond lets a start exactly at
    // `endDate` still count.
    const stretch = {
      from: Math.max(within.from, startDate.getTime()),
      to: Math.min(within.to, endDate ? endDate.getTime() + 1 : Infinity),
    };
    this.starts = rule ? findOccurrences(rule, stretch, isDescending) : [].values();
  }

  /**
   * Goes on after the starts of the last call, as the iterator is kept. Fewer than `count` means
   * that it is exhausted; an endless rule stops at `count`.
   */
  nextSessions(count: number): Date[] {
    const starts: Date[] = [];
    while (starts.length < count) {
      const { value, done } = this.starts.next();
      if (done) break;
      starts.push(new Date(value));
    }
    return starts;
  }
}

const startOf = ({ startDate }: PlaybackEventSession) => startDate!.getTime();
