import type { Page } from 'playwright-core';
import { check, expect } from '../check.ts';
import { becomeOwner, waitForChunk } from './person.ts';

/** The address, the chunk of its page, and the address that it leads to where that is another one. */
const routes: [address: string, page: string, end?: string][] = [
  ['/', 'LastSpaceRedirect'],
  ['/auth/signup', 'LastSpaceRedirect', '/'],
  ['/auth/signup?trf=code', 'SignUpPage'],
  ['/auth/signup/step2', 'SignUpPageStep2'],
  ['/auth/signin', 'LastSpaceRedirect', '/'],
  ['/auth/browser-success', 'BrowserAuthSuccessPage'],
  ['/auth/recover', 'PasswordRecovery'],
  ['/auth/recover/anything', 'PasswordRecovery'],
  ['/room/demo', 'RoomPage'],
  ['/room/demo/statistics', 'RoomStatistics'],
  ['/room/demo/statistics/pulse/1/2', 'RoomStatisticsPulse'],
  ['/record/demo', 'RoomRecord'],
  ['/record/demo/secret/more', 'RoomRecord'],
  ['/space/5/plans?x=1#top', 'PlansPageWrapper', '/plans?x=1#top'],
  ['/plans', 'PlansPageWrapper'],
  ['/space/5/mobile-profile?x=1', 'LastSpaceRedirect', '/'],
  ['/mobile-profile/plans', 'LastSpaceRedirect', '/'],
  ['/promo', 'PromoPlansPage'],
  ['/space/5/playbacks', 'Space'],
  ['/event/42', 'Event'],
  ['/space/5/playback/7', 'PlaybackSessions'],
  ['/space/5/playback/7/preview', 'Event'],
  ['/space/5/playback/7/edit', 'PlaybackEditor'],
  ['/space/5', 'Space'],
  ['/space/5/rooms/7/more', 'Space'],
  ['/space/', 'LastSpaceRedirect', '/'],
  ['/space?x=1', 'LastSpaceRedirect', '/'],
  ['/room/demo/records', 'Space'],
  ['/invite/5/7', 'InvitePage'],
  ['/invite/5/7/demo/more', 'InvitePage'],
  ['/change-email/apply', 'ChangeEmailConfirm'],
  ['/change-password/apply/more', 'ChangePasswordConfirm'],
  ['/allow', 'AllowPage'],
  ['/thanks/demo', 'ThanksPage'],
  ['/chat/42/event', 'ChatEventPopup'],
  ['/chat/demo/Guest1', 'ChatPopup'],
  ['/chat/demo', 'ChatPopup'],
  ['/chat/space/5/playback/7/preview', 'ChatEventPopup'],
  ['/tools/screen-sharing-test', 'ScreenSharingTest'],
  ['/free-call', 'FreeCallPage'],
  ['/play/42', 'Event'],
  ['/end-call/demo', 'EndCallPage'],
  ['/error', 'ErrorTestPage'],
  ['/app', 'MobileAppPage'],
  ['/app/anything', 'MobileAppPage'],
];

check('every address shows its page or leads to another one', { timeout: 120_000 }, async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  const tabs = [page, ...(await Promise.all([1, 2, 3].map(() => open('/v1/health', { sameAs: page }))))];
  // Chat windows that no room has opened leave for the product's site. Such an answer keeps them where they are.
  await page.context().route('https://vortaxel.example/**', (route) => route.fulfill({ status: 204 }));
  const wrong: string[] = [];
  const left = [...routes];
  const visitRoutes = async (tab: Page) => {
    for (let route = left.shift(); route; route = left.shift()) {
      const [address, chunk, end = address] = route;
      const visit = () => tab.goto(address, { waitUntil: 'commit' });
      // The chat window before may have begun to leave just now.
      await visit().catch(visit);
      const arrival = Promise.all([
        waitForChunk(tab, chunk),
        tab.waitForURL((url) => `${url.pathname}${url.search}${url.hash}` === end),
      ]);
      await arrival.catch(() => wrong.push(`${address} is at ${tab.url()}, without ${chunk}`));
    }
  };
  await Promise.all(tabs.map(visitRoutes));
  expect(wrong).toEqual([]);

  for (const address of ['/nowhere', '/story/icon-button', '/from-app', '/iframewrapper', '/room/demo/nothing']) {
    await page.goto(address);
    await page.getByRole('heading', { name: '404' }).waitFor();
  }
});

check('a phone gets the pages of the mobile applications', async ({ open, service }) => {
  const page = await open('/v1/health', { isPhone: true });
  await page.addInitScript(() => {
    Object.defineProperty(navigator, 'userAgent', {
      get: () => 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X)',
    });
  });
  await becomeOwner(page, service);
  for (const [address, chunk, end] of [
    ['/space/5/mobile-profile?x=1', 'UserProfileMobileApp', '/mobile-profile?x=1'],
    ['/space/5/mobile-profile/plans', 'PlansPageMobileApp', '/mobile-profile/plans'],
  ] as const) {
    await page.goto(address);
    await page.waitForURL(end);
    await waitForChunk(page, chunk);
  }
});
