import { settings } from '../../../settings.ts';

/** The article on how to let a page use camera and microphone. */
export const devicesHelpUrl = `${settings.helpSite}/article/${settings.devicesHelpArticle}`;
