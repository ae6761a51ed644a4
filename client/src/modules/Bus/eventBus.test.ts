/*
 * Pins down how the shared event bus delivers posts: at once or at the end of an action, in which
 * order, and what a failing handler does to the others. The helper class registers itself when
 * constructed and records what it hears, so each test posts and then compares the records. All
 * tests use the one `eventBus`, so a listener left registered would go on hearing later posts of
 * its topic.
 */
import { action, observable, runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import { logger } from '../Telemetry/logger.ts';
import { eventBus, subscribe, type BusEvent } from './eventBus.ts';

class Listener {
  heard: unknown[] = [];

  constructor(
    private readonly name: string,
    private readonly order: string[] = [],
  ) {
    eventBus.register(this);
  }

  @subscribe('chat.setTimeLine')
  handleNews({ payload }: BusEvent<'chat.setTimeLine'>) {
    this.heard.push(payload);
    this.order.push(this.name);
  }
}

test('a post reaches every registered object at once, in the order of registration', () => {
  const order: string[] = [];
  const listeners = [new Listener('first', order), new Listener('second', order)];

  eventBus.post('chat.setTimeLine', 1);
  // The payload is the same, yet it arrives again: `post` wraps it in a new object, which the
  // observable box takes for a change.
  eventBus.post('chat.setTimeLine', 1);
  eventBus.post('chat.isReady', true);

  expect(listeners.map((listener) => listener.heard)).toEqual([
    [1, 1],
    [1, 1],
  ]);
  expect(order).toEqual(['first', 'second', 'first', 'second']);
  listeners.forEach((listener) => eventBus.unregister(listener));
});

test('inside an action only the last payload arrives, when the outermost action has ended', () => {
  const listener = new Listener('only');
  const state = observable({ value: 0 });

  runInAction(() => {
    // The end of this inner action delivers nothing. The 2 then replaces the 1 in the topic's box
    // before any handler has run.
    action(() => eventBus.post('chat.setTimeLine', 1))();
    eventBus.post('chat.setTimeLine', 2);
    state.value = 1;
    expect(listener.heard).toEqual([]);
  });

  expect(listener.heard).toEqual([2]);
  eventBus.unregister(listener);
});

test('an object hears nothing from before it registered and nothing after it left', () => {
  // The topic keeps this event as its latest, but registering does not replay it.
  eventBus.post('chat.setTimeLine', 1);
  const listener = new Listener('late');
  eventBus.post('chat.setTimeLine', 2);
  eventBus.unregister(listener);
  eventBus.post('chat.setTimeLine', 3);

  expect(listener.heard).toEqual([2]);
});

test('a handler that fails, at once or later, is logged and does not keep the event from the others', async () => {
  const log = vi.spyOn(logger, 'error').mockImplementation(() => {});
  const failures = [new Error('at once'), new Error('later')];
  class Broken {
    @subscribe('chat.setTimeLine')
    throws() {
      throw failures[0]!;
    }
    @subscribe('chat.setTimeLine')
    async rejects() {
      await Promise.resolve();
      throw failures[1]!;
    }
  }
  const broken = new Broken();
  eventBus.register(broken);
  const listener = new Listener('healthy');

  eventBus.post('chat.setTimeLine', 1);

  // This listener registered after the broken object, so its record shows that the loop went on
  // past the throw.
  expect(listener.heard).toEqual([1]);
  // The rejection reaches the log only after some microtasks, so the second record has to be
  // awaited.
  await vi.waitFor(() => expect(log).toHaveBeenCalledTimes(2));
  expect(log.mock.calls.map(([, context]) => context?.error)).toEqual(failures);
  [broken, listener].forEach((owner) => eventBus.unregister(owner));
});

test('the very first post of a topic arrives too when its listener was made in the same action', () => {
  const heard: unknown[] = [];
  class Newcomer {
    @subscribe('plan_buy_attempt')
    handlePremiere({ payload }: BusEvent<'plan_buy_attempt'>) {
      heard.push(payload);
    }
  }

  runInAction(() => {
    // The topic is first made inside this action. Without `fireImmediately` its reaction would
    // take the waiting event as its starting value and not deliver it.
    eventBus.register(new Newcomer());
    eventBus.post('plan_buy_attempt', 'Personal');
  });

  expect(heard).toEqual(['Personal']);
});
