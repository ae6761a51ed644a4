import { isRoomAdminRole, isRoomModeratorRole, RoomRole, SpaceRole } from '#shared/roles.ts';
import type { Participant } from './calls.ts';
import type { Hosted, Room, Space, User } from './hosted.ts';
import { Refusal, sessionOf, userSessionOf, type ServiceRequest } from '../http/module.ts';

/** Who may do what. Every question raises the refusal that the client gets. */
export class Access {
  constructor(private readonly hosted: Hosted) {}

  space({ params }: ServiceRequest): Space {
    const space = this.hosted.spaces.get(params.spaceId!);
    if (!space) throw new Refusal(404, { code: 'space_not_found' });
    return space;
  }

  /** The room that the address names, in the space that it names. */
  room({ params }: ServiceRequest): Room {
    const room = this.hosted.rooms.get(params.roomId!);
    if (!room || room.spaceId !== params.spaceId) throw new Refusal(404, { code: 'room_not_found' });
    return room;
  }

  /** The signed-in person. */
  user(request: ServiceRequest): User {
    const user = this.hosted.users.get(userSessionOf(request).subject);
    if (!user) throw new Refusal(404, { code: 'user_not_found' });
    return user;
  }

  spaceRole(spaceId: string, userId: string | null): SpaceRole {
    const role = userId && this.hosted.spaces.get(spaceId)?.members.get(userId);
    return (role || SpaceRole.Guest) as SpaceRole;
  }

  /** The role that somebody has by the space, without what was given for a call. */
  ownRoomRole({ spaceId }: { spaceId: string }, userId: string | null): RoomRole {
    return roomRoles[this.spaceRole(spaceId, userId)];
  }

  roomRole(room: Room, request: ServiceRequest): RoomRole {
    return this.hosted.calls.givenRole(room, personOf(request)) ?? this.ownRoomRole(room, userIdOf(request));
  }

  /** The role of somebody in the call. */
  participantRole(room: Room, { person, userId }: Participant): RoomRole {
    return this.hosted.calls.givenRole(room, person) ?? this.ownRoomRole(room, userId);
  }

  /** For members of the space. */
  memberOf(request: ServiceRequest): Space {
    return this.spaceFor(request, (role) => role !== SpaceRole.Guest);
  }

  spaceAdmin(request: ServiceRequest): Space {
    return this.spaceFor(request, (role) => role === SpaceRole.Owner || role === SpaceRole.Moderator);
  }

  spaceOwner(request: ServiceRequest): Space {
    return this.spaceFor(request, (role) => role === SpaceRole.Owner);
  }

  /** For those who lead the room's call, with a role given for it or their own. */
  roomModerator(request: ServiceRequest): Room {
    return this.roomFor(request, isRoomModeratorRole);
  }

  roomAdmin(request: ServiceRequest): Room {
    return this.roomFor(request, isRoomAdminRole);
  }

  /** Whoever may be in the room. An access link opens a room that is not public, and so does a record of its call. */
  visitor(room: Room, request: ServiceRequest) {
    const { audience, subject } = sessionOf(request);
    if (audience === 'recorder' && this.hosted.records.get(subject)?.roomId === room.id) return;
    const link = this.hosted.calls.links.get(String(request.headers['x-access-link']));
    const isInvited = link?.roomId === (room.parentRoomId ?? room.id);
    const ownRole = this.ownRoomRole(room, userIdOf(request));
    if (!room.isPublic && ownRole === RoomRole.Guest && !isInvited) throw new Refusal(403, { code: 'forbidden' });
    if (isInvited) this.refuseDowngrade(ownRole, link!.role);
  }

  /** An administrator would lose rights by a link for a lower role. */
  refuseDowngrade(ownRole: RoomRole, role: RoomRole) {
    if (!isRoomAdminRole(ownRole) || isRoomAdminRole(role)) return;
    throw new Refusal(403, { code: 'forbidden', subCode: 'not_allowed_to_downgrade_role' });
  }

  private spaceFor(request: ServiceRequest, isAllowed: (role: SpaceRole) => boolean) {
    sessionOf(request);
    const space = this.space(request);
    if (!isAllowed(this.spaceRole(space.id, userIdOf(request)))) throw new Refusal(403, { code: 'forbidden' });
    return space;
  }

  private roomFor(request: ServiceRequest, isAllowed: (role: RoomRole) => boolean) {
    sessionOf(request);
    const room = this.room(request);
    if (!isAllowed(this.roomRole(room, request))) throw new Refusal(403, { code: 'forbidden' });
    return room;
  }
}

const roomRoles: Record<SpaceRole, RoomRole> = {
  [SpaceRole.Owner]: RoomRole.Owner,
  [SpaceRole.Moderator]: RoomRole.Moderator,
  [SpaceRole.User]: RoomRole.User,
  [SpaceRole.Guest]: RoomRole.Guest,
};

/** None for guests and strangers. */
export const userIdOf = ({ session }: ServiceRequest) => (session?.audience === 'user' ? session.subject : null);

/**
 * Somebody at one tab of a browser. All tabs of a browser share its session, and each may be another participant of a
 * call.
 */
export function personOf(request: ServiceRequest): string {
  return `${sessionOf(request).subject}/${request.headers['x-tab-id'] ?? ''}`;
}

/** Whose session it is, at whichever tab. */
export const subjectOf = (person: string) => person.split('/')[0]!;
