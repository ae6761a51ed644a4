/*
 * Prepares a room and shows the form that leads into it, with the dialogs and notices around it;
 * the page itself calls no join. The alias of the room is state, and a new alias or a change of
 * authentication prepares again. Once the room is joined, the peers are listed above the form.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useState } from 'react';
import { useWindowState } from '#components/App/useWindowState.ts';
import { DevicesAccessDialogWrapped } from '#components/Dialogs/DevicesAccessDialog/DevicesAccessDialogWrapped.tsx';
import { RoomJoinForm } from '#components/JoinForm/RoomJoinForm.tsx';
import { useAccessLinkActivation } from '#components/Room/useAccessLinkActivation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { CommonSnackbar } from '#ui-kit/components/Snackbar/CommonSnackbar.tsx';
import { ToastNotice } from '#ui-kit/components/Snackbar/ToastNotice.tsx';

/** What people see before a call, without the call: `/bench/JoinForm?room=demo`. */
export default observer(function JoinForm() {
  const { authStore, roomStore, uiStore } = useStores();
  const { isAuthenticated } = authStore;
  // The address is read once per mount; after that only `openRoom` changes the alias.
  const [alias, setAlias] = useState(() => getQueryParam('room') ?? 'demo');
  useWindowState();
  useAccessLinkActivation();

  // An effect event sees the values of the latest render, so the effect that calls it need not
  // depend on roomStore.
  const load = useEffectEvent(() => {
    if (isAuthenticated) void roomStore.prepareToJoinCall(alias);
  });
  // The alias is listed although it is not used here by name: it makes the effect run for another
  // room.
  useEffect(() => load(), [isAuthenticated, alias]);
  // For checks that go on to another room.
  useEffect(() => void Object.assign(globalThis, { openRoom: setAlias }), []);

  if (uiStore.hasPageError) return <h1>{uiStore.errorPageData.error}</h1>;
  return (
    <>
      {roomStore.isRoomJoined && (
        <ul>
          {roomStore.sortedPeers.map(({ peerId, name }) => (
            <li key={peerId} data-testid="peer">
              {name}
            </li>
          ))}
        </ul>
      )}
      <RoomJoinForm />
      <DevicesAccessDialogWrapped />
      <CommonSnackbar />
      <ToastNotice isCompact={uiStore.isCompact} />
    </>
  );
});
