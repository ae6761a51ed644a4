import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent } from 'react';
import { useNavigate } from 'react-router';
import { useIsAfterFirstPicture } from '#hooks/useIsAfterFirstPicture.ts';
import { prodamusWidget } from '#modules/Payment/ProdamusWidget.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { openTab } from '#shared/page.ts';
import { EndCallPage } from '../../App/Routes/pages.tsx';
import { chooseExit, type Exit } from './chooseExit.ts';

/** Takes the person from the room that they have left to the page that follows. Draws nothing. */
export const LeaveRoomRedirect = observer(() => {
  const { roomStore, rootStore, uiStore } = useStores();
  const { isRoomLeft } = uiStore;
  const navigate = useNavigate();

  // Whoever leaves because the connection is lost could not load the next page any more.
  const { isRoomJoined } = roomStore;
  const isAfterFirstPicture = useIsAfterFirstPicture();
  useEffect(() => {
    if (isRoomJoined && isAfterFirstPicture) EndCallPage.preload().catch(() => {});
  }, [isRoomJoined, isAfterFirstPicture]);

  const follow = useEffectEvent((exit: Exit) => {
    if (exit.newTab && !openTab(exit.newTab) && !roomStore.isIframe) {
      // Somebody else has ended the call. The owner's page matters more than ours.
      location.replace(exit.newTab);
      return;
    }
    void navigate(exit.address, { replace: exit.isReplaced, state: exit.state });
  });
  const leave = useEffectEvent(() => {
    const exit = chooseExit(rootStore);
    if (!exit) return undefined;
    // Somebody else may end the call while this person pays.
    return when(
      () => !prodamusWidget.isFormOpen,
      () => follow(exit),
    );
  });
  useEffect(() => (isRoomLeft ? leave() : undefined), [isRoomLeft]);

  return null;
});
