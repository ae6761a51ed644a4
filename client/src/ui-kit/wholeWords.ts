/** Only a word that is longer than a line is broken. */
export const wholeWords = { wordBreak: 'normal', overflowWrap: 'anywhere' } as const;
