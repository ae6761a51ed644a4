import { action, observable, reaction } from 'mobx';
import { logger } from '../Telemetry/logger.ts';
import type { BusPayloads } from './busPayloads.ts';

export type BusTopic = keyof BusPayloads;

/** What a method that is subscribed to the topic receives. */
export interface BusEvent<Topic extends BusTopic = BusTopic> {
  payload: BusPayloads[Topic];
}

type Handler = (event: BusEvent<never>) => unknown;

interface Subscription {
  owner: object;
  handle: Handler;
}

interface Topic {
  latest: { get(): BusEvent | undefined; set(event: BusEvent): void };
  /** Never changed in place: a delivery under way goes on with the handlers it started with. */
  subscriptions: readonly Subscription[];
}

const markedMethods = new WeakMap<object, { topic: BusTopic; method: string | symbol }[]>();

/** Marks a method as the handler of a topic. It hears posts once its object is registered. */
export function subscribe<Topic extends BusTopic>(topic: Topic) {
  return (_method: (event: BusEvent<Topic>) => unknown, context: ClassMethodDecoratorContext) => {
    context.addInitializer(function (this: unknown) {
      const owner = this as object;
      const marks = markedMethods.get(owner) ?? [];
      marks.push({ topic, method: context.name });
      markedMethods.set(owner, marks);
    });
  };
}

/**
 * Carries typed events between stores. Handlers run before `post` returns, in the order of registration; a post inside
 * a running action is delivered when the outermost action ends, once per topic with the last payload, so handlers
 * always see the state that the action left behind.
 */
class EventBus {
  private readonly topics = new Map<BusTopic, Topic>();
  private readonly registered = new WeakSet<object>();

  /** Subscribes every marked method of the object. A second call for the same object changes nothing. */
  register(owner: object) {
    if (this.registered.has(owner)) return;
    this.registered.add(owner);

    for (const { topic: name, method } of markedMethods.get(owner) ?? []) {
      const handle = (owner as Record<string | symbol, Handler>)[method]!.bind(owner);
      const topic = this.topic(name);
      topic.subscriptions = [...topic.subscriptions, { owner, handle }];
    }
  }

  unregister(owner: object) {
    this.registered.delete(owner);
    for (const topic of this.topics.values()) {
      topic.subscriptions = topic.subscriptions.filter((subscription) => subscription.owner !== owner);
    }
  }

  @action
  post<Topic extends BusTopic>(topic: Topic, ...[payload]: PostedPayload<BusPayloads[Topic]>) {
    this.topic(topic).latest.set({ payload } as BusEvent);
  }

  private topic(name: BusTopic): Topic {
    const known = this.topics.get(name);
    if (known) return known;

    const topic: Topic = {
      latest: observable.box<BusEvent | undefined>(undefined, { deep: false }),
      subscriptions: [],
    };
    this.topics.set(name, topic);
    reaction(
      () => topic.latest.get(),
      (event) => {
        if (!event) return;
        for (const { handle } of topic.subscriptions) deliver(name, handle, event as BusEvent<never>);
      },
      // Made inside an action, the reaction takes its first look at the action's end: a post may be waiting by then.
      { fireImmediately: true },
    );
    return topic;
  }
}

function deliver(topic: BusTopic, handle: Handler, event: BusEvent<never>) {
  const fail = (error: unknown) =>
    logger.error('EventBus: Failed to handle an event', { case: 'deliver', topic, error });
  try {
    const outcome = handle(event);
    if (outcome instanceof Promise) outcome.catch(fail);
  } catch (error) {
    fail(error);
  }
}

/** Only a topic that may come without a payload is posted without one. */
type PostedPayload<Payload> = undefined extends Payload ? [payload?: Payload] : [payload: Payload];

export const eventBus = new EventBus();
