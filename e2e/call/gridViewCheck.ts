import { check as base } from '../support/visitor.ts';
import { drawScreen } from './sharedScreen.ts';

export { expect } from '../support/visitor.ts';

/** `enter` brings somebody into a call in which `share` shows a picture of 1600 by 900 pixels as their screen. */
export const check = base.extend('enter', async ({ enter }) => {
  return (name: string, visit: Parameters<typeof enter>[1] = {}) =>
    enter(name, { ...visit, prepare: (page) => !visit.isPhone && page.addInitScript(drawScreen) });
});
