import { action, observable, runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { eventBus, subscribe, type BusEvent } from './eventBus.ts';

class Listener {
  heard: unknown[] = [];

  constructor(
    private readonly name: string,
    private readonly order: string[] = [],
  ) {
    eventBus.register(this);
  }

  @subscribe('news')
  handleNews({ payload }: BusEvent) {
    this.heard.push(payload);
    this.order.push(this.name);
  }
}

test('a post reaches every registered object at once, in the order of registration', () => {
  const order: string[] = [];
  const listeners = [new Listener('first', order), new Listener('second', order)];

  eventBus.post('news', 1);
  eventBus.post('news', 1);
  eventBus.post('other', 2);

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
    action(() => eventBus.post('news', 'lost'))();
    eventBus.post('news', 'last');
    state.value = 1;
    expect(listener.heard).toEqual([]);
  });

  expect(listener.heard).toEqual(['last']);
  eventBus.unregister(listener);
});

test('an object hears nothing from before it registered and nothing after it left', () => {
  eventBus.post('news', 'early');
  const listener = new Listener('late');
  eventBus.post('news', 'heard');
  eventBus.unregister(listener);
  eventBus.post('news', 'late');

  expect(listener.heard).toEqual(['heard']);
});

test('one failing handler does not keep the event from the others', () => {
  class Broken {
    @subscribe('news')
    handleNews() {
      throw new Error('broken');
    }
  }
  const broken = new Broken();
  eventBus.register(broken);
  const listener = new Listener('healthy');

  eventBus.post('news', 1);

  expect(listener.heard).toEqual([1]);
  [broken, listener].forEach((owner) => eventBus.unregister(owner));
});

test('the very first post of a topic arrives too when its listener was made in the same action', () => {
  const heard: unknown[] = [];
  class Newcomer {
    @subscribe('premiere')
    handlePremiere({ payload }: BusEvent) {
      heard.push(payload);
    }
  }

  runInAction(() => {
    eventBus.register(new Newcomer());
    eventBus.post('premiere', 1);
  });

  expect(heard).toEqual([1]);
});
