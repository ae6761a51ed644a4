/** Cuts a message at the marks that the back end leaves where it has taken a link out. */
export const splitAtRemovedLinks = (text: string) => text.split('{{system.linkRemoved}}');
