/*
 * Checks the state and the disabled flag of a device button together, for combinations of viewer
 * and device. Each row names only the facts that are true.
 */
import { expect, test } from 'vitest';
import { getDeviceToggleState, isDeviceToggleDisabled } from './deviceToggle.ts';

const [me, moderator, guest] = [{ isMe: true }, { isModerator: true }, {}];
const [allowed, active, broken] = [
  { hasPermission: true },
  { hasPermission: true, hasActiveTrack: true },
  { hasPermission: true, hasActiveTrack: true, hasDeviceProblem: true },
];
/**
 * The track is active but permission is missing, so these rows prove that a track alone never
 * gives `on`.
 */
const forbidden = { hasActiveTrack: true };

test.each([
  ['my own, forbidden', me, forbidden, 'off-lock', true],
  ['my own, on', me, active, 'on', false],
  ['my own, off', me, allowed, 'off', false],
  ['my own, out of reach', me, broken, 'off-attention', false],
  ['forbidden, for a moderator', moderator, forbidden, 'off-lock', false],
  ['on, for a moderator', moderator, active, 'on', false],
  ['off, for a moderator', moderator, allowed, 'off-unlock', false],
  ['of a moderator, off', { isMe: true, isModerator: true }, allowed, 'off', false],
  ['forbidden, for everybody else', guest, forbidden, 'off', true],
  ['on, for everybody else', guest, active, 'on', true],
  ['off, for everybody else', guest, allowed, 'off', true],
])('a device that is %s', (_, viewer, device, state, isDisabled) => {
  const nothing = {
    isMe: false,
    isModerator: false,
    hasPermission: false,
    hasActiveTrack: false,
    hasDeviceProblem: false,
  };
  // Later spreads win, so facts a row leaves out stay false. For `guest` with `allowed` only
  // `hasPermission` is true, which gives `off` and a disabled button.
  const facts = { ...nothing, ...viewer, ...device };
  expect(getDeviceToggleState(facts)).toBe(state);
  expect(isDeviceToggleDisabled({ ...facts, isBusy: false })).toBe(isDisabled);
  // Being busy disables the button whatever the row expects otherwise.
  expect(isDeviceToggleDisabled({ ...facts, isBusy: true })).toBe(true);
});
