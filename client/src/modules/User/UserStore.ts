import type { AuthStore } from '../Auth/AuthStore.ts';

/** The signed-in person. */
export class UserStore {
  constructor(readonly auth: AuthStore) {}
}
