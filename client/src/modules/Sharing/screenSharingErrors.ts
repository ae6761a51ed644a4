import { t } from '#locales/i18n.ts';

/** Failures of this client's own: their message is the key of their text. */
export const ScreenSharingErrorKey = {
  Forbidden: 'errors.screenSharing.togglePermissionError',
  SlotTaken: 'errors.screenSharing.demoSlotAlreadyTaken',
  Timeout: 'errors.screenSharing.timeoutWhileGettingMediaTracks',
  RegionNotCut: 'errors.screenSharing.regionNotCut',
} as const;

/** What people read when browser or desktop application refuse to share a screen. */
export function getScreenSharingErrorText(message: string): string {
  if (message.startsWith('errors.screenSharing.')) return t(message) as string;
  const lowerCased = message.toLowerCase();
  const known = texts.find(([part]) => lowerCased.includes(part));
  return known ? t(known[1]) : t('errors.screenSharing.toggleUnexpectedError', { error: message });
}

/** By a part of the message; the first that fits counts. */
const texts = [
  ['no selectedsourceid provided', 'errors.screenSharing.noSelectedSourceIdProvided'],
  ['source not found', 'errors.screenSharing.sourceNotFound'],
  ['permission policy', 'errors.screenSharing.togglePolicyError'],
  ['permissions policy', 'errors.screenSharing.togglePolicyError'],
  ['notallowed', 'errors.screenSharing.togglePermissionError'],
  ['not allowed', 'errors.screenSharing.togglePermissionError'],
  ['could not start audio source', 'errors.screenSharing.createMediaTracksWithAudioFailed'],
] as const;
