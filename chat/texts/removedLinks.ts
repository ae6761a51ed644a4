/**
 * What is drawn of a message, cut at the marks that the back end leaves where it has taken a link out. People may write
 * without end, and a page that shows all of it stops for everybody: of such a text the beginning counts.
 */
export const splitAtRemovedLinks = (text: string) => cut(text, 50_000).split(removedLink);

/** The beginning of a message for a single line, which browsers lay out in one piece, however little of it is seen. */
export const previewOf = (text: string, removedLinkLabel: string) =>
  cut(text, 500).replaceAll(removedLink, removedLinkLabel);

const removedLink = '{{system.linkRemoved}}';

const cut = (text: string, maxLength: number) => (text.length > maxLength ? `${text.slice(0, maxLength)}…` : text);
