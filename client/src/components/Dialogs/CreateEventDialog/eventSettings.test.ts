/*
 * Checks the way a room's settings travel: from the stored room into form values, through a user's
 * changes, and back into what is sent. The helper save runs that whole round trip, so most rows
 * need only a stored room, some changes and the expected part of the result. Separate tests cover
 * findChanges, which narrows the settings to those worth sending, and the messages of
 * validateRedirectUrl.
 */
import { expect, test } from 'vitest';
import type { RoomInfo } from '#modules/Api/records.ts';
import { RoomType } from '#shared/rooms.ts';
import { RoomsListStore, type RoomToEdit } from '#modules/Space/RoomsListStore.ts';
import {
  type EventSettingsFormValues,
  getEventDefaultValues,
  toRoomSettings,
  validateRedirectUrl,
} from './eventSettings.ts';
import { findChanges } from './useRoomSave.ts';

const store = new RoomsListStore();

/** What is sent for a room whose settings somebody opens, changes and saves. */
function save(room: Partial<RoomInfo>, changes: Partial<EventSettingsFormValues> = {}) {
  // Without an id in room the event counts as new, which decides below whether an empty redirect
  // address is mentioned at all.
  const stored: RoomToEdit = { name: 'Maths', type: RoomType.Lesson, ...room };
  const values = getEventDefaultValues(stored, stored.name, (settings, isWebinar) =>
    store.normalizeJoinSettings(settings, isWebinar),
  );
  // The changes are laid over the starting values, as if they had been made in the open form.
  return toRoomSettings({ ...values, ...changes }, { type: stored.type, isNew: !stored.id });
}

const all = { heart: true, 'thumb-up': true, 'thumb-down': true, fire: true };
const none = { heart: false, 'thumb-up': false, 'thumb-down': false, fire: false };
const isScreenMediaPublishingAllowed = false;
const redirectUrl = 'https://thanks.example/';

// Only the named properties are compared. In the second row one flag is false and the other is
// missing, so the missing one counts as true, forbidScreenSharing becomes true, and both flags are
// sent as false.
test.each<[string, Partial<RoomInfo>, Partial<EventSettingsFormValues>, object]>([
  [
    'nobody waits where everybody may come in',
    { waitingRoomAudience: 'everybody' },
    {},
    { waitingRoomAudience: 'nobody' },
  ],
  [
    'half a ban on showing becomes a whole one',
    { isScreenMediaPublishingAllowed },
    {},
    { isScreenMediaPublishingAllowed, isCustomMediaPublishingAllowed: false },
  ],
  ['reactions stay off', { reactionSettings: none }, {}, { reactionSettings: none }],
  ['reactions come back all', { reactionSettings: none }, { isReactionsAllowed: true }, { reactionSettings: all }],
  ['a stored address goes', { id: 'R', redirectUrl }, { isRedirectOn: false }, { redirectUrl: null }],
  ['an emptied address goes', { id: 'R', redirectUrl }, { redirectUrl: '' }, { redirectUrl: null }],
  ['an entered address is stored', {}, { redirectUrl, isRedirectOn: true }, { redirectUrl }],
])('%s', (_, room, changes, expected) => expect(save(room, changes)).toMatchObject(expected));

test('nothing is said about an address that nobody entered, nor about the devices of a webinar', () => {
  // A new room with no address: the condition yields null, and spreading null adds no key, which
  // differs from sending redirectUrl as null.
  expect(save({})).not.toHaveProperty('redirectUrl');
  const webinar = Object.keys(save({ type: RoomType.Webinar }));
  expect(webinar.filter((name) => /Publishing|Drawing/.test(name))).toEqual([]);
});

test('single settings are sent when changed, records always, and the join form when a field of it was missing', () => {
  const fields = store.getDefaultJoinFields(false);
  const room = { id: 'R', name: 'Maths', type: RoomType.Lesson, joinSettings: { fields }, reactionSettings: all };
  // The nested records are copies, so an equal join form can be left out only by comparing
  // contents, not references.
  const settings = {
    name: 'Maths II',
    isChatAllowed: true,
    joinSettings: structuredClone({ fields }),
    reactionSettings: { ...all },
  };
  // The chat flag and the join form are equal and drop out, while reactionSettings is sent
  // although it is equal too.
  expect(findChanges({ ...room, isChatAllowed: true }, settings)).toEqual({ name: 'Maths II', reactionSettings: all });
  // Here the name already matches, the chat flag is missing from the room, and the join form has
  // just its first two fields, so the last two differ and are sent.
  const older = { ...room, name: 'Maths II', joinSettings: { fields: fields.slice(0, 2) } };
  const reactionSettings = all;
  expect(findChanges(older, settings)).toEqual({ isChatAllowed: true, joinSettings: { fields }, reactionSettings });
});

// The limit is inclusive: 1024 characters pass and 1025 do not. The expected messages are the
// English texts, so the rows depend on the language in which the tests run.
test.each([
  [redirectUrl, true],
  ['', 'Required'],
  ['thanks.example', 'The URL is not valid'],
  ['https://thanks', 'The URL is not valid'],
  ['javascript:alert(1)//a.b', 'The URL is not valid'],
  [redirectUrl.padEnd(1024, 'x'), true],
  [redirectUrl.padEnd(1025, 'x'), 'The URL is too long, max length is 1024 your is 1025 characters'],
])('a redirect to %.30s', (address, expected) => expect(validateRedirectUrl(address)).toBe(expected));
