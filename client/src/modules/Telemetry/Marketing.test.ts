// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '../Bus/eventBus.ts';
import { AppEvent, AppState } from '#shared/busEvents.ts';
import { logger } from './logger.ts';
import { Marketing } from './Marketing.ts';

/**
 * Stand for the global functions of the two counters. All tests share them, so their calls are
 * cleared before each one.
 */
const ym = vi.fn();
const gtag = vi.fn();
beforeEach(() => {
  vi.stubGlobal('ym', ym);
  vi.stubGlobal('gtag', gtag);
  vi.stubGlobal('qmr', undefined);
  ym.mockClear();
  gtag.mockClear();
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});
for (const level of ['info', 'warn'] as const) vi.spyOn(logger, level).mockImplementation(() => {});

/**
 * Made before any test stubs the counters, so it must look them up at each call.
 */
const marketing = new Marketing();
/**
 * A counter call is (id, method, value); this gives the values told to one method, in order.
 */
const told = (method: string) => ym.mock.calls.filter((call) => call[1] === method).map((call) => call[2]);

// Each row gives the text told to the first counter under the mark, and the payload told to the
// second. A switch still carries its state from before the click, so "false" is reported as on.
test.each([
  ['an icon in a button', '<button data-stats="ui_a"><i>Leave</i></button>', 'Leave', { value: 'Leave' }],
  ['a switch that was off', '<p data-stats="ui_a" data-qa-enable="false"><i></i></p>', 'on', { state: 'on' }],
  ['a switch that was on', '<p data-stats="ui_a" data-qa-enable="true"><i></i></p>', 'off', { state: 'off' }],
  ['a box', '<label data-stats="ui_a"><input type="checkbox" class="it"></label>', 'on', { state: 'on' }],
  ['a value', '<p data-stats="ui_a" data-stats-value="v"><i></i></p>', 'v', { value: 'v' }],
  ['what has no mark', '<p data-stats=""><i>Leave</i></p>', undefined, undefined],
])('a click on %s', (_, page, text, payload) => {
  document.body.innerHTML = page;
  // Mostly a child of the marked element is clicked, so the mark has to be found further up.
  const element = document.querySelector<HTMLElement>('i, .it')!;
  // The page's own handler can't hide the click.
  element.addEventListener('click', (event) => event.stopImmediatePropagation());
  element.click();
  expect(told('params')).toEqual(text ? [{ ui_a: text }] : []);
  expect(gtag.mock.calls).toEqual(payload ? [['event', 'ui_a', payload]] : []);
});

// The second counter gets names with underscores in place of colons. A boolean is told as a state,
// a reaction under its own key, and a missing value as an empty payload.
test.each([
  ['user:login:success', 'a@a.example', 'user_login_success', { value: 'a@a.example' }],
  ['ui_room_pip_state', true, 'ui_room_pip_state', { state: 'on' }],
  ['ui_room_reaction', 'heart', 'ui_room_reaction', { reaction: 'heart' }],
  ['room:leave', undefined, 'room_leave', {}],
])('%s with %s', (name, value, googleName, payload) => {
  marketing.trackMetric(name, value);
  expect(gtag.mock.calls).toEqual([['event', googleName, payload]]);
});

test('the tree of a metric holds who and where, and no query that may carry a token', () => {
  // The error holds a request's config with a password, which must not travel along with the
  // space.
  vi.stubGlobal('qmr', { spaceId: 'S', spaceName: 'School', error: { originalError: { config: 'password' } } });
  vi.spyOn(document, 'referrer', 'get').mockReturnValue('https://a.example/in?code=secret');
  marketing.trackUserRegistration('a@a.example');
  marketing.trackPageView('/room/a?accessLink=secret#token');
  const [params] = told('params');
  // The tree nests the space's id, its name and then the parts of the metric's name.
  expect(params.spaces.S.School.user.register.success).toMatchObject({ value: 'a@a.example', utm_source: '' });
  // No room is known here, so the tree has no branch for rooms.
  expect(params.rooms).toBeUndefined();
  expect(told('reachGoal')).toEqual(['success_registration']);
  expect(told('hit')).toEqual(['/room/a']);
  // Searches all calls as one text, so a leak at any depth is found.
  expect(JSON.stringify([ym.mock.calls, gtag.mock.calls])).not.toMatch(/secret|password|token/);
});

test.each([
  [{ lastPaidPlanAlias: 'business', isSubscriptionActive: true }, 'paid'],
  [{ lastPaidPlanAlias: 'business', isSubscriptionActive: false }, 'churned'],
  [{ planAlias: 'business_trial' }, 'trial'],
  [{ planAlias: 'free' }, 'free_only'],
])('who has %o counts as %s', (user, status) => {
  // The status is told in answer to the bus alone; nothing calls the marketing object directly.
  eventBus.post(AppEvent.UserInfoLoaded, { createdAt: new Date(), ...user });
  expect(told('userParams')).toEqual([{ payment_status: status }]);
});

test('goals of new people count only in the tab where they signed up', () => {
  vi.useFakeTimers();
  // Visits a room and joins it a second time after 299,999 ms. That join restarts the five
  // minutes: nothing new is told at 599,998 ms, and the goal comes at 599,999 ms, which is 300,000
  // after the second join.
  const live = () => {
    for (const state of [AppState.RoomNavigate, AppState.RoomJoined]) eventBus.post(AppEvent.ChangeAppState, state);
    vi.advanceTimersByTime(299_999);
    eventBus.post(AppEvent.ChangeAppState, AppState.RoomJoined);
    vi.advanceTimersByTime(299_999);
    const early = told('reachGoal');
    vi.advanceTimersByTime(1);
    return [early, told('reachGoal')];
  };
  // Nobody has signed up in this tab yet, so neither the visit nor the five minutes count.
  expect(live()).toEqual([[], []]);
  // A purchase counts without a sign-up, with the plan's name in lower case.
  eventBus.post(AppEvent.PlanBuyAttempt, 'Personal');
  expect(told('reachGoal')).toEqual(['pay_personal']);
  ym.mockClear();
  eventBus.post(AppEvent.SignUp, {});
  expect(live()).toEqual([['room_visit'], ['room_visit', 'room_5m']]);
});

// Has no expectations: it fails if one of the calls throws.
test('a page without counters works as any other', () => {
  vi.stubGlobal('ym', undefined);
  vi.stubGlobal('gtag', undefined);
  marketing.trackPageView('/');
  marketing.reachGoal('plans');
  marketing.trackLeaveRoom('a');
});

test('a sign-in counts once, when the page with its code knows the account', () => {
  // The code stands in the address only while this object is made, so it has to be noticed then
  // and remembered. The shared object was made without one and must stay silent.
  history.replaceState(null, '', '/?code=one-time');
  const returned = new Marketing();
  history.replaceState(null, '', '/');
  const names = () => gtag.mock.calls.map(([, name]) => name);
  const account = { payload: { email: 'a@a.example' } } as never;
  marketing.handleUserInfoLoaded(account);
  expect(names()).toEqual([]);
  returned.handleUserInfoLoaded(account);
  // The account can be loaded more than once, but the second time must tell nothing.
  returned.handleUserInfoLoaded(account);
  expect(names()).toEqual(['user_login_success', 'signin_button']);
});
