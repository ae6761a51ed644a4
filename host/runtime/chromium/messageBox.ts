import type { MessageBox } from '../runtime.ts';
import type { ChromiumWindow } from './ChromiumWindow.ts';

/** Shows the box in a window that has just been opened with its page, and answers the button's number. */
export async function runMessageBox(window: ChromiumWindow, box: MessageBox): Promise<number> {
  const dismiss = () => window.destroy();
  box.signal?.addEventListener('abort', dismiss);
  if (box.signal?.aborted) dismiss();
  try {
    await new Promise<void>((resolve) => {
      window.once('loaded', resolve);
      window.once('closed', resolve);
    });
    const answer = window.page.send('Runtime.evaluate', {
      expression: 'new Promise((resolve) => { globalThis.answer = resolve; })',
      awaitPromise: true,
    });
    await window.fitContent(box.parent?.normalBounds);
    const { result } = await answer;
    return result.value;
  } catch {
    // The box was closed without a button.
    return box.cancelButton;
  } finally {
    box.signal?.removeEventListener('abort', dismiss);
    window.destroy();
  }
}

export function boxAddress(box: MessageBox, applicationName: string, number: number) {
  const page = boxPage(box, applicationName) + `<!--${number}-->`;
  return `data:text/html;charset=utf-8;base64,${Buffer.from(page).toString('base64')}`;
}

function boxPage({ title, message, detail, buttons, defaultButton, cancelButton }: MessageBox, name: string) {
  const choices = buttons.map(
    (label, index) =>
      `<button onclick="answer(${index})" ${index === defaultButton ? 'autofocus' : ''}>${escape(label)}</button>`,
  );
  return `<!doctype html>
<title>${escape(title || name)}</title>
<style>${style}</style>
<main role="alertdialog" aria-labelledby="message">
  <h1 id="message">${escape(message)}</h1>
  ${detail ? `<p>${escape(detail)}</p>` : ''}
  <footer>${choices.join('')}</footer>
</main>
<script>
  addEventListener('keydown', (event) => { if (event.key === 'Escape') answer(${cancelButton}); });
</script>`;
}

const escape = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;');

const style = `
  :root { color-scheme: light dark; --accent: #3355e0; }
  * { box-sizing: border-box; margin: 0; }
  body { font: 15px/1.45 system-ui, sans-serif; background: light-dark(#fff, #1e2027); color: light-dark(#1b1d24, #eceef4); }
  main { width: 440px; padding: 24px; }
  h1 { font-size: 16px; font-weight: 600; }
  p { margin-top: 8px; color: light-dark(#5b6070, #a7acba); }
  footer { display: flex; justify-content: flex-end; gap: 8px; margin-top: 24px; }
  button { min-width: 88px; padding: 8px 16px; border: 0; border-radius: 8px; font: inherit; font-weight: 500; cursor: pointer;
    background: light-dark(#eceef4, #343845); color: inherit; }
  button:hover { filter: brightness(0.94); }
  button[autofocus] { background: var(--accent); color: #fff; }
  button:focus-visible { outline: 2px solid var(--accent); outline-offset: 2px; }
`;
