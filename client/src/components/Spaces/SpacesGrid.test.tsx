// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import { redirectTo } from '#modules/Branding/appLinks.ts';
import { rootStore } from '#modules/Root/RootStore.ts';
import { spacesListStore } from '#modules/Space/SpacesListStore.ts';
import { SpaceRole } from '#shared/roles.ts';
import { ConfirmDialogContext, type ConfirmationRequest } from '#ui-kit/components/ConfirmDialog.tsx';
import { SpacesGrid } from './SpacesGrid.tsx';

// No service answers here, and nothing has a size.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
vi.mock('virtua', () => ({
  Virtualizer: ({ data, children }: { data: unknown[]; children(row: unknown): ReactNode }) => data.map(children),
}));
// Spying keeps the module's real functions; the next line replaces redirectTo alone, so a test can
// check the calls without leaving the page.
vi.mock('#modules/Branding/appLinks.ts', { spy: true });
vi.mocked(redirectTo).mockImplementation(() => {});
// Tells React that updates here are wrapped in act; without it React warns about the environment.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

const { space: api } = pelQuintApiClient;
const spaces = ['Art', 'Music'].map((name) => ({ id: name, name, roleInSpace: SpaceRole.Owner }));
/**
 * Accepts every confirmation at once, so pressing "delete-space" goes straight on to the deletion.
 */
const agree = { openDialog: ({ onAccept }: ConfirmationRequest) => void onAccept(), closeDialog() {} };

let root: Root;
beforeEach(async () => {
  vi.spyOn(api, 'fetchSpaces').mockResolvedValue({ data: { items: spaces, total: 2 } } as never);
  vi.spyOn(rootStore.paymentStore, 'getCurrentPlan').mockResolvedValue(null);
  // The list store is shared by all tests of the file, so a dialog left open by one would
  // otherwise be drawn in the next.
  spacesListStore.setSpaceToEdit(null);
  await spacesListStore.fetchSpaces();
  document.body.innerHTML = '<div id="root"></div>';
  root = createRoot(document.getElementById('root')!);
  await act(async () =>
    root.render(
      <MemoryRouter>
        <ConfirmDialogContext value={agree}>
          <SpacesGrid />
        </ConfirmDialogContext>
      </MemoryRouter>,
    ),
  );
});
afterEach(() => act(() => root.unmount()));

/**
 * The cards repeat the same button id, so the buttons are found by attribute and picked by
 * position: 0 is Art and 1 is Music.
 */
const press = (id: string, nth = 0) =>
  act(async () => document.querySelectorAll<HTMLElement>(`[id="${id}-icon-button"]`)[nth]!.click());
const name = () => document.querySelector<HTMLInputElement>('#space-name-input');
const type = (text: string) =>
  act(async () => {
    // React remembers the value assigned through the input's own property and would ignore the
    // event as no change. The setter of the prototype goes round that memory, so the input event
    // reaches onChange.
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(name(), text);
    name()!.dispatchEvent(new Event('input', { bubbles: true }));
  });

/** Lets the answers to an operation wait; each has its number. */
function hold(operation: 'getSpaceById' | 'updateSpace' | 'deleteSpace') {
  const answers: (() => void)[] = [];
  vi.spyOn(api, operation).mockImplementation((space: unknown): Promise<any> => {
    const answer = { data: spaces.find(({ id }) => id === space) };
    // The promise stays open until its resolver is called. Calls are queued in order, so answering
    // number 1 before number 0 is possible too.
    return new Promise((resolve) => answers.push(() => resolve(answer)));
  });
  return (nth = 0) => act(async () => answers[nth]!());
}

const deleteAndClose = async () => {
  await press('edit-space');
  await press('delete-space');
  await press('dialog-close');
};

test.each([
  ['"Edit"', 'getSpaceById', () => press('edit-space')],
  [
    'a save',
    'updateSpace',
    async () => {
      await press('edit-space');
      await type('Arts');
      await press('create-or-save-space');
      await press('dialog-close');
    },
  ],
  ['a deletion', 'deleteSpace', deleteAndClose],
  [
    'the deletion of the last one',
    'deleteSpace',
    async () => {
      await act(async () => spacesListStore.setSpaces(spaces.slice(0, 1)));
      await deleteAndClose();
    },
  ],
] as const)('a late answer to %s leaves the new space that was begun meanwhile', async (_, operation, begin) => {
  vi.spyOn(api, 'getSpaceById').mockResolvedValue({ data: spaces[0] } as never);
  // Comes after the mock above, because for 'getSpaceById' it has to replace the immediate answer.
  // For the other operations that answer stays and lets the edit dialog open at once.
  const answer = hold(operation);
  await begin();
  await press('grid-add');
  await type('English');
  // The held answer arrives only now, with the dialog of the new space open and filled in. It must
  // neither close nor overwrite that dialog, nor redirect.
  await answer();
  expect(name()?.value).toBe('English');
  expect(redirectTo).not.toHaveBeenCalled();
});

test.each([
  ['the card that was pressed last opens', [0, 1], [undefined, 'Music']],
  ['a second press on a card opens it as well, and once', [0, 0], ['Art', undefined]],
])('%s', async (_, presses, expected) => {
  const answer = hold('getSpaceById');
  // Both presses come before any answer. With [0, 1] the answer for Art finds Music wanted and
  // shows nothing, then Music opens. With [0, 0] the first answer opens Art and uses up the wish,
  // so the second opens nothing.
  for (const nth of presses) await press('edit-space', nth);
  const shown: unknown[] = [];
  for (const nth of presses.keys()) {
    await answer(nth);
    shown.push(name()?.value);
    // Closing in between matters: an open dialog would by itself keep the second answer out, and
    // the test would not show that the wish was used up.
    if (name()) await press('dialog-close');
  }
  expect(shown).toEqual(expected);
});
