import axios, { type AxiosError } from 'axios';
import i18next from 'i18next';
import { ErrorCode } from './errorCodes.ts';

/** What code that must look at the answer itself gets of a failed request. */
export interface ApiErrorDetails {
  originalError: AxiosError;
  /** The HTTP client's code: "ECONNABORTED" for a time-out, "ERR_NETWORK" … */
  code?: string;
  status?: number;
  errorMessage?: string;
  /** The service's code. */
  errorCode?: string;
  errorSubCode?: string;
}

interface ErrorBody {
  code?: string;
  subCode?: string;
  message?: string;
  /** The OAuth2 error field. */
  error?: string;
  errors?: Record<string, unknown>;
}

export function getApiErrorDetails(failure: unknown): ApiErrorDetails | null {
  if (!axios.isAxiosError(failure)) return null;

  const body = bodyOf(failure);
  return {
    originalError: failure,
    code: failure.code,
    status: failure.response?.status,
    errorMessage: body.message,
    errorCode: body.code,
    errorSubCode: body.subCode,
  };
}

/** A ready text, or a code that serves as the key of one. */
export function getApiErrorMessage(failure: unknown): string {
  if (!axios.isAxiosError(failure)) return `Not axios error: ${String(failure)}`;

  if (failure.response) {
    const { code, message, errors } = bodyOf(failure);
    if (code) return getServerErrorMessage(code, message);
    const fieldError = errors && firstFieldError(errors);
    if (fieldError) return fieldError;
    const named = codesByStatus[failure.response.status];
    if (named) return named;
  } else if (failure.request) {
    return 'connection_refused';
  }
  return ErrorCode.SOMETHING_WENT_WRONG;
}

const codesByStatus: Partial<Record<number, string>> = {
  400: 'bad_request',
  401: 'unauthorized',
  403: 'forbidden',
  404: 'not_found',
};

export function getServerErrorMessage(code: string, message?: string): string {
  if (code === 'conflict_request') return message === 'Not allowed to delete room with active call' ? message : code;
  return textKeys.has(code) ? i18next.t(textKeys.get(code)!) : code;
}

const textKeys = new Map([
  ['participant_not_found', 'errors.participantNotRegistered'],
  ['already_online', 'errors.participantAlreadyOnline'],
  ['room_not_specified', 'errors.noEntryRoomSpecified'],
  ['room_not_found', 'errors.roomNotFound'],
  ['no_free_slots', 'errors.noFreePlacesInRoom'],
  ['email_already_registered', 'auth.emailIsAlreadyTaken'],
  ['something_went_wrong', 'errors.somethingWentWrong'],
  ['scenario_not_found', 'errors.scenarioNotFound'],
  ['shortcut_not_found', 'errors.shortcutNotFound'],
  ['action_not_found', 'errors.actionNotFound'],
  ['user_not_found', 'errors.participantNotFound'],
  ['already_translating_slot_to_room', 'errors.alreadyTranslatingSlotToRoom'],
  ['already_translating_to_slot', 'errors.alreadyTranslatingToSlot'],
]);

/** The service's code, which forms compare with the members of `ErrorCode`. */
export function getApiErrorCode(failure: unknown): string {
  const { code, error } = axios.isAxiosError(failure) ? bodyOf(failure) : {};
  return code || error || ErrorCode.SOMETHING_WENT_WRONG;
}

/** Whether the service has said no. That it has no time says nothing about the request. */
export function isRefusalStatus(status = 0): boolean {
  return status >= 400 && status < 500 && status !== 408 && status !== 429;
}

export function getErrorText(value: unknown): string {
  return value instanceof Error ? value.message : String(value);
}

/** Whether a request was cancelled, aborted or timed out, and not refused. */
export function isAbortOrTimeoutError(failure: unknown): boolean {
  const cause = (failure as { cause?: unknown } | null | undefined)?.cause;
  const candidates = [axios.isAxiosError(failure) && failure, cause instanceof Error && cause];
  return candidates.some((candidate) => {
    if (!candidate) return false;
    const { code } = candidate as { code?: unknown };
    const sign = typeof code === 'string' && code ? code : candidate.message;
    return /ERR_CANCELED|ECONNABORTED|^timeout of \d+ms exceeded$/i.test(sign);
  });
}

/** Two harmless faults of the media pipeline that appear when camera effects are switched off. */
export function isVideoFrameGcError(text: string): boolean {
  return (
    text.includes('VideoFrame was garbage collected without being closed') ||
    text.includes('stream_processor is destroyed')
  );
}

function bodyOf(failure: AxiosError): ErrorBody {
  const body = failure.response?.data;
  return body && typeof body === 'object' ? body : {};
}

function firstFieldError(errors: Record<string, unknown>): string | undefined {
  const first = Object.values(errors)[0];
  return Array.isArray(first) ? (first[0] as { message?: string } | undefined)?.message : (first as string | undefined);
}
