/*
 * Lists, creates and revokes personal tokens. Each method returns the body or nothing rather than
 * the axios response, and on failure rejects with a plain `Error` that carries the failure's text
 * and keeps the original as its `cause`.
 */
import type { AxiosInstance } from 'axios';
import { rejectWithErrorText } from '../failures.ts';
import { SENT_ONCE } from '../httpBase.ts';
import { path } from '#shared/path.ts';

/** The user's personal API tokens. */
export class PersonalTokenApi {
  constructor(readonly api: AxiosInstance) {}

  @rejectWithErrorText()
  async getAllTokens(): Promise<{ items: PersonalTokenRecord[] }> {
    return (await this.api.get('auth/personal-tokens', { reads: 'items' })).data;
  }

  /** The only answer that holds the token itself. */
  @rejectWithErrorText()
  async createToken(label: string): Promise<PersonalTokenRecord & { token: string }> {
    return (await this.api.post('auth/personal-tokens', { label }, { ...SENT_ONCE, reads: 'token' })).data;
  }

  @rejectWithErrorText()
  async revokeToken(tokenId: string): Promise<void> {
    await this.api.delete(path`auth/personal-tokens/${tokenId}`);
  }
}

/**
 * Has no `token` field: `createToken` adds it in its own return type, so listed records don't
 * offer it.
 */
export interface PersonalTokenRecord {
  id: string;
  label: string;
  createdAt: string;
}
