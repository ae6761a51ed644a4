// @ts-check
import { spawn, spawnSync } from 'node:child_process';
import { createRequire } from 'node:module';
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { providePrograms, findChromium } from './chromium.mjs';
import { originIn, prepare, printLetter, repository, stop } from './setup.mjs';

// Starts the desktop application with the client in its own files, as an installation has it. It works with a local
// service of its own, or with the one that SERVICE names: SERVICE=http://localhost:8400 npm run desktop

prepare();
const chosenService = originIn('SERVICE');
const { build, runnerImport } = await import('vite');
const { buildDesktop } = await import('./buildDesktop.mjs');

const folder = `${repository}dist/desktop`;
const clientFolder = `${repository}dist/client`;
await Promise.all([build({ logLevel: 'error' }), buildDesktop(folder)]);

const service = chosenService ?? (await startService());
const settingsFile = `${repository}.cache/desktop-settings.json`;
mkdirSync(`${repository}.cache`, { recursive: true });
writeFileSync(settingsFile, JSON.stringify(await settingsFor(service)));

/** How soon Electron ends where it can't run: for root, or without the right to its sandbox. */
const startMs = 5000;

/** @type {NodeJS.ProcessEnv} */
const environment = { ...process.env, VORTAXEL_SETTINGS: settingsFile };
/** @type {import('node:child_process').ChildProcess} */
let application;
let isStopped = false;
for (const signal of /** @type {const} */ (['SIGINT', 'SIGTERM'])) {
  process.on(signal, () => {
    isStopped = true;
    application.kill(signal);
  });
}
// RUNTIME=chromium leaves Electron out.
const electron = process.env.RUNTIME === 'chromium' ? null : findElectron();
if (electron) startElectron(electron);
else startChromium();

/** @param {string} program */
function startElectron(program) {
  const start = Date.now();
  run(program, [folder], (code) => {
    if (code === 0 || isStopped || Date.now() - start > startMs) process.exit(code ?? 1);
    console.log('Electron can’t run here: the application starts on Chromium.');
    startChromium();
  });
}

function startChromium() {
  const advice = providePrograms('Chromium');
  if (advice) stop(advice);
  environment.CHROMIUM_PATH = findChromium();
  run(process.execPath, [`${folder}/out/main/chromium.js`], (code) => process.exit(code ?? 1));
}

/**
 * @param {string} program
 * @param {string[]} words
 * @param {(code: number | null) => void} onExit
 */
function run(program, words, onExit) {
  application = spawn(program, [...words, ...process.argv.slice(2)], { stdio: 'inherit', env: environment });
  application.on('exit', onExit);
  // The system refuses to run it at all.
  application.on('error', () => onExit(1));
}

async function startService() {
  const { startService: start } = (await runnerImport('./service/main.ts')).module;
  const { origin, owner, hosted } = await start({ port: 0, clientDirectory: clientFolder, browser: findChromium() });
  hosted.onLetter = printLetter;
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
    staticFilesOrigin: origin,
    updateOrigin: '',
    isLoopbackSignInAllowed: true,
    client: localOrigins(origin),
  };
}

/** Electron's program, where it is here or can be had. */
function findElectron() {
  const home = `${repository}node_modules/electron`;
  if (!existsSync(`${home}/path.txt`)) console.log('Getting Electron …');
  // It does nothing when this version is here already.
  const { status } = spawnSync(process.execPath, [`${home}/install.js`], { stdio: 'ignore', timeout: 180_000 });
  if (status !== 0) {
    console.log('Electron can’t be had here: the application starts on Chromium.');
    return null;
  }
  return createRequire(import.meta.url)('electron');
}
