import type { Page, Route } from 'playwright-core';
import { check as base, expect } from '../check.ts';
import { becomeOwner } from '../shell/person.ts';

const check = base
  .extend('spaceId', ({ service }) => [...service.hosted.spaces.keys()][0]!)
  .extend('schedule', ({ service, spaceId }) => {
    /** Shows the welcome webinar once more, so many milliseconds from now. */
    return async (inMs: number): Promise<{ id: string; alias: string }> => {
      const { access_token } = service.hosted.tokens.open('user', service.hosted.userByEmail(service.owner.email)!.id);
      const response = await fetch(`${service.origin}/v1/spaces/${spaceId}/playback-events`, {
        method: 'POST',
        headers: { authorization: `Bearer ${access_token}`, 'content-type': 'application/json' },
        body: JSON.stringify({ playbackId: 'welcome-show', startDate: new Date(Date.now() + inMs) }),
      });
      return response.json();
    };
  });

/** Seconds since the beginning of the recording. */
const positionOf = (page: Page) => page.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime);

/** The address of the video holds for little more than the minute before which it is renewed. */
async function shortenLife(route: Route) {
  const response = await route.fetch();
  await route.fulfill({ response, body: (await response.text()).replace('Expires=3600', 'Expires=68') });
}

async function join(page: Page, name: string) {
  await page.locator('#username-input').fill(name);
  await page.locator('button[type=submit]').click();
  await expect.poll(() => positionOf(page)).toBeGreaterThan(0.5);
}

check(
  'guests wait, join, and watch the same moment with what was written and announced then',
  async ({ open, schedule, service }) => {
    const { id } = await schedule(12_000);
    const startsAt = Date.now() + 12_000;
    const anna = await open(`/event/${id}`);
    await anna.getByText('Please wait, the webinar will start soon').waitFor();
    await anna.getByText(/^00:00:\d\d$/).waitFor();
    await join(anna, 'Anna');

    await anna.getByText('Hello from Kazan').waitFor();
    expect(await anna.getByText('Will there be a recording?').count()).toBe(0);
    await anna.locator('[data-qa-id=announcement-popup]').getByText('The guide to this webinar').waitFor();

    // Who comes later misses the beginning as at any other meeting, and reads what was written.
    const boris = await open(`/event/${id}`);
    await join(boris, 'Boris');
    await boris.getByText('Hello from Kazan').waitFor();
    for (const page of [anna, boris]) {
      const lag = await page
        .locator('video')
        .evaluate((video: HTMLVideoElement, start) => (Date.now() - start) / 1000 - video.currentTime, startsAt);
      expect(Math.abs(lag)).toBeLessThan(2);
    }
    await boris.locator('[data-panel-name=chat] textarea').fill('Am I late?');
    await boris.keyboard.press('Enter');
    await anna.getByText('Am I late?').waitFor();

    // Reactions of viewers stay with them.
    await anna.getByTestId('heart').click();
    await anna.locator('.reaction').first().waitFor({ state: 'attached' });
    expect((await service.requests()).filter(({ path }) => path.endsWith('/reactions'))).toEqual([]);
  },
);

check(
  'the owner previews the show, seeks, and stays there with a new address of the video; a session that is over lets nobody in',
  async ({ open, schedule, service, spaceId }) => {
    const owner = await open('/v1/health');
    await becomeOwner(owner, service);
    await owner.route('**/v1/spaces/**/preview', shortenLife, { times: 1 });
    await owner.goto(`/space/${spaceId}/playback/welcome-show/preview`);
    await join(owner, 'Olga');
    const address = await owner.locator('video').getAttribute('src');
    await owner.locator('video').evaluate((video: HTMLVideoElement) => (video.currentTime = 100));
    await owner.getByText('Our invitations go out to forty people').waitFor();
    await expect.poll(() => owner.locator('video').getAttribute('src')).not.toBe(address);
    await expect.poll(() => positionOf(owner)).toBeGreaterThan(102);

    const { id, alias } = await schedule(-250_000);
    const guest = await open(`/event/${id}`);
    await guest.getByText('The webinar is over').waitFor();
    await guest.goto(`/play/${alias}`);
    await guest.getByText('The webinar has not started or is already over').waitFor();
    await guest.goto('/event/nowhere');
    await guest.getByText('This room does not exist').waitFor();
  },
);
