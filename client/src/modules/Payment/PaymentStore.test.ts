/*
 * Checks which plan PaymentStore ends up with when answers come late, out of order, empty or as
 * errors. The request is replaced by one that stays pending until the test answers it by space, so
 * other events can be placed between question and answer. The API client and the bus are shared by
 * the tests, so spies on them are taken off after each one.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { Plan } from '../Api/records.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { AppEvent } from '#shared/busEvents.ts';
import { PaymentStore } from './PaymentStore.ts';

const planOf = (space: string) =>
  ({ alias: `plan of ${space}`, isActive: true, features: {}, restrictions: {} }) as Plan;

/** Answers each request for a plan when the test says so. */
function holdAnswers() {
  // Keyed by space, with the person's own plan under the empty text. A second request for the same
  // space takes over the key. Answering before the request was made throws, so the store has to
  // send it within the call itself.
  const answers = new Map<string, (answer: object) => void>();
  const request = vi
    .spyOn(pelQuintApiClient.payments, 'getCurrentPlan')
    .mockImplementation((spaceId = '') => new Promise((resolve) => answers.set(spaceId, resolve as never)));
  return { request, answer: (space: string, answer: object = { data: planOf(space) }) => answers.get(space)!(answer) };
}

afterEach(() => vi.restoreAllMocks());

test('of two spaces opened one after the other the second one sets the plan, however late the first answer', async () => {
  const { answer } = holdAnswers();
  const store = new PaymentStore();
  const calls = [store.setCurrentPlanBySpace('first'), store.setCurrentPlanBySpace('second')];
  answer('second');
  await calls[1];
  // Two requests ran and one has ended, so the count is 1 and fetching goes on.
  expect(store.isCurrentPlanFetching).toBe(true);
  answer('first');
  await calls[0];
  expect(store.currentPlan).toEqual(planOf('second'));
  expect(store.isCurrentPlanFetching).toBe(false);
});

test('a late answer gives way to the plan that a joined room, an update during the call or a reset brought', async () => {
  const { answer } = holdAnswers();
  const store = new PaymentStore();
  const arrivals: [() => void, Plan | null][] = [
    [() => store.setCurrentPlan(planOf('room')), planOf('room')],
    [() => eventBus.post('planUpdated', { newPlan: planOf('update') }), planOf('update')],
    [() => store.reset(), null],
  ];
  // Each arrival ends in setCurrentPlan, which sets the awaited space to null; the answer for
  // "space" then no longer matches and is dropped.
  for (const [arrive, expected] of arrivals) {
    const call = store.setCurrentPlanBySpace('space');
    arrive();
    answer('space');
    await call;
    expect([store.currentPlan, store.isCurrentPlanComing]).toEqual([expected, false]);
  }
  store.dispose();
});

test('calls for the same space share a request, and no space is the person', async () => {
  const { request, answer } = holdAnswers();
  const store = new PaymentStore();
  const calls = [
    store.getCurrentPlan('a'),
    store.getCurrentPlan('a'),
    store.getCurrentPlan(''),
    store.getCurrentPlan(),
  ];
  answer('a');
  answer('');
  expect(await Promise.all(calls)).toEqual([planOf('a'), planOf('a'), planOf(''), planOf('')]);
  expect(request).toHaveBeenCalledTimes(2);
});

test('a failed request clears the plan and says so on the bus, where listeners still find the old one', async () => {
  const { answer } = holdAnswers();
  const store = new PaymentStore();
  store.setCurrentPlan(planOf('old'));
  const seen: unknown[] = [];
  // Nothing is delivered. Each post adds two entries: its arguments, and the plan that the store
  // holds at that moment.
  const post = vi.spyOn(eventBus, 'post').mockImplementation((...event) => void seen.push(event, store.currentPlan));
  const call = store.setCurrentPlanBySpace('space');
  answer('space', { error: 'errors.somethingWentWrong' });
  await call;
  expect(post).toHaveBeenCalledOnce();
  expect(seen).toEqual([[AppEvent.PlanLoaded, null], planOf('old')]);
  expect([store.currentPlan, store.isAccessLinksAvailable]).toEqual([null, false]);
});

test('an empty answer is no plan', async () => {
  const { answer } = holdAnswers();
  const store = new PaymentStore();
  const call = store.setCurrentPlanBySpace('space');
  expect(store.isCurrentPlanComing).toBe(true);
  answer('space', { data: '' });
  await call;
  expect([store.currentPlan, store.isCurrentPlanComing]).toEqual([null, false]);
  // This space is the one already awaited, so the flag is left at false although no plan is known.
  void store.setCurrentPlanBySpace('space');
  expect(store.isCurrentPlanComing).toBe(false);
});
