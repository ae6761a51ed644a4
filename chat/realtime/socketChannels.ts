// Names of the realtime channels on which the back end tells of the chat's channels.

const prefix = 'channel_';

export const socketChannelOf = (channelId: string) => `${prefix}${channelId}`;

export const isPublicSocketChannel = (name: string) => name.startsWith(prefix);

/** On these the back end tells moderators of votes, also in channels that they don't hold. */
export const isModeratorsSocketChannel = (name: string) => name.startsWith('moderators_');

/** The chat channel behind a name, if there is one. */
export function getSocketChannelId(name: string): string | undefined {
  return /^channel_([\da-f-]{36}|\d+)$/i.exec(name)?.[1];
}
