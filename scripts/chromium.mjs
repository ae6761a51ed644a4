// @ts-check
import { spawnSync } from 'node:child_process';
import { accessSync, constants, existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

// Runs before the packages are there: Node alone.

const browsers = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'microsoft-edge',
  'microsoft-edge-stable',
];

/** Where macOS and Windows have them. No PATH leads there. */
const installed = [
  ...['Google Chrome', 'Chromium', 'Microsoft Edge'].map((name) => `/Applications/${name}.app/Contents/MacOS/${name}`),
  ...['PROGRAMFILES', 'PROGRAMFILES(X86)', 'LOCALAPPDATA'].flatMap((folder) =>
    ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe'].map(
      (program) => `${process.env[folder]}/${program}`,
    ),
  ),
];

/** A browser that the checks can steer, and the recorder: `CHROMIUM_PATH`, else the first one that is found. */
export function findChromium() {
  return process.env.CHROMIUM_PATH || browsers.map(findProgram).find(Boolean) || installed.find(isProgram);
}

/**
 * Finds the programs or, on Debian with root rights, installs those that are missing. Answers what to do when neither is
 * possible.
 * @param {('Chromium' | 'Xvfb' | 'openbox')[]} names
 */
export function providePrograms(...names) {
  const findMissing = () => names.filter((name) => !(name === 'Chromium' ? findChromium() : findProgram(name)));
  const missing = findMissing();
  if (missing.length && existsSync('/etc/debian_version') && process.getuid?.() === 0) {
    console.log(`Installing ${missing.join(', ')} …`);
    const environment = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
    const run = (/** @type {string[]} */ ...words) =>
      spawnSync('apt-get', words, { stdio: ['ignore', 'ignore', 'inherit'], env: environment }).status === 0;
    run('update');
    run('install', '-y', '--no-install-recommends', ...missing.map((name) => name.toLowerCase()));
  }
  const left = findMissing().join(' and ');
  return left && `This needs ${left}: install what is missing. CHROMIUM_PATH may name the browser.`;
}

/** @param {string} name */
function findProgram(name) {
  return (process.env.PATH ?? '')
    .split(delimiter)
    .map((directory) => join(directory, name))
    .find(isProgram);
}

/** @param {string} file */
function isProgram(file) {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
