import { compareShallow, reaction } from 'mobx';
import { useEffect, useEffectEvent } from 'react';

/**
 * Runs whenever what is read from the stores has changed, records and lists compared by their members, for as long as the
 * component is there. With `atOnce` also for the first value, which has no previous one.
 */
export function useObserved<Value>(
  read: () => Value,
  onChange: (value: Value, previous: Value | undefined) => void,
  { atOnce = false } = {},
) {
  const readNow = useEffectEvent(read);
  const react = useEffectEvent(onChange);
  useEffect(
    () =>
      reaction(
        () => readNow(),
        (value, previous) => react(value, previous),
        { equals: compareShallow, fireImmediately: atOnce },
      ),
    [atOnce],
  );
}
