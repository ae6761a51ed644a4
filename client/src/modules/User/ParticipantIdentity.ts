import { action, compareStructural, computed, observable } from 'mobx';
import { t } from '#locales/i18n.ts';
import { addDiagnostics } from '#shared/diagnostics.ts';
import { getLocalStorageItem, removeLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { urlQueryService } from '#shared/urlQueryService.ts';
import type { UserStore } from './UserStore.ts';

interface Contacts {
  username?: string;
  email?: string;
  phone?: string;
}

/**
 * The name and contacts that the participant goes by: what was typed here, else what the page's address, the account
 * or an earlier visit says.
 */
export class ParticipantIdentity {
  /** Undefined until they are set here; an empty one is a choice too. */
  @observable accessor _username: string | undefined;
  @observable accessor _email: string | undefined;
  @observable accessor _phone: string | undefined;
  /** Another name than the last one is another person at the same computer: earlier contacts are not theirs. */
  @observable accessor isSomebodyElse = false;

  private readonly userStore: Pick<UserStore, 'username' | 'email' | 'phone'>;

  constructor({ userStore }: { userStore: Pick<UserStore, 'username' | 'email' | 'phone'> }) {
    this.userStore = userStore;
  }

  @computed get username(): string {
    return this.rawUsername || this.getDefaultName();
  }

  @computed get rawUsername(): string {
    return this._username ?? this.getParticipantField('username');
  }

  @computed get isDefaultName(): boolean {
    return !this.rawUsername;
  }

  @computed get email(): string {
    return this._email ?? this.getParticipantField('email');
  }

  @computed get phone(): string {
    return this._phone ?? this.getParticipantField('phone');
  }

  @computed({ equals: compareStructural }) get fromUrl(): Contacts {
    const { participantName, email, phone } = urlQueryService.userParams;
    return { username: participantName, email, phone };
  }

  @computed({ equals: compareStructural }) get fromUser(): Contacts {
    const { username, email, phone } = this.userStore;
    return { username, email, phone };
  }

  @computed({ equals: compareStructural }) get fromLocalStorage(): Contacts {
    return { username: readText('username'), email: readText('email'), phone: readText('phone') };
  }

  getParticipantField(name: keyof Contacts): string {
    const known = this.fromUrl[name] || this.fromUser[name];
    return known || (!this.isSomebodyElse && this.fromLocalStorage[name]) || '';
  }

  getDefaultName(): string {
    return t('common.guest');
  }

  @action setUsername(username: string, isSaved = true) {
    this._username = username;
    if (isSaved) rememberUsername(username);
    addDiagnostics({ participantName: username });
  }

  @action setEmail(email: string) {
    this._email = email;
    setLocalStorageItem('email', email);
    addDiagnostics({ email });
  }

  @action setPhone(phone: string) {
    this._phone = phone;
    setLocalStorageItem('phone', phone);
    addDiagnostics({ phone });
  }

  /** Takes what is given; an emptied field counts, so that nothing is sent which the person took out. */
  @action setInfo({ username, email, phone }: Contacts) {
    if (username !== undefined && username !== (readText('username') ?? '')) {
      this.isSomebodyElse = true;
      this._email = undefined;
      this._phone = undefined;
    }
    if (username !== undefined) this._username = username;
    if (email !== undefined) this._email = email;
    if (phone !== undefined) this._phone = phone;

    this.saveToLocalStorage();
    addDiagnostics({ participantName: this.username, email: this.email, phone: this.phone });
  }

  saveToLocalStorage() {
    if (!this.isDefaultName) rememberUsername(this.username);
    else if (this._username === '') rememberUsername('');
    setLocalStorageItem('email', this.email);
    setLocalStorageItem('phone', this.phone);
  }
}

/** What stands there may be years old: a number in a place for text would end the page of every room. */
function readText(key: string) {
  const stored = getLocalStorageItem(key);
  return typeof stored === 'string' ? stored : undefined;
}

function rememberUsername(username: string) {
  if (username) setLocalStorageItem('username', username);
  else removeLocalStorageItem('username');
}
