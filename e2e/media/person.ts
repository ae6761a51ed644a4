import type { Page } from 'playwright-core';
import { build } from 'vite';
import type { Admission } from '../../service/media/signaling.ts';

const everything = ['camera', 'microphone', 'screen-video', 'screen-audio'] as const;

/** Who may do what in the calls of these checks, unless they say otherwise. */
export const admit = (participantId: string, fields: Partial<Admission> = {}): Admission => ({
  participantId,
  channelId: 'room',
  role: 'host',
  producePermissions: [...everything],
  isModerator: false,
  ...fields,
});

let script: Promise<string> | undefined;

/** Puts the call of page.ts into a page of the service, one that runs no code of its own. */
export async function loadCall(page: Page) {
  script ??= bundle();
  await page.addScriptTag({ content: await script });
}

async function bundle() {
  const result = await build({
    configFile: false,
    logLevel: 'warn',
    build: { write: false, lib: { entry: 'e2e/media/page.ts', formats: ['iife'], name: 'callPage' } },
  });
  const [{ output }] = result as unknown as [{ output: { code: string }[] }];
  return output[0]!.code;
}
