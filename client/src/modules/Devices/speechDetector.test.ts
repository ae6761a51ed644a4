/*
 * Feeds rows of levels to SpeechRecognize and compares both scores at the end.
 */
import { expect, test } from 'vitest';
import { SpeechRecognize } from './speechDetector.ts';

const silence = Array.from({ length: 101 }, () => 0);

// In the first row 7, 8 and 9 score; the second 7 repeats and 3 is below 6.
test.each([
  ['changing loud levels are speech', [7, 7, 8, 3, 9], { speech: 3, silence: 0 }],
  ['a long silence forgets the speech before it', [7, 8, ...silence], { speech: 0, silence: 101 }],
  ['silence stops counting, and any sound ends it', [...silence, 0, 0, 4], { speech: 0, silence: 0 }],
  ['a faint sound ends it too', [0, 0, 2], { speech: 0, silence: 0 }],
])('%s', (_, levels, expected) => {
  const device = { microphoneAudioLevel: 0 };
  const detector = new SpeechRecognize(device);
  for (const level of levels) {
    detector.processAudioLevelScores(level);
    // Set after the call, because the detector compares with the level before.
    device.microphoneAudioLevel = level;
  }
  expect({ speech: detector.speechScores, silence: detector.silenceScores }).toEqual(expected);
});
