/*
 * Follows the client's session through first visits, tokens in an address, refreshes that race,
 * fail or come late, and logouts that other tabs must notice. A check typically sets up cookies,
 * disturbs one thing, such as a missing access cookie or a scripted answer, and then looks at
 * whose page is shown and which token requests the service recorded. Scripted answers have to be
 * set before the step that meets them, and a `reset` goes before counts that must start from
 * nothing. Pages opened with `sameAs` share one browser context, so cookies cleared or changed
 * through one are changed for all of them.
 */
import type { Page, Route } from 'playwright-core';
import type { startService } from '../../service/main.ts';
import type { RecordedRequest } from '../../service/http/steering.ts';
import { askAsOwner, becomeOwner, submitSignIn } from '../support/person.ts';
import { cookieNames } from '../../service/state/tokens.ts';
import { check, expect, idOf, join, waitForCall } from '../support/visitor.ts';

type Service = Awaited<ReturnType<typeof startService>>;
type Open = (address: string, visit?: { sameAs?: Page }) => Promise<Page>;

const token = '/v1/auth/token';

/** "GET" or the grant of each token request, in order. */
const steps = (requests: RecordedRequest[]) =>
  requests.map(({ method, body }) => (method === 'POST' ? (body as { grant_type: string }).grant_type : method));

const room = '/room/demo';
/**
 * Asks only for `locator`, so that it works on a frame as well as on a page.
 */
const form = (page: Pick<Page, 'locator'>) => page.locator('#join-icon-button');

/** Whom the service takes the page for. */
const personOf = (page: Page) =>
  page.evaluate(async (path) => ((await (await fetch(path)).json()) as { ownerId: string }).ownerId, token);

/** Warnings and errors alone are printed unless somebody asks for more. */
const printEveryLine = (page: Page) => page.addInitScript(() => localStorage.setItem('debug', '*'));

check('a first visit ends with a guest token, and a reload goes on with it', async ({ open, service }) => {
  const page = await open(room);
  await form(page).waitFor();
  const requests = (await service.requests()).filter((request) => request.path === token);
  // The order matters: the page first asks about a present session, then tries to refresh one, and
  // takes a guest token only when both have given nothing.
  expect(steps(requests)).toEqual(['GET', 'refresh_token', 'client_credentials']);

  await page.reload();
  await form(page).waitFor();
  // The first three belong to the first visit. A single GET after them means that the stored token
  // was accepted and nothing new was issued.
  expect(steps((await service.requests()).filter((request) => request.path === token)).slice(3)).toEqual(['GET']);
});

/** Shows an address in a frame of the page. */
async function embed(page: Page, address: string) {
  // Returns without waiting for the frame to load, so callers wait for something inside it. The
  // locator takes any `iframe`, so the page should hold just one.
  await page.evaluate((src) => {
    const frame = document.createElement('iframe');
    Object.assign(frame, { src, width: '1200', height: '600' });
    document.body.append(frame);
  }, address);
  return page.frameLocator('iframe');
}

/** The proofs of another account that an address can hold, and whose page it is then, where somebody is signed in. */
const doors: [string, Partial<Record<'code' | 'accessToken' | 'refreshToken', boolean>>, 'Olga' | 'Eve'][] = [
  ['a sign-in code', { code: true }, 'Olga'],
  ['a refresh token', { refreshToken: true }, 'Eve'],
  ['both tokens', { accessToken: true, refreshToken: true }, 'Eve'],
  ['an access token', { accessToken: true }, 'Eve'],
  ['dead tokens', { accessToken: false, refreshToken: false }, 'Olga'],
];

