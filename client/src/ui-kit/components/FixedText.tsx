import type { ElementType } from 'react';

/** As wide as its number of characters, so that a changing counter does not push what follows it. */
export const FixedText = ({ value, as: Element = 'span' }: { value: string | number; as?: ElementType }) => (
  <Element style={{ display: 'inline-block', width: `${String(value).length}ch` }}>{value}</Element>
);
