import { action, computed, observable } from 'mobx';
import type { UserRecord } from './records.ts';

/** Somebody who writes in the chat. One object stands for a person for as long as the chat lives. */
export class ChatUser {
  readonly id: string;
  @observable accessor displayName = '';
  @observable accessor username = '';
  @observable accessor avatarUrl: string | null = null;
  @observable accessor role = '';
  @observable accessor isMuted = false;

  constructor(record: UserRecord) {
    this.id = String(record.id);
    this.replace(record);
  }

  /** The name of a colour of the avatar palette; a person keeps theirs. */
  @computed get getAvatarColor(): AvatarColor {
    const sum = Array.from(this.id).reduce((sum, letter) => sum + letter.codePointAt(0)!, 0);
    return avatarColors[sum % avatarColors.length]!;
  }

  /** Takes over a whole record: what it lacks is gone. */
  @action replace({ displayName, username, avatarUrl, role, isMuted }: UserRecord) {
    this.displayName = cutName(displayName);
    this.username = cutName(username);
    this.avatarUrl = avatarUrl ?? null;
    this.role = role ?? '';
    this.isMuted = isMuted ?? false;
  }

  @action setIsMuted(isMuted: boolean) {
    this.isMuted = isMuted;
  }
}

/** A name as it is drawn. People may choose one without end, which stops the page of everybody who sees it. */
export const cutName = (name: unknown) => String(name ?? '').slice(0, 200);

export const toChatUser = (record: UserRecord) => new ChatUser(record);

const avatarColors = [
  'AVATAR1_BURGUNDY',
  'AVATAR2_RED',
  'AVATAR3_DARK_PINK',
  'AVATAR4_PINK',
  'AVATAR5_GOLD',
  'AVATAR6_NAVY_GREEN',
  'AVATAR7_NAVY_BLUE',
  'AVATAR8_PURPLE',
] as const;
export type AvatarColor = (typeof avatarColors)[number];
