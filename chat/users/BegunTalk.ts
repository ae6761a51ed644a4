import { observable, runInAction, when } from 'mobx';
import { getDirectsList, joinChannel } from '../api/channels.ts';
import { ChatEvent, type DirectChatNews, HostBusEvent, type HostEventBus } from '../boundary.ts';
import { emitChatEvent } from '../chatEvents.ts';
import { type ChannelRecord, ChannelType } from '../models/records.ts';
import type { Root } from '../models/Root.ts';
import { ChatRoute, type UI } from '../models/UI.ts';

const emptyPlace = `${ChatRoute.Channels}/begun`;
/** How long the chat's own line may take to bring a talk, in ms. It may be dead, and nobody has noticed yet. */
const lineLimit = 3000;
/** Longer than the client asks for one. Its page may have gone while the chat's window stays. */
const answerLimit = 120_000;

/**
 * The talk of two that somebody begins in the client's list of people. From the press until it is joined the chat shows
 * an empty place: what is meant for one person must not go to all, nor to another one.
 */
export class BegunTalk {
  private bus: HostEventBus | null = null;
  /** Where the latest one was begun. A chat that begins anew has another one. */
  private ui: UI | null = null;
  private latest = 0;
  /** Requests for a talk. Each may be made more than once, and the line tells of every time. */
  private readonly unanswered = new Set<number>();
  private answerTimer: ReturnType<typeof setTimeout> | undefined;
  /** Talks that wait for their place, or have had it. */
  private readonly ownIds = new Set<string>();
  /** What the line has brought since the latest one was begun. */
  private readonly brought = observable.map<string, Promise<unknown>>([], { deep: false });

  constructor(private readonly root: Root) {}

  /** For the life of the page: the answer may come while the chat begins anew. */
  listen(bus: HostEventBus) {
    if (this.bus === bus) return;
    this.bus = bus;
    bus.on(HostBusEvent.DirectChat, (news) => this.handleNews(news));
  }

  /** The chat's line has brought a talk. */
  join(id: string, known: Partial<ChannelRecord>) {
    const joined = joinChannel(this.root, id, known);
    // The page has been loaded anew since it opened this window, and can't announce what is begun there.
    if (!this.unanswered.size && !this.ownIds.has(id)) return void this.open(id, joined);
    this.ownIds.add(id);
    const settled = joined.catch(() => undefined);
    runInAction(() => this.brought.set(id, settled));
  }

  private handleNews({ request, state, channelId }: DirectChatNews) {
    if (state === 'requested') return this.begin(request);
    // This window was loaded anew since.
    if (!this.unanswered.delete(request)) return;
    if (!this.unanswered.size) clearTimeout(this.answerTimer);
    if (channelId) this.ownIds.add(channelId);
    const { ui } = this.root;
    if (state === 'created') void this.show(request, channelId);
    else if (request === this.latest && ui.route === emptyPlace) ui.back();
  }

  private begin(request: number) {
    this.latest = request;
    this.unanswered.add(request);
    clearTimeout(this.answerTimer);
    this.answerTimer = setTimeout(() => {
      this.unanswered.clear();
      void this.show(request);
    }, answerLimit);
    runInAction(() => this.brought.clear());
    this.ui = this.root.ui;
    this.ui.setPlace(emptyPlace);
  }

  private async show(request: number, channelId?: string) {
    const { ui, root } = this;
    const id = await this.find(channelId);
    // Another one has been begun since, or the person has gone on, and may be writing to somebody else.
    if (request !== this.latest || ui?.route !== emptyPlace) return;
    if (id && ui === root.ui) await this.open(id, this.joinBrought(id));
    else this.fail(ui);
  }

  /** The service may name a talk otherwise than the chat does, or not at all. Then it is what the line has brought. */
  private async find(channelId?: string): Promise<string | undefined> {
    const { root, brought } = this;
    await when(() => brought.size > 0, { timeout: lineLimit }).catch(() => undefined);
    if (!channelId || brought.has(channelId)) return channelId ?? [...brought.keys()].at(-1);
    root.socket.renewToken();
    await Promise.allSettled([getDirectsList(root), joinChannel(root, channelId)]);
    const isTalk = root.chat.channels.get(channelId)?.type === ChannelType.Direct;
    return isTalk ? channelId : [...brought.keys()].at(-1);
  }

  /** Once more where that failed. */
  private async joinBrought(id: string) {
    await this.brought.get(id);
    await joinChannel(this.root, id);
  }

  private async open(id: string, joined: Promise<unknown>) {
    const { ui } = this.root;
    const route = `${ChatRoute.Channels}/${id}`;
    ui.setPlace(route);
    try {
      await joined;
      if (ui.route === route) ui.setRoute(route);
    } catch {
      if (ui.route === route) this.fail(ui);
    }
  }

  private fail(ui: UI) {
    ui.back();
    emitChatEvent(ChatEvent.DirectChatFailed);
  }
}
