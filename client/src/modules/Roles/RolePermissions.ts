/*
 * Turns a room role and a room type into one row of flags and answers questions from that row. The
 * constructor picks the webinar or the conference table, takes the role's row and keeps it, so a
 * change of role or room type needs a new instance. Most getters pass a flag on as it stands,
 * while renaming and changing a session role also look at the peer concerned. The rows are built
 * by spreading one another: `everything` and `nothing` feed the webinar table, which in turn feeds
 * the conference table, so their order of declaration matters.
 */
import { RoomType } from '#shared/rooms.ts';
import { isRoomModeratorRole, isSpeakerRole, RoomRole } from '#shared/roles.ts';

/**
 * What a participant's client offers, by room role and type of room. The service enforces its own rules; these decide
 * what is shown and tried.
 */
export class RolePermissions {
  readonly permissions: Permissions;

  constructor(
    readonly role: RoomRole,
    roomType: RoomType | undefined,
  ) {
    // A type that is still undefined counts as a conference, like whatever else is not a webinar.
    const table = roomType === RoomType.Webinar ? ROLE_PERMISSIONS_WEBINAR : ROLE_PERMISSIONS_CONFERENCE;
    // A role that the table does not know gets the guest's row, so `permissions` is always set. In
    // a conference that row still allows screen sharing and raising a hand; in a webinar it allows
    // nothing.
    this.permissions = Object.hasOwn(table, role) ? table[role] : table[RoomRole.Guest];
  }

  get isSpeaker() {
    return isSpeakerRole(this.role);
  }

  get canModerateRoom() {
    return isRoomModeratorRole(this.role);
  }

  /**
   * The peer's role picks the flag and the own row answers it. A webinar moderator facing a
   * co-moderator reads `canRenameModerators` and gets true; facing an owner he reads
   * `canRenameOwners` and gets false. A role without an entry may not be renamed.
   */
  canRenamePeerWithRole(peerRole: RoomRole): boolean {
    const permission = renamePermissions[peerRole];
    return permission ? this.permissions[permission] : false;
  }

  /** A co-moderator may only take a speaker's role back: `isSpeakerRole` says whether the peer holds it now. */
  canChangeSessionRole(isSpeakerRole?: boolean): boolean {
    // Inside this method `isSpeakerRole` is the parameter, not the imported function. Left out, it
    // counts as false, so a co-moderator is refused while the peer's role is unknown.
    const allowed = this.permissions.canChangeSessionRole;
    return allowed === 'when-speaker-role' ? Boolean(isSpeakerRole) : allowed;
  }

  get canUseScreenShare() {
    return this.permissions.canUseScreenShare;
  }
  get canUseRoomRecording() {
    return this.permissions.canUseRoomRecording;
  }
  get canUseRecordBroadcasting() {
    return this.permissions.canUseRecordBroadcasting;
  }
  /**
   * May return the string 'when-no-admins', which is truthy: callers have to compare it and look
   * for admins themselves before they offer the button.
   */
  get canFinishCallForAll() {
    return this.permissions.canFinishCallForAll;
  }
  get canDeleteMessageInChat() {
    return this.permissions.canDeleteMessageInChat;
  }
  get canBanUsersInChat() {
    return this.permissions.canBanUsersInChat;
  }
  get canPutUsersOutOfScreen() {
    return this.permissions.canPutUsersOutOfScreen;
  }
  get canUseAnnouncements() {
    return this.permissions.canUseAnnouncements;
  }
  get canUsePolls() {
    return this.permissions.canUsePolls;
  }
  get canDisableParticipantsMic() {
    return this.permissions.canDisableParticipantsMic;
  }
  get canUseSpacesList() {
    return this.permissions.canUseSpacesList;
  }
  get canUseSpaceRoomsList() {
    return this.permissions.canUseSpaceRoomsList;
  }
  get canResetReactionsCounters() {
    return this.permissions.canResetReactionsCounters;
  }
  get canRaiseHand() {
    return this.permissions.canRaiseHand;
  }
  get canUseRoomActivity() {
    return this.permissions.canUseRoomActivity;
  }
  get canBanUsersInRoom() {
    return this.permissions.canBanUsersInRoom;
  }
  get canUseWaitingRoomManagement() {
    return this.permissions.canUseWaitingRoomManagement;
  }
  get canSyncGridViewSettings() {
    return this.permissions.canSyncGridViewSettings;
  }
}

/**
 * Flags that are plainly yes or no. The two with a third, conditional value stand in `Permissions`
 * instead, which lets `canRenamePeerWithRole` return a flag from here as a boolean.
 */
type BooleanPermission =
  | 'canUseScreenShare'
  | 'canUseRoomRecording'
  | 'canUseRecordBroadcasting'
  | 'canDeleteMessageInChat'
  | 'canBanUsersInChat'
  | 'canPutUsersOutOfScreen'
  | 'canUseAnnouncements'
  | 'canUsePolls'
  | 'canDisableParticipantsMic'
  | 'canUseSpacesList'
  | 'canUseSpaceRoomsList'
  | 'canResetReactionsCounters'
  | 'canRaiseHand'
  | 'canUseRoomActivity'
  | 'canBanUsersInRoom'
  | 'canRenameOwners'
  | 'canRenameModerators'
  | 'canRenameSpeakers'
  | 'canRenameUsers'
  | 'canRenameGuests'
  | 'canUseWaitingRoomManagement'
  | 'canSyncGridViewSettings';

