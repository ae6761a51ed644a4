import { useEffect, useState } from 'react';
import { Navigate, useParams } from 'react-router';
import { useStores } from '#modules/Root/StoresContext.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';

/** Takes an invite to a space up and opens the space, or the room that the link names. */
export default function InvitePage() {
  const { spaceId = '', inviteId = '', roomId } = useParams();
  const { spaceStore } = useStores();
  const [isActivated, setActivated] = useState(false);

  useEffect(() => {
    spaceStore.resetInviteStatus();
    // The error page covers this one when it fails.
    void spaceStore.activateSpaceInvite(spaceId, inviteId).then(setActivated);
  }, [spaceStore, spaceId, inviteId]);

  if (isActivated) return <Navigate replace to={roomId ? `/room/${roomId}` : `/space/${spaceId}`} />;
  return <FullPageLoader size={60} />;
}
