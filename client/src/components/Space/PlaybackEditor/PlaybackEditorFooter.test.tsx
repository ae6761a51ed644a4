// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { expect, test, vi } from 'vitest';
import type { PlaybackEditorStore } from '#modules/Event/PlaybackEditorStore.ts';
import { ConfirmDialogContext, type ConfirmationRequest } from '#ui-kit/components/ConfirmDialog.tsx';
import { PlaybackEditorProvider } from './editorContext.ts';
import { PlaybackEditorFooter } from './PlaybackEditorFooter.tsx';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

// Both removals succeed; they differ only in whether the editor still has its playback when the
// answer comes.
test.each([
  ['leads whoever waits for it to the list', false, '/space/S/playbacks'],
  ['leads nobody there who has left the editor meanwhile', true, '/'],
])('a removal %s', async (_, hasLeft, expected) => {
  const editor = {
    playback: { id: 'P', spaceId: 'S' } as object | null,
    async removePlayback() {
      // Does what leaving does to the store, right in the middle of the removal.
      if (hasLeft) editor.playback = null;
      return { data: true };
    },
  };
  // Accepts at once, so the click on the button goes straight on to the removal.
  const confirm = { openDialog: ({ onAccept }: ConfirmationRequest) => void onAccept(), closeDialog: vi.fn() };
  // Starts at `/`, where the footer stands. The second route takes any other path, so that the
  // list has somewhere to open without being drawn.
  const router = createMemoryRouter([
    { path: '/', element: <PlaybackEditorFooter /> },
    { path: '*', element: null },
  ]);
  const page = document.createElement('div');
  const root = createRoot(page);
  act(() =>
    root.render(
      <ConfirmDialogContext value={confirm}>
        <PlaybackEditorProvider value={editor as unknown as PlaybackEditorStore}>
          <RouterProvider router={router} />
        </PlaybackEditorProvider>
      </ConfirmDialogContext>,
    ),
  );
  // The asynchronous `act` also waits for the promises behind the click; a plain one would let the
  // path be compared before the removal has answered.
  await act(async () => page.querySelector<HTMLButtonElement>('#remove-icon-button')!.click());
  expect(router.state.location.pathname).toBe(expected);
  act(() => root.unmount());
});