export interface Permissions extends Readonly<Record<BooleanPermission, boolean>> {
  /** "when-no-admins": offered only while no owner or moderator is in the call. */
  readonly canFinishCallForAll: boolean | 'when-no-admins';
  /**
   * "when-speaker-role" is resolved by the method of the same name in `RolePermissions`, which
   * needs to know the peer's present role.
   */
  readonly canChangeSessionRole: boolean | 'when-speaker-role';
}

/**
 * Moderators and co-moderators share one flag, so a row cannot allow renaming the one and not the
 * other.
 */
const renamePermissions: Partial<Record<string, BooleanPermission>> = {
  [RoomRole.Owner]: 'canRenameOwners',
  [RoomRole.Moderator]: 'canRenameModerators',
  [RoomRole.CoModerator]: 'canRenameModerators',
  [RoomRole.Speaker]: 'canRenameSpeakers',
  [RoomRole.User]: 'canRenameUsers',
  [RoomRole.Guest]: 'canRenameGuests',
};

/**
 * Also the list of keys from which `nothing` is made: a permission added here is granted to
 * webinar owners and refused in `nothing` without further edits.
 */
const everything: Permissions = {
  canUseScreenShare: true,
  canUseRoomRecording: true,
  canUseRecordBroadcasting: true,
  canFinishCallForAll: true,
  canDeleteMessageInChat: true,
  canBanUsersInChat: true,
  canPutUsersOutOfScreen: true,
  canUseAnnouncements: true,
  canUsePolls: true,
  canDisableParticipantsMic: true,
  canUseSpacesList: true,
  canUseSpaceRoomsList: true,
  canResetReactionsCounters: true,
  canRaiseHand: true,
  canUseRoomActivity: true,
  canBanUsersInRoom: true,
  canRenameOwners: true,
  canRenameModerators: true,
  canRenameSpeakers: true,
  canRenameUsers: true,
  canRenameGuests: true,
  canChangeSessionRole: true,
  canUseWaitingRoomManagement: true,
  canSyncGridViewSettings: true,
};

/**
 * `Object.fromEntries` loses the names of the keys, hence the cast. The two conditional
 * permissions become false here as well.
 */
const nothing = Object.fromEntries(
  Object.keys(everything).map((permission) => [permission, false]),
) as unknown as Permissions;

/**
 * Base of both the moderator's and the co-moderator's row; what is taken away here is taken from
 * both, and from their conference rows too.
 */
const webinarModerator: Permissions = { ...everything, canRenameOwners: false };

export const ROLE_PERMISSIONS_WEBINAR: Readonly<Record<RoomRole, Permissions>> = {
  [RoomRole.Owner]: everything,
  [RoomRole.Moderator]: webinarModerator,
  [RoomRole.CoModerator]: {
    ...webinarModerator,
    canRenameModerators: false,
    canFinishCallForAll: 'when-no-admins',
    canChangeSessionRole: 'when-speaker-role',
  },
  [RoomRole.Speaker]: {
    ...nothing,
    canUseScreenShare: true,
    canPutUsersOutOfScreen: true,
    canUseAnnouncements: true,
    canUsePolls: true,
    canResetReactionsCounters: true,
    canRaiseHand: true,
    canUseRoomActivity: true,
  },
  [RoomRole.User]: nothing,
  [RoomRole.Guest]: nothing,
};

/**
 * Shared by users and guests, and through the fallback in the constructor by unknown roles.
 */
const conferenceUser: Permissions = { ...nothing, canUseScreenShare: true, canRaiseHand: true };

/**
 * Each override comes after the spread, or the webinar value would win. A conference co-moderator,
 * for instance, inherits false for renaming owners and moderators, loses speakers here, and is
 * left with users and guests.
 */
export const ROLE_PERMISSIONS_CONFERENCE: Readonly<Record<RoomRole, Permissions>> = {
  [RoomRole.Owner]: { ...ROLE_PERMISSIONS_WEBINAR[RoomRole.Owner], canPutUsersOutOfScreen: false },
  [RoomRole.Moderator]: {
    ...ROLE_PERMISSIONS_WEBINAR[RoomRole.Moderator],
    canPutUsersOutOfScreen: false,
    canRenameSpeakers: false,
  },
  [RoomRole.CoModerator]: {
    ...ROLE_PERMISSIONS_WEBINAR[RoomRole.CoModerator],
    canPutUsersOutOfScreen: false,
    canRenameSpeakers: false,
  },
  [RoomRole.Speaker]: ROLE_PERMISSIONS_WEBINAR[RoomRole.Speaker],
  [RoomRole.User]: conferenceUser,
  [RoomRole.Guest]: conferenceUser,
};
