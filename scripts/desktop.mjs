// @ts-check
import { spawn, spawnSync } from 'node:child_process';
import { createRequire } from 'node:module';
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { provideChromium, findChromium } from './chromium.mjs';
import { prepare, repository, stop } from './setup.mjs';

// Starts the desktop application with the client in its own files, as an installation has it. It works with a local
// service of its own, or with the one that SERVICE names: SERVICE=http://localhost:8400 npm run desktop

prepare();
const { build, runnerImport } = await import('vite');
const { buildDesktop } = await import('./buildDesktop.mjs');

const folder = `${repository}dist/desktop`;
const clientFolder = `${repository}dist/client`;
await Promise.all([build({ logLevel: 'warn' }), buildDesktop(folder)]);

const service = process.env.SERVICE ? new URL(process.env.SERVICE).origin : await startService();
const settingsFile = `${repository}.cache/desktop-settings.json`;
mkdirSync(`${repository}.cache`, { recursive: true });
writeFileSync(settingsFile, JSON.stringify(await settingsFor(service)));

/** @type {NodeJS.ProcessEnv} */
const environment = { ...process.env, VORTAXEL_SETTINGS: settingsFile };
const [program, ...words] = findShell();
const application = spawn(program, [...words, ...process.argv.slice(2)], { stdio: 'inherit', env: environment });
for (const signal of /** @type {const} */ (['SIGINT', 'SIGTERM'])) process.on(signal, () => application.kill(signal));
application.on('exit', (code) => process.exit(code ?? 1));

async function startService() {
  const { startService: start } = (await runnerImport('./service/main.ts')).module;
  const { origin, owner } = await start({ port: 0, clientDirectory: clientFolder });
  console.log(`Sign in as ${owner.email} with the password ${owner.password}. In a browser: ${origin}/`);
  return origin;
}

/** @param {string} origin */
async function settingsFor(origin) {
  const { localOrigins } = (await runnerImport('./service/http/pages.ts')).module;
  return {
    clientFolder,
    webOrigin: origin,
    serviceOrigins: [origin],
    client: localOrigins(origin),
  };
}

/** Electron where its program is here or can be had, else Chromium. RUNTIME=chromium leaves Electron out. */
function findShell() {
  const electron = process.env.RUNTIME === 'chromium' ? null : findElectron();
  if (electron) return [electron, folder];

  const advice = provideChromium();
  if (advice) stop(advice);
  environment.CHROMIUM_PATH = findChromium();
  return [process.execPath, `${folder}/out/main/chromium.js`];
}

function findElectron() {
  const home = `${repository}node_modules/electron`;
  if (!existsSync(`${home}/path.txt`)) {
    console.log('Getting Electron …');
    const { status } = spawnSync(process.execPath, [`${home}/install.js`], { stdio: 'ignore', timeout: 180_000 });
    if (status !== 0) {
      console.log('Electron can’t be had here: the application starts on Chromium.');
      return null;
    }
  }
  return createRequire(import.meta.url)('electron');
}
