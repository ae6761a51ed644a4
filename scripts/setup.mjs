// @ts-check
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

// Runs before the packages are there: Node alone.

export const repository = fileURLToPath(new URL('..', import.meta.url));

/** Everything that must be true before a script can import packages. */
export function prepare() {
  process.chdir(repository);
  checkNode();
  installPackages();
}

/**
 * Ends with one sentence that says what to do.
 * @param {string} advice
 */
export function stop(advice) {
  console.error(advice);
  process.exit(1);
}

function checkNode() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  if (major > 20 || (major === 20 && minor >= 19)) return;
  stop(`Vortaxel needs Node 20.19 or newer and this is ${process.versions.node}: install it from https://nodejs.org.`);
}

function installPackages() {
  const { dependencies, devDependencies } = JSON.parse(readFileSync('package.json', 'utf8'));
  const names = Object.keys({ ...dependencies, ...devDependencies });
  if (names.every((name) => existsSync(`node_modules/${name}/package.json`))) return;

  console.log('Installing packages …');
  const { status } = spawnSync('npm ci --ignore-scripts --no-audit --no-fund --loglevel=error', {
    stdio: 'inherit',
    shell: true,
  });
  if (status !== 0)
    stop('The packages could not be installed: check the connection to the npm registry and try again.');
}
