import type { ComponentPropsWithRef, ElementType } from 'react';

/** A component's own properties, and beside them all that the element it is drawn as takes. */
export type PolymorphicProps<Element extends ElementType, Own> = Own & { as?: Element } & Omit<
    ComponentPropsWithRef<Element>,
    keyof Own | 'as'
  >;
