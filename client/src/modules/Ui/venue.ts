import type { PlaybackJoinResult } from '../Api/families/PlaybackEventsApi.ts';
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
  readonly chatApplicationId: string | null | undefined;
  readonly chatChannelId: string | null | undefined;
  /** Of a breakout room: the channel of the room that it belongs to. */
  readonly parentChatChannelId?: string | null;
  /** When the call or session began, as ISO text: talks of two are shown from then on. */
  readonly startedAt: string | undefined;
  /** The path of the page that shows the chat alone. */
  readonly chatPath: string | null;
  /** How the viewer joined the event: the chat's own window follows the player here. */
  readonly joinResult?: PlaybackJoinResult | null;
  /** Where the player stands, in milliseconds since the epoch. */
  readonly playerTime?: number;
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
  get chatApplicationId() {
    return roomStore.chatApplicationId;
  },
  get chatChannelId() {
    return roomStore.id;
  },
  get parentChatChannelId() {
    return roomStore.parentRoomId;
  },
  get startedAt() {
    return roomStore.calls.meetingStartedAt;
  },
  get chatPath() {
    const { roomAlias } = roomStore;
    return roomAlias && pathOf('chat', roomAlias, ...nameInPath(participantStore.name));
  },
});

export const eventVenue = ({ eventStore, spaceStore }: RootStore): Venue => ({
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
  get chatApplicationId() {
    // Until the event's own space is loaded, that of an earlier page stands there.
    const { space } = spaceStore;
    return space?.id === eventStore.spaceId ? space?.chatToken : null;
  },
  get chatChannelId() {
    return eventStore.joinResult?.chatChannelId;
  },
  get startedAt() {
    const { joinResult, playbackEvent } = eventStore;
    if (!joinResult || !playbackEvent) return undefined;
    // One without a date begins anew with each join.
    const start = playbackEvent.startDate ? new Date(joinResult.startDate) : playbackEvent.createdAt;
    return start.toISOString();
  },
  get joinResult() {
    return eventStore.joinResult;
  },
  get playerTime() {
    return eventStore.autowebinar.playerTime;
  },
  get chatPath() {
    const { id, spaceId, isPreview } = eventStore;
    if (!id) return null;
    return isPreview && spaceId
      ? pathOf('chat', 'space', spaceId, 'playback', id, 'preview')
      : pathOf('chat', id, 'event');
  },
  async getChatUserToken(request) {
    // The chat needs the event's space, which may not have come at first.
    if (spaceStore.space?.id !== eventStore.spaceId) await eventStore.fetchSpaceInfo();
    return eventStore.getChatUserToken(request);
  },
});

const pathOf = (...segments: string[]) => segments.map((segment) => `/${encodeURIComponent(segment)}`).join('');

/** A few names would lead to another page. Without one the window finds the person's name by itself. */
function nameInPath(name: string | undefined): string[] {
  return name && !/^(event|\.\.?)$/i.test(name) ? [name] : [];
}
