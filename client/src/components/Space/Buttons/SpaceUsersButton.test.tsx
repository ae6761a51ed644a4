// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { SpaceRole } from '#shared/roles.ts';
import { CommonSnackbar } from '#ui-kit/components/Snackbar/CommonSnackbar.tsx';
import { hasToast } from '#ui-kit/toasts.tsx';
import { tellLinkCopied } from './linkNotice.ts';
import { SpaceUsersButton } from './SpaceUsersButton.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// React expects this flag wherever `act` is used, and warns without it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

let root: Root;
// Unmounting runs the clean-up of effects, so one test's components don't react to the next one's
// changes.
afterEach(() => act(() => root.unmount()));

/**
 * The async `act` also lets promises that are already settled run on, so the next line sees their
 * outcome. A selector that finds nothing throws here.
 */
const click = (selector: string) => act(async () => document.querySelector<HTMLElement>(selector)!.click());
/**
 * Gives a pair, moderator first and user second: [true, false] would mean that only moderators may
 * be invited.
 */
const canInvite = () =>
  ['moderator', 'user'].map((role) => !document.querySelector<HTMLButtonElement>(`#invite-${role} button`)!.disabled);

/** Opens the menu before the service has said who the person is. */
async function open(members: object[]) {
  // The members are answered at once while the id is still empty, which sets the order that the
  // first test is about.
  vi.spyOn(pelQuintApiClient.space, 'getUsers').mockResolvedValue({ data: { items: members } } as never);
  // Observable, so that setting the id later makes the observers render again.
  const userStore = observable({ id: '' });
  const stores = { userStore, spaceStore: { space: { id: 'S' } }, uiStore: {} };
  document.body.innerHTML = '<div id="root"></div>';
  root = createRoot(document.getElementById('root')!);
  await act(async () =>
    root.render(
      <StoresContext value={stores as never}>
        <SpaceUsersButton disabled={false} />
        <CommonSnackbar />
      </StoresContext>,
    ),
  );
  await click('#invite-icon-button');
  // Handed back instead of run, so each test decides when the profile arrives.
  return () => act(async () => runInAction(() => (userStore.id = 'me')));
}

test.each([
  ['an owner may invite', [{ id: 'me', role: SpaceRole.Owner }], [true, true]],
  ['a participant may not', [{ id: 'me', role: SpaceRole.User }], [false, false]],
  ['nor may who is no member', [{ id: 'other', role: SpaceRole.Owner }], [false, false]],
])('%s, also when the profile comes after the members', async (_, members, expected) => {
  const hearProfile = await open(members);
  // With the id still empty, even the owner's entries must rest.
  expect(canInvite()).toEqual([false, false]);
  await hearProfile();
  expect(canInvite()).toEqual(expected);
});

test('no second link is made while the first one is on its way', async () => {
  const hearProfile = await open([{ id: 'me', role: SpaceRole.Owner }]);
  await hearProfile();
  vi.spyOn(pelQuintApiClient.invite, 'createInvite').mockResolvedValue('I');
  // Set by the promise's executor, which runs at once, so it is there before the first click.
  let fail!: (error: Error) => void;
  vi.spyOn(navigator.clipboard, 'write').mockReturnValue(new Promise((_, reject) => (fail = reject)));
  await click('#invite-moderator');
  // The choice has closed the menu; it is opened again to look at its entries.
  await click('#invite-icon-button');
  expect(canInvite()).toEqual([false, false]);
  // Whoever presses all the same sees that nothing came of it.
  await click('#invite-user');
  expect(document.querySelector('#invite-icon-button')!.getAttribute('aria-expanded')).toBe('true');
  // The refusal sends the hook to its second way of copying. However that ends, the entries must
  // be free again.
  await act(async () => fail(new Error('refused')));
  expect(canInvite()).toEqual([true, true]);
});

test('what is said of the last link goes before the next one is there', async () => {
  const hearProfile = await open([{ id: 'me', role: SpaceRole.Owner }]);
  await hearProfile();
  const isTold = () => hasToast('linkCopied');
  // One spy serves both links: the first write is done at once, the second waits for `finish`.
  const write = vi.spyOn(navigator.clipboard, 'write').mockResolvedValue();
  vi.spyOn(pelQuintApiClient.invite, 'createInvite').mockResolvedValue('I');
  await click('#invite-moderator');
  expect(isTold()).toBe(true);
  let finish!: () => void;
  write.mockReturnValue(new Promise((resolve) => (finish = resolve)));
  await click('#invite-icon-button');
  await click('#invite-user');
  // The old notice has to go at the click, while the new link is still being written.
  expect(isTold()).toBe(false);
  await act(async () => finish());
  expect(isTold()).toBe(true);
});

test('an invitation that comes late leaves the link that was copied meanwhile', async () => {
  const hearProfile = await open([{ id: 'me', role: SpaceRole.Owner }]);
  await hearProfile();
  let answer!: (id: string) => void;
  // Calls left from earlier tests are dropped, as the count is checked below.
  const create = vi
    .spyOn(pelQuintApiClient.invite, 'createInvite')
    .mockClear()
    .mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const copied: unknown[] = [];
  // Reads the text as a clipboard would. When the promise of the text is rejected, nothing is
  // added to the list.
  vi.spyOn(navigator.clipboard, 'write').mockImplementation(async ([item]) => {
    copied.push(await item!.getType('text/plain'));
  });
  await click('#invite-user');
  // Stands for a link copied elsewhere while the invitation is still being made.
  await act(async () => tellLinkCopied());
  await act(async () => answer('I'));
  expect(copied).toEqual([]);
  // A second call would mean that the other way of copying had been tried for a link that is out
  // of date.
  expect(create).toHaveBeenCalledOnce();
  // The notice of the other link stays, and the invitation that was overtaken isn't reported as a
  // failure.
  expect([hasToast('linkCopied'), hasToast('inviteLinkFailed')]).toEqual([true, false]);
});
