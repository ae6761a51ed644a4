import { randomUUID } from 'node:crypto';
import type { RoomRole } from '#shared/roles.ts';
import { Attendance } from './attendance.ts';
import type { Room } from './hosted.ts';
import type { MediaSignaling } from '../media/signaling.ts';

/** How long a call outlives its last participant, who may only have lost the network. */
const emptyCallMs = 30_000;

/** The calls of all rooms: who takes part, what they share there, and which roles and links were given. */
export class Calls {
  readonly participants = new Map<string, Participant>();
  readonly links = new Map<string, AccessLink>();
  readonly past: Call[] = [];
  /** Who came through a waiting room and was not sent out since. */
  readonly admitted = new Set<string>();
  /** How far the breakout session of a room is. */
  readonly breakoutSessions = new Map<string, 'ready' | 'started' | 'stopped'>();
  onBegun?: (call: Call) => void;
  /** The time is that of its end, also of a call that everybody left and whose end shows only later. */
  onEnded?: (call: Call, at: number) => void;
  /** How long a call on the free plan lasts, and how long before its end people are told. */
  readonly freeCall = { kickOutTimeSec: 45 * 60, timeToRoomKickOutNotificationSec: 5 * 60 };
  private readonly peopleListeners: ((roomId: string, isBeginning: boolean) => void)[] = [];
  private readonly running = new Map<string, Call>();
  private readonly givenRoles = new Map<string, GivenRole>();

  constructor(private readonly media: MediaSignaling) {}

  /** Called when somebody came into a call or left it. It begins with the first one. */
  onPeopleChanged(listener: (roomId: string, isBeginning: boolean) => void) {
    this.peopleListeners.push(listener);
  }

  /** Somebody is on the way into the call of a room. Coming again keeps the participant's id. */
  enter(room: Room, fields: Omit<Participant, 'id' | 'roomId' | 'spaceId'>): Participant {
    const known = this.participantOf(fields.person);
    const participant = { ...fields, id: known?.id ?? randomUUID(), roomId: room.id, spaceId: room.spaceId };
    this.participants.set(participant.id, participant);

    const call = this.of(room.id);
    if (call) call.lastSeenAt = Date.now();
    this.media.channel(room.id).onChange ??= (member, hasCome) => {
      if (!member.isRecorder) this.changePeople(room, hasCome);
    };
    return participant;
  }

  participantOf(person: string): Participant | undefined {
    return [...this.participants.values()].find((participant) => participant.person === person);
  }

  /** The room's running call. */
  of(roomId: string): Call | undefined {
    const call = this.running.get(roomId);
    if (!call) return undefined;
    if (this.isInhabited(roomId)) call.lastSeenAt = Date.now();
    if (Date.now() - call.lastSeenAt >= emptyCallMs) return this.end(roomId, call.lastSeenAt);
    return call;
  }

  end(roomId: string, at = Date.now()): undefined {
    const call = this.running.get(roomId);
    if (!call) return;
    this.running.delete(roomId);
    if (this.breakoutSessions.has(roomId)) this.breakoutSessions.set(roomId, 'stopped');
    this.past.push({ ...call, finishedAt: new Date(at).toISOString() });
    this.onEnded?.(call, at);
  }

  /**
   * Clients leave by themselves when they are told; of those who are there now nobody stays who does not. Nobody comes
   * back without a new approval either, nor by themselves if they were lost.
   */
  sendOut(roomId: string, isMeant: (participantId: string) => boolean = () => true) {
    const { members, gone } = this.media.channel(roomId);
    const meant = [...members.values()].filter(({ id }) => isMeant(id));
    for (const member of gone.values()) if (isMeant(member.id)) member.disconnect();
    for (const participant of this.participants.values()) {
      if (participant.roomId === roomId && isMeant(participant.id)) this.admitted.delete(participant.waitId ?? '');
    }
    setTimeout(() => {
      for (const member of meant) member.disconnect();
    }, 3000).unref();
  }

  /** Everybody whose media is connected. */
  membersOf(roomId: string) {
    return [...this.media.channel(roomId).members.values()].filter(({ isRecorder }) => !isRecorder);
  }

  /** The participants among them, with the names that they carry now. */
  participantsIn(roomId: string): (Participant & { appData: Record<string, unknown> })[] {
    return this.membersOf(roomId).flatMap((member) => {
      const participant = this.participants.get(member.id);
      return participant ? [{ ...participant, appData: member.state().appData as Record<string, unknown> }] : [];
    });
  }

