/*
 * Builds the desktop application and the client once into a temporary folder, then starts the
 * application several times in a row and reports the median time until its page has loaded. The
 * rounds share the build and the display, but each has a data folder of its own, so no start
 * profits from what an earlier one stored.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';
import { Application, commandOf, DataFolder, startDisplay } from '../../e2e/desktop/application.ts';
import type { Figure } from '../bench.ts';
import { buildDesktop } from '../buildDesktop.mjs';
import { median } from '../medianTime.ts';

const starts = 5;

export async function measure(): Promise<Figure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'vortaxel-bench-'));
  const clientFolder = join(folder, 'spa-bundle');
  await buildDesktop(folder);
  await build({ logLevel: 'warn', build: { outDir: clientFolder } });

  const display = await startDisplay();
  const times: number[] = [];
  for (let round = 0; round < starts; round += 1) {
    const data = new DataFolder();
    // Written before the clock starts, and needed by then: it points the application to the client
    // built above.
    data.settings({ clientFolder });
    const start = performance.now();
    const application = await Application.start(commandOf(folder), display.name, data);
    await application.page.waitForLoadState();
    times.push(performance.now() - start);
    await application.end();
    await data.remove();
  }
  display.close();
  rmSync(folder, { recursive: true });

  return [
    { what: 'the desktop application from its start to the client’s page', value: `${median(times).toFixed(0)} ms` },
  ];
}
