import type { MessageRecord, UserRecord } from '#chat/boundary.ts';
import { PlaybackEventType } from '../Api/families/PlaybackEventsApi.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import { ChatOpenerTopic } from '../Chat/chatWindows.ts';
import type { EventTimeline } from '../OutsideData/timeline.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { Holder } from '../Root/Holder.ts';
import type { EventStore } from './EventStore.ts';

const AUTOWEBINAR_TICK_MS = 50;
/** Of a long timeline the chat takes a part at a time, so that the page never stands still. */
const MESSAGES_PER_TICK = 2500;

/** Wrote the messages that name no author: the chat shows none without one. */
const guest: UserRecord = { id: 'timeline-guest', displayName: 'Guest' };

/** What the replay tells the chat. */
export const AutowebinarChatEvent = {
  chatMessages: 'chat.messages',
  chatUsers: 'chat.users',
  /** Milliseconds since the epoch: later messages stay hidden. -1 shows all. */
  chatSetTimeLine: 'chat.setTimeLine',
} as const;

interface Replay {
  timeline: EventTimeline;
  startDate: Date;
  /** Null for a session that goes on. */
  endDate: Date | null;
  eventType: PlaybackEventType;
  store: EventStore;
}

/**
 * Replays what people wrote and what was announced beside a recorded session. A webinar runs by the clock on the wall, the
 * same for everybody; any other event by the player of each viewer.
 */
export class Autowebinar {
  store: EventStore | undefined;
  private announcements: EventTimeline['announcements'] = [];
  /** Until the chat confirms that it has them. */
  usersToChat: UserRecord[] = [];
  messagesToChat: MessageRecord[] = [];

  // Milliseconds since the epoch.
  startTime = Date.now();
  endTime = this.startTime;
  prevTime = this.startTime;
  currTime = this.startTime;
  playerTime = this.startTime;

  eventType: PlaybackEventType | undefined;
  intervalId: ReturnType<typeof setInterval> | undefined;
  isAutowebinarChatReady = false;
  /** Before its first time the chat would show every message. */
  isChatTimeSetted = false;
  private timeline: EventTimeline | undefined;

  constructor() {
    eventBus.register(this);
  }

  dispose() {
    eventBus.unregister(this);
  }

  startEventLoop({ timeline, startDate, endDate, eventType, store }: Replay) {
    this.eventType = eventType;
    this.startTime = startDate.getTime();
    this.endTime = endDate ? endDate.getTime() : Infinity;
    this.prevTime = this.startTime;
    this.playerTime = this.startTime;
    this.store = store;
    this.timeline = timeline;
    this.initTimelineData(timeline);
    clearInterval(this.intervalId);
    this.intervalId = setInterval(() => this.timerTick(), AUTOWEBINAR_TICK_MS);
  }

  initTimelineData({ announcements, chat }: EventTimeline) {
    this.announcements = announcements;
    this.usersToChat = [...chat.users, guest];
    this.messagesToChat = chat.messages.map(({ offset, data }) => ({
      ...data,
      userId: data.userId || guest.id,
      createdAt: new Date(this.startTime + offset).toISOString(),
    }));
  }

  getOffset(time: number) {
    return time - this.startTime;
  }

  timerTick() {
    this.currTime = this.store!.now();
    if (this.currTime > this.endTime) {
      this.stop();
      return;
    }
    if (this.eventType !== PlaybackEventType.Webinar) this.currTime = this.playerTime;

    const [from, to] = [this.getOffset(this.prevTime), this.getOffset(this.currTime)];
    this.prevTime = this.currTime;
    for (const { offset, data } of this.announcements) {
      if (offset < from || offset > to) continue;
      eventBus.post(RoomEvent.AnnouncementsUpdated, { activeAnnouncements: data ? [data] : [] });
    }

    if (!this.isAutowebinarChatReady || !this.isChatTimeSetted) return;
    if (this.usersToChat.length) eventBus.post(AutowebinarChatEvent.chatUsers, this.usersToChat);
    const messages = this.messagesToChat.slice(0, MESSAGES_PER_TICK);
    if (messages.length) eventBus.post(AutowebinarChatEvent.chatMessages, messages);
  }

  /** The session is over for this page. */
  stop() {
    clearInterval(this.intervalId);
    this.intervalId = undefined;
    // A chat that opens from now on, perhaps that of a call, shows what is written there later.
    this.playerTime = this.startTime;
    this.store?.setEventFinished(true);
    eventBus.post(AutowebinarChatEvent.chatSetTimeLine, -1);
  }

  /** The chat follows the player, whatever the event. */
  setPlayerTime(position: number) {
    this.playerTime = this.startTime + position;
    if (!this.isAutowebinarChatReady) return;
    eventBus.post(AutowebinarChatEvent.chatSetTimeLine, this.playerTime);
    const message = { topic: ChatOpenerTopic.chatSetEventSetTime, payload: this.playerTime };
    this.store?.rootStore.roomStore.chat.postToPopupChatWindow(message);
    this.setIsChatTimeSetted(true);
  }

  setIsChatTimeSetted(isSet: boolean) {
    this.isChatTimeSetted = isSet;
  }

  @subscribe('chat.isReady')
  updateChatReadyState({ payload }: BusEvent<'chat.isReady'>) {
    // A chat that opens once more, as when the window gets narrow, has neither the messages nor the time of the one before.
    if (payload && this.isAutowebinarChatReady && this.timeline) {
      this.initTimelineData(this.timeline);
      this.setIsChatTimeSetted(false);
    }
    this.isAutowebinarChatReady = Boolean(payload);
    this.store?.rootStore.uiStore.setIsAutowebinarChatReady(this.isAutowebinarChatReady);
    // A player that stands still by now tells no time any more.
    if (payload && this.playerTime > this.startTime) this.setPlayerTime(this.getOffset(this.playerTime));
  }

  @subscribe('chat.messages.response')
  chatMessagesResponse({ payload: ids }: BusEvent<'chat.messages.response'>) {
    const taken = new Set(ids);
    this.messagesToChat = this.messagesToChat.filter(({ id }) => !taken.has(id));
  }

  @subscribe('chat.users.response')
  chatUsersResponse({ payload: ids }: BusEvent<'chat.users.response'>) {
    const taken = new Set(ids);
    this.usersToChat = this.usersToChat.filter(({ id }) => !taken.has(id));
  }
}

export const autowebinarHolder = new Holder(() => new Autowebinar());
