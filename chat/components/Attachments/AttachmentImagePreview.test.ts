/*
 * Checks `canPreview` case by case: each row changes one thing about a picture that would pass,
 * and expects the answer to turn to false.
 */
import { expect, test } from 'vitest';
import { canPreview } from './AttachmentImagePreview.tsx';

const limits = { showImagesPreview: true, previewImageMaxSize: 100 };
/**
 * The size equals the limit, and the type carries a parameter, so the first row passes only if the
 * limit is inclusive and the parameter is cut off.
 */
const picture = { name: 'a', url: 'https://files.example/a', size: 100, mimeType: 'image/png; charset=binary' };

test.each([
  ['a picture of just the allowed size', {}, limits, false, true],
  ['one byte more', { size: 101 }, limits, false, false],
  ['another kind of picture', { mimeType: 'image/tiff' }, limits, false, false],
  ['a drawing, which can keep the page busy', { mimeType: 'image/svg+xml' }, limits, false, false],
  ['a file that is still on its way', { url: null }, limits, false, false],
  ['switched off by the client', {}, { ...limits, showImagesPreview: false }, false, false],
  ['switched off in the channel', {}, limits, true, false],
])('%s', (_, fields, limits, disallowPreviews, isShown) => {
  expect(canPreview({ ...picture, ...fields }, limits, { disallowPreviews })).toBe(isShown);
});
