import { randomBytes, randomUUID, scryptSync, timingSafeEqual } from 'node:crypto';
import type { CloudRecord, RoomSettings } from '#modules/Api/records.ts';
import type { RoomType } from '#shared/rooms.ts';
import { Calls } from './calls.ts';
import { Chats } from './chat.ts';
import { createMediaSignaling } from '../media/signaling.ts';
import { Realtime } from './realtime.ts';
import { Tokens } from './tokens.ts';

/** What the modules of the local service share: the people, spaces and rooms it holds, its tokens and its channels. */
export class Hosted {
  readonly tokens = new Tokens();
  readonly realtime = new Realtime();
  readonly media = createMediaSignaling();
  readonly calls = new Calls(this.media);
  readonly chats = new Chats(this.realtime);

  readonly users = new Map<string, User>();
  readonly spaces = new Map<string, Space>();
  readonly rooms = new Map<string, Room>();
  readonly records = new Map<string, CloudRecord>();
  /** Uploaded files. */
  readonly files = new Map<string, { bytes: Uint8Array; type: string }>();

  /** The program that films calls. Without one every record is the same clip. */
  browser?: string;

  /** Gets what the service would mail: a link for whoever reads the letters of that address. */
  onLetter: (to: string, link: string) => void = () => {};

  addUser({ password, ...fields }: Partial<User> & { email: string; username: string; password: string }): User {
    const id = fields.id ?? randomUUID();
    const user = { createdAt: new Date().toISOString(), ...fields, id, passwordHash: hash(password, id) };
    this.users.set(id, user);
    return user;
  }

  userByEmail(email: string): User | undefined {
    const wanted = email.trim().toLowerCase();
    return [...this.users.values()].find((user) => user.email.toLowerCase() === wanted);
  }

  isPasswordOf(user: User, password: string): boolean {
    return timingSafeEqual(user.passwordHash, hash(password, user.id));
  }

  setPassword(user: User, password: string) {
    user.passwordHash = hash(password, user.id);
  }

  addSpace(fields: Partial<Space> & { name: string; ownerId: string }): Space {
    const members = new Map([[fields.ownerId, 'role_space_owner']]);
    const space: Space = { ...newSpace(), id: newObjectId(), members, ...fields };
    this.spaces.set(space.id, space);
    return space;
  }

  addRoom(fields: Partial<Room> & { spaceId: string; name: string; type: RoomType }): Room {
    const id = fields.id ?? randomUUID();
    const room: Room = { ...newRoom, id, alias: id.slice(0, 8), appId: fields.spaceId, channelId: id, ...fields };
    this.rooms.set(id, room);
    return room;
  }

  roomByAlias(alias: string): Room | undefined {
    return [...this.rooms.values()].find((room) => room.alias === alias);
  }

  /** Ends the call of a room for everybody, those in its breakout rooms included. */
  finishCall(roomId: string, code: 'finishCallForEveryone' | 'kickOutTimeSec') {
    for (const { id, parentRoomId } of this.rooms.values()) {
      if (id !== roomId && parentRoomId !== roomId) continue;
      this.postToRoom(id, 'finishRoomCallForEveryone', { code });
      this.calls.sendOut(id);
      this.calls.end(id);
    }
  }

  /** Tells everybody in the room's call. `event` is one of the room event names that the client knows. */
  postToRoom(roomId: string, event: string, payload: unknown = {}) {
    this.realtime.publish(roomChannel(roomId), { event, payload });
  }

  /** For what nobody could learn later from the state of the call. */
  postReliablyToRoom(roomId: string, event: string, payload: unknown) {
    this.realtime.publishReliably(roomChannel(roomId), { event, payload });
  }

  postToParticipant(participantId: string, event: string, payload: unknown = {}) {
    this.realtime.publishReliably(participantChannel(participantId), { event, payload });
  }
}

/** Spaces and invites are known by 24 hexadecimal digits: addresses of invites are told by them. */
export const newObjectId = () => randomBytes(12).toString('hex');

/** Participants of a call get it as a server-side subscription through their connection token. */
export const roomChannel = (roomId: string) => `room:${roomId}`;
export const participantChannel = (participantId: string) => `participant:${participantId}`;

export interface User {
  id: string;
  email: string;
  username: string;
  passwordHash: Buffer;
  phone?: string;
  image?: string | null;
  createdAt: string;
  /** The plan that the person has bought. */
  planId?: string;
  planBoughtAt?: number;
  /** It was bought as a subscription. */
  isPlanRecurrent?: boolean;
}

export interface Space {
  id: string;
  name: string;
  ownerId: string;
  /** Space role by user id. */
  members: Map<string, string>;
  /** Moderators who may also change the roles of members. */
  userManagers: Set<string>;
  description: string | null;
  logo: string | null;
  isPublic: boolean;
}

/** The room record without `roleInRoom`, which depends on who asks. */
export interface Room extends RoomSettings {
  id: string;
  alias: string;
  appId: string;
  channelId: string;
  spaceId: string;
  parentRoomId: string | null;
  joinSettings: { fields: unknown[] };
  isRecordAllowed: boolean;
}

const newSpace = () => ({ userManagers: new Set<string>(), description: null, logo: null, isPublic: false });

const newRoom = {
  parentRoomId: null,
  isPublic: true,
  waitingRoomAudience: 'nobody',
  joinSettings: { fields: [] },
  redirectUrl: null,
  isScreensharingAllowed: true,
  isRecordAllowed: true,
  isChatAllowed: true,
  isAutoRecordingAllowed: false,
  isMicrophonePublishingAllowed: true,
  isCameraPublishingAllowed: true,
  isScreenMediaPublishingAllowed: true,
  isCustomMediaPublishingAllowed: true,
  isAvatarsAllowed: true,
  isSelfRenamingAllowed: true,
  isHandRaisingAllowed: true,
  isRemoteDrawingAllowed: true,
  notificationSettings: { joinRequest: true, userJoined: true, demoStarted: true, raiseHand: true },
  reactionSettings: { heart: true, 'thumb-up': true, 'thumb-down': true, fire: true },
  participantsCounterSettings: { hideOnJoinScreen: false, hideInRoom: false },
} satisfies Partial<Room>;

const hash = (password: string, salt: string) => scryptSync(password, salt, 32, { N: 1024 });
