/*
 * Checks that a table is read despite a comment, a title, empty lines and Windows line ends, and
 * that text without a size or with too few rows throws.
 */
import { expect, test } from 'vitest';
import { readColorTable } from './colorTable.ts';

/**
 * Red changes first; size 2 needs 2 ** 3 = 8 rows.
 */
const corners = ['0 0 0', '1 0 0', '0 1 0', '1 1 0', '0 0 1', '1 0 1', '0 1 1', '1 1 1'];

test('a colour look-up file is read with all that may stand in it', () => {
  const text = ['# Made by hand', 'TITLE "1 2 3"', 'LUT_3D_SIZE 2', 'DOMAIN_MIN 0 0 0', '', ...corners, ''].join(
    '\r\n',
  );
  const { size, colors } = readColorTable(text);
  expect([size, colors]).toEqual([2, Float32Array.from(corners.flatMap((row) => [...row.split(' ').map(Number), 1]))]);
});

test.each([
  ['a page', '<html></html>'],
  ['a file that was cut off', ['LUT_3D_SIZE 2', ...corners.slice(1)].join('\n')],
])('%s is no colour filter', (_, text) => expect(() => readColorTable(text)).toThrow());
