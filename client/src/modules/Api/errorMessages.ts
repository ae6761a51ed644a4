/*
 * Maps error codes to the texts of the error screen. Each entry holds translation keys behind
 * getters, so reading a field asks i18next for the text at that moment. A code without an entry
 * yields `undefined`, which the reader of the table has to handle.
 */
import i18next from 'i18next';
import { ErrorCode } from './errorCodes.ts';

/** What the full-page error screen says. */
export interface ErrorMessage {
  readonly errorText: string;
  /**
   * Undefined for an entry made with a text key only.
   */
  readonly hint?: string;
}

/** The texts are looked up when they are read: this table exists before the translations do. */
export const ERROR_MESSAGES: Readonly<Partial<Record<string, ErrorMessage>>> = {
  [ErrorCode.SOMETHING_WENT_WRONG]: message('errors.somethingWentWrong'),
  [ErrorCode.ROOM_NOT_FOUND_BY_ROOM_ID]: message(
    'errors.thisRoomDoesNotExist.errorText',
    'errors.thisRoomDoesNotExist.hint',
  ),
  [ErrorCode.DEVICE_IS_DISCONNECTED]: message('errors.yourDeviceIsDisconnected'),
  [ErrorCode.AUTH_ERROR]: message('errors.authenticationError.text', 'errors.authenticationError.hint'),
  [ErrorCode.ACCESS_DENIED]: message('errors.accessDenied'),
  [ErrorCode.NOT_ALLOWED_TO_DOWNGRADE_ROLE]: message('errors.notAllowedToDowngradeRole'),
  [ErrorCode.INVITE_EXPIRED_OR_NOT_EXIST]: message(
    'errors.inviteExpiredOrNotExists.errorText',
    'errors.inviteExpiredOrNotExists.hint',
  ),
  [ErrorCode.INVITE_CONFLICT]: message('errors.inviteConflict.errorText'),
  [ErrorCode.NO_PERMISSION_FOR_SPACE]: message(
    'errors.noPermissionForSpace.errorText',
    'errors.noPermissionForSpace.hint',
  ),
  [ErrorCode.NO_PERMISSION_FOR_ROOM]: message(
    'errors.noPermissionForRoom.errorText',
    'errors.noPermissionForRoom.hint',
  ),
  [ErrorCode.NO_PERMISSION_FOR_RECORD]: message(
    'errors.noPermissionForRecord.errorText',
    'errors.noPermissionForRecord.hint',
  ),
  [ErrorCode.CONFIRMATION_TOKEN_INVALID]: message(
    'errors.confirmationTokenInvalid.errorText',
    'errors.confirmationTokenInvalid.hint',
  ),
  [ErrorCode.FAILED_TO_FETCH_GROUPS]: message('admin.spaces.fetchSpacesError'),
  [ErrorCode.SPACE_NOT_FOUND]: message('errors.spaceNotFound.errorText', 'errors.spaceNotFound.hint'),
  [ErrorCode.FAILED_TO_START_RECORDING]: message('errors.failedToStartRecording.errorText'),
};

/**
 * The table calls this while the module loads, above the definition. That works because function
 * declarations are hoisted; a `const` arrow function here would throw.
 */
function message(textKey: string, hintKey?: string): ErrorMessage {
  return {
    // A later read follows a change of language. Spreading or copying the entry runs the getter
    // once and freezes the text in the language of that moment.
    get errorText() {
      return i18next.t(textKey);
    },
    // Without a key the lookup is skipped, so the screen can test `hint` for presence.
    get hint() {
      return hintKey && i18next.t(hintKey);
    },
  };
}
