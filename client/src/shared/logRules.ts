/**
 * What no log line, report or measurement may carry. The first script of the page, which runs before all others, reads
 * the same rules as JSON: so the patterns are texts.
 */
export const logRules = {
  /** The query and fragment of an address anywhere in a text; the line and column of a stack frame stay. */
  query: String.raw`(/[^\s/?#"]*|(?=\?[\w.-]+=))[?#][^\s"]*?(?=(:\d+:\d+)?\)?([\s"]|$))`,
  /** A part of a path that opens a door to whoever has it: a chat token, the recorder's secret, an id that gives a role. */
  secretSegment: String.raw`((?:/(?:update-chat-user|access-link|invites|subscription-activation-links)|(?:^|[\s"'(=@])(?:\w+://[^\s/]+)?/(?:record|invite)/[^\s/?#"]+)/)[^\s/?#":)]+`,
  /** Fields of a failed request, and of its answer, with the headers and the body that were sent. */
  requestFields: ['config', 'request', 'headers'],
  /** Fields under which API calls hand on the failed request itself. */
  failureFields: ['originalError'],
};

const query = new RegExp(logRules.query, 'g');
const secretSegment = new RegExp(logRules.secretSegment, 'gi');

/** A text in which addresses have lost what may hold a token. */
export const textForLog = (text: string) => text.replace(query, '$1').replace(secretSegment, '$1…');

/** An address without what may hold a token: its query, its fragment and secret parts of its path. */
export const addressForLog = (address: string) => address.replace(/[?#].*$/s, '').replace(secretSegment, '$1…');
