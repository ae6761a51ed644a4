import { randomUUID, scryptSync, timingSafeEqual } from 'node:crypto';
import type { AppSettingsRecord } from '#chat/models/records.ts';
import { signJwt } from './jwt.ts';
import { Refusal } from '../http/module.ts';

interface Credentials {
  app_id?: string;
  username?: string;
  password?: string;
}

/** People who come to a chat on a page of its own. */
export class ChatAccounts {
  private readonly accounts = new Map<string, { subject: string; passwordHash: Buffer }>();
  private readonly openings = new Map<string, Partial<AppSettingsRecord>>();

  open(appId: string, access: Partial<AppSettingsRecord>) {
    this.openings.set(appId, access);
  }

  access(appId: string) {
    return this.openings.get(appId) ?? openToAll;
  }

  signUp({ app_id: appId = '', username = '', password }: Credentials) {
    if (!username) throw new Refusal(400, { code: 'bad_request' });
    const { accessChatGuest, accessUnregisteredUsers, accessRegister } = this.access(appId);
    const isAllowed = password === undefined ? accessChatGuest || accessUnregisteredUsers : accessRegister;
    if (!isAllowed) throw new Refusal(403, { code: 'forbidden' });

    const subject = randomUUID();
    if (password !== undefined) {
      const key = keyOf(appId, username);
      if (this.accounts.has(key)) throw new Refusal(409, { code: 'user_exists' });
      this.accounts.set(key, { subject, passwordHash: hash(password, subject) });
    }
    return grant(appId, subject, username);
  }

  signIn({ app_id: appId = '', username = '', password = '' }: Credentials) {
    const account = this.accounts.get(keyOf(appId, username));
    if (!account || !timingSafeEqual(account.passwordHash, hash(password, account.subject))) {
      throw new Refusal(401, { code: 'unauthorized' });
    }
    return grant(appId, account.subject, username);
  }
}

const openToAll: Partial<AppSettingsRecord> = { accessChatGuest: true, accessRegister: true };

const keyOf = (appId: string, username: string) => JSON.stringify([appId, username]);

const hash = (password: string, salt: string) => scryptSync(password, salt, 32, { N: 1024 });

const grant = (appId: string, subject: string, displayName: string) => ({
  access_token: signJwt({ type: 'chat', sub: subject, appId, displayName }, 24 * 60 * 60),
});
