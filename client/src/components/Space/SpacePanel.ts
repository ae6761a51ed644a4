/** The areas of a space's page. */
export const SpacePanel = {
  OnlineMeetings: 'OnlineMeetings',
  AutoWebinars: 'AutoWebinars',
} as const;
export type SpacePanel = (typeof SpacePanel)[keyof typeof SpacePanel];
