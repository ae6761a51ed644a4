import type { CallEndWarning } from '#modules/Room/CallLimit.ts';
import { showTopCenterError } from '#ui-kit/toasts.tsx';
import { WarningMessage } from './WarningMessage.tsx';

/** It stays until it is dismissed. The answer is the id of the toast. */
export const showTimeLimitWarning = ({ callEndTime, kickOutTimeSec, isModerator }: CallEndWarning) =>
  showTopCenterError(
    <WarningMessage endTime={callEndTime} kickOutTimeSec={kickOutTimeSec} isModerator={isModerator} />,
    { autoClose: false, closeOnClick: false, draggable: false },
  );
