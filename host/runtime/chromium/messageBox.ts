/*
 * Builds small HTML pages for message and save boxes and waits for what the user chooses in them.
 * Each page holds a promise named `answered`, which its buttons, its form or the Escape key fulfil
 * through answer(). runBox evaluates that promise over the debugging protocol, so the reply to
 * that one call is the user's choice. askForPath gets its pages shown by the caller's `ask` and
 * repeats until the path is free.
 */
import { existsSync } from 'node:fs';
import { homedir } from 'node:os';
import { join, parse } from 'node:path';
import type { MessageBox } from '../runtime.ts';
import { ChromiumWindow } from './ChromiumWindow.ts';

/** Shows the box in a window that has just been opened with its page. Answers nothing when it is closed without one. */
export async function runBox<Answer>(
  window: ChromiumWindow,
  { parent, signal }: Pick<MessageBox, 'parent' | 'signal'>,
): Promise<Answer | undefined> {
  // A page whose window has gone answers no more.
  const closed = new Promise<undefined>((resolve) => window.once('closed', () => resolve(undefined)));
  // Destroying the window is enough to end the wait: `closed` then resolves to undefined.
  const dismiss = () => window.destroy();
  signal?.addEventListener('abort', dismiss);
  // A signal that was aborted earlier fires no further event, so it is checked by hand.
  if (signal?.aborted) dismiss();
  try {
    await hasLoaded(window);
    // Awaited together: both fail when the box is dismissed meanwhile, and a failure that nobody hears ends the host.
    const answered = Promise.all([
      window.page.send('Runtime.evaluate', { expression: 'answered', awaitPromise: true }),
      window.fitContent(parent instanceof ChromiumWindow ? parent.normalBounds : undefined),
    ]);
    return await Promise.race([closed, answered.then(([{ result }]) => result.value)]);
  } catch {
    // A call that fails, for example because the browser has ended, counts as a box closed without
    // an answer.
    return undefined;
  } finally {
    signal?.removeEventListener('abort', dismiss);
    // An answer alone leaves the window open, so it is destroyed here on every way out.
    window.destroy();
  }
}

/** The Escape key of somebody who types would stop the page before its buttons are there. */
function hasLoaded(window: ChromiumWindow) {
  // Until the page has loaded, an end of loading sends the window to the same address again. The
  // handler is taken off at `loaded`, or it could load a finished page anew and lose its promise.
  // `closed` resolves too, so that runBox doesn't wait for a window that has gone.
  const { address: url } = window;
  window.onLoadingEnd = () => window.page.tell('Page.navigate', { url });
  return new Promise<void>((resolve) => {
    window.once('closed', resolve);
    window.once('loaded', () => {
      window.onLoadingEnd = undefined;
      resolve();
    });
  });
}

export function messagePage(
  { title, message, detail, buttons, defaultButton, cancelButton, isUnexpected }: MessageBox,
  name: string,
) {
  // In an unexpected box the focus goes to the main element instead, so that a stray Enter or
  // space presses no button.
  const main = `class="main" ${isUnexpected ? '' : 'autofocus'}`;
  const choices = buttons.map(
    (label, index) =>
      `<button onclick="answer(${index})" ${index === defaultButton ? main : ''}>${escape(label)}</button>`,
  );
  // The answer is the button's index: with Save and Discard, a click on Discard gives 1. Escape
  // gives cancelButton; without one the script reads answer(undefined), which runBox returns as no
  // answer.
  return boxPage(
    title || name,
    `<h1 id="message">${escape(message)}</h1>
    ${detail ? `<p>${escape(detail)}</p>` : ''}
    <footer>${choices.join('')}</footer>`,
    String(cancelButton),
    isUnexpected,
  );
}

