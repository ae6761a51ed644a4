import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { registerAppImage } from './appImage.ts';

vi.mock('node:child_process', () => ({ execFile: () => {} }));

afterEach(() => void vi.unstubAllEnvs());

test.each([
  ['/opt/Vortaxel-1.0.0.AppImage', '/opt/Vortaxel-1.0.0.AppImage'],
  ['/home/a/My $Apps/100%.AppImage', String.raw`"/home/a/My \\$Apps/100%%.AppImage"`],
])('%s is started for links as %s', (file, command) => {
  const folder = mkdtempSync(join(tmpdir(), 'vortaxel-entry-'));
  vi.stubEnv('XDG_DATA_HOME', folder);
  registerAppImage(file, 'vortaxel');
  const entry = readFileSync(join(folder, 'applications', 'vortaxel-appimage.desktop'), 'utf8');
  expect(entry).toContain(`\nExec=${command} %U\n`);
  expect(entry).toContain('\nMimeType=x-scheme-handler/vortaxel;\n');
});
