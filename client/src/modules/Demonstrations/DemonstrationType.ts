/** What the service calls the kinds of demonstrations. */
export const DemonstrationType = {
  Miro: 'miro',
  Microboard: 'microboard',
  Broadcast: 'broadcast',
  EmbeddedContent: 'embedded',
} as const;
export type DemonstrationType = (typeof DemonstrationType)[keyof typeof DemonstrationType];
