import { execFile } from 'node:child_process';
import { cpSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { promisify } from 'node:util';
import { runInNewContext } from 'node:vm';
import { check, expect } from './check.ts';

/** Runs in the built program's process, beside it: a person starts it, and somebody shows a web page to a meeting. */
const visit = `
  import { app, BrowserWindow, openedOutside, openWebView, served, session } from 'electron';
  await import('./out/main/electron.js');
  app.emit('ready');
  const deadline = Date.now() + 10_000;
  while (!BrowserWindow.getAllWindows()[0]?.webContents.getURL() && Date.now() < deadline) {
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
  const client = BrowserWindow.getAllWindows()[0].webContents;
  const page = await served.app(new Request(client.getURL()));

  const site = openWebView('https://site.example/');
  const ask = (asked, contents) => {
    const details = { requestingUrl: contents.getURL(), isMainFrame: true };
    const permissions = ['clipboard-read', 'geolocation', 'notifications', 'fullscreen'];
    return permissions.filter((name) => {
      let isGranted;
      asked.answer(contents, name, (answer) => (isGranted = answer), details);
      return isGranted;
    });
  };
  const { action } = site.answerOpen({ url: 'https://other.example/', disposition: 'new-window' });
  console.log(JSON.stringify({
    address: client.getURL(),
    page: await page.text(),
    client: ask(session.defaultSession, client),
    site: ask(site.session, site),
    newWindow: [action, ...openedOutside],
  }));
  process.exit();`;

check(
  'the built Electron program starts, and refuses what a page in the web view asks for',
  async ({ program, data }) => {
    const shell = `${program}/node_modules/electron`;
    mkdirSync(shell, { recursive: true });
    cpSync('e2e/desktop/electronStandIn.mjs', `${shell}/index.mjs`);
    writeFileSync(`${shell}/package.json`, '{"name":"electron","exports":"./index.mjs"}');
    mkdirSync(`${program}/spa-bundle`, { recursive: true });
    // A text that the answer must repeat, which proves that the page comes from the installed
    // folder.
    writeFileSync(`${program}/spa-bundle/index.html`, 'the installed client');

    // An installed application takes no settings from whoever starts it.
    const env = { ...process.env, DATA_FOLDER: data.path, VORTAXEL_SETTINGS: `${data.path}/settings.json` };
    // `visit` uses import statements and awaits at its top level, which evaluated code may do only
    // as a module.
    const words = ['--input-type=module', '--eval', visit];
    const { stdout } = await promisify(execFile)(process.execPath, words, { cwd: program, env });
    // The program may print lines of its own, so only the last one is read. Of four permissions
    // asked for, the client gets two and the site just full screen. The site's new window is
    // denied and its address goes to the system.
    expect(JSON.parse(stdout.trim().split('\n').at(-1)!)).toEqual({
      address: 'app://app.vortaxel.example',
      page: 'the installed client',
      client: ['clipboard-read', 'fullscreen'],
      site: ['fullscreen'],
      newWindow: ['deny', 'https://other.example/'],
    });
  },
);

check('the built bridges give each page of the Electron program what it asks for', ({ program }) => {
  const exposed: string[] = [];
  const contextBridge = { exposeInMainWorld: (name: string) => exposed.push(name) };
  for (const page of ['mainPage', 'sketchPage', 'borderPage']) {
    const script = readFileSync(`${program}/out/bridge/${page}.electron.cjs`, 'utf8');
    // The script sees itself as the top window, as in a page that stands in no frame.
    runInNewContext(`globalThis.window = globalThis.top = globalThis; ${script}`, {
      location: { origin: '' },
      process: { argv: [] },
      // Whatever module a script requires, it gets just the recording bridge.
      require: () => ({ contextBridge }),
    });
  }
  // Order and further names don't matter, but these three must be among them.
  expect(exposed).toEqual(expect.arrayContaining(['desktopApi', 'sketchLayoutApi', 'overlay']));
});
