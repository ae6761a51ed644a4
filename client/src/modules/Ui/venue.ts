import type { RootStore } from '../Root/RootStore.ts';

/**
 * The room or the event that a page shows: its chat and its banners are those of this place. Each field is read when it is
 * needed, since most of it comes later than the page, and a move to a breakout room changes it.
 */
export interface Venue {
  readonly isEvent: boolean;
  readonly id: string | null;
  readonly spaceId: string | null | undefined;
  readonly hasChat: boolean;
  readonly chatChannelId: string | null | undefined;
  /** Of a breakout room: the channel of the room that it belongs to. */
  readonly parentChatChannelId?: string | null;
  /** The path of the page that shows the chat alone. */
  readonly chatPath: string | null;
  /** Events give their own tokens. */
  getChatUserToken?(request: { username?: string; chatJoinAttemptId: string }): Promise<string>;
}

export const roomVenue = ({ roomStore, participantStore }: RootStore): Venue => ({
  isEvent: false,
  get id() {
    return roomStore.id;
  },
  get spaceId() {
    return roomStore.spaceId;
  },
  get hasChat() {
    return roomStore.isChatAllowed;
  },
  get chatChannelId() {
    return roomStore.id;
  },
  get parentChatChannelId() {
    return roomStore.parentRoomId;
  },
  get chatPath() {
    const { roomAlias } = roomStore;
    return roomAlias && pathOf('chat', roomAlias, ...nameInPath(participantStore.name));
  },
});

export const eventVenue = ({ eventStore }: RootStore): Venue => ({
  isEvent: true,
  get id() {
    return eventStore.id || null;
  },
  get spaceId() {
    return eventStore.spaceId;
  },
  get hasChat() {
    return eventStore.isEventJoined;
  },
  get chatChannelId() {
    return eventStore.joinResult?.chatChannelId;
  },
  get chatPath() {
    const { id, spaceId, isPreview } = eventStore;
    if (!id) return null;
    return isPreview && spaceId
      ? pathOf('chat', 'space', spaceId, 'playback', id, 'preview')
      : pathOf('chat', id, 'event');
  },
  getChatUserToken: (request) => eventStore.getChatUserToken(request),
});

const pathOf = (...segments: string[]) => segments.map((segment) => `/${encodeURIComponent(segment)}`).join('');

/** A few names would lead to another page. Without one the window finds the person's name by itself. */
function nameInPath(name: string | undefined): string[] {
  return name && !/^(event|\.\.?)$/i.test(name) ? [name] : [];
}
