/*
 * Checks what a space store does with invites, roles and a load that fails. The store calls the
 * shared API client directly, so the tests spy on that client's methods and restore them after
 * each test. Only the metrics are handed in, as a bare mock that shows whether an activation was
 * tracked.
 */
import { AxiosError, type AxiosResponse } from 'axios';
import { afterEach, expect, test, vi } from 'vitest';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { eventBus } from '../Bus/eventBus.ts';
import type { Metrics } from '../Telemetry/Metrics.ts';
import { SpaceStore } from './SpaceStore.ts';

const trackInviteActivation = vi.fn();
const createStore = () => new SpaceStore({ marketing: { trackInviteActivation } } as unknown as Metrics);
/**
 * Without a status the error carries no response, as when a request gets no answer at all.
 */
const refused = (status?: number) =>
  new AxiosError('refused', undefined, undefined, undefined, status ? ({ status } as AxiosResponse) : undefined);

afterEach(() => vi.restoreAllMocks());

// The last row has no status to look up, so it falls back to the general code.
test.each([
  [404, 'invite_expired_or_not_exist'],
  [409, 'invite_conflict'],
  [undefined, 'something_went_wrong'],
])('an invite answered %s shows "%s"', async (status, code) => {
  vi.spyOn(pelQuintApiClient.invite, 'activateInvite').mockRejectedValue(refused(status));
  const post = vi.spyOn(eventBus, 'post');
  const store = createStore();

  expect(await store.activateSpaceInvite('space', 'invite')).toBe(false);
  expect(post).toHaveBeenCalledWith('app_error', code);
  expect(store.isInviteActivated).toBe(false);
  expect(trackInviteActivation).not.toHaveBeenCalled();
});

test('who signs up as a moderator of the inviting space needs no first space', async () => {
  // Only that the promise resolves matters here; the store does not use the value.
  vi.spyOn(pelQuintApiClient.invite, 'activateInvite').mockResolvedValue(true as never);
  vi.spyOn(pelQuintApiClient.user, 'checkIsSpaceModerator').mockResolvedValue(true);
  const store = createStore();
  const signUp = { email: 'a@b.example', inviteId: 'invite', inviteSpaceId: 'space' };

  // An empty space id counts as no invite, so this call returns before anything is activated.
  expect(await store.activateSpaceInviteForJustSignedUpUser({ ...signUp, inviteSpaceId: '' })).toEqual({
    spaceId: undefined,
    skipInitialSpaceCreation: false,
  });
  expect(await store.activateSpaceInviteForJustSignedUpUser(signUp)).toEqual({
    spaceId: 'space',
    skipInitialSpaceCreation: true,
  });
  expect(store.isInviteActivated).toBe(true);
});

test('owners and moderators administer a space, and a failed load keeps the last one', async () => {
  // An answer with an error but no data: loadSpaceInfo logs it and leaves space 5 in place.
  vi.spyOn(pelQuintApiClient.space, 'getSpaceById').mockResolvedValue({ error: 'not_found' } as never);
  const store = createStore();
  expect([store.isSpaceOwner, store.isSpaceAdmin, store.chatToken]).toEqual([false, false, undefined]);

  store.setSpaceInfo({ space: { id: '5', name: 'Five', roleInSpace: 'role_space_moderator' } });
  await store.loadSpaceInfo('6');
  expect([store.isSpaceOwner, store.isSpaceAdmin, store.space?.id]).toEqual([false, true, '5']);
});
