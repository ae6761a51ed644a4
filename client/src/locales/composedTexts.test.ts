/*
 * Checks sentences whose number and agreeing word are looked up separately and then joined. Each
 * entry of the composed table takes a count and builds one sentence from t and getWordEnding, as a
 * caller would. The rows below name an entry, a count and the expected English and Russian
 * results, and both languages are run for each row.
 */
import { describe, expect, test } from 'vitest';
import { getWordEnding } from '#shared/language.ts';
import { capitalize } from '#shared/names.ts';
import i18n, { t } from './i18n.ts';

/** The texts that callers put together from a sentence, a number and the word that agrees with it. */
const composed: Record<string, (count: number) => string> = {
  'demonstrators: Anna, Boris and others': (count) =>
    t('room.demo.demoButtonHintTitle1', { names: 'Anna, Boris', wordsEndingDemos: getWordEnding('usingDemos', 2) }) +
    t('room.demo.demoButtonHintTitle1AndMore', { count: count - 2 }),
  'remaining poll options': (count) =>
    t('polls.form.remainingOptions', { remainingCount: count, pollOption: getWordEnding('pollOption', count) }),
  'co-moderators': (count) =>
    t('userList.group.sessionRoles.assignedFor', {
      assigned: getWordEnding('assigned', count),
      numberOfUsers: count,
      participants: getWordEnding('participant', count),
    }),
  'participants who may demonstrate': (count) =>
    t('room.demo.accessFor', { numberOfUsers: count, participants: getWordEnding('participantDative', count) }),
  'record views': (count) => t('records.publishing.viewCounter', { count, word: getWordEnding('views', count) }),
  'trial days left': (count) =>
    capitalize(
      t('payment.planExpireInDays', {
        daysLeft: count,
        day: getWordEnding('day', count),
        verb: getWordEnding('left', count),
      }),
    ),
};

// The counts are picked for the Russian forms: 1 and 21 take the singular, 2 takes a second form,
// and 0, 5 and 11 take a third, while English changes only between 1 and the rest. For the
// demonstrators, 3 people with two of them named leave "1 more".
describe.each([
  [
    'demonstrators: Anna, Boris and others',
    3,
    'Anna, Boris using demonstration and 1 more',
    'Anna, Boris используют демонстрацию и еще 1',
  ],
  ['remaining poll options', 1, '1 more option', 'Ещё 1 вариант'],
  ['remaining poll options', 5, '5 more options', 'Ещё 5 вариантов'],
  ['co-moderators', 1, 'Assigned for 1 participant', 'Назначен 1 участник'],
  ['co-moderators', 3, 'Assigned for 3 participants', 'Назначены 3 участника'],
  ['participants who may demonstrate', 1, 'Allowed for 1 participant', 'Доступно 1 участнику'],
  ['participants who may demonstrate', 5, 'Allowed for 5 participants', 'Доступно 5 участникам'],
  ['record views', 0, '0 views', '0 просмотров'],
  ['record views', 1, '1 view', '1 просмотр'],
  ['record views', 2, '2 views', '2 просмотра'],
  ['record views', 5, '5 views', '5 просмотров'],
  ['record views', 11, '11 views', '11 просмотров'],
  ['record views', 21, '21 views', '21 просмотр'],
  ['trial days left', 1, '1 day left', 'Остался 1 день'],
  ['trial days left', 3, '3 days left', 'Осталось 3 дня'],
])('%s: %i', (what, count, english, russian) => {
  test.each([
    ['en', english],
    ['ru', russian],
  ])('%s', async (language, expected) => {
    // The language must be switched before the sentence is built, because both the text and the
    // word ending depend on it.
    await i18n.changeLanguage(language);
    // A row whose name is not in the table yields undefined and so fails instead of passing
    // unnoticed.
    expect(composed[what]?.(count)).toBe(expected);
  });
});
