import type { AccessLinkType as AccessLinkKind } from '../Api/families/AccessLinkApi.ts';

/** What an access link is good for. One that is made from a call is permanent. */
export const AccessLinkType = {
  Call: 'call',
  OneTime: 'one-time',
  Permanent: 'permanent',
} as const satisfies Record<string, AccessLinkKind>;
export type AccessLinkType = AccessLinkKind;
