/*
 * Checks the composer's pure rules with tables of cases, mostly at the edges where a result
 * changes.
 */
import { expect, test } from 'vitest';
import { maxAttachmentSize } from '../../boundary.ts';
import { chooseFile, getMaxRowsDelta, getUploadTooltipKey } from './composerRules.ts';

// The cap is 12, so results stay within -11 and 11: 900 px would give 40 lines and is held at 11.
// For 100 px, -0.6 rounds up to -0, which `toBe` tells apart from 0; adding 0 evens that out.
test.each([
  [112, 0],
  [113, 1],
  [132, 1],
  [133, 2],
  [100, 0],
  [92, -1],
  [900, 11],
])('a list of %i px changes the lines by %i', (height, delta) => expect(getMaxRowsDelta(height, 12) + 0).toBe(delta));

test.each([
  [true, false, true, 'sendFile'],
  [true, true, true, 'sendOrDiscard'],
  [false, false, true, 'attachmentsDisabled'],
  [false, true, false, 'sendOrDiscard'],
] as const)('moderator %s, file %s, restricted %s: %s', (isModerator, hasFile, isRestricted, key) => {
  expect(getUploadTooltipKey(isModerator, hasFile, isRestricted)).toBe(key);
});

/**
 * `chooseFile` reads only these two fields, so no real file is needed.
 */
const file = (name: string, size: number) => ({ name, size }) as File;

test.each([
  ['the first of three', [file('a', 1), file('b', 1), file('c', 1)], 'a', ['too-many-files']],
  ['a file of just the allowed size', [file('a', maxAttachmentSize)], 'a', []],
  ['one byte more', [file('a', maxAttachmentSize + 1)], undefined, ['file-too-large']],
  ['an empty file', [file('a', 0)], undefined, ['someFileDndError']],
])('%s', (_, files, chosen, errors) => {
  const result = chooseFile(files);
  expect(result.file?.name).toBe(chosen);
  expect(result.errors).toEqual(errors.map((code) => `inputFileErrorCodes.${code}`));
});
