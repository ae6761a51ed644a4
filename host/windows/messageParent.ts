import type { BoxParent, Runtime, RuntimeWindow } from '../runtime/runtime.ts';

/**
 * The invisible window to which one native box belongs. When the page that asked for the box has gone, the handle is
 * aborted and the box closes with an answer like any other: act on an answer only if the handle has not been aborted,
 * then destroy the window.
 */
export interface MessageParent {
  window: BoxParent;
  abortController: AbortController;
}

const dismissals = ['closed', 'loaded', 'linkPointed'] as const;

export function createMessageParent(runtime: Runtime, page: RuntimeWindow | undefined, title?: string): MessageParent {
  const window = runtime.createBoxParent(title);
  const abortController = new AbortController();
  const dismiss = () => {
    abortController.abort('parent closed');
    if (!window.isClosed) window.destroy();
  };
  for (const event of dismissals) page?.on(event, dismiss);
  window.once('closed', () => {
    abortController.abort('closed');
    for (const event of dismissals) page?.off(event, dismiss);
  });
  return { window, abortController };
}
