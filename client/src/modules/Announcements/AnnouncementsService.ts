import { action, observable, observableRef, runInAction } from 'mobx';
import { readFromOthers } from '#shared/schemas.ts';
import type { CallsApi } from '../Api/families/CallsApi.ts';
import { lock } from '../Api/lock.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import { announcedSchema } from '../OutsideData/activeCall.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import type { RootStore } from '../Root/RootStore.ts';
import type { Venue } from '../Ui/venue.ts';
import type { Announcement } from './announcement.ts';
import { AnnouncementsStore } from './AnnouncementsStore.ts';

export type AnnouncementsError = `announcements.${'load' | 'notFound' | 'post' | 'delete'}Error`;

/** The announcements of one room: what everybody sees now, and what this person shows and hides. */
export class AnnouncementsService {
  private static instance: AnnouncementsService | undefined;
  /** Whose banners the instance holds. */
  private static venue: Venue | null = null;

  private readonly callsApi: CallsApi;
  readonly room: AnnouncedRoom;
  readonly store: AnnouncementsStore;

  /** Why the last step failed. */
  @observable accessor error: AnnouncementsError | null = null;
  @observable accessor isLoading = false;
  @observable accessor isBusy = false;
  /** The one over the call; null also when this person has closed it. */
  @observableRef accessor announcementToShow: Announcement | null = null;
  private newest: Announcement | null = null;
  /** What the service told last: newer than any answer that was still under way. */
  private told: readonly Announcement[] | undefined;

  /** That of the open page. Another room gets another one; between two rooms of a move the last one stays. */
  static getInstance({ uiStore, userStore, pelQuintApiClient }: RootStore): AnnouncementsService {
    const { venue } = uiStore;
    const { id: roomId, spaceId } = venue ?? {};
    const known = AnnouncementsService.instance;
    const isSamePage = AnnouncementsService.venue === venue;
    if (known && isSamePage && (!roomId || known.room.roomId === roomId)) return known;
    if (!venue || !roomId || !spaceId) throw new Error('Space info is not available');

    known?.dispose();
    const service = new AnnouncementsService({
      callsApi: pelQuintApiClient.calls,
      room: { roomId, spaceId, userId: userStore.id },
      isEvent: venue.isEvent,
    });
    if (known && isSamePage && known.room.spaceId === spaceId) service.store.continueEditingOf(known.store);
    AnnouncementsService.venue = venue;
    return (AnnouncementsService.instance = service);
  }

  constructor({ callsApi, room, isEvent }: { callsApi: CallsApi; room: AnnouncedRoom; isEvent: boolean }) {
    this.callsApi = callsApi;
    this.room = room;
    this.store = new AnnouncementsStore(room.spaceId);
    eventBus.register(this);
    if (!isEvent) void this.getAnnouncements();
  }

  dispose() {
    eventBus.unregister(this);
  }

  @lock('isLoading') async getAnnouncements() {
    const { spaceId, roomId, userId } = this.room;
    const answer = await this.callsApi.fetchActiveCallData(spaceId, roomId);
    if ('error' in answer) {
      this.handleError('announcements.loadError');
      return;
    }
    runInAction(() => {
      const activeCallData = readFromOthers('call state', announcedSchema, answer.data)?.activeCallData;
      if (activeCallData) {
        const active = this.told ?? activeCallData.announcements ?? [];
        this.store.setAnnouncements(active.filter((announcement) => announcement.userId === userId));
        this.store.setAnnouncementsToShow(active.map(({ id }) => id));
        if (!this.told) this.showNewest(active);
      }
      this.store.loadAnnouncements();
    });
  }

  /** Takes the place of the one that is shown. The banners change with the service's event, its author's too. */
  @lock() async showAnnouncement(id: string) {
    const announcement = this.store.findAnnouncement(id);
    if (!announcement) {
      this.handleError('announcements.notFoundError');
      return;
    }
    if (!(await this.hideAllAnnouncements())) return;

    const { spaceId, roomId } = this.room;
    const record = { ...announcement, htmlFileName: undefined };
    const answer = await this.callsApi.postAnnouncement(spaceId, roomId, record);
    if ('error' in answer) {
      this.handleError('announcements.postError');
      return;
    }
    runInAction(() => {
      if (answer.data.id && answer.data.id !== announcement.id) {
        this.store.loadAnnouncements();
        announcement.id = answer.data.id;
        // After a reload the service's record has to find the saved one, or the banner would be listed twice.
        this.store.saveAnnouncements();
      }
      this.store.setAnnouncementsToShow([announcement.id]);
    });
  }

  @lock() hideAnnouncement(id: string): Promise<boolean> {
    return this.takeOffCall(id);
  }

  /** Only this person's: what others show is theirs to take off. */
  async hideAllAnnouncements(): Promise<boolean> {
    const shownId = [...this.store.announcementsToShow].find((id) => this.store.findAnnouncement(id));
    return shownId === undefined || this.takeOffCall(shownId);
  }

  /** The newest; the first of equally old ones. */
  pickAnnouncementToShow(announcements: readonly Announcement[]): Announcement | null {
    return announcements.toSorted((a, b) => timeOf(b) - timeOf(a))[0] ?? null;
  }

  @action setAnnouncementToShow(announcement: Announcement | null) {
    this.announcementToShow = announcement;
  }

  @action resetError() {
    this.error = null;
  }

  @subscribe(RoomEvent.AnnouncementsUpdated)
  @action
  handleAnnouncementsUpdate({ payload }: BusEvent<typeof RoomEvent.AnnouncementsUpdated>) {
    const { activeAnnouncements } = payload;
    this.told = activeAnnouncements;
    this.showNewest(activeAnnouncements);
    // All of them, the own ones too: the news of an earlier step may come after the answer to a later one.
    this.store.setAnnouncementsToShow(activeAnnouncements.map(({ id }) => id));
  }

  /** The line is back, and nobody told this page what was shown or taken off meanwhile. */
  @subscribe(RoomEvent.ActiveCallState)
  @action
  handleActiveCallState({ payload: { activeCallData } }: BusEvent<typeof RoomEvent.ActiveCallState>) {
    if (!activeCallData) return;
    const { announcementToShow, newest } = this;
    this.handleAnnouncementsUpdate({ payload: { activeAnnouncements: activeCallData.announcements ?? [] } });
    const isUnchanged = newest?.id === this.newest?.id && newest?.createdAt === this.newest?.createdAt;
    // One that this person has closed stays closed.
    if (isUnchanged) this.announcementToShow = announcementToShow;
  }

  @action private showNewest(active: readonly Announcement[]) {
    this.newest = this.pickAnnouncementToShow(active);
    this.announcementToShow = this.newest;
  }

  @action private handleError(error: AnnouncementsError) {
    this.error = error;
  }

  /** Whether it is gone; one that the service no longer has is. */
  private async takeOffCall(id: string): Promise<boolean> {
    if (!this.store.findAnnouncement(id)) {
      this.handleError('announcements.notFoundError');
      return false;
    }
    const { spaceId, roomId } = this.room;
    const answer = await this.callsApi.deleteAnnouncement(spaceId, roomId, id);
    if ('error' in answer && answer.error !== 'not_found') {
      this.handleError('announcements.deleteError');
      return false;
    }
    this.store.setAnnouncementsToShow([...this.store.announcementsToShow].filter((shownId) => shownId !== id));
    return true;
  }
}

const timeOf = ({ createdAt }: Announcement) => (createdAt ? Date.parse(createdAt) : 0);

interface AnnouncedRoom {
  roomId: string;
  spaceId: string;
  /** Nothing for a guest. */
  userId: string | undefined;
}
