import type { Plugin } from 'vite';
import en from '../client/src/locales/unsupportedBrowser.en.ts';
import ru from '../client/src/locales/unsupportedBrowser.ru.ts';

/**
 * Has the pages tell people whose browser can't run the client, such as that of a tablet or television without updates
 * since 2022. They would see a white page.
 */
export const outdatedBrowsers: Plugin = {
  name: 'outdated-browsers',
  transformIndexHtml: {
    order: 'pre',
    // Before all other scripts. The title stays.
    handler: (page) => page.replace('</title>', (end) => `${end}\n    <script>${script}</script>`),
  },
};

const style = `<style>
body { margin: 20vh 24px; font: calc(16px + 0.8vw)/1.5 sans-serif; text-align: center; white-space: pre-line }
@media (prefers-color-scheme: dark) { body { background: #1d1d2c; color: #fff } }
</style>`;

/** Runs in the page, in a grammar that old browsers read. The last element makes plain text of all that follows. */
const script = String.raw`
      if (!Object.hasOwn) document.write(
        ${JSON.stringify(style)},
        /^ru/.test((/\blang=(\w+)/.exec(location.search + ' ' + document.cookie) || [0, navigator.language])[1])
          ? ${JSON.stringify(ru.hintOutdated)}
          : ${JSON.stringify(en.hintOutdated)},
        '<plaintext hidden>'
      );
    `;
