/*
 * Lists time zones with their present offsets, gives a signed-in user their own subject as the
 * token for boards, and collects problem reports in memory. A report is posted first and answered
 * with an id; the two dump routes then write into that same stored record, so they get a 404 for
 * an id that was never given out.
 */
import { randomUUID } from 'node:crypto';
import { Refusal, sessionOf, userSessionOf, type CreateModule } from '../http/module.ts';
import { routeTable } from '../http/table.ts';

/** Small things: time zones, problem reports and access to outside boards. */
export const common: CreateModule = () => {
  const issues = new Map<string, Record<string, unknown>>();

  // Makes the handler for one field of a report. The name is fixed when the routes are built, so a
  // request cannot choose which field it writes; a second dump replaces the first.
  const keepDump = (name: string) => (request: Parameters<typeof sessionOf>[0]) => {
    sessionOf(request);
    const issue = issues.get(request.params.id!);
    if (!issue) throw new Refusal(404, { code: 'not_found' });
    issue[name] = request.body;
  };

  return {
    routes: routeTable({
      'GET static/timezones/:locale': ({ params }) => ({ items: timeZones(params.locale === 'ru' ? 2 : 1) }),
      'GET integrations/miro-token': (request) => ({ miroToken: userSessionOf(request).subject }),
      'POST issues'(request) {
        sessionOf(request);
        const id = randomUUID();
        issues.set(id, request.body);
        return { id };
      },
      'PUT issues/:id/push-issuer-dump': keepDump('issuerDump'),
      'PUT issues/:id/push-defendant-dump': keepDump('defendantDump'),
    }),
  };
};

/**
 * The title is the position in a zone's entry: 1 for English, 2 for Russian.
 */
function timeZones(title: 1 | 2) {
  return zones.map((zone) => ({ id: zone[0], title: zone[title], offset: offsetOf(zone[0]) }));
}

/** Minutes from UTC, today. */
function offsetOf(timeZone: string) {
  // Asked for at each request, because summer time moves the offset of some zones during the year.
  const parts = new Intl.DateTimeFormat('en', { timeZone, timeZoneName: 'longOffset' }).formatToParts();
  const text = parts.find(({ type }) => type === 'timeZoneName')?.value ?? '';
  // 'GMT+05:30' gives plus, 5 and 30. Plain 'GMT' has no digits to match, so the fallback makes it
  // 0.
  const [, sign, hours, minutes] = /([+-])(\d+):(\d+)/.exec(text) ?? ['', '+', '0', '0'];
  // The sign applies to the whole sum: +05:30 is 330, and -03:00 is -180.
  return Number(`${sign}1`) * (Number(hours) * 60 + Number(minutes));
}

/**
 * Id, English title, Russian title, answered in this order. The constant assertion keeps the
 * entries as tuples, which lets a title be picked by position.
 */
const zones = [
  ['Pacific/Honolulu', 'Honolulu', 'Гонолулу'],
  ['America/Los_Angeles', 'Los Angeles', 'Лос-Анджелес'],
  ['America/Denver', 'Denver', 'Денвер'],
  ['America/Chicago', 'Chicago', 'Чикаго'],
  ['America/New_York', 'New York', 'Нью-Йорк'],
  ['America/Sao_Paulo', 'Sao Paulo', 'Сан-Паулу'],
  ['UTC', 'UTC', 'UTC'],
  ['Europe/London', 'London', 'Лондон'],
  ['Europe/Berlin', 'Berlin', 'Берлин'],
  ['Europe/Kaliningrad', 'Kaliningrad', 'Калининград'],
  ['Europe/Moscow', 'Moscow', 'Москва'],
  ['Europe/Samara', 'Samara', 'Самара'],
  ['Asia/Dubai', 'Dubai', 'Дубай'],
  ['Asia/Yekaterinburg', 'Yekaterinburg', 'Екатеринбург'],
  ['Asia/Almaty', 'Almaty', 'Алматы'],
  ['Asia/Kolkata', 'New Delhi', 'Нью-Дели'],
  ['Asia/Omsk', 'Omsk', 'Омск'],
  ['Asia/Novosibirsk', 'Novosibirsk', 'Новосибирск'],
  ['Asia/Krasnoyarsk', 'Krasnoyarsk', 'Красноярск'],
  ['Asia/Irkutsk', 'Irkutsk', 'Иркутск'],
  ['Asia/Shanghai', 'Beijing', 'Пекин'],
  ['Asia/Yakutsk', 'Yakutsk', 'Якутск'],
  ['Asia/Tokyo', 'Tokyo', 'Токио'],
  ['Asia/Vladivostok', 'Vladivostok', 'Владивосток'],
  ['Australia/Sydney', 'Sydney', 'Сидней'],
  ['Asia/Magadan', 'Magadan', 'Магадан'],
  ['Asia/Kamchatka', 'Petropavlovsk-Kamchatsky', 'Петропавловск-Камчатский'],
] as const;
