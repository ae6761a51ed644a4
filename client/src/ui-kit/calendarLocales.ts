/**
 * Supplies the calendar with month and weekday names in two languages and with the day on which a
 * week starts. Callers find a name by its position, so the order of the entries matters: a month's
 * index runs from 0 to 11, and a weekday's index is its number, counted from Sunday as 0, plus
 * one, modulo 7. Saturday, number 6, is thus found at 0 and Sunday at 1.
 */
export interface CalendarLocale {
  name: string;
  /** Full and short names, January first. */
  months: readonly (readonly [string, string])[];
  /** Full and short names, Saturday first. */
  weekDays: readonly (readonly [string, string])[];
  /** 0 is Sunday. */
  firstDay: 0 | 1;
}

const englishMonths = 'January February March April May June July August September October November December'.split(
  ' ',
);
/**
 * The order must match that of the Russian list, since one index formula serves both.
 */
const englishWeekDays = 'Saturday Sunday Monday Tuesday Wednesday Thursday Friday'.split(' ');

/** The languages of the date picker's calendar. */
export const calendarLocales = {
  en: {
    name: 'english-locale',
    months: englishMonths.map((month) => [month, month.slice(0, 3)] as const),
    weekDays: englishWeekDays.map((day) => [day, day.slice(0, 3)] as const),
    firstDay: 0,
  },
  ru: {
    name: 'russian-locale',
    months: [
      ['Январь', 'Янв'],
      ['Февраль', 'Фев'],
      ['Март', 'Мар'],
      ['Апрель', 'Апр'],
      ['Май', 'Май'],
      ['Июнь', 'Июн'],
      ['Июль', 'Июл'],
      ['Август', 'Авг'],
      ['Сентябрь', 'Сен'],
      ['Октябрь', 'Окт'],
      ['Ноябрь', 'Ноя'],
      ['Декабрь', 'Дек'],
    ],
    weekDays: [
      ['Суббота', 'Сб'],
      ['Воскресение', 'Вс'],
      ['Понедельник', 'Пн'],
      ['Вторник', 'Вт'],
      ['Среда', 'Ср'],
      ['Четверг', 'Чт'],
      ['Пятница', 'Пт'],
    ],
    firstDay: 1,
  },
} as const satisfies Record<string, CalendarLocale>;
