import { settings } from '../settings.ts';

/** What to do when a network or a program on the device keeps calls from connecting. */
export const blockedConnectionHelpUrl = `${settings.helpSite}/article/${settings.blockedConnectionHelpArticle}`;
