import type { Page } from 'playwright-core';
import { build } from 'vite';

let script: Promise<string> | undefined;

/** Puts `createSketch` of page.ts into a page. */
export async function loadSketch(page: Page) {
  script ??= bundle();
  await page.addScriptTag({ content: await script });
}

async function bundle() {
  const result = await build({
    configFile: false,
    logLevel: 'warn',
    define: { 'process.env.NODE_ENV': '"production"' },
    build: { write: false, lib: { entry: 'e2e/sharing/sketchPage.ts', formats: ['iife'], name: 'sketchPage' } },
  });
  const [{ output }] = result as unknown as [{ output: { code: string }[] }];
  return output[0]!.code;
}
