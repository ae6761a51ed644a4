import { action, observable, observableRef } from 'mobx';
import { PaymentCurrency } from '#shared/accounts.ts';
import { randomUuid } from '#shared/identifiers.ts';
import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { type Announcement, AnnouncementAudience, AnnouncementButtonType } from './announcement.ts';

/** Lists of announcements by the id of their space. */
const STORAGE_KEY = 'zk_announcements';

/** What the person has prepared in a space; the browser keeps it. */
export class AnnouncementsStore {
  @observable accessor announcements: Announcement[] = [];
  /** A listed one, or a new one that the list does not have yet. */
  @observableRef accessor announcementToEdit: Announcement | null = null;
  /** What the person has made of it so far. Each time of editing has a draft of its own. */
  @observable accessor draft: Announcement | null = null;
  /** Ids of those that everybody sees now, other people's among them. */
  @observable accessor announcementsToShow = new Set<string>();

  constructor(readonly localStorageKey: string) {}

  setAnnoncementToEdit(id: string) {
    const announcement = this.findAnnouncement(id);
    if (announcement) this.edit(announcement);
  }
  setBlankAnnouncementToEdit() {
    this.edit(this.createBlankAnnouncement());
  }
  @action private edit(announcement: Announcement) {
    this.announcementToEdit = announcement;
    const { amount, currency } = announcement;
    this.draft = { ...announcement, amount: amount ?? 0, currency: currency ?? PaymentCurrency.RUB };
  }
  @action resetAnnouncementToEdit() {
    this.announcementToEdit = null;
    this.draft = null;
  }

  /** What is half written goes along to another room of the space. */
  @action continueEditingOf({ announcementToEdit, draft }: AnnouncementsStore) {
    Object.assign(this, { announcementToEdit, draft });
  }

  /** A file may take longer to be read than its draft lasts: it then changes nothing else. */
  @action changeDraft(draft: Announcement, values: Partial<Announcement>) {
    Object.assign(draft, values);
  }

  @action setAnnouncements(announcements: Announcement[]) {
    this.announcements = announcements;
  }
  @action setAnnouncementsToShow(ids: Iterable<string>) {
    this.announcementsToShow = new Set(ids);
  }

  createAnnouncement(texts: Pick<Announcement, 'title' | 'description' | 'buttonText' | 'url' | 'type'>): Announcement {
    return { id: randomUuid(), auditory: AnnouncementAudience.All, ...texts };
  }
  createBlankAnnouncement(): Announcement {
    const type = AnnouncementButtonType.PromoButton;
    return this.createAnnouncement({ type, title: '', description: '', buttonText: '' });
  }

  @action appendAnnouncement(announcement: Announcement) {
    this.announcements.push(announcement);
    this.loadAnnouncements();
  }

  /** Takes what the editor changes; what is missing there goes here too. */
  @action updateAnnouncement(id: string, values: Partial<Announcement>) {
    const { title, description, buttonText, url, type, amount, currency, customHtml, htmlFileName } = values;
    const edited = { title, description, buttonText, url, type, amount, currency, customHtml, htmlFileName };
    this.loadAnnouncements();
    const announcement = this.findAnnouncement(id);
    if (announcement) Object.assign(announcement, edited);
  }

  @action deleteAnnouncement(id: string) {
    this.loadAnnouncements();
    this.announcements = this.announcements.filter((announcement) => announcement.id !== id);
    this.announcementsToShow.delete(id);
  }

  findAnnouncement(id: string): Announcement | null {
    return this.announcements.find((announcement) => announcement.id === id) ?? null;
  }

  /** Adds those of the saved list that are not here yet, and to the others what only this browser knows of them. */
  @action loadAnnouncements() {
    for (const saved of readSavedLists()[this.localStorageKey] ?? []) {
      const known = this.findAnnouncement(saved.id);
      if (!known) this.announcements.push(saved);
      else if (known.customHtml) known.htmlFileName ??= saved.htmlFileName;
    }
  }

  /** Writes the whole list. Whoever changes it loads first what another tab may have saved meanwhile. */
  saveAnnouncements() {
    setLocalStorageItem(STORAGE_KEY, { ...readSavedLists(), [this.localStorageKey]: this.announcements });
  }
}

const readSavedLists = () => getLocalStorageItem<Record<string, Announcement[]>>(STORAGE_KEY) ?? {};
