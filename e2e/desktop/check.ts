/* oxlint-disable no-empty-pattern -- the runner reads from the pattern what a fixture needs */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { buildDesktop } from '../../scripts/buildDesktop.mjs';
import { check as base } from '../support/check.ts';
import { Application, commandOf, DataFolder, startDisplay } from './application.ts';

export { expect } from 'vitest';

/**
 * A check of the desktop application in real windows. `start` starts it over one data folder, so that a second start
 * finds what the first one has left, or the first one itself.
 */
export const check = base
  .extend('display', { scope: 'file' }, async ({}, { onCleanup }) => {
    const display = await startDisplay();
    onCleanup(() => display.close());
    return display.name;
  })
  .extend('program', { scope: 'file' }, async ({}, { onCleanup }) => {
    const folder = mkdtempSync(join(tmpdir(), 'vortaxel-desktop-'));
    onCleanup(() => rmSync(folder, { recursive: true, force: true }));
    await buildDesktop(folder);
    return folder;
  })
  .extend('data', async ({}, { onCleanup }) => {
    const data = new DataFolder();
    onCleanup(() => data.remove());
    return data;
  })
  .extend('start', async ({ display, program, data }, { onCleanup }) => {
    const started: Application[] = [];
    onCleanup(async () => {
      await Promise.all(started.map((application) => application.end()));
    });
    return async (...words: string[]) => {
      const application = await Application.start(commandOf(program, ...words), display, data);
      started.push(application);
      return application;
    };
  });