// While Olga's cookies are there, a frame and a tab show the page of `guest`, and her cookies must
// not change. The plain address is then hers again. After that the cookies are cleared, and a live
// proof has to bring up Eve's page by itself.
check.for(doors)('%s of another account: the owner stays signed in', async ([, proofs, guest], { open, service }) => {
  const initials = { Olga: 'OO', Eve: 'EE' };
  const isPageOf = (page: Pick<Page, 'getByText'>, name: 'Olga' | 'Eve') =>
    page.getByText(initials[name], { exact: true }).waitFor();
  const { tokens } = service.hosted;
  const { id } = service.hosted.addUser({ email: 'eve@a.example', username: 'Eve Else', password: 'pa55-word' });
  // Built anew for each visit, with a fresh pair and a fresh code, so no visit depends on a proof
  // that an earlier one has used up.
  const buildAddress = () => {
    const { access_token: accessToken, refresh_token: refreshToken } = tokens.open('user', id);
    const code = tokens.createCode({ audience: 'user', subject: id, groupId: '' });
    const alive: Record<string, string> = { code, accessToken, refreshToken };
    // Only the proofs named in the row get into the address: `{ refreshToken: true }` gives
    // `/?refreshToken=…`, and two `false` values give `/?accessToken=dead&refreshToken=dead`.
    const query = Object.entries(proofs).map(([name, isAlive]) => [name, isAlive ? alive[name]! : 'dead']);
    return `/?${new URLSearchParams(query)}`;
  };

  const first = await open('/v1/health');
  await becomeOwner(first, service);
  // Other cookies are left out, as a change in one of them says nothing about the session.
  const readTokens = async () =>
    (await first.context().cookies(service.origin)).filter(({ name }) =>
      Object.values<string>(cookieNames).includes(name),
    );
  const cookies = await readTokens();
  await isPageOf(await embed(first, buildAddress()), guest);
  const second = await open(buildAddress(), { sameAs: first });
  for (const _ of ['at first', 'after a reload', 'after another one']) {
    await isPageOf(second, guest);
    // Equal cookies mean that the page of the address has neither replaced nor renewed the owner's
    // tokens.
    expect(await readTokens()).toEqual(cookies);
    await second.reload();
  }
  await second.goto('/');
  await isPageOf(second, 'Olga');

  // Where nobody is signed in, they sign in, for the next page too.
  if (proofs.accessToken === false) return;
  // Only rows with a live proof come this far. A row that does not name an access token has
  // `undefined` there, not `false`, and so goes on.
  await first.context().clearCookies();
  await second.goto(buildAddress());
  await isPageOf(second, 'Eve');
  // An access token alone is in no cookie.
  if (proofs.accessToken && !proofs.refreshToken) return;
  await second.goto('/');
  await isPageOf(second, 'Eve');
});

check('a call on the page of another account stays that account’s in its other pages', async ({ open, service }) => {
  const { hosted } = service;
  const { id } = hosted.addUser({ email: 'eve@a.example', username: 'Eve Else', password: 'pa55-word' });
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  const address = `${room}?refreshToken=${hosted.tokens.open('user', id).refresh_token}`;
  await page.goto(address);
  await join(page);
  await waitForCall(page);
  // Asks through the client's own API client, so it tells whom the page acts for. `personOf` sends
  // a plain request with the browser's cookies. At the end of this check the two differ: Eve on
  // the page, Olga in the cookies.
  const whose = (place: Page) =>
    place.evaluate(async () => (await globalThis.room!.rootStore.pelQuintApiClient.user.getUserInfo()).data?.id);

  // The popup is awaited from before the click, since its event could otherwise come unheard.
  const opened = page.context().waitForEvent('page');
  await page.locator('[data-stats=ui_chat_popup_window]').click();
  const chat = await opened;
  await chat.locator('[data-qa=input-message]').waitFor();
  // Its access token has run out.
  await service.answer({ path: '/v1/users/me', status: 401 });
  // The first answer is a refusal, so the popup has to recover, and it must come back as Eve
  // although the cookies are Olga's.
  expect(await whose(chat)).toBe(id);

  const rooms = `rooms/${hosted.roomByAlias('demo')!.id}/breakout-rooms`;
  const made = await askAsOwner(service, 'POST', rooms, { namePrefix: 'Side ', amount: 1 });
  const [side] = ((await made.json()) as { items: { id: string; alias: string }[] }).items;
  // The owner moves Eve to the side room through the service, so her page has to change rooms
  // without a click.
  const groups = [{ roomId: side!.id, participantIds: [await idOf(page)] }];
  await askAsOwner(service, 'POST', `${rooms}/session`, { groups });
  await page.waitForURL(`**/room/${side!.alias}**`);
  // Both conditions are needed before the page is left: the move is finished, and the browser has
  // stored the side room. While the entry is absent the expression is `undefined`, and the wait
  // goes on.
  await page.waitForFunction((alias) => {
    return globalThis.room!.isRoomJoined && localStorage.getItem('zk_breakout_rooms')?.includes(alias);
  }, side!.alias);
  // Whoever opens the main room meanwhile is led back.
  await page.goto(address);
  await page.waitForURL(`**/room/${side!.alias}?**`);
  // The page may show the form or the call itself, and either will do. `first()` is there because
  // a wait on a locator that matches two elements fails.
  await form(page).or(page.locator('#grid-desktop')).first().waitFor();
  expect(await whose(page)).toBe(id);
  expect(await personOf(page)).toBe(hosted.userByEmail(service.owner.email)!.id);
});

