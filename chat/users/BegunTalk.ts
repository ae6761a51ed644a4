import { observable, runInAction, when } from 'mobx';
import { getDirectsList, joinChannel } from '../api/channels.ts';
import { ChatEvent, type DirectChatNews, HostBusEvent, type HostEventBus } from '../boundary.ts';
import { emitChatEvent } from '../chatEvents.ts';
import type { ChannelRecord } from '../models/records.ts';
import type { Root } from '../models/Root.ts';
import { ChatRoute, type UI } from '../models/UI.ts';

const emptyPlace = `${ChatRoute.Channels}/begun`;
/** How long the chat's own line may take to bring a talk, in ms. It may be dead, and nobody has noticed yet. */
const lineLimit = 3000;
/** Longer than the client asks for one. Its page may have gone while the chat's window stays. */
const answerLimit = 120_000;

/**
 * The talk of two that somebody begins in the client's list of people. From the press until it is joined the chat shows
 * an empty place: what is meant for one person must not go to all.
 */
export class BegunTalk {
  private bus: HostEventBus | null = null;
  /** Where the latest one was begun. A chat that begins anew has another one. */
  private ui: UI | null = null;
  /** How many the chat's line has yet to bring. */
  private awaited = 0;
  /** What it has brought since the latest one was begun. */
  @observable private accessor broughtId: string | undefined;
  private answerTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly root: Root) {}

  /** For the life of the page: the answer may come while the chat begins anew. */
  listen(bus: HostEventBus) {
    if (this.bus === bus) return;
    this.bus = bus;
    bus.on(HostBusEvent.DirectChat, (news) => this.handleNews(news));
  }

  /** The chat's line has brought a talk. */
  async join(id: string, known: Partial<ChannelRecord>) {
    const joined = joinChannel(this.root, id, known);
    // The page has been loaded anew since it opened this window, and can't announce what is begun there.
    if (!this.awaited) return this.open(id, joined);
    this.awaited -= 1;
    runInAction(() => (this.broughtId = id));
    // Another one may have been begun meanwhile: the answer says which one opens.
    await joined.catch(() => undefined);
  }

  private handleNews(news: DirectChatNews) {
    const { ui } = this.root;
    clearTimeout(this.answerTimer);
    if (news.state === 'requested') this.begin(ui);
    else if (news.state === 'created') void this.show(news.channelId);
    else this.handleRefusal(ui);
  }

  private begin(ui: UI) {
    this.ui = ui;
    this.awaited += 1;
    runInAction(() => (this.broughtId = undefined));
    ui.setPlace(emptyPlace);
    this.answerTimer = setTimeout(() => void this.show(this.broughtId), answerLimit);
  }

  private handleRefusal(ui: UI) {
    this.awaited = Math.max(0, this.awaited - 1);
    if (ui.route === emptyPlace) ui.back();
  }

  private async show(channelId?: string) {
    const { ui, root } = this;
    const id = channelId ?? (await this.waitForLine(() => this.broughtId));
    // Who has gone on meanwhile may be writing to somebody else.
    if (ui?.route !== emptyPlace) return;
    if (id && ui === root.ui) await this.open(id, this.fetchUnlessBrought(id));
    else this.fail(ui);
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

  private async fetchUnlessBrought(id: string) {
    const { root } = this;
    if (await this.waitForLine(() => root.chat.channels.has(id))) return;
    root.socket.renewToken();
    await getDirectsList(root);
    await joinChannel(root, id);
  }

  /** Nothing when it takes too long. */
  private async waitForLine<Brought>(look: () => Brought): Promise<Brought | undefined> {
    await when(() => Boolean(look()), { timeout: lineLimit }).catch(() => undefined);
    return look();
  }

  private fail(ui: UI) {
    ui.back();
    emitChatEvent(ChatEvent.DirectChatFailed);
  }
}
