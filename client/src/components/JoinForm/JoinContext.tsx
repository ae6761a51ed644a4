/*
 * Supplies the screen before a call with two contexts: the identity to join with plus the join
 * itself, and the name being typed. The identity is rebuilt when the stored name, phone or email
 * changes. The typed name lives in separate state, so typing doesn't rebuild the identity.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useCallback, useMemo, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { createStrictContext } from '#shared/createStrictContext.ts';
import { rum, RumMeasurementId } from '#modules/Telemetry/rum.ts';
import { ParticipantIdentity } from '#modules/User/ParticipantIdentity.ts';
import { type LivePreviewName, LivePreviewNameContext } from './livePreviewName.ts';

interface Join {
  /** The name and contacts for the join. */
  participantInfo: ParticipantIdentity;
  /**
   * Settles with the room store's join; a failure there is passed on to the caller.
   */
  joinRoom(): Promise<void>;
}

export const [useJoinContext, JoinContextProvider] = createStrictContext<Join>();

/** Around the screen before a call: who is going to join, and the join itself. */
export const JoinContext = observer(({ children }: { children: ReactNode }) => {
  const { participantStore, roomStore, userStore } = useStores();
  const { username, phone, email } = participantStore.participantInfo;

  // Identity and join are made together, so joinRoom sends the very identity that the form has
  // been working on.
  const join = useMemo<Join>(() => {
    const participantInfo = new ParticipantIdentity({ userStore });
    return {
      participantInfo,
      joinRoom() {
        // Saves the details before the join starts, so they are kept even if it fails. Both
        // measurements also start first, so that they cover the whole call.
        participantInfo.saveToLocalStorage();
        const { clientUniqueId } = participantStore;
        rum.startMeasurement(RumMeasurementId.RoomLoad, { clientUniqueId });
        rum.startMeasurement(RumMeasurementId.RoomJoinCall, { clientUniqueId });
        return roomStore.joinCall(participantInfo);
      },
    };
    // oxlint-disable-next-line react/exhaustive-deps -- a new identity reads anew what these three were changed to
  }, [username, phone, email, participantStore, roomStore, userStore]);

  return (
    <JoinContextProvider value={join}>
      <LivePreviewNameContext value={useTypedName()}>{children}</LivePreviewNameContext>
    </JoinContextProvider>
  );
});

function useTypedName(): LivePreviewName {
  // Null means that nothing has been reported yet, which differs from a name that was emptied.
  const [typed, setTyped] = useState({ livePreviewName: null as string | null, isDefaultName: false });
  const setLivePreviewName = useCallback((livePreviewName: string, isDefaultName = false) => {
    setTyped({ livePreviewName, isDefaultName });
  }, []);
  // The value changes only with what was typed, and the setter stays the same, so effects may
  // depend on it.
  return useMemo(() => ({ ...typed, setLivePreviewName }), [typed, setLivePreviewName]);
}
