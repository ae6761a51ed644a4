import { action, observable, observableRef, runInAction } from 'mobx';
import type { ChatLanguage, ChatVisualState } from '../boundary.ts';
import { isMobileDevice } from '../device.ts';

/** The first segment of every route. */
export const ChatRoute = {
  Login: 'login',
  Signup: 'signup',
  Profile: 'profile',
  Channels: 'channels',
  Direct: 'direct',
  Users: 'users',
  Polls: 'polls',
  CreatePoll: 'create_poll',
  PollResultDetail: 'poll_result_detail',
  PollResultOpenEndedDetail: 'poll_result_open_ended_detail',
} as const;

const startOfToday = () => new Date().setHours(0, 0, 0, 0);
const defaultLanguage: ChatLanguage = globalThis.navigator?.language?.includes('ru') ? 'ru' : 'en';

/** Which screen the chat shows, and how. */
export class UI {
  /** A name of `ChatRoute`, and after a slash its parameters: "channels/17". Empty before the first one. */
  @observable accessor route = '';
  /** External id of the channel that the client has opened. */
  @observable accessor channelId = '';
  @observable accessor parentChannelId = '';
  @observable accessor lang = defaultLanguage;
  /** What the current route names: `id` of a channel, `pollId`. */
  @observableRef accessor params: Readonly<Record<string, string>> = {};
  @observable accessor isVisible = false;
  @observable accessor chatVisualState: ChatVisualState = 'hidden';
  /** When the present day began, in ms since the epoch. */
  @observable accessor today = startOfToday();
  @observableRef accessor messageListDimensions: DOMRectReadOnly | null = null;
  readonly isMobile = isMobileDevice;

  /** Scrolls the list to the message at an index; the list brings it. */
  jumpToMessage: (index: number) => void = () => {};
  /** Newest first. */
  private routeHistory: string[] = [];
  /** Nobody comes back to the newest one. */
  private isAtPlace = false;

  /** Keeps `today` right until the returned function is called. One timer for midnight would be late after a sleep. */
  followDays() {
    const timer = setInterval(() => runInAction(() => (this.today = startOfToday())), 1000);
    return () => clearInterval(timer);
  }

  @action setRoute(route: string) {
    if (this.isAtPlace) this.routeHistory.shift();
    this.isAtPlace = false;
    this.route = route;
    this.routeHistory.unshift(route);
  }

  /** Shows the empty place of a talk that has yet to be joined. The next route takes it. */
  @action setPlace(route: string) {
    this.setRoute(route);
    this.isAtPlace = true;
  }

  /** To the screen before this one; from the first one, or when that was the sign-in, to the list of channels. */
  @action back() {
    this.isAtPlace = false;
    this.routeHistory.shift();
    const [earlier] = this.routeHistory;
    if (earlier && earlier !== ChatRoute.Login) this.route = earlier;
    else this.setRoute(ChatRoute.Channels);
  }

  @action setChannelId(channelId: string) {
    this.channelId = channelId;
  }
  @action setParentChannelId(channelId: string) {
    this.parentChannelId = channelId;
  }
  @action setLang(lang: ChatLanguage) {
    this.lang = lang;
  }
  @action setParams(params: Readonly<Record<string, string>>) {
    this.params = params;
  }
  @action setIsVisible(isVisible: boolean) {
    this.isVisible = isVisible;
  }
  @action setChatVisualState(state: ChatVisualState) {
    this.chatVisualState = state;
  }
  @action setMessageListDimensions(dimensions: DOMRectReadOnly | null) {
    this.messageListDimensions = dimensions;
  }
  setJumpToMessage(jumpToMessage: (index: number) => void) {
    this.jumpToMessage = jumpToMessage;
  }
}
