const second = 1000;
const minute = 60 * second;
const hour = 60 * minute;
const day = 24 * hour;

const units = [
  ['year', 12 * 30 * day],
  ['month', 30 * day],
  ['day', day],
  ['hour', hour],
  ['minute', minute],
  ['second', second],
] as const;

/** The time until then in the largest unit that fits, rounded: "2 minutes". */
export function remainingTime(end: Date, language: string) {
  // The moment that the request took must not turn a minute and a half into one.
  const distance = Math.round(Math.abs(end.getTime() - Date.now()) / second) * second;
  const [unit, length] = units.find(([, unitLength]) => distance >= unitLength) ?? units.at(-1)!;
  const locale = language === 'ru' ? 'ru' : 'en-GB';
  const count = Math.round(distance / length);
  return new Intl.NumberFormat(locale, { style: 'unit', unit, unitDisplay: 'long' }).format(count);
}
