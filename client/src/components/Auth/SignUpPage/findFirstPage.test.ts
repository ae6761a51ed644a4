// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { featureFlags } from '#modules/Telemetry/featureFlags.ts';
import { findFirstPage } from './findFirstPage.ts';

// Hoisted above the imports, so modules that fetch while loading already meet this version. Its
// promise never settles, so no test touches the network.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
afterEach(() => vi.restoreAllMocks());

/**
 * Two characters twelve times give the 24 hex digits that an invite path needs for each id.
 */
const [spaceId, inviteId] = ['5f'.repeat(12), 'a0'.repeat(12)];
const invite = `/invite/${spaceId}/${inviteId}`;

// Each row holds a name, the query, what differs from a person without an invite, and the expected
// page.
test.each([
  ['no target', '?trf=gift&utm=1', { spaceId }, `/space/${spaceId}?utm=1`],
  ['a target here', '?to=/room/demo%3Fx%3D1&trf=gift&utm=1', { spaceId }, '/room/demo?x=1&utm=1'],
  ['a target, but no space', '?to=/room/demo', {}, '/room/demo'],
  ['a target on the public site', '?to=https://vortaxel.example/hi&utm=1', {}, 'https://vortaxel.example/hi?utm=1'],
  ['a target elsewhere', '?to=https://elsewhere.example', { spaceId }, `/space/${spaceId}`],
  ['a sign-in page as the target', '?to=/auth/signin', {}, '/'],
  ['an invite that was taken up', `?to=${invite}/demo`, { spaceId, isInviteActivated: true }, `/space/${spaceId}`],
  ['an invite that failed', `?to=${invite}`, { spaceId }, invite],
])('%s', async (_, query, person, page) => {
  vi.spyOn(featureFlags.growthbook, 'refreshFeatures').mockResolvedValue();
  // With the flag off, a person without a usable target goes to their space.
  vi.spyOn(featureFlags, 'getFlagValue').mockReturnValue(false);
  // Comes before the call, because findFirstPage reads its target from the current address.
  history.replaceState(null, '', `/auth/signup${query}`);
  expect(await findFirstPage({ isInviteActivated: false, ...person })).toBe(page);
});

test('the flags choose the way to the first call; without them an invited person gets their room', async () => {
  const refresh = vi.spyOn(featureFlags.growthbook, 'refreshFeatures').mockResolvedValue();
  vi.spyOn(featureFlags, 'getFlagValue').mockReturnValue(true);
  history.replaceState(null, '', `/auth/signup?to=${invite}/demo`);
  expect(await findFirstPage({ spaceId, isInviteActivated: true })).toBe('/');
  // A failed refresh leads to the fallback, which takes the room 'demo' from the end of the invite
  // path.
  refresh.mockRejectedValue(new Error('no flags'));
  expect(await findFirstPage({ spaceId, isInviteActivated: true })).toBe('/room/demo');
});
