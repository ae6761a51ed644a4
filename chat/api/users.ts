/*
 * Requests about people: fetching their records, muting, signing in and saving one's own profile.
 * `login` and `signup` share `signIn`, which stores the token in `root.auth`; they and
 * `saveProfile` throw on failure so that the caller can react, while `fetchUsers` and the mute
 * calls only log it.
 */
import { path } from '#shared/path.ts';
import { chatLogger } from '../ChatLogger.ts';
import type { UserRecord } from '../models/records.ts';
import type { Root } from '../models/Root.ts';
import { updateRequest, writeRequest } from './ChatHttp.ts';
import { fireAndForget } from './fireAndForget.ts';

/** None when it fails; they stay "Loading..." until a later record of theirs comes. */
export async function fetchUsers(ids: string[]): Promise<UserRecord[]> {
  try {
    return (await writeRequest<UserRecord[] | null>('users/fetch', { ids })) ?? [];
  } catch (error) {
    chatLogger.error('Failed to fetch users', { case: 'fetchUsers', error });
    return [];
  }
}

export function muteUser(userId: string) {
  const request = writeRequest(path`users/${userId}/mute`);
  fireAndForget(request, 'Failed to mute user', { case: 'muteUser', userId });
}

export function unmuteUser(userId: string) {
  const request = writeRequest(path`users/${userId}/unmute`);
  fireAndForget(request, 'Failed to unmute user', { case: 'unmuteUser', userId });
}

export const login = (root: Root, username: string, password: string) => signIn(root, 'login', { username, password });

/** A guest has no password. */
export const signup = (root: Root, username: string, password?: string) =>
  signIn(root, 'signup', { username, password });

async function signIn(root: Root, name: 'login' | 'signup', person: { username: string; password?: string }) {
  const { auth } = root;
  const { appId } = auth;
  try {
    // For a guest `password` is undefined, and JSON leaves such a field out of the body.
    const { access_token } = await writeRequest<{ access_token: string }>(name, { app_id: appId, ...person });
    auth.setAccessToken(access_token);
  } catch (error) {
    chatLogger.error(`Failed to ${name}`, { case: name, error, appId });
    throw error;
  }
}

/** An empty field stays as it is. */
export async function saveProfile(root: Root, displayName: string, avatarUrl: string) {
  try {
    // An empty string is falsy and adds no field: a name of 'Ann' with an empty avatar sends only
    // `{ displayName: 'Ann' }`. An avatar therefore can't be cleared through this call.
    const fields = { ...(displayName && { displayName }), ...(avatarUrl && { avatarUrl }) };
    root.auth.setMe(await updateRequest<UserRecord>('profile', fields));
  } catch (error) {
    chatLogger.error('Failed to save profile', { case: 'saveProfile', error });
    throw error;
  }
}
