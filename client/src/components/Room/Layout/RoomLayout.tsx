import { observer } from 'mobx-react-lite';
import { Suspense } from 'react';
import { useFeatureFlag } from '#hooks/useFeatureFlag.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { RoomJoinForm } from '../../JoinForm/RoomJoinForm.tsx';
import { CallScreen } from '../callParts.ts';
import type { RoomJoin } from '../useRoomJoin.ts';
import { AutoJoinDeviceAccess } from './AutoJoin/AutoJoinDeviceAccess.tsx';

/** The way into the call, or the call itself. */
export const RoomLayout = observer((join: RoomJoin) => {
  const isAutoJoinOn = useFeatureFlag('autoJoinWithoutJoinForm');
  if (join.isBusy && isAutoJoinOn) return <AutoJoinDeviceAccess />;
  if (join.isNeededToJoin) return <RoomJoinForm onUse={join.keepForm} />;
  return (
    <Suspense fallback={<FullPageLoader />}>
      <CallScreen {...join} />
    </Suspense>
  );
});
