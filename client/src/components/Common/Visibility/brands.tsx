import type { ReactNode } from 'react';

// What only some brands show. This build is Vortaxel's, also under its maker's name.

export const VortaxelOnly = ({ children }: { children: ReactNode }) => children;
/** @alias */
export const SkarnoveticVortaxel = VortaxelOnly;
/** @public */
export const SkarnoveticOnly = (_props: { children: ReactNode }) => null;
