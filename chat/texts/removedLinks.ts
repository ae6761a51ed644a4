/**
 * What is drawn of a message, cut at the marks that the back end leaves where it has taken a link out. People may write
 * without end, and a page that shows all of it stops for everybody: of such a text the beginning counts.
 */
export const splitAtRemovedLinks = (text: string) =>
  (text.length > maxLength ? `${text.slice(0, maxLength)}…` : text).split('{{system.linkRemoved}}');

const maxLength = 10_000;
