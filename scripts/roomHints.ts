import type { Plugin } from 'vite';

/**
 * Lets the page of a room fetch the code of its join form together with the client's. The client itself would ask for it
 * only once it runs, which on a slow line is a second later.
 */
export function roomHints(): Plugin {
  return {
    name: 'room-hints',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(_html, { bundle = {}, filename }) {
        if (!filename.endsWith('index.html')) return [];
        const files = Object.keys(bundle).filter((file) => /\/(RoomPage|joinForm\w*)-[^/]+\.js$/.test(file));
        return [{ tag: 'script', children: `(${hint})(${JSON.stringify(files)})`, injectTo: 'head' }];
      },
    },
  };
}

/** Runs in the page. The client goes on with these requests (client/src/modules/Chunks/fetchModule.ts). */
const hint = `(files) => {
  if (!location.pathname.startsWith('/room/')) return;
  const read = (response) => response.arrayBuffer().then(() => response.ok);
  globalThis.roomFiles = {};
  for (const file of files) {
    roomFiles['/' + file] = fetch('/' + file, { priority: 'low' }).then(read).catch(() => false);
  }
}`;
