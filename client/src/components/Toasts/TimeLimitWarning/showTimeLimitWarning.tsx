import type { CallEndWarning } from '#modules/Room/CallLimit.ts';
import { showTopCenterError } from '#ui-kit/toasts.tsx';
import { WarningMessage } from './WarningMessage.tsx';

export const TIME_LIMIT_TOAST = 'toast_call_time_limit';

/** It stays until it is dismissed. */
export const showTimeLimitWarning = ({ callEndTime, kickOutTimeSec }: CallEndWarning) =>
  showTopCenterError(<WarningMessage endTime={callEndTime} kickOutTimeSec={kickOutTimeSec} />, {
    toastId: TIME_LIMIT_TOAST,
    // As an alert the whole would be read out every second.
    role: 'group',
    autoClose: false,
    closeOnClick: false,
    draggable: false,
  });
