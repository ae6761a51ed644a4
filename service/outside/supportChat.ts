/*
 * Serves a script that plays a support chat inside the page. It waits for the page's queue of
 * early calls, puts up a widget object, carries out the queued calls in order and then announces
 * that it is ready. Every call, queued or direct, is written to a list that the widget exposes,
 * along with the messenger's state.
 */
import type { CreateModule } from '../http/module.ts';

/** Stands in for the script of the support chat: a small window that greets people by name and keeps what they write. */
export const supportChat: CreateModule = () => ({
  routes: [
    {
      method: 'GET',
      path: '/support/widget.js',
      handle: () => ({
        body: Buffer.from(`(${bringWidget.toString()})();`),
        headers: { 'content-type': 'text/javascript; charset=utf-8' },
      }),
    },
  ],
});

/** Runs in the page: it may need nothing from outside itself. */
function bringWidget() {
  type Call = (...values: never[]) => void;
  const page = globalThis as unknown as { carrotquest?: { messenger?: object }; carrotquestasync?: unknown[] };
  const person: { $name?: string } = {};
  const calls: [string, ...unknown[]][] = [];
  const messenger = { state: 'closed' };
  let chat: HTMLDialogElement | undefined;

  const makeChat = () => {
    const dialog = document.createElement('dialog');
    dialog.setAttribute('aria-label', 'Support');
    dialog.style.cssText =
      'position:fixed;inset:auto 24px 24px auto;z-index:9999;width:280px;padding:16px;border:0;border-radius:12px;' +
      'font:14px/20px sans-serif;color:#222;background:#fff;box-shadow:0 4px 24px #0004';
    dialog.innerHTML =
      '<p></p><ul></ul><form><input aria-label="Message" placeholder="Message"> <button>Send</button></form>' +
      '<form method="dialog"><button>Close</button></form>';
    dialog.querySelector('form')!.addEventListener('submit', (event) => {
      event.preventDefault();
      const input = dialog.querySelector('input')!;
      if (input.value)
        dialog.querySelector('ul')!.append(Object.assign(document.createElement('li'), { textContent: input.value }));
      input.value = '';
    });
    // Fires for the Close button too, since a form with method dialog closes the dialog around it.
    dialog.addEventListener('close', () => (messenger.state = 'closed'));
    document.body.append(dialog);
    return dialog;
  };

  const methods: Record<string, Call> = {
    connect() {},
    track() {},
    auth() {},
    identify: (properties: object) => void Object.assign(person, properties),
    onReady: (callback: () => void) => callback(),
    open() {
      // One dialog serves every opening, so messages written earlier are still listed.
      chat ??= makeChat();
      chat.querySelector('p')!.textContent = `Hello${person.$name ? `, ${person.$name}` : ''}! How can we help?`;
      chat.show();
      messenger.state = 'opened';
    },
  };
  const noted = Object.entries(methods).map(([name, run]) => [
    name,
    (...values: never[]) => {
      // Noted before it runs, so methods that do nothing, such as track, leave a trace as well.
      calls.push([name, ...values]);
      run(...values);
    },
  ]);

  // The page puts its queue up once this script has run.
  const takeOver = () => {
    const queue = page.carrotquestasync;
    if (!queue) return void setTimeout(takeOver, 20);
    const widget = { ...Object.fromEntries(noted), settings: {}, messenger, calls } as Record<string, Call>;
    page.carrotquest = widget as never;
    // The queue is flat, names and argument lists in turn: identify, [{ $name: 'Ann' }], open, []
    // makes two calls and greets with "Hello, Ann!". Names the widget doesn't have are passed
    // over.
    for (let index = 0; index < queue.length; index += 2) {
      widget[queue[index] as string]?.(...(queue[index + 1] as never[]));
    }
    document.dispatchEvent(new Event('carrotquest_ready'));
  };
  takeOver();
}