/** Tabs of the owner whose access token has run out, before they open the page of the space. */
async function openTabs(open: Open, service: Service, count = 1) {
  const first = await open('/v1/health');
  await becomeOwner(first, service);
  const tabs = [first];
  while (tabs.length < count) tabs.push(await open('/v1/health', { sameAs: first }));
  // Goes last, when all tabs are open, and takes only the access cookie. The refresh cookie stays,
  // so the next load of each tab has to refresh.
  await first.context().clearCookies({ name: cookieNames.access });
  return tabs;
}

/**
 * Takes the first space that the service holds, so there has to be at least one.
 */
const pageOfSpace = ({ hosted }: Service) => `/space/${[...hosted.spaces.keys()][0]}`;
const isOwnersPage = (page: Page) => page.getByText('Olga Owner').waitFor();

check('three tabs that refresh at once stay signed in, however late the answer comes', async ({ open, service }) => {
  const tabs = await openTabs(open, service, 3);
  // Set on the context, so it catches the refreshes of all three tabs.
  await tabs[0]!.context().route(`**${token}`, async (route) => {
    const request = route.request();
    if (request.method() !== 'POST') return route.continue();
    // Past the browser, which would take the cookies before the page has its answer.
    const headers = await request.allHeaders();
    // Sent from the test's own process with the page's headers, cookies included. The new cookies
    // then stay out of the browser until the route is fulfilled.
    const answer = await fetch(request.url(), { method: 'POST', headers, body: request.postData() });
    // Only a success is held back. For two seconds the service has already issued new tokens while
    // the tabs still have the old cookie, which is the moment that this check is about.
    if (answer.ok) await new Promise((resolve) => setTimeout(resolve, 2000));
    // Playwright takes several cookies in one header value with a line for each. When there are
    // none, the spread below adds no header at all.
    const cookies = answer.headers.getSetCookie().join('\n');
    await route.fulfill({
      status: answer.status,
      headers: { 'content-type': 'application/json', ...(cookies && { 'set-cookie': cookies }) },
      body: await answer.text(),
    });
  });
  await Promise.all(tabs.map((tab) => tab.goto(pageOfSpace(service))));
  await Promise.all(tabs.map(isOwnersPage));
  // Compared as a set, because the number of refreshes may vary. No tab may have turned to another
  // grant, such as `client_credentials` for a guest.
  expect(new Set(steps(await service.requests(`POST ${token}`)))).toEqual(new Set(['refresh_token']));
});

check('a service that fails for a moment, or for long, signs nobody out', async ({ open, service }) => {
  const [page] = await openTabs(open, service);
  // One failure only, which the page must get over by itself without being loaded anew.
  await service.answer({ path: token, method: 'POST', status: 500 });
  await page!.goto(pageOfSpace(service));
  await isOwnersPage(page!);

  // The refresh that succeeded above brought a new access cookie. It has to go again, or the
  // reload would have no reason to refresh.
  await page!.context().clearCookies({ name: cookieNames.access });
  // One more than the page tries: it may have begun to ask before it is loaded anew.
  await service.answer({ path: token, method: 'POST', status: 200, body: '<html>', times: 5 });
  await page!.reload();
  await page!.getByText('Something went wrong').waitFor();
  // The error page must not have cost the session: the refresh cookie has to be there still for
  // this reload to work.
  await page!.reload();
  await isOwnersPage(page!);
});

