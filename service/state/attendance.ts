import * as v from 'valibot';
import { orElse, readFromOthers, record, text } from '#shared/schemas.ts';
import type { Answer } from '../http/module.ts';
import { createSpreadsheet } from '../http/spreadsheet.ts';

/** Who came to a call or to a session of a recorded event, and what their pages reported since. */
export class Attendance {
  /** By tab: several people may share a browser. */
  private readonly visits = new Map<string, Visit>();

  constructor(private readonly end = Infinity) {}

  get size() {
    return this.people().length;
  }

  add(visitId: string, browser: string, name = '') {
    if (this.visits.has(visitId)) return;
    const now = Date.now();
    this.visits.set(visitId, { browser, name, email: '', phone: '', usage: [], cameAt: now, seenAt: now });
  }

  /** A report counts only what happened since the last one. The first says who it is, and holds no time yet. */
  take(visitId: string, report: unknown) {
    let visit = this.visits.get(visitId);
    const news = readFromOthers('usage report', reportSchema, report);
    // A page that stays open afterwards goes on reporting.
    if (!visit || !news || Date.now() > this.end + reportPeriodMs) return;
    const { userName: name, email, phone, onlineDuration, reactionsCount, chatMessagesCount } = news;
    const usage = [onlineDuration, reactionsCount, chatMessagesCount];
    const seenAt = Date.now();
    if (email && visit.email && email !== visit.email) {
      // Somebody else has come by the same tab: what was left there before stays.
      this.visits.set(`${visitId} ${visit.email}`, visit);
      visit = { ...visit, phone: '', usage: [], cameAt: seenAt };
    }
    this.visits.set(visitId, sumUp(visit, { ...visit, name: name || visit.name, email, phone, usage, seenAt }));
  }

  /**
   * The organiser's file: a row for each person, with empty cells for what is not known. Pages of recorded events don't
   * report what people write: there the chat tells it.
   */
  download(fileName: string, startedAt: string, finishedAt: string, chatOf?: (browser: string) => ChatPart): Answer {
    const all = this.people();
    const people = all.map(({ browser, name, email, phone, usage: [seconds, reactions, messages] }, index) => {
      const chat = chatOf?.(browser);
      // All tabs of a browser are one person in the chat.
      const isFirst = all.findIndex((other) => other.browser === browser) === index;
      const written = chat && !isFirst ? 0 : (chat?.messagesCount ?? messages);
      return [
        name || chat?.displayName || 'Guest participant',
        email,
        phone,
        seconds === undefined ? '' : Math.round(seconds / 60),
        reactions ?? '',
        written ?? '',
      ];
    });
    return {
      body: createSpreadsheet([
        ['Started', startedAt],
        ['Finished', finishedAt],
        [],
        ['Name', 'E-mail', 'Phone', 'Minutes', 'Reactions', 'Messages'],
        ...people,
      ]),
      headers: {
        'content-type': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
        'content-disposition': `attachment; filename="${fileName}-${startedAt.slice(0, 10)}.xlsx"`,
      },
    };
  }

  /** Who comes back in another tab is the same person. Who has two open at once is there twice, as the others see it. */
  private people(): Visit[] {
    const people: Visit[] = [];
    for (const visit of this.visits.values()) {
      const index = people.findIndex(
        ({ browser, name, seenAt }) => browser === visit.browser && name === visit.name && seenAt <= visit.cameAt,
      );
      if (index < 0) people.push(visit);
      else people[index] = sumUp(people[index]!, visit);
    }
    return people;
  }
}

export interface ChatPart {
  displayName: string;
  messagesCount: number;
}

interface Visit {
  browser: string;
  name: string;
  email: string;
  phone: string;
  /** Seconds there, reactions and messages; empty until a report comes. */
  usage: number[];
  cameAt: number;
  seenAt: number;
}

const sumUp = (known: Visit, news: Visit): Visit => ({
  ...news,
  email: news.email || known.email,
  phone: news.phone || known.phone,
  usage: news.usage.length ? news.usage.map((amount, index) => amount + (known.usage[index] ?? 0)) : known.usage,
});

const reportPeriodMs = 20_000;

const words = orElse(text(300), '');
const amount = orElse(v.pipe(v.number(), v.safeInteger(), v.minValue(0)), 0);
const reportSchema = record({
  userName: words,
  email: words,
  phone: words,
  onlineDuration: amount,
  reactionsCount: amount,
  chatMessagesCount: amount,
});
