import { action, computed, observableRef } from 'mobx';
import type { JoinField, RoomInfo, RoomSettings } from '../Api/records.ts';
import { RoomType } from '#shared/rooms.ts';

/** The rooms of a space as its page lists them, and the one whose settings are open. */
export class RoomsListStore {
  @observableRef accessor rooms: readonly RoomInfo[] = [];
  /** What the service answered last: a page that is not full is the end of the list. */
  @observableRef accessor lastPage: readonly RoomInfo[] = [];
  /** Without an id it is a room that is still to be made. */
  @observableRef accessor roomToEdit: RoomToEdit | null = null;

  @computed get isNew() {
    return this.roomToEdit !== null && !this.roomToEdit.id;
  }

  @action setRoomToEdit(room: RoomToEdit) {
    this.roomToEdit = room;
  }

  @action setBlankRoomToEdit(type: RoomType) {
    const fields = this.getDefaultJoinFields(type === RoomType.Webinar);
    this.roomToEdit = { name: '', type, joinSettings: { fields } };
  }

  @action resetRoomToEdit() {
    this.roomToEdit = null;
  }

  @action setRooms(rooms: readonly RoomInfo[]) {
    this.rooms = rooms;
  }

  /** A room that a colleague makes meanwhile pushes one that is listed already onto the next page. */
  @action appendRooms(rooms: readonly RoomInfo[]) {
    const listed = new Set(this.rooms.map(({ id }) => id));
    this.rooms = [...this.rooms, ...rooms.filter(({ id }) => !listed.has(id))];
  }

  @action setLastPage(rooms: readonly RoomInfo[]) {
    this.lastPage = rooms;
  }

  /** What people are asked for before they join: guests of a webinar leave their e-mail. */
  getDefaultJoinFields(isWebinar: boolean): JoinField[] {
    return [
      { slug: 'userName', title: 'admin.classrooms.userName', type: 'text', enabled: true, required: false },
      { slug: 'email', title: 'admin.classrooms.email', type: 'email', enabled: isWebinar, required: isWebinar },
      { slug: 'phone', title: 'admin.classrooms.phone', type: 'phone', enabled: false, required: false },
    ];
  }

  /** The known fields in their order, as they are stored or else by default. */
  normalizeJoinSettings(settings: Partial<JoinSettings> | null | undefined, isWebinar: boolean): JoinSettings {
    const fields = this.getDefaultJoinFields(isWebinar).map((field) => {
      const stored = settings?.fields?.find(({ slug }) => slug === field.slug);
      return stored ? { ...stored } : field;
    });
    return { fields };
  }
}

export interface JoinSettings {
  fields: JoinField[];
}

export type RoomToEdit = Partial<RoomInfo> & Pick<RoomSettings, 'name' | 'type'>;
