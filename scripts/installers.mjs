// @ts-check
import { execFileSync, spawnSync } from 'node:child_process';
import { cpSync, existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { prepare, repository } from './setup.mjs';

// Builds the installers of this system into dist/installers. The packaging tool and Electron come from the internet.
// Further words go to the tool.
// VORTAXEL_SETTINGS names a file with the addresses of a deployment (host/settings.ts), which is packed with it.
// macOS opens the deployment's web links in the application when PROVISIONING_PROFILE names a profile that allows it.

const tool = 'electron-builder@26.18.1';

prepare();
const { build, runnerImport } = await import('vite');
const { buildDesktop } = await import('./buildDesktop.mjs');

const folder = `${repository}dist/installation`;
rmSync(folder, { recursive: true, force: true });
await buildDesktop(folder, ['electron']);
await build({ logLevel: 'warn', build: { outDir: `${folder}/spa-bundle` } });
gatherNativeModules();
if (process.env.VORTAXEL_SETTINGS) cpSync(process.env.VORTAXEL_SETTINGS, `${folder}/settings.json`);
else console.warn('Without VORTAXEL_SETTINGS the application reaches no service: its addresses are examples.');

const configuration = 'dist/packaging.json';
writeFileSync(configuration, JSON.stringify(await configurationOfDeployment()));
const words = ['--yes', tool, '--config', configuration, '--publish', 'never', ...process.argv.slice(2)];
const { status } = spawnSync('npx', words, { stdio: 'inherit', shell: true });
process.exitCode = status ?? 1;

// The client offers this one for download under a name without the processor.
const intelImage = `${repository}dist/installers/vortaxel-x64-latest.dmg`;
if (existsSync(intelImage)) renameSync(intelImage, `${repository}dist/installers/vortaxel-latest.dmg`);

/**
 * Those of this system alone. The installers may be for another processor than this machine's, for which no module for
 * the system's windows is installed.
 */
function gatherNativeModules() {
  for (const file of readdirSync(`${folder}/out/native`)) {
    if (!file.includes(`.${process.platform}-`)) rmSync(`${folder}/out/native/${file}`);
  }
  const { optionalDependencies } = createRequire(import.meta.url)('@miniben90/x-win/package.json');
  for (const [name, version] of Object.entries(optionalDependencies)) {
    const system = new RegExp(`x-win-(${process.platform}-(?:x64|arm64|ia32))(?:-gnu|-msvc)?$`).exec(name)?.[1];
    const file = `${folder}/out/native/windows.${system}.node`;
    if (!system || existsSync(file)) continue;

    const place = `${repository}.cache/${system}`;
    mkdirSync(place, { recursive: true });
    const archive = execFileSync(`npm pack ${name}@${version} --silent`, { cwd: place, shell: true });
    execFileSync('tar', ['-xzf', archive.toString().trim()], { cwd: place });
    const [module = ''] = readdirSync(`${place}/package`).filter((entry) => entry.endsWith('.node'));
    cpSync(`${place}/package/${module}`, file);
  }
}

async function configurationOfDeployment() {
  const base = JSON.parse(readFileSync('host/packaging/electron-builder.json', 'utf8'));
  const { readHostSettings } = (await runnerImport('./host/settings.ts')).module;
  const { updateOrigin, webOrigin } = readHostSettings({ resourcesFolder: folder, isPackaged: true });
  return {
    ...base,
    extraMetadata: { homepage: webOrigin, author: base.productName },
    publish: { provider: 'generic', url: `${updateOrigin}/vortaxel-desktop` },
    mac: { ...base.mac, ...linksOfDeployment(webOrigin, base.mac.entitlements) },
  };
}

/**
 * Without such a profile the system would not even start an application that claims a domain.
 * @param {string} webOrigin
 * @param {string} entitlements
 */
function linksOfDeployment(webOrigin, entitlements) {
  const provisioningProfile = process.env.PROVISIONING_PROFILE;
  if (!provisioningProfile) return {};
  const domains = `<key>com.apple.developer.associated-domains</key>
    <array><string>applinks:${new URL(webOrigin).hostname}</string></array>`;
  const file = 'dist/entitlements.plist';
  writeFileSync(file, readFileSync(entitlements, 'utf8').replace('  </dict>', `    ${domains}\n  </dict>`));
  return { provisioningProfile, entitlements: file };
}
