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
  /** With whom talks were begun that the line has to bring before the last one is the latest. */
  private readonly people = new Set<string>();
  /** Requests for a talk. Each may be made more than once, and the line tells of every time. */
  private readonly unanswered = new Set<number>();
  private answerTimer: ReturnType<typeof setTimeout> | undefined;
  /** What the answers have called their talks. */
  private readonly named = new Set<string>();
  /** What it has brought of them. */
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
    // A page that was loaded anew since it opened this window can't announce what is begun there.
    const isInWindow = !this.root.settings.showCloseButton;
    if (isInWindow && !this.unanswered.size && !this.named.has(id)) return void this.open(id, joined);
    const settled = joined.catch(() => undefined);
    runInAction(() => this.brought.set(id, settled));
  }

  /** The chat begins anew, and goes on with what was there before. */
  leavePlace() {
    const { ui } = this.root;
    if (ui.route === emptyPlace) ui.back();
  }

  private handleNews({ request, person, state, channelId }: DirectChatNews) {
    if (state === 'requested') return this.begin(request, person);
    // This window was loaded anew since.
    if (!this.unanswered.delete(request)) return;
    if (!this.unanswered.size) clearTimeout(this.answerTimer);
    const id = channelId ? String(channelId) : undefined;
    if (id) this.named.add(id);
    if (state === 'created') return void this.show(request, id);
    this.people.delete(person);
    if (request === this.latest) this.leavePlace();
  }

  private begin(request: number, person: string) {
    this.latest = request;
    this.unanswered.add(request);
    clearTimeout(this.answerTimer);
    this.answerTimer = setTimeout(() => {
      this.unanswered.clear();
      void this.show(request);
    }, answerLimit);
    const { ui } = this.root;
    if (ui.route !== emptyPlace && this.brought.size >= this.people.size) {
      this.people.clear();
      runInAction(() => this.brought.clear());
    }
    this.people.add(person);
    this.ui = ui;
    ui.setPlace(emptyPlace);
  }

  private async show(request: number, channelId?: string) {
    const { ui, root } = this;
    const id = await this.find(channelId);
    if (request !== this.latest) return;
    // What is still missing will hardly come.
    if (!id) this.people.clear();
    if (ui !== root.ui) return emitChatEvent(ChatEvent.DirectChatFailed);
    // Who has gone on meanwhile may be writing to somebody else.
    if (ui.route !== emptyPlace) return;
    if (id) await this.open(id, this.joinBrought(id));
    else this.fail(ui);
  }

  private async find(channelId = ''): Promise<string | undefined> {
    const { root, brought, people } = this;
    const isComplete = () => brought.size >= Math.max(1, people.size);
    await when(() => brought.has(channelId) || isComplete(), { timeout: lineLimit }).catch(() => undefined);
    if (channelId && !brought.has(channelId)) {
      root.socket.renewToken();
      await Promise.allSettled([getDirectsList(root), joinChannel(root, channelId)]);
    }
    if (root.chat.channels.get(channelId)?.type === ChannelType.Direct || brought.has(channelId)) return channelId;
    // The service names talks otherwise than the chat does, or not at all: it is the last one that the line has brought.
    return isComplete() ? [...brought.keys()].filter((id) => !this.named.has(id)).at(-1) : undefined;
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