check('who loads a slow page anew stays signed in', async ({ open, service }) => {
  const [page] = await openTabs(open, service);
  await service.answer({ path: token, method: 'POST', lateMs: 1500 });
  // Waiting only for `commit` gives control back before the page is complete, so the reload can
  // fall into the middle of its refresh.
  await page!.goto(pageOfSpace(service), { waitUntil: 'commit' });
  // The service must have received the refresh before the reload throws away the page that waits
  // for the answer. A reload before that would test nothing.
  await expect.poll(() => service.requests(`POST ${token}`)).toHaveLength(1);
  await page!.reload();
  await isOwnersPage(page!);
});

check('a clock that is an hour ahead keeps nobody out', async ({ open, service }) => {
  const page = await open('/v1/health');
  await page.addInitScript(() => {
    // The original is kept, since the replacement would otherwise call itself. The shift is 65
    // minutes, or 3,900,000 milliseconds, a little more than the hour in the title.
    const { now } = Date;
    Date.now = () => now() + 65 * 60_000;
  });
  await page.goto(room);
  await form(page).waitFor();
  await becomeOwner(page, service);
  await page.context().clearCookies({ name: cookieNames.access });
  await page.goto(pageOfSpace(service));
  await isOwnersPage(page);
});

check('who is signed out meanwhile is led to sign in, with the way back', async ({ open, service }) => {
  const [page] = await openTabs(open, service);
  const address = pageOfSpace(service);
  await page!.goto(address);
  await isOwnersPage(page!);
  // An answer still on its way could set cookies again after they are cleared.
  await page!.waitForLoadState('networkidle');
  await page!.context().clearCookies();
  await page!.locator('#back-to-spaces-link').click();
  await page!.waitForURL('/auth/signin?to=%2F*');

  await page!.getByTestId('sign-in').click();
  await submitSignIn(page!, service.owner);
  await page!.waitForURL('/');
  await page!.goto(address);
  await isOwnersPage(page!);
  // Opened at the door of a room, to see how a page that guests may use takes the logout in
  // another tab.
  const atDoor = await open(room, { sameAs: page! });
  await form(atDoor).waitFor();
  const other = await open('/', { sameAs: page! });
  await other.locator('#basic-user-menu').click();
  await other.locator('#profile-logout').click();
  // Nobody touches this tab. The logout in the other one has to reach it, and its address has to
  // be kept as the way back.
  await page!.waitForURL(`/auth/signin?to=${encodeURIComponent(address)}*`);
  // A room is open to guests too.
  await join(atDoor, 'Nora');
  await waitForCall(atDoor);
});

check('a tab follows who signs in in another one, and the end of their session', async ({ open, service }) => {
  const eve = { email: 'eve@a.example', username: 'Eve Else', password: 'pa55-word' };
  service.hosted.addUser(eve);
  const first = await open('/');
  const second = await open('/', { sameAs: first });
  // Both tabs share their cookies, so Eve's session takes the place of Olga's when the second
  // round signs her in.
  for (const [tab, person] of [
    [first, service.owner],
    [second, eve],
  ] as const) {
    await tab.getByTestId('sign-in').click();
    await submitSignIn(tab, person);
    await tab.locator('#basic-user-menu').waitFor();
  }
  // Eve signed in in the other tab, and this one has to change over without being loaded anew.
  await first.getByText('Eve Else').waitFor();

  await first.context().clearCookies();
  // The reload makes the second tab find out that the session is gone. The first one has to follow
  // without a step of its own.
  await second.reload();
  await first.waitForURL('/auth/signin?*');
});

check('"Logout" signs out also when the page has stood open for hours', async ({ open, service }) => {
  const page = await open('/v1/health');
  // The last time the whole session is over.
  for (const [address, lost] of [
    ['/', cookieNames.access],
    [pageOfSpace(service), cookieNames.access],
    ['/plans', cookieNames.access],
    ['/', undefined],
  ] as const) {
    // Each round ends signed out, so the next one needs a new session.
    await becomeOwner(page, service);
    await page.goto(address);
    await page.waitForLoadState('networkidle');
    // With `undefined` as the name there is no filter, and all cookies go, the refresh token's
    // among them.
    await page.context().clearCookies({ name: lost });
    await page.locator('#basic-user-menu').click();
    await page.locator('#profile-logout').click();
    await page.waitForURL('/auth/signin?to=%2F*');
    await page.getByTestId('sign-in').waitFor();
  }
});

