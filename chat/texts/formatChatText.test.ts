/*
 * Fills the chat's real English and Russian texts with numbers and compares whole sentences, so a
 * changed text fails here as well as a changed rule.
 */
import { expect, test } from 'vitest';
import { chatTextsEn } from './en.ts';
import { formatChatText } from './formatChatText.ts';
import { chatTextsRu } from './ru.ts';

// Russian has separate forms for 1, for 2 to 4 and for 5, and 21 goes with 1 again.
test.each([
  ['pollAnswers', { number: 1 }, '1 answer', '1 ответ'],
  ['pollAnswers', { number: 2 }, '2 answers', '2 ответа'],
  ['pollAnswers', { number: 5 }, '5 answers', '5 ответов'],
  [
    'settings.timeLimit2',
    { countDown: 21 },
    'You can send a message in 21 seconds',
    'Вы сможете отправить через 21 секунду',
  ],
  [
    'settings.timeLimit2',
    { countDown: 3 },
    'You can send a message in 3 seconds',
    'Вы сможете отправить через 3 секунды',
  ],
  ['addOptionsNumber', { number: 1 }, 'You can add 1 more options', 'Вы можете добавить еще 1 опцию'],
] as const)('%s of %o', (key, values, english, russian) => {
  expect(formatChatText(chatTextsEn[key], 'en', values)).toBe(english);
  expect(formatChatText(chatTextsRu[key], 'ru', values)).toBe(russian);
});
