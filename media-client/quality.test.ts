/*
 * Pins down how measurements become grades, opinion scores and a choice of speaker. Links and
 * devices are graded out of 100, and the middle of several grades stands for the own network. The
 * tests share nothing, but within the speaker test each step builds on the one before.
 */
import { expect, test } from 'vitest';
import { DominantSpeaker } from './levels.ts';
import { audioScore, gradeDevice, gradeLink, scoresCalculator, typicalOf, videoScore } from './quality.ts';

// Penalties are taken from 100: a loss of 0.08 costs 32 and leaves 68, which is fair. A loss of
// 0.02 costs 8, too little to be named.
test.each([
  ['a perfect way', {}, 'good', []],
  ['a loss that nobody hears', { loss: 0.02 }, 'good', []],
  ['some loss', { loss: 0.08 }, 'fair', ['packet-loss']],
  ['much loss', { loss: 0.12 }, 'poor', ['packet-loss']],
  ['a far relay', { roundTripMs: 600, isRelayed: true }, 'poor', ['high-round-trip-time', 'relay-path']],
  ['a relay that costs nothing', { isRelayed: true }, 'good', []],
  ['everything at once', { loss: 0.15, jitterMs: 90 }, 'bad', ['packet-loss', 'jitter']],
] as const)('%s is graded', (_, link, level, reasons) => {
  expect(gradeLink(link)).toMatchObject({ level, reasons });
});

test('a total loss is critical, an overloaded processor is poor', () => {
  // The penalty for loss is capped at 90, so even a total loss leaves 10.
  expect(gradeLink({ loss: 1 }).score).toBeLessThan(20);
  expect(gradeDevice({ isProcessorLimited: true, droppedFrames: 0 })).toMatchObject({ level: 'poor' });
});

test('one bad connection among good ones is the other person’s', () => {
  const [good, bad] = [gradeLink({}), gradeLink({ loss: 1 })];
  // Of three entries sorted best first, the one at index 1 counts.
  expect(typicalOf([bad, good, good]).level).toBe('good');
  expect(typicalOf([bad, bad, good]).level).toBe('bad');
  expect(typicalOf([]).level).toBe('unknown');
});

test('scores fall with the connection and stay between 1 and 5', () => {
  const scores = [{}, { loss: 0.05 }, { loss: 0.2, roundTripMs: 800 }, { loss: 1 }].map(audioScore);
  expect(scores.toSorted((left, right) => right - left)).toEqual(scores);
  expect(scores.at(0)).toBeGreaterThan(4.2);
  expect(scores.at(-1)).toBe(1);
  // Five frames of the 15 that count as fluent keep a third of what lies above 1: 2.13 against
  // 4.4.
  expect(videoScore({}, 5)).toBeLessThan(videoScore({}, 24));
  expect(scoresCalculator.calculateAVCompositeMOS(4, 1)).toBe(2);
});

test('the speaker changes when somebody leads for a while, not at a cough', () => {
  const speaker = new DominantSpeaker();
  const hear = (anna: number, boris: number, times: number) =>
    Array.from({ length: times }, () =>
      speaker.take(
        new Map([
          ['anna', anna],
          ['boris', boris],
        ]),
      ),
    ).filter(Boolean);
  expect(hear(0, 0, 5)).toEqual([]);
  // Samples that change nothing are filtered out, so five equal ones leave a single name.
  expect(hear(0.3, 0, 5)).toEqual(['anna']);
  expect(hear(0.3, 0.5, 1)).toEqual([]);
  expect(hear(0, 0, 10), 'silence keeps the last speaker').toEqual([]);
  expect(hear(0, 0.4, 5)).toEqual(['boris']);
});
