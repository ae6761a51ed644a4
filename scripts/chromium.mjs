// @ts-check
import { spawnSync } from 'node:child_process';
import { accessSync, constants, existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

// Runs before the packages are there: Node alone.

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
/** The browser, and a screen with a window manager for the checks of the desktop application. */
const debianPackages = ['chromium', 'xvfb', 'openbox'];

/** The browser of the checks: `CHROMIUM_PATH`, else the first one on PATH. */
export function findChromium() {
  return process.env.CHROMIUM_PATH || names.map(findProgram).find(Boolean);
}

/** Finds the browser or, on Debian with root rights, installs it. Answers what to do when neither is possible. */
export function provideChromium() {
  const isComplete = () => findChromium() && findProgram('Xvfb') && findProgram('openbox');
  if (!isComplete() && existsSync('/etc/debian_version') && process.getuid?.() === 0) {
    console.log(`Installing ${debianPackages.join(', ')} …`);
    const environment = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
    const run = (/** @type {string[]} */ ...words) =>
      spawnSync('apt-get', words, { stdio: ['ignore', 'ignore', 'inherit'], env: environment }).status === 0;
    run('update');
    run('install', '-y', '--no-install-recommends', ...debianPackages);
  }
  if (findChromium()) return null;
  return 'The checks need Chromium: install it, or set CHROMIUM_PATH to the program.';
}

/** @param {string} name */
function findProgram(name) {
  return (process.env.PATH ?? '')
    .split(delimiter)
    .map((directory) => join(directory, name))
    .find((file) => {
      try {
        accessSync(file, constants.X_OK);
        return true;
      } catch {
        return false;
      }
    });
}
