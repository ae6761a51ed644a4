/*
 * Gives pages of the profile their title keys and tells which of them have a way back.
 */
import { ProfileDialogState } from '#modules/Ui/DialogState.ts';

/** The last pages say themselves what they are. */
export const profileTitles = {
  [ProfileDialogState.PROFILE_DATA]: 'common.profile',
  [ProfileDialogState.CHANGE_EMAIL]: 'userProfile.changeEmail',
  [ProfileDialogState.CHANGE_PASSWORD]: 'userProfile.changePassword',
  [ProfileDialogState.CHANGE_EMAIL_REQUEST_SUCCESS]: undefined,
  [ProfileDialogState.CHANGE_PASSWORD_REQUEST_SUCCESS]: undefined,
} as const;

/**
 * True for the two change forms; the main page and both success pages get no back button.
 */
export const canGoBack = (state: ProfileDialogState) =>
  state === ProfileDialogState.CHANGE_EMAIL || state === ProfileDialogState.CHANGE_PASSWORD;
