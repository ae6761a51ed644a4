/*
 * Checks which paths, sign-in targets and newcomer flags count as coming for somebody else's call.
 */
import { expect, test, vi } from 'vitest';
import { cameForOthersCall } from './useUserJourneySessionDelay.ts';

// The tested function resolves the "to" parameter against location.origin, so a location must
// exist before it is called.
vi.stubGlobal('location', new URL('https://app.example/'));

// Columns: title, path, query, whether the person is a newcomer, expected answer.
test.each([
  ['an invitation', '/invite/s/i/r', '', true, true],
  ['an invitation after calls of their own', '/invite/s/i', '', false, false],
  ['a sign-in before an invitation', '/auth/signin', '?to=%2Finvite%2Fs%2Fi%3Fx%3D1', true, true],
  ['a sign-in before a room', '/auth/signup/step2', '?to=/room/demo?x=1', false, true],
  ['a sign-in before the records of a room', '/auth/signin', '?to=/room/demo/records', true, false],
  ['the room itself', '/room/demo', '?to=/room/demo', true, false],
])('%s', (_, path, search, isNewcomer, expected) => expect(cameForOthersCall(path, search, isNewcomer)).toBe(expected));
