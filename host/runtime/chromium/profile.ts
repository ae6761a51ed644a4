import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/**
 * To the browser the service is another site than the application's page, and some builds keep no cookies of other
 * sites: nobody would stay signed in. There is no switch for it. Before the browser starts only.
 */
export function allowCookiesOfOtherSites(browserFolder: string) {
  const folder = join(browserFolder, 'Default');
  const file = join(folder, 'Preferences');
  const preferences = readPreferences(file);
  const profile = { ...preferences.profile, cookie_controls_mode: 0 };
  mkdirSync(folder, { recursive: true });
  writeFileSync(file, JSON.stringify({ ...preferences, profile }));
}

function readPreferences(file: string): { profile?: object } {
  try {
    return { ...JSON.parse(readFileSync(file, 'utf8')) };
  } catch {
    return {};
  }
}
