import type { Plugin } from 'vite';

/**
 * Has the pages ask again for the scripts and styles that they name themselves: one lost request would leave them empty.
 * The client loads what comes later, and does so by itself (client/src/modules/Chunks/).
 */
export const firstFiles: Plugin = {
  name: 'first-files',
  apply: 'build',
  transformIndexHtml: {
    // Before these files are added: no script runs until the styles above it have come or failed.
    order: 'pre',
    handler: () => [{ tag: 'script', children: `(${askAgain})();`, injectTo: 'head' }],
  },
};

/** Runs in the page, as it stands here. */
function askAgain() {
  const maxTries = 3;
  const pauseMs = 1000;
  const triesOfStyles: Record<string, number> = {};
  // Until the client runs, nobody loses anything by a reload.
  let isStarting = true;

  const loadPage = () => {
    // Kept where the next load finds it.
    const reloads = (history.state?.reloads ?? 0) + 1;
    if (!isStarting || !navigator.onLine || reloads > maxTries) return;
    isStarting = false;
    history.replaceState({ ...history.state, reloads }, '');
    // Requests that hang would hold up the new ones.
    stop();
    location.reload();
  };

  const loadStyles = (link: HTMLLinkElement) => {
    // What is first heard of later belongs to the client.
    const tries = (triesOfStyles[link.href] ??= isStarting ? 0 : maxTries);
    if (tries >= maxTries) return;
    triesOfStyles[link.href] = tries + 1;
    const replace = () => link.replaceWith(link.cloneNode());
    if (navigator.onLine) setTimeout(replace, pauseMs);
    else addEventListener('online', replace, { once: true });
  };

  // The last script. It fails too if it lacks one of the others, but some browsers find that again.
  const isClient = (target: EventTarget | null) =>
    target === [...document.querySelectorAll('script[type=module]')].at(-1);

  const onError = ({ target }: Event) => {
    if (target instanceof HTMLLinkElement && target.rel === 'stylesheet') loadStyles(target);
    if (isClient(target)) setTimeout(loadPage, pauseMs);
  };
  document.addEventListener('error', onError, true);
  const onLoad = ({ target }: Event) => {
    if (!isClient(target)) return;
    isStarting = false;
    // The next time counts anew.
    if (history.state?.reloads) history.replaceState({ ...history.state, reloads: 0 }, '');
  };
  document.addEventListener('load', onLoad, true);
  // What was on its way when the network changed may neither come nor fail.
  addEventListener('online', () => setTimeout(loadPage, pauseMs));
}
