import { action, computed, observable, observableRef } from 'mobx';
import type { RoomAccessLinks } from '../AccessLinks/RoomAccessLinks.ts';
import type { BreakoutRoomsSettings, RoomInfo, RoomSettings } from '../Api/records.ts';
import type { MyPeer } from '../Peers/MyPeer.ts';
import { RoomRole } from '#shared/roles.ts';
import { addDiagnostics } from '#shared/diagnostics.ts';
import { type RoomType, WaitingRoomAudience } from '#shared/rooms.ts';

/** What the service says of the room. Every field is null, false or its default until the first record. */
export abstract class RoomRecord {
  @observable accessor id: string | null = null;
  /** The last part of the room's address. */
  @observable accessor roomAlias: string | null = null;
  @observable accessor appId: string | null = null;
  @observable accessor channelId: string | null = null;
  @observable accessor spaceId: string | null = null;
  @observable accessor parentRoomId: string | null = null;
  @observable accessor name = DEFAULT_NAME;
  @observable accessor type: RoomType | null = null;
  @observable accessor isPublic = false;
  @observable accessor waitingRoomAudience: WaitingRoomAudience | null = null;
  @observable accessor redirectUrl: string | null = null;
  /** The role of this participant. */
  @observable accessor roleInRoom: RoomRole = RoomRole.Guest;
  @observableRef accessor breakoutRooms: BreakoutRoomsSettings | null = null;
  @observableRef accessor joinSettings: RoomInfo['joinSettings'] | null = null;

  @observable accessor isScreensharingAllowed = false;
  @observable accessor isRecordAllowed = false;
  @observable accessor isChatAllowed = false;
  @observable accessor isAutoRecordingAllowed = false;
  @observable accessor isMicrophonePublishingAllowed = false;
  @observable accessor isCameraPublishingAllowed = false;
  @observable accessor isScreenMediaPublishingAllowed = false;
  @observable accessor isCustomMediaPublishingAllowed = false;
  @observable accessor isAvatarsAllowed = false;
  @observable accessor isSelfRenamingAllowed = false;
  @observable accessor isHandRaisingAllowed = false;
  @observable accessor isRemoteDrawingAllowed = false;
  @observableRef accessor notificationSettings: RoomSettings['notificationSettings'] | null = null;
  @observableRef accessor reactionSettings: RoomSettings['reactionSettings'] | null = null;
  @observableRef accessor participantsCounterSettings: RoomSettings['participantsCounterSettings'] | null = null;

  /** How often the service has told of changes: what it was asked before one may be old. */
  protected toldChanges = 0;

  abstract readonly accessLinks: RoomAccessLinks;
  abstract readonly myPeer: MyPeer | null;
  abstract readonly isRoomJoined: boolean;

  /** The whole record, or null while the service left out any field that it must have. */
  @computed get room(): RoomInfo | null {
    const record = this.known;
    return requiredFields.every((field) => record[field]) ? (record as RoomInfo) : null;
  }

  @action setRoom(record: RoomInfo) {
    const { id, spaceId, alias } = record;
    if (!this.id || this.id !== id || this.spaceId !== spaceId || this.roomAlias !== alias) this.accessLinks.reset();

    Object.assign(this, pick(record, sameFields));
    // Old rooms have no such settings.
    this.joinSettings = { fields: record.joinSettings?.fields ?? [] };
    this.waitingRoomAudience ??= WaitingRoomAudience.Nobody;
    this.breakoutRooms ??= { status: 'disabled', session: null };
    this.setId(id);
    this.roomAlias = alias;
    addDiagnostics({ spaceId, roomName: record.name, roomAlias: alias });
    // The role that everybody in the call knows counts more. The peer of a call that was left says nothing any more.
    const announcedRole = this.isRoomJoined ? this.myPeer?.appData.roleInRoom : undefined;
    this.roleInRoom = announcedRole ?? record.roleInRoom;
  }

  /** Takes what has changed of the record. */
  updateRoom(change: Partial<RoomInfo>) {
    this.toldChanges += 1;
    this.setRoom({ ...(this.known as RoomInfo), ...change });
  }

  private get known() {
    return { ...pick(this, sameFields), id: this.id, alias: this.roomAlias, roleInRoom: this.roleInRoom };
  }

  @action setId(id: string) {
    this.id = id;
    addDiagnostics({ roomId: id });
  }

  @action setRoleInRoom(role: RoomRole) {
    this.roleInRoom = role;
  }

  /** Before another room comes. What is not named here keeps its value until then. */
  @action protected clearRecord() {
    this.id = null;
    this.spaceId = null;
    this.parentRoomId = null;
    this.name = DEFAULT_NAME;
    this.type = null;
    this.waitingRoomAudience = null;
    this.redirectUrl = null;
    this.roleInRoom = RoomRole.Guest;
    this.reactionSettings = null;
    this.notificationSettings = null;
    this.isPublic = false;
    this.isScreensharingAllowed = false;
    this.isRecordAllowed = false;
    this.isChatAllowed = false;
    this.isAutoRecordingAllowed = false;
    this.isHandRaisingAllowed = false;
  }
}

const DEFAULT_NAME = 'Room';

/** The fields that have the same name in the service's record and here. */
const sameFields = [
  'appId',
  'channelId',
  'spaceId',
  'parentRoomId',
  'name',
  'type',
  'isPublic',
  'waitingRoomAudience',
  'redirectUrl',
  'breakoutRooms',
  'joinSettings',
  'isScreensharingAllowed',
  'isRecordAllowed',
  'isChatAllowed',
  'isAutoRecordingAllowed',
  'isMicrophonePublishingAllowed',
  'isCameraPublishingAllowed',
  'isScreenMediaPublishingAllowed',
  'isCustomMediaPublishingAllowed',
  'isAvatarsAllowed',
  'isSelfRenamingAllowed',
  'isHandRaisingAllowed',
  'isRemoteDrawingAllowed',
  'notificationSettings',
  'reactionSettings',
  'participantsCounterSettings',
] as const satisfies (keyof RoomInfo)[];

const requiredFields = ['id', 'appId', 'channelId', 'spaceId', 'type', 'alias'] as const satisfies (keyof RoomInfo)[];

function pick<Source, Field extends keyof Source>(source: Source, fields: readonly Field[]) {
  return Object.fromEntries(fields.map((field) => [field, source[field]])) as Pick<Source, Field>;
}
