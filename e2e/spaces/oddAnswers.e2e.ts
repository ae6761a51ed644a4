/*
 * Puts five kinds of odd answers in place of each request that a page depends on, and expects a
 * message and a button to refresh every time. Each kind has a signed-in page of its own, which
 * goes through the table `requests` row by row; the five pages take a row side by side. `visit`
 * sets the route, opens the address and returns what went wrong as text. The check gathers these
 * texts and fails once at the end, with the whole list.
 */
import type { Page, Route } from 'playwright-core';
import { check, expect } from '../support/check.ts';
import { becomeOwner } from '../support/person.ts';

/** What a broken service, a proxy or a hotel's network says in place of an answer. */
const oddAnswers: Record<string, (route: Route) => Promise<void>> = {
  'an error': (route) => route.fulfill({ status: 500 }),
  'a page': (route) =>
    route.fulfill({ contentType: 'text/html; charset=utf-8', body: '<h1>Welcome to our hotel</h1>' }),
  'no body': (route) => route.fulfill({ body: '' }),
  'an empty record': (route) => route.fulfill({ json: {} }),
  // The connection breaks off, so the client gets no status at all.
  nothing: (route) => route.abort(),
};

const show = '/space/:space/playback/welcome-show';

/** What a page can't do without, and what it says then. */
const requests: [page: string, request: string, told: string][] = [
  ['/', 'auth/token', 'Something went wrong'],
  ['/', 'spaces', 'Failed to fetch spaces'],
  ['/space/:space', 'spaces/:space', 'Something went wrong'],
  ['/space/:space', 'spaces/:space/rooms', 'Failed to load rooms'],
  ['/space/:space/playbacks', 'spaces/:space/playbacks', 'Failed to fetch playbacks'],
  [show, 'spaces/:space/playbacks/welcome-show', 'Something went wrong'],
  [`${show}/edit`, 'spaces/:space/playbacks/welcome-show', 'Something went wrong'],
  [`${show}/preview`, 'spaces/:space/playbacks/welcome-show', 'Something went wrong'],
  ['/event/welcome', 'events/welcome', 'Something went wrong'],
  ['/event/welcome', 'spaces/:space/playback-events/welcome/timeline', 'Something went wrong'],
  ['/play/welcome', 'events/event-by-alias/welcome', 'Something went wrong'],
  ['/room/demo', 'spaces/room-join-data/demo', 'Something went wrong'],
  ['/room/demo/records', 'spaces/room-by-alias/demo', 'Something went wrong'],
  ['/room/demo/statistics', 'spaces/room-by-alias/demo', 'Something went wrong'],
  ['/room/demo/statistics', 'spaces/:space/analytics/calls', 'Error loading session list'],
  ['/room/demo/statistics/pulse/2026-05-04T10:00Z/2026-05-04T11:00Z', 'analytics/pulse', 'Something went wrong'],
  ['/plans', 'plans', 'Failed to get list of plans'],
];

check(
  'what comes in place of an answer is a failure that is told and can be tried again',
  { timeout: 900_000 },
  async ({ open, service }) => {
    const [spaceId] = service.hosted.spaces.keys();
    const visit = async (page: Page, answer: string, [address, request, told]: (typeof requests)[number]) => {
      // 'spaces/:space/rooms' becomes /v1/spaces/[^/]+/rooms$. The end mark keeps 'spaces' from
      // also catching the requests below it, and as only the path is compared, a query does not
      // matter.
      const path = new RegExp(`/v1/${request.replaceAll(/:\w+/g, '[^/]+')}$`);
      // The page is used again for each row, so the route of the row before has to go, or two
      // requests would fail at once.
      await page.unrouteAll();
      await page.route(({ pathname }) => path.test(pathname), oddAnswers[answer]!);
      // Goes on as soon as the page begins to arrive, as the waits below look for what matters.
      await page.goto(address.replace(':space', spaceId!), { waitUntil: 'commit' });
      try {
        await page.getByText(told).first().waitFor();
        // The message alone is not enough: there must be a way to try again.
        await page.getByRole('button', { name: /^Refresh/ }).waitFor();
        return [];
      } catch {
        // Returned rather than thrown, so that one silent page does not hide the others.
        return [`${address}: ${answer} to ${request}`];
      }
    };

    // Signing in comes before any route is set, since one of the rows breaks the very request for
    // the token.
    const owners = await Promise.all(
      Object.keys(oddAnswers).map(async (answer) => {
        const page = await open('/v1/health');
        await becomeOwner(page, service);
        return { answer, page };
      }),
    );
    const silent: string[] = [];
    for (const row of requests) {
      // The rows wait for each other, because a page can only be at one address at a time.
      silent.push(...(await Promise.all(owners.map(({ page, answer }) => visit(page, answer, row)))).flat());
    }
    expect(silent).toEqual([]);
  },
);
