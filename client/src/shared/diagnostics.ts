/**
 * The page-wide diagnostics record: who is where, in which build. The page's first script makes it with the version;
 * stores add to it as the person goes, and logs, error reports and counters read it.
 */
export interface Diagnostics {
  version?: string;
  buildDate?: string;
  desktopAppVersion?: string;
  dist?: string;
  participantId?: string;
  participantName?: string;
  email?: string;
  phone?: string;
  userId?: string;
  roomId?: string;
  roomAlias?: string;
  roomName?: string;
  spaceId?: string;
  spaceName?: string;
  callId?: string;
  error?: unknown;
}

declare global {
  // oxlint-disable-next-line no-var
  var qmr: Diagnostics | undefined;
}

export function addDiagnostics(fields: Diagnostics) {
  globalThis.qmr = Object.assign(globalThis.qmr ?? {}, fields);
}
