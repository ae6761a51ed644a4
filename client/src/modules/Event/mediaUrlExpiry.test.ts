/*
 * Checks how the end of a signed address is read from its query, and the refresh delay and expiry
 * that follow from it. The current time is passed in wherever there is an end.
 */
import { expect, test } from 'vitest';
import { getMediaUrlRefreshDelay, getPresignedUrlExpiry, isMediaUrlExpired } from './mediaUrlExpiry.ts';

const signed = 'https://media.example/v?X-Amz-Date=20240101T000000Z&X-Amz-Expires=3600';
/**
 * Midnight plus 3600 seconds, the same moment as 1704070800 in the table.
 */
const end = Date.UTC(2024, 0, 1, 1);

test.each([
  ['date and lifetime', signed, end],
  ['their names in lower case', signed.toLowerCase().replace('t000000z', 'T000000Z'), end],
  ['no lifetime to speak of, whatever else is there', `${signed.replace('3600', '0')}&Expires=1704070800`, null],
  ['an end in seconds', 'https://media.example/v?Expires=1704070800', end],
  ['an end after a date that is none', 'https://media.example/v?X-Amz-Date=today&Expires=1704070800', end],
  ['nothing', 'https://media.example/v', null],
  ['no address', 'v?Expires=1704070800', null],
])('the end of an address with %s', (_, address, expected) => {
  expect(getPresignedUrlExpiry(address)).toBe(expected);
});

test('an address is renewed a minute before its end, and one without an end never', () => {
  // 90 seconds before the end, less the lead of 60, leaves 30. At exactly 60 the delay is 0, which
  // counts as too late.
  expect(getMediaUrlRefreshDelay(signed, end - 90_000)).toBe(30_000);
  expect(getMediaUrlRefreshDelay(signed, end - 60_000)).toBeNull();
  expect(isMediaUrlExpired(signed, end - 30_000, 60_000)).toBe(true);
  expect(isMediaUrlExpired(signed, end - 30_000)).toBe(false);
  expect(isMediaUrlExpired('https://media.example/v')).toBe(false);
});
