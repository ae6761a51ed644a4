// @ts-check
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

// Runs before the packages are there: Node alone, and in words that Node 12 can read.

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

/**
 * The origin of the address in this variable of the environment, or undefined without one.
 * @param {string} name
 */
export function originIn(name) {
  const address = process.env[name];
  if (!address) return undefined;
  if (/^https?:\/\//.test(address) && URL.canParse(address)) return new URL(address).origin;
  return stop(`${name} must be a whole address, such as http://localhost:3000.`);
}

/**
 * The local service sends no e-mail: people find here what it would hold.
 * @param {string} to
 * @param {string} link
 */
export const printLetter = (to, link) => console.log(`A letter to ${to}: ${link}`);

/** The build tools run on 20.19 and from 22.12 on, and on nothing between the two. */
export function checkNode() {
  const version = process.versions.node;
  const [major = 0, minor = 0] = version.split('.').map(Number);
  if (major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19)) return;
  stop(`Vortaxel needs Node 20.19, or 22.12 and newer, and this is ${version}: install it from https://nodejs.org.`);
}

function installPackages() {
  if (arePackagesInstalled()) return;

  console.log('Installing packages …');
  // Under NODE_ENV=production npm would leave the build tools out.
  const { status } = spawnSync('npm ci --include=dev --ignore-scripts --no-audit --no-fund --loglevel=error', {
    stdio: 'inherit',
    shell: true,
  });
  if (status !== 0)
    stop('The packages could not be installed: check the connection to the npm registry and try again.');
}

/** A pull may have raised a version. What is optional may be missing: it is for another system. */
function arePackagesInstalled() {
  /** @type {{ packages: Record<string, { version: string, optional?: boolean }> }} */
  const { packages } = JSON.parse(readFileSync('package-lock.json', 'utf8'));
  return Object.entries(packages).every(([folder, { version, optional }]) => {
    // The project itself.
    if (!folder) return true;
    const file = `${folder}/package.json`;
    if (!existsSync(file)) return Boolean(optional);
    return JSON.parse(readFileSync(file, 'utf8')).version === version;
  });
}