check.for([
  ['now', []],
  ['an hour ago', [cookieNames.access]],
] as const)('who signed in %s stays so beside a guest’s page with tokens', async ([, lost], { open, service }) => {
  const { access_token, refresh_token } = service.hosted.tokens.open('guest', 'invited-person');
  const page = await open(`${room}?accessToken=${access_token}&refreshToken=${refresh_token}`);
  await form(page).waitFor();
  await becomeOwner(page, service);
  // The empty list leaves the session as it was just opened. The other row takes the access cookie
  // away, as if it had run out.
  for (const name of lost) await page.context().clearCookies({ name });
  // The refusal makes the guest's page renew its tokens while the owner's cookies lie in the same
  // browser. It has to use the guest's, and the last line checks that the owner's session has
  // survived.
  await service.answer({ path: '/v1/calls/join-credentials', status: 401 });
  await join(page, 'Gina');
  await waitForCall(page);
  await isOwnersPage(await open(pageOfSpace(service), { sameAs: page }));
});

check('requests that are refused together share one refresh and all succeed', async ({ open, service }) => {
  const page = await open('/v1/health');
  await becomeOwner(page, service);
  const [spaceId] = service.hosted.spaces.keys();
  // The rooms, their number and the people of the space, which the page asks for at once.
  await service.answer({ path: '/v1/spaces/:spaceId/*', status: 401, times: 3 });
  // Long enough for all of them to be refused meanwhile.
  await service.answer({ path: token, method: 'POST', delayMs: 2000 });

  await page.goto(`/space/${spaceId}`);
  await page.getByText('Demo', { exact: true }).first().waitFor();
  // Three refusals and a single refresh: the later ones must have waited for the one that was
  // under way.
  expect(steps(await service.requests(`POST ${token}`))).toEqual(['refresh_token']);
  const asked = (await service.requests(`GET /v1/spaces/${spaceId}/`)).map((request) => request.path);
  // `indexOf` gives the first place of a path, so only repeats are left: `[a, b, a]` keeps the
  // last `a`. Three repeats mean that each of the three refused requests was sent once more.
  expect(asked.filter((path, index) => asked.indexOf(path) !== index)).toHaveLength(3);
});

check('of two tabs that refresh at once the slower one goes on as the same person', async ({ open, service }) => {
  const first = await open(room);
  await form(first).waitFor();
  const person = await personOf(first);
  const second = await open('/room/stage', { sameAs: first });
  await form(second).waitFor();

  // Drops the token requests of the two first visits, so that the count below begins with the
  // joining.
  await service.control('reset');
  await service.answer({ path: '/v1/calls/join-credentials', status: 401, times: 2 });
  // Both refreshes leave with the same cookie before either is answered.
  await service.answer({ path: token, method: 'POST', delayMs: 300, times: 2 });
  const refreshes: Route[] = [];
  await first.context().route(`**${token}`, async (route) => {
    if (route.request().method() !== 'POST') return route.continue();
    refreshes.push(route);
    // The first refresh is held until the second arrives, and that one's handler lets both go.
    // Neither tab can therefore see the other's new cookies in time.
    if (refreshes.length === 2) await Promise.all(refreshes.map((refresh) => refresh.continue()));
  });
  const refusals: unknown[] = [];
  for (const page of [first, second]) {
    // Listens from before the joining, and keeps only refusals with 403.
    page.on('response', async (response) => {
      if (response.status() === 403) refusals.push(await response.json());
    });
  }

  await Promise.all([first, second].map((page) => join(page, 'Anna')));
  await Promise.all([first, second].map(waitForCall));
  // One tab wins and the other is told that its token is used up. Both join all the same, and the
  // next line shows that the refused tab asked for no third refresh.
  expect(refusals).toEqual([{ error: 'token_already_used' }]);
  expect(steps(await service.requests(`POST ${token}`))).toEqual(['refresh_token', 'refresh_token']);
  // The person is the one from before the race, so the slower tab has not become a new guest.
  expect(await personOf(second)).toBe(person);
});

