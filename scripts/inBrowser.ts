import type { Browser } from 'playwright-core';
import { buildClient } from '../e2e/support/buildClient.ts';
import { fakeDevices, launchBrowser } from '../e2e/support/launchBrowser.ts';
import { startService } from '../service/main.ts';
import type { Figure } from './bench.ts';

export type RunningService = Awaited<ReturnType<typeof startService>>;

/**
 * The `measure` of a bench that needs a real browser and the built client with a service. In the mode "production" the
 * client is as people get it, without the page of the kit.
 */
export function inBrowser(
  measure: (browser: Browser, service: RunningService) => Promise<Figure[]>,
  { mode = 'test', switches = fakeDevices }: { mode?: 'test' | 'production'; switches?: string[] } = {},
) {
  return async () => {
    const client = await buildClient(mode);
    const service = await startService({ port: 0, clientDirectory: client.directory, isSteered: true });
    const browser = await launchBrowser(switches);
    try {
      return await measure(browser, service);
    } finally {
      await browser.close();
      await service.close();
      await client.remove();
    }
  };
}

/** Fills the room "demo" with people who have no devices. */
export async function addPeople({ hosted, origin }: RunningService, count: number) {
  await fetch(`${origin}/control/addSimulatedPeople`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ channelId: hosted.roomByAlias('demo')!.id, count }),
  });
}
