import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { MediaQuery } from '../constants.ts';

/**
 * Whether a media query of the kit matches now. The query is fixed when the component is first shown; `onChange` hears
 * the first answer and every change.
 */
export function useMediaQuery(query: string = MediaQuery.IS_COMPACT_WIDTH, onChange?: (matches: boolean) => void) {
  const [watched] = useState(() => watch(query));
  const matches = useSyncExternalStore(watched.subscribe, watched.matches);

  const report = useEffectEvent((answer: boolean) => onChange?.(answer));
  useEffect(() => report(matches), [matches]);

  return matches;
}

function watch(query: string) {
  const list = matchMedia(query.replace('@media', ''));
  return {
    matches: () => list.matches,
    subscribe(onChange: () => void) {
      list.addEventListener('change', onChange);
      return () => list.removeEventListener('change', onChange);
    },
  };
}