check(
  'a frame with tokens in its address sends them in a header, but not to the token endpoint',
  async ({ open, service }) => {
    const { id } = service.hosted.userByEmail(service.owner.email)!;
    const { access_token, refresh_token } = service.hosted.tokens.open('user', id);
    // Any page of another's, without a session of its own.
    const page = await open('/v1/health');
    // Added before the frame is made. The search for secrets at the end is then one through the
    // full log and not only through warnings.
    await printEveryLine(page);
    await form(await embed(page, `${room}?accessToken=${access_token}&refreshToken=${refresh_token}`)).waitFor();
    const [profile] = await service.requests('GET /v1/users/me');
    expect(profile!.headers.authorization).toMatch(/^Bearer /);
    // The first one asked for whoever is signed in in this browser.
    const refreshes = (await service.requests(`POST ${token}`)).slice(1);
    // Header and body are compared together: no authorization, and the refresh token of the
    // address in the body. The list also fixes the number of such requests at one.
    expect(refreshes.map(({ headers, body }) => [headers.authorization, body])).toEqual([
      [undefined, expect.objectContaining({ grant_type: 'refresh_token', refresh_token })],
    ]);
    expectNoSecrets(page.log, [access_token, refresh_token]);
  },
);

check('what a page reports of itself holds none of the tokens in its address', async ({ open, service }) => {
  const { access_token, refresh_token } = service.hosted.tokens.open('guest', 'invited-person');
  const page = await open(`/room/demo?accessToken=${access_token}&refreshToken=${refresh_token}`);
  await page.locator('#join-icon-button').waitFor();
  // Raises an uncaught error on purpose, so that the page has something to report.
  await page.addScriptTag({ content: 'throw new Error("from a script without a file")' });

  // The token endpoint is left out, as a refresh token has to be sent there.
  const reports = async () => {
    const sent = (await service.requests('POST')).filter((request) => request.path !== token);
    return sent.map(({ body }) => JSON.stringify(body));
  };
  // Both lines must have arrived before the search, one from the error and one from the token
  // exchange. Otherwise the absence of tokens could simply mean that nothing was sent yet.
  for (const line of ['from a script without a file', 'Refresh token exchanged to a new token pair']) {
    await expect.poll(async () => (await reports()).join(), { timeout: 15_000 }).toContain(line);
  }
  expectNoSecrets(await reports(), [access_token, refresh_token]);
});

check(
  'with the service down reading is tried six times, writing once, and the page says so',
  async ({ open, service }) => {
    const page = await open(room);
    await form(page).waitFor();
    await service.control('reset');
    await service.answer({ path: '/v1/calls/join-credentials', status: 502 });
    await join(page, 'Anna');
    await page.getByText('Connection error, please try again').waitFor();
    // One recorded request means that the failed POST was not repeated, since a repeat could have
    // an effect twice.
    expect(await service.requests('POST /v1/calls/join-credentials')).toHaveLength(1);

    await service.control('reset');
    // Six failures use up all the tries. With five, the last one would get an answer and the page
    // would load.
    await service.answer({ path: '/v1/spaces/room-join-data/demo', status: 503, times: 6 });
    await page.reload();
    await page.getByText('Refresh page').waitFor();
    expect(await service.requests('GET /v1/spaces/room-join-data/demo')).toHaveLength(6);

    // A hundred failures leave room for any number of tries. The cookies go next, so the page
    // cannot do without this endpoint.
    await service.answer({ path: token, status: 502, times: 100 });
    await page.context().clearCookies();
    await page.reload();
    await page.getByText('Something went wrong').waitFor();
    expectNoSecrets(page.log);
  },
);

/** What was logged in full holds none of these, nor the build's client secret. */
function expectNoSecrets(log: string[], secrets: string[] = []) {
  // The log must speak of tokens at all, or finding no secret in it would prove nothing.
  expect(log.join()).toContain('token');
  // `VITE_CLIENT_SECRET` has to be set where the tests run: an absent one would be searched for as
  // the word `undefined`.
  for (const secret of [process.env.VITE_CLIENT_SECRET!, ...secrets]) {
    expect(log.filter((line) => line.includes(secret))).toEqual([]);
  }
}
