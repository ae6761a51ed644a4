import type { Page } from 'playwright-core';
import { PlanId } from '#shared/accounts.ts';
import { callsTo, fakeHost } from '../support/fakeHost.ts';
import { cardOf, check, expect } from '../support/visitor.ts';

/** The window of the panel is as large as its toolbar. */
const panelWindow = { width: 664, height: 56 };

async function prepare(page: Page) {
  await fakeHost(page);
  await page.addInitScript(() => {
    const region = { left: 0.25, top: 0.25, width: 0.5, height: 0.5 };
    const get = (host: object, name: string) =>
      name === 'getRegion' ? () => Promise.resolve(region) : Reflect.get(host, name);
    const host = new Proxy(desktopApi!, { get });
    Object.assign(globalThis, { desktopApi: host, desktopRemoteDrawingApi: host });
  });
}

check(
  'on the free plan everything in the sharing panel can be pressed, and guests draw on a region',
  async ({ enter, service }) => {
    service.hosted.userByEmail(service.owner.email)!.planId = PlanId.vortaxel_free;
    const olga = await enter('Olga', { isOwner: true, prepare });
    const boris = await enter('Boris');
    await olga.locator('#demo-button-icon-button').click();
    await olga.locator('#screen-screensharing').click();
    await olga.getByRole('dialog').getByText('Other').click();
    await olga.getByRole('button', { name: 'Screen 1' }).click();
    await olga.locator('#startScreensharing-icon-button').click();

    const toolbar = olga.locator('#toolbar');
    await toolbar.locator('#record-icon-button').waitFor();
    await olga.setViewportSize(panelWindow);
    for (const button of await toolbar.locator('[id$=-icon-button]').all()) await button.click({ trial: true });

    await olga.setViewportSize({ width: 664, height: 600 });
    await toolbar.locator('#toggle-users-icon-button').click();
    await cardOf(olga, 'Boris').hover();
    await cardOf(olga, 'Boris').locator('#give-participant-drawing-icon-button').click();
    await boris.getByText('You have been given the ability to draw').waitFor();
    await expect.poll(() => callsTo(olga, 'activateCanvas')).toHaveLength(1);
  },
  120_000,
);
