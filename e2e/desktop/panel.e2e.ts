/*
 * Drives the sharing panel in a browser where fakeHost takes the place of the desktop application.
 * Each check hands its init scripts to `enter` as `prepare` and then shares by the buttons that a
 * person would press. The outcome is read from the toolbar, from the texts shown to people and
 * from the calls noted on the fake host. In the sound check the order of the two shares matters,
 * because the first one uses up the single audio track.
 */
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
    // Only getRegion is answered here; other names are read from the wrapped host. The region
    // begins a quarter in from the left and the top and takes half of each side.
    const get = (host: object, name: string) =>
      name === 'getRegion' ? () => Promise.resolve(region) : Reflect.get(host, name);
    // A Proxy needs an object to wrap, so desktopApi must exist by the time this script runs.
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
    // A trial click waits until the button could be pressed, visible, enabled and not covered, but
    // does not press it. So the toolbar is still in the same state for the next button.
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

check('whoever wants a window heard too reads so when it is not, also after a change', async ({ enter }) => {
  const olga = await enter('Olga', {
    async prepare(page) {
      await fakeHost(page);
      await page.addInitScript(() => {
        const { mediaDevices } = navigator;
        const capture = mediaDevices.getDisplayMedia;
        // The list is filled once per page load. The first capture empties it with splice(0), so
        // the second one finds no sound to add.
        const sounds = new AudioContext().createMediaStreamDestination().stream.getAudioTracks();
        mediaDevices.getDisplayMedia = async () => {
          const stream = await capture.call(mediaDevices);
          // Only the first window has one.
          for (const sound of sounds.splice(0)) stream.addTrack(sound);
          return stream;
        };
      });
    },
  });
  const notice = olga.getByText('The screen is shared without its sound');
  for (const entry of ['#screen-screensharing', '#change-screen']) {
    await olga.locator('#demo-button-icon-button').click();
    await olga.locator(entry).click();
    const dialog = olga.getByRole('dialog');
    await dialog.getByText('Windows').click();
    await dialog.getByRole('button', { name: 'Screen 1' }).click();
    await dialog.getByText('Enable demo screen sound').click();
    // In the second round this also shows that the first share, which had sound, brought no
    // notice.
    expect(await notice.count()).toBe(0);
    await olga.locator('#startScreensharing-icon-button').click();
    await dialog.waitFor({ state: 'detached' });
  }
  await notice.waitFor();
});
