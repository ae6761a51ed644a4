import { gzipSync } from 'node:zlib';
import type { Browser } from 'playwright-core';
import { buildClient } from '../../e2e/support/buildClient.ts';
import { startService } from '../../service/main.ts';
import type { Figure } from '../bench.ts';
import { launchBrowser } from '../../e2e/support/launchBrowser.ts';

/** What a new visitor loads before they see something, as a web server sends it. */
export async function measure(): Promise<Figure[]> {
  const client = await buildClient('production');
  const service = await startService({ port: 0, clientDirectory: client.directory });
  const browser = await launchBrowser();
  try {
    return [
      { what: 'before the first page is drawn, gzipped', value: await weigh(browser, service.origin) },
      {
        what: 'before the page of a room is drawn, gzipped',
        value: await weigh(browser, `${service.origin}/room/demo`),
      },
    ];
  } finally {
    await browser.close();
    await service.close();
    await client.remove();
  }
}

async function weigh(browser: Browser, address: string): Promise<string> {
  const page = await browser.newPage();
  const sizes: Promise<number>[] = [];
  let isDrawn = false;
  page.on('response', (response) => {
    if (isDrawn) return;
    const isFile = ['document', 'script', 'stylesheet', 'font', 'image'].includes(response.request().resourceType());
    if (isFile && response.ok()) sizes.push(response.body().then((body) => sizeOf(body, response.url())));
  });
  await page.goto(address);
  await page.getByRole('heading').first().waitFor();
  isDrawn = true;
  const total = (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0);
  await page.close();
  return `${(total / 1024).toFixed(0)} KB`;
}

/** Fonts are packed already. */
const sizeOf = (body: Buffer, address: string) => (address.endsWith('.woff2') ? body.length : gzipSync(body).length);
