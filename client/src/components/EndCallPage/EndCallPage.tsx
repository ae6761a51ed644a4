import { useEffect, useState } from 'react';
import { generatePath, useLocation } from 'react-router';
import { AppRoute } from '#shared/routes.ts';
import { Feedback } from '../Feedback/Feedback.tsx';
import { getCallLimitStamp, isCallLimitStampActive } from '../Room/leaving/callLimitStamp.ts';
import type { CallTimeLimitState, EndCallPageState } from '../Room/leaving/endCallPage.ts';
import { CallTimeLimitPage } from './CallTimeLimitPage.tsx';

/** Where a call ends for those who have not come through another site. */
export default function EndCallPage() {
  const call = useLocation().state as EndCallPageState | null;
  if (call?.endCallDialog === 'callTimeLimit' && call.spaceId && call.roomUrl) return <TimeLimit call={call} />;
  return <Feedback />;
}

/** Somebody who comes back to this page when the room is open again goes on to the room. */
const TimeLimit = ({ call: { roomAlias, roomUrl, spaceId } }: { call: CallTimeLimitState }) => {
  const [isRoomClosed] = useState(() => isCallLimitStampActive(getCallLimitStamp(roomAlias), roomAlias));
  useEffect(() => {
    if (!isRoomClosed) location.assign(roomUrl);
  }, [isRoomClosed, roomUrl]);

  if (!isRoomClosed) return null;
  const backUrl = generatePath(AppRoute.Space, { spaceId });
  return <CallTimeLimitPage spaceId={spaceId} roomUrl={roomUrl} plansUrl={AppRoute.Plans} backUrl={backUrl} />;
};
