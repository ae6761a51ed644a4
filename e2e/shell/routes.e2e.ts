/*
 * Takes one browser through tables of addresses and compares the page shown and the address
 * reached with each row. The same address can end differently for an owner, a guest or a phone:
 * `/plans` shows its page to the owner but leads a guest to sign in. `walk` swaps the pages'
 * chunks for tiny modules, so only the routing is at work. Session and user agent have to be set
 * before `walk` loads the client, which then stays loaded for the whole table.
 */
import type { Page } from 'playwright-core';
import { check, expect } from '../support/check.ts';
import { becomeOwner, navigate } from '../support/person.ts';

/** The address, its page, and the address that it leads to where that is another one. */
type Route = [address: string, page: string, end?: string];

/**
 * Rows for the signed-in owner on a desktop. Without a third item the address has to stay exactly
 * as it was. `404` names no chunk: it stands for the text that the client shows for an unknown
 * address.
 */
const routes: Route[] = [
  ['/', 'LastSpaceRedirect'],
  ['/auth/signup', 'LastSpaceRedirect', '/'],
  ['/auth/signup?trf=code', 'SignUpPage'],
  ['/auth/signup/step2', 'SignUpPageStep2'],
  ['/auth/signin', 'LastSpaceRedirect', '/'],
  ['/auth/browser-success', 'BrowserAuthSuccessPage'],
  ['/auth/logout', 'Logout'],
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
  ['/canary/on', 'Canary'],
  ['/end-call/demo', 'EndCallPage'],
  ['/error', 'ErrorTestPage'],
  ['/app', 'MobileAppPage'],
  ['/app/anything', 'MobileAppPage'],
  ['/nowhere', '404'],
  ['/story/icon-button', '404'],
  ['/from-app', '404'],
  ['/iframewrapper', '404'],
  ['/room/demo/nothing', '404'],
];

/**
 * On a desktop the first of these ends at `/`. Here it loses only its `/space/5` and keeps the
 * query.
 */
const phoneRoutes: Route[] = [
  ['/space/5/mobile-profile?x=1', 'UserProfileMobileApp', '/mobile-profile?x=1'],
  ['/space/5/mobile-profile/plans', 'PlansPageMobileApp', '/mobile-profile/plans'],
];

/**
 * The rows written out are open to guests. The mapped ones all lead to sign in, with the way back
 * encoded in `to`: `/space/5` ends at `/auth/signin?to=%2Fspace%2F5`.
 */
const guestRoutes: Route[] = [
  ['/auth/signin', 'SignInPage'],
  ['/auth/signup', 'SignUpPage'],
  ['/auth/recover', 'PasswordRecovery'],
  ['/change-password/apply', 'ChangePasswordConfirm'],
  ['/room/demo', 'RoomPage'],
  ['/room/demo/statistics', 'RoomStatistics'],
  ['/event/42', 'Event'],
  ...[
    '/',
    '/auth/signup/step2',
    '/auth/browser-success',
    '/auth/logout',
    '/plans',
    '/promo',
    '/mobile-profile',
    '/mobile-profile/plans',
    '/space/5',
    '/space/5/playbacks',
    '/space/5/playback/7',
    '/space/5/playback/7/preview',
    '/space/5/playback/7/edit',
    '/room/demo/records',
    '/invite/5/7',
    '/change-email/apply',
  ].map((address): Route => [address, 'SignInPage', `/auth/signin?to=${encodeURIComponent(address)}`]),
];

check('every address shows its page or leads to another one', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  await walk(page, routes);
});

check('a guest gets the open pages, and signs in for the others', async ({ open }) => {
  await walk(await open('/v1/health'), guestRoutes);
});

check('a phone gets the pages of the mobile applications', async ({ open, service }) => {
  const page = await open('/v1/health', { isPhone: true });
  // Runs before the client's code at the `goto` in `walk`, so the client reads the phone's user
  // agent from its very start.
  await page.addInitScript(() => {
    Object.defineProperty(navigator, 'userAgent', {
      get: () => 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X)',
    });
  });
  await becomeOwner(page, service);
  await walk(page, phoneRoutes);
});

/**
 * Goes through the table in one start of the client. Each page is a stand-in that says its name: the real ones would
 * load their data, fail on these made-up ids and leave for other addresses.
 */
async function walk(page: Page, table: Route[]) {
  // `AllowPage` is added because every walk stops there between rows, while the tables for guests
  // and phones do not list it. Repeated names do no harm in the pattern.
  const names = ['AllowPage', ...table.map(([, name]) => name)];
  // A chunk is named by its page, a dash and eight more characters, as in
  // `/assets/Space-Ab12_x-9.js`. The dash right after the name keeps `SignUpPage` from matching
  // the chunk of `SignUpPageStep2`.
  const chunk = new RegExp(`/assets/(${names.join('|')})-[\\w-]{8}\\.js$`);
  await page.route(chunk, (route) => {
    // The route is called only for addresses that match the same pattern, so there is always a
    // result, and its first group is the page's name.
    const name = chunk.exec(route.request().url())![1];
    return route.fulfill({ contentType: 'text/javascript', body: `export default () => '${name}';` });
  });

  const visit = async ([address, name, end = address]: Route) => {
    await navigate(page, address);
    // Text and address are read in one call, so they belong to the same moment. Runs of white
    // space become single spaces, which lets text on several lines compare as `404 Nothing found`.
    const seen = () =>
      page.evaluate(() => [
        document.querySelector<HTMLElement>('.App')?.innerText.replace(/\s+/g, ' ').trim(),
        location.href.slice(location.origin.length),
      ]);
    // Polled, since a redirect passes through other states first. The message names the row in a
    // failure, which the compared values alone might not.
    await expect.poll(seen, { message: address }).toEqual([name === '404' ? '404 Nothing found' : name, end]);
  };

  await page.goto('/allow');
  for (const route of table) {
    // Or the page of the row before could pass for this one.
    await visit(['/allow', 'AllowPage']);
    await visit(route);
  }
}
