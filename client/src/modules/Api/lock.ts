import { runInAction } from 'mobx';

/**
 * Marks an asynchronous store method that keeps a flag of its store set while it runs.
 *
 * Overlapping calls run side by side, and the first to settle clears the flag. With `allowOverlap` off a second call
 * gets the promise of the running one.
 */
export function lock(flag = 'isBusy', allowOverlap = true) {
  return <This extends object, Args extends unknown[], Answer>(
    method: (this: This, ...args: Args) => Promise<Answer>,
    context: ClassMethodDecoratorContext<This>,
  ) => {
    const runningCalls = new WeakMap<object, Promise<Answer>>();

    return async function (this: This, ...args: Args): Promise<Answer> {
      const store = this as Record<string, unknown>;
      if (typeof store[flag] !== 'boolean') {
        throw new Error(`Lock decorator error: lock member must be boolean: ${flag}`);
      }

      const running = runningCalls.get(this);
      if (!allowOverlap && store[flag] && running) return running;

      runInAction(() => (store[flag] = true));
      try {
        const call = method.apply(this, args);
        if (!(call instanceof Promise)) {
          throw new Error(`Lock decorator error: function must return Promise(${String(context.name)})`);
        }
        runningCalls.set(this, call);
        return await call;
      } finally {
        runInAction(() => (store[flag] = false));
        runningCalls.delete(this);
      }
    };
  };
}
