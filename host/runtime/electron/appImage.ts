import { execFile } from 'node:child_process';
import { mkdirSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';

const entryName = 'vortaxel-appimage.desktop';

/** Nobody installs such a file, so it tells the system itself that it opens the links of this scheme. */
export function registerAppImage(file: string, scheme: string) {
  const dataFolder = process.env['XDG_DATA_HOME'] || join(homedir(), '.local', 'share');
  const folder = join(dataFolder, 'applications');
  const linkType = `x-scheme-handler/${scheme}`;
  const entry = ['[Desktop Entry]', 'Type=Application', 'Name=Vortaxel', `Exec=${quoted(file)} %U`];
  mkdirSync(folder, { recursive: true });
  writeFileSync(join(folder, entryName), [...entry, 'NoDisplay=true', `MimeType=${linkType};`, ''].join('\n'));
  execFile('xdg-mime', ['default', entryName, linkType], () => {
    // Without the system's tool the links stay in the browser.
  });
}

/** Escaped twice: as a word of a command, and as a text of the entry. Some systems read plain words only. */
function quoted(path: string) {
  if (/^[\w./+-]+$/.test(path)) return path;
  const word = path.replaceAll(/["`$\\]/g, String.raw`\$&`).replaceAll('%', '%%');
  return `"${word.replaceAll('\\', '\\\\')}"`;
}
