/*
 * Checks the announced features by number: the desktop adds two and everyone but a webinar guest
 * gets six, hence 8, 2, 6 and 0.
 */
import { expect, test } from 'vitest';
import { getPeerFeatures } from './PeerFeatures.ts';

test.each([
  ['desktop', 'role_room_guest', false, 8],
  ['desktop', 'role_room_guest', true, 2],
  ['web', 'role_room_speaker', true, 6],
  ['web', 'role_room_guest', true, 0],
  ['mobile', undefined, true, 6],
] as const)('%s, %s, webinar: %s, announces %d features', (platform, role, isWebinar, expected) => {
  const features = getPeerFeatures(platform, role, isWebinar);
  expect(features).toHaveLength(expected);
  // The desktop's pair has to come first.
  expect(features.slice(0, 2).join() === 'remoteControlled,remoteDrawed').toBe(platform === 'desktop');
});
