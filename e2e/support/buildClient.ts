import { execFile } from 'node:child_process';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import type { TestProject } from 'vitest/node';

declare module 'vitest' {
  interface ProvidedContext {
    clientDirectory: string;
  }
}

/** Runs before all checks: they share one build. */
export default async function provideClient(project: TestProject) {
  const { directory, remove } = await buildClient();
  project.provide('clientDirectory', directory);
  return remove;
}

/** Builds the client into a directory of its own; with the page of the kit, unless it is to be as people get it. */
export async function buildClient(mode: 'test' | 'production' = 'test') {
  const directory = await mkdtemp(join(tmpdir(), 'vortaxel-client-'));
  // A process of its own: the test runner's environment would make it a development build. Vite refuses a second build
  // of a project in case both write to one directory; this one has its own, so runs may go on side by side.
  await promisify(execFile)(
    process.execPath,
    [
      'node_modules/vite/bin/vite.js',
      'build',
      '--mode',
      mode,
      '--logLevel',
      'warn',
      '--outDir',
      directory,
      '--bypass-lock',
    ],
    { env: { ...process.env, NODE_ENV: 'production' } },
  );
  return { directory, remove: () => rm(directory, { recursive: true, force: true }) };
}
