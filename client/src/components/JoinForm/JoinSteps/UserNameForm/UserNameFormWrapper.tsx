import { useEffect } from 'react';
import { useReloadTracker } from '#hooks/useReloadTracker.ts';
import { qosReporter } from '#modules/Telemetry/QosReporter.ts';
import { UserNameForm, type UserNameFormProps } from './UserNameForm.tsx';

/** The form for the name, counted as a step of the way into the call. */
export const UserNameFormWrapper = (props: UserNameFormProps) => {
  useReloadTracker('fillUserName');
  useEffect(() => void qosReporter.reportParticipantNameInputNavigation(), []);
  return <UserNameForm {...props} />;
};
