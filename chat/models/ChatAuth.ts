import { action, computed, observable, observableRef } from 'mobx';
import { chatHttp } from '../api/ChatHttp.ts';
import { type ChatUser, toChatUser } from './ChatUser.ts';
import { ChatUserRole, type UserRecord } from './records.ts';
import type { Root } from './Root.ts';

/** The signed-in chat user. */
export class ChatAuth {
  /** Absent until the first answer that names them. */
  @observableRef accessor me: ChatUser | undefined;
  @observable accessor appId = '';
  @observable accessor accessToken = '';

  constructor(private readonly root: Root) {}

  @computed get isModerator() {
    return this.me?.role === ChatUserRole.Moderator;
  }

  @computed get isAuthorized() {
    return this.accessToken !== '';
  }

  /** People without an account come in as guests, unasked, when the application wants no account from anybody. */
  @computed get isAnonymousAllowed() {
    const { accessUnregisteredUsers, accessRegister, accessChatGuest } = this.root.settings;
    return accessUnregisteredUsers && !accessRegister && !accessChatGuest;
  }

  @action setMe(record: UserRecord) {
    this.me = toChatUser(record);
  }

  /** The package's requests go out with it from here on. */
  @action setAccessToken(accessToken: string) {
    this.accessToken = accessToken;
    chatHttp.userToken = accessToken;
  }

  @action setAppId(appId: string) {
    this.appId = appId;
  }
}
