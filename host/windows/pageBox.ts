import type { MessageBox, Runtime, RuntimeWindow } from '../runtime/runtime.ts';

/** Who types when it opens may press the default button by that: it must be the harmless one. */
export type PageBox = Omit<MessageBox, 'parent' | 'signal' | 'isUnexpected'>;

/**
 * Shows a native box that a page has asked for. Answers the pressed button, or nothing when the box went without one: by
 * the handle, or because the page has gone.
 */
export async function showPageBox(
  runtime: Runtime,
  page: RuntimeWindow | undefined,
  title: string | undefined,
  box: PageBox,
  abortController = new AbortController(),
): Promise<number | undefined> {
  const { signal } = abortController;
  const parent = createMessageParentWindow(runtime, page, title, abortController);
  try {
    const button = await runtime.showMessageBox({ ...box, parent, signal, isUnexpected: true });
    return signal.aborted ? undefined : button;
  } finally {
    if (!parent.isClosed) parent.destroy();
  }
}

const dismissals = ['closed', 'loaded', 'linkPointed'] as const;

/** The invisible window to which the box belongs. */
function createMessageParentWindow(
  runtime: Runtime,
  page: RuntimeWindow | undefined,
  title: string | undefined,
  abortController: AbortController,
) {
  const parent = runtime.createBoxParent(title);
  const dismiss = () => {
    abortController.abort('parent closed');
    if (!parent.isClosed) parent.destroy();
  };
  for (const event of dismissals) page?.on(event, dismiss);
  parent.once('closed', () => {
    abortController.abort('closed');
    for (const event of dismissals) page?.off(event, dismiss);
  });
  return parent;
}