/** Asks until the place is free: here nobody else asks before a file is replaced. */
export async function askForPath(fileName: string, ask: (page: string) => Promise<string | undefined>) {
  // A typed path that exists isn't accepted: the next free name is offered and the user asked
  // again. A free path comes back from freePath unchanged, which is what ends the loop.
  const downloads = join(homedir(), 'Downloads');
  let offered = freePath(join(existsSync(downloads) ? downloads : homedir(), fileName));
  for (;;) {
    const path = await ask(savePage(offered));
    if (!path) return undefined;
    offered = freePath(path);
    if (offered === path) return path;
  }
}

/**
 * Counts up from the original name: if report.pdf and report (1).pdf exist, the result is report
 * (2).pdf.
 */
function freePath(path: string) {
  const { dir, name, ext } = parse(path);
  let free = path;
  for (let number = 1; existsSync(free); number += 1) free = join(dir, `${name} (${number})${ext}`);
  return free;
}

/**
 * Submitting must not navigate, since that would throw away the page and its promise. Cancel has
 * type button because it would otherwise submit the form.
 */
const savePage = (path: string) =>
  boxPage(
    'Save file',
    `<h1 id="message">Save as</h1>
    <form onsubmit="event.preventDefault(); answer(this.path.value)">
      <input name="path" aria-labelledby="message" value="${escape(path)}" autofocus required>
      <footer><button type="button" onclick="answer()">Cancel</button><button class="main">Save</button></footer>
    </form>`,
    '',
  );

/**
 * `cancelled` is pasted into the script as the argument of answer(): '1' makes answer(1), an empty
 * text makes answer(). `title` is escaped here, but `content` goes in as markup, so callers escape
 * their own texts.
 */
const boxPage = (title: string, content: string, cancelled: string, isUnexpected = false) => `<!doctype html>
<title>${escape(title)}</title>
<style>${style}</style>
<script>
  ${isUnexpected ? ignoreTyping : ''}
  let answer;
  const answered = new Promise((resolve) => { answer = resolve; });
  addEventListener('keydown', (event) => { if (event.key === 'Escape') answer(${cancelled}); });
</script>
<main role="alertdialog" aria-labelledby="message" ${isUnexpected ? 'tabindex="-1" autofocus' : ''}>${content}</main>`;

/** Who types on when the box takes the keyboard means another window. Keys count once they have paused for a second. */
const ignoreTyping = `
  let pause;
  const awaitPause = () => {
    clearTimeout(pause);
    pause = setTimeout(() => { pause = undefined; }, 1000);
  };
  const ignore = (event) => {
    if (!pause) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    awaitPause();
  };
  addEventListener('keydown', ignore, true);
  addEventListener('keyup', ignore, true);
  addEventListener('focus', awaitPause);
  awaitPause();`;

/**
 * The ampersand comes first, or the ones that the later replacements add would be escaped again: <
 * would end as &amp;lt;. Quotes matter for the path in the value attribute.
 */
const escape = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;');

const style = `
  :root { color-scheme: light dark; --accent: #3355e0; }
  * { box-sizing: border-box; margin: 0; }
  body { font: 15px/1.45 system-ui, sans-serif; background: light-dark(#fff, #1e2027); color: light-dark(#1b1d24, #eceef4); }
  main { width: 440px; padding: 24px; outline: none; }
  h1 { font-size: 16px; font-weight: 600; }
  p { margin-top: 8px; color: light-dark(#5b6070, #a7acba); }
  footer { display: flex; justify-content: flex-end; gap: 8px; margin-top: 24px; }
  button { min-width: 88px; padding: 8px 16px; border: 0; border-radius: 8px; font: inherit; font-weight: 500; cursor: pointer;
    background: light-dark(#eceef4, #343845); color: inherit; }
  button:hover { filter: brightness(0.94); }
  input { width: 100%; margin-top: 12px; padding: 8px 12px; border: 1px solid light-dark(#c9cdd8, #4a4f5e); border-radius: 8px;
    background: transparent; color: inherit; font: inherit; }
  .main { background: var(--accent); color: #fff; }
  button:focus-visible, input:focus-visible { outline: 2px solid var(--accent); outline-offset: 2px; }
`;
