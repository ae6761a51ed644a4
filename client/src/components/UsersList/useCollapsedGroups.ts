import { useState } from 'react';

/** Which groups of a list are folded away, for as long as the list is on the screen. */
export function useCollapsedGroups<Type extends string>() {
  const [collapsed, setCollapsed] = useState<ReadonlySet<Type>>(new Set());
  const toggle = (type: string) =>
    setCollapsed((known) => {
      const next = new Set(known);
      if (!next.delete(type as Type)) next.add(type as Type);
      return next;
    });
  return [collapsed, toggle] as const;
}