  /** A role that holds besides somebody's own, for good or for one call. */
  giveRole(room: Room, person: string, role: RoomRole, isForThisCall: boolean) {
    const callId = isForThisCall ? this.of(mainRoomId(room))?.id : undefined;
    this.givenRoles.set(roleKey(room, person), { role, callId });
  }

  givenRole(room: Room, person: string): RoomRole | undefined {
    const given = this.givenRoles.get(roleKey(room, person));
    const isOver = given?.callId && given.callId !== this.of(mainRoomId(room))?.id;
    return isOver ? undefined : given?.role;
  }

  /** Whether there was one. */
  takeRole(room: Room, person: string): boolean {
    return this.givenRoles.delete(roleKey(room, person));
  }

  /** Whoever is in a breakout room comes back. */
  private isInhabited(roomId: string): boolean {
    const breakoutCalls = [...this.running.values()].filter(({ parentRoomId }) => parentRoomId === roomId);
    return [roomId, ...breakoutCalls.map((call) => call.roomId)].some((id) => this.membersOf(id).length);
  }

  private changePeople(room: Room, hasCome: boolean) {
    // Those who leave an ended call one by one begin no new one.
    const isBeginning = hasCome && !this.running.has(room.id);
    const call = isBeginning ? this.begin(room) : this.running.get(room.id);
    for (const { id, clientUniqueId, name } of this.participantsIn(room.id)) {
      call?.participantIds.add(id);
      call?.attendance.add(id, clientUniqueId, name);
    }
    for (const inhabited of [call, room.parentRoomId && this.running.get(room.parentRoomId)]) {
      if (!inhabited) continue;
      inhabited.lastSeenAt = Date.now();
      // It ends even when nobody asks for it any more.
      setTimeout(() => this.of(inhabited.roomId), emptyCallMs).unref();
    }
    for (const listener of this.peopleListeners) listener(room.id, isBeginning);
  }

  private begin({ id: roomId, parentRoomId, spaceId }: Room): Call {
    const call: Call = {
      id: randomUUID(),
      roomId,
      parentRoomId,
      spaceId,
      startedAt: new Date().toISOString(),
      lastSeenAt: Date.now(),
      participantIds: new Set(),
      // Who works in a breakout room is still at the meeting.
      attendance: this.running.get(parentRoomId ?? '')?.attendance ?? new Attendance(),
      restrictions: {},
      announcements: [],
      demonstrations: [],
      pins: [],
      viewSettings: [],
      viewSettingsMeta: null,
      streaming: null,
    };
    this.running.set(roomId, call);
    this.onBegun?.(call);
    return call;
  }
}

/** Breakout rooms go by the roles of the room that they belong to. */
const mainRoomId = ({ id, parentRoomId }: Room) => parentRoomId ?? id;
const roleKey = (room: Room, person: string) => `${mainRoomId(room)} ${person}`;

export interface Participant {
  id: string;
  /** Who it is, at which tab. */
  person: string;
  /** None for a guest. */
  userId: string | null;
  name: string;
  clientUniqueId: string;
  /** The address under which they reach the service. */
  origin: string;
  roomId: string;
  spaceId: string;
  /** With which approval they came through the waiting room. */
  waitId?: string;
}

export interface AccessLink {
  id: string;
  roomId: string;
  name: string;
  role: RoomRole;
  type: 'call' | 'one-time' | 'permanent';
}

interface GivenRole {
  role: RoomRole;
  callId?: string;
}

type Entry = { id: string; [field: string]: unknown };

export interface Call {
  id: string;
  roomId: string;
  /** Of a breakout room. */
  parentRoomId: string | null;
  spaceId: string;
  startedAt: string;
  finishedAt?: string;
  /** When somebody was last in it. */
  lastSeenAt: number;
  participantIds: Set<string>;
  attendance: Attendance;
  restrictions: { kickOutTimeSec?: number; timeToRoomKickOutNotificationSec?: number };
  announcements: Entry[];
  demonstrations: Entry[];
  pins: Record<string, unknown>[];
  viewSettings: Record<string, unknown>[];
  viewSettingsMeta: { updatedBy: { participantId: string } } | null;
  streaming: Record<string, unknown> | null;
}

/** What the client knows as the active call and its data. */
export function callState(call: Call) {
  const { id, startedAt, announcements, demonstrations, pins, restrictions, viewSettings, viewSettingsMeta } = call;
  const shared = { announcements, demonstrations, pins, restrictions, viewSettings, viewSettingsMeta };
  return { activeCall: { id, startedAt }, activeCallData: { callId: id, callStartedAt: startedAt, ...shared } };
}
