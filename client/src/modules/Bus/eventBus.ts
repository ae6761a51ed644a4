import { action, observable, reaction } from 'mobx';
import { logger } from '../Telemetry/logger.ts';

/** What a subscribed method receives. */
export interface BusEvent<Payload = unknown> {
  payload: Payload;
}

type Handler = (event: BusEvent<never>) => void;

interface Subscription {
  owner: object;
  handle: Handler;
}

interface Topic {
  latest: { get(): BusEvent | undefined; set(event: BusEvent): void };
  /** Never changed in place: a delivery under way goes on with the handlers it started with. */
  subscriptions: readonly Subscription[];
}

const markedMethods = new WeakMap<object, { topic: string; method: string | symbol }[]>();

/** Marks a method as the handler of a topic. It hears posts once its object is registered. */
export function subscribe(topic: string) {
  return (_method: Handler, context: ClassMethodDecoratorContext) => {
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
  private readonly topics = new Map<string, Topic>();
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
  post(topic: string, payload?: unknown) {
    this.topic(topic).latest.set({ payload });
  }

  private topic(name: string): Topic {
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

function deliver(topic: string, handle: Handler, event: BusEvent<never>) {
  try {
    handle(event);
  } catch (error) {
    logger.error('EventBus: Failed to handle an event', { case: 'deliver', topic, error });
  }
}

export const eventBus = new EventBus();
