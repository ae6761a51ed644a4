/*
 * Pins down which room role may do what, in webinars and in conferences. The first test compares
 * both permission tables with strings of letters, one letter per role. The later ones go through
 * RolePermissions, which takes a role and a room type, and through the role helpers, covering
 * conditional rights, renaming and missing roles.
 */
import { expect, test } from 'vitest';
import { RoomType } from '#shared/rooms.ts';
import { ROLE_PERMISSIONS_CONFERENCE, ROLE_PERMISSIONS_WEBINAR, RolePermissions } from './RolePermissions.ts';
import { isAdminParticipant, isRegularRoomRole, isRoomModeratorRole, RoomRole, SpaceRole } from '#shared/roles.ts';

/**
 * The order carries meaning: the position in this list is the position in each string below. In
 * 'yycnnn' the third letter belongs to the co-moderator, so moving a role here shifts every
 * expectation.
 */
const roles = [
  RoomRole.Owner,
  RoomRole.Moderator,
  RoomRole.CoModerator,
  RoomRole.Speaker,
  RoomRole.User,
  RoomRole.Guest,
];

// One letter per role in the order above: y(es), n(o), c(onditional).
test.each([
  // permission, webinar, conference
  ['canUseScreenShare', 'yyyynn', 'yyyyyy'],
  ['canUseRoomRecording', 'yyynnn', 'yyynnn'],
  ['canUseRecordBroadcasting', 'yyynnn', 'yyynnn'],
  ['canFinishCallForAll', 'yycnnn', 'yycnnn'],
  ['canDeleteMessageInChat', 'yyynnn', 'yyynnn'],
  ['canBanUsersInChat', 'yyynnn', 'yyynnn'],
  ['canPutUsersOutOfScreen', 'yyyynn', 'nnnynn'],
  ['canUseAnnouncements', 'yyyynn', 'yyyynn'],
  ['canUsePolls', 'yyyynn', 'yyyynn'],
  ['canDisableParticipantsMic', 'yyynnn', 'yyynnn'],
  ['canUseSpacesList', 'yyynnn', 'yyynnn'],
  ['canUseSpaceRoomsList', 'yyynnn', 'yyynnn'],
  ['canResetReactionsCounters', 'yyyynn', 'yyyynn'],
  ['canRaiseHand', 'yyyynn', 'yyyyyy'],
  ['canUseRoomActivity', 'yyyynn', 'yyyynn'],
  ['canBanUsersInRoom', 'yyynnn', 'yyynnn'],
  ['canRenameOwners', 'ynnnnn', 'ynnnnn'],
  ['canRenameModerators', 'yynnnn', 'yynnnn'],
  ['canRenameSpeakers', 'yyynnn', 'ynnnnn'],
  ['canRenameUsers', 'yyynnn', 'yyynnn'],
  ['canRenameGuests', 'yyynnn', 'yyynnn'],
  ['canChangeSessionRole', 'yycnnn', 'yycnnn'],
  ['canUseWaitingRoomManagement', 'yyynnn', 'yyynnn'],
  ['canSyncGridViewSettings', 'yyynnn', 'yyynnn'],
] as const)('%s', (permission, webinar, conference) => {
  // Each value is turned into text and looked up: true gives y, false gives n, and whatever else
  // is found gives c. The co-moderator's 'when-no-admins' for canFinishCallForAll therefore reads
  // c.
  const letters = (table: typeof ROLE_PERMISSIONS_WEBINAR) =>
    roles.map((role) => ({ true: 'y', false: 'n' })[String(table[role][permission])] ?? 'c').join('');

  expect(letters(ROLE_PERMISSIONS_WEBINAR)).toBe(webinar);
  expect(letters(ROLE_PERMISSIONS_CONFERENCE)).toBe(conference);
});

// Both conditional rights from the table are resolved here. The flag passed to
// canChangeSessionRole turns the co-moderator's answer from false to true, while an owner needs no
// flag.
test('a co-moderator takes a speaker role back but grants none, and finishes for all only without admins', () => {
  const coModerator = new RolePermissions(RoomRole.CoModerator, RoomType.Lesson);
  expect([coModerator.canChangeSessionRole(), coModerator.canChangeSessionRole(true)]).toEqual([false, true]);
  expect(coModerator.canFinishCallForAll).toBe('when-no-admins');
  expect(new RolePermissions(RoomRole.Owner, RoomType.Lesson).canChangeSessionRole()).toBe(true);
});

// The first two rows differ only in room type: a moderator may rename a speaker in a webinar but
// not in a lesson, as the canRenameSpeakers strings 'yyynnn' and 'ynnnnn' say. An owner keeps the
// right without a room type, and a role that is not known is refused even to an owner.
test.each([
  [RoomRole.Moderator, RoomType.Lesson, RoomRole.Speaker, false],
  [RoomRole.Moderator, RoomType.Webinar, RoomRole.Speaker, true],
  [RoomRole.Moderator, RoomType.Webinar, RoomRole.Owner, false],
  [RoomRole.CoModerator, RoomType.Webinar, RoomRole.CoModerator, false],
  [RoomRole.Owner, undefined, RoomRole.Owner, true],
  [RoomRole.Owner, RoomType.Lesson, 'role_unheard_of' as RoomRole, false],
])('%s in %s may rename %s: %s', (role, type, peerRole, expected) => {
  expect(new RolePermissions(role, type).canRenamePeerWithRole(peerRole)).toBe(expected);
});

// The second participant has an ordinary room role, so the space role alone must make them an
// admin. With neither role given the answer is false.
test('a missing role is a guest, and either admin role makes an admin', () => {
  expect([isRegularRoomRole(), isRoomModeratorRole()]).toEqual([true, false]);
  expect(isAdminParticipant({ roomRole: RoomRole.User, spaceRole: SpaceRole.Owner })).toBe(true);
  expect(isAdminParticipant({})).toBe(false);
});
