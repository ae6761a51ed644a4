/*
 * Gathers the parts that stand beside the call's layout: notices, dialogs, the poll's placing, the
 * redirect after leaving and the page title. The two dialogs are steered by the stores alone: a
 * peer id or a link address opens one, and closing clears that value. Its own hooks start the
 * permission notices and keep the title.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getAddressWithoutTokens } from '#shared/address.ts';
import { settings } from '../../../settings.ts';
import { AnnouncementPopup } from './AnnouncementPopup/AnnouncementPopup.tsx';
import { OpenLinkDialog } from '../../Chat/OpenLinkDialog.tsx';
import { CallDialog } from '../Layout/CallDialog.tsx';
import { LeaveRoomRedirect } from '../leaving/LeaveRoomRedirect.tsx';
import { Pip } from '../Desktop/Pip.tsx';
import { ChatPoolReposition } from './ChatPoolReposition.tsx';
import { ParticipantRenameDialog } from './ParticipantRenameDialog.tsx';
import { useBroadcastPermissionNotices } from './useBroadcastPermissionNotices.ts';

/** What the call needs on computers and on phones alike. */
export const SharedComponents = observer(() => {
  const { roomStore, uiStore } = useStores();
  // The id serves three times: it opens the dialog, names the peer, and as key gives each peer a
  // form with fresh state.
  const { participantRenameDialogPeerId: renamedPeerId } = uiStore;
  const { chat } = roomStore;
  // Shared by the frame and its content, so both ways of closing clear the same address.
  const closeLink = () => chat.closeChatOpenLinkDialog();
  useBroadcastPermissionNotices();
  usePageTitle(uiStore.htmlTitle);

  return (
    <>
      <meta
        name="apple-itunes-app"
        content={`app-id=${settings.appStoreId}, app-argument=${getAddressWithoutTokens().href}`}
      />
      {!uiStore.isDesktopAppSharingActive && <AnnouncementPopup />}
      <ChatPoolReposition />
      <LeaveRoomRedirect />
      <CallDialog isOpen={Boolean(renamedPeerId)} close={() => uiStore.resetParticipantRenameDialogPeerId()}>
        {renamedPeerId && <ParticipantRenameDialog key={renamedPeerId} peerId={renamedPeerId} />}
      </CallDialog>
      <CallDialog isOpen={Boolean(chat.openLinkUrl)} close={closeLink}>
        {chat.openLinkUrl && <OpenLinkDialog address={chat.openLinkUrl} onClose={closeLink} />}
      </CallDialog>
      <Pip />
    </>
  );
});

/**
 * Sets the title while the component is mounted and gives back the former one afterwards.
 */
function usePageTitle(title: string) {
  useEffect(() => {
    // Read anew at every change, but the cleanup has run by then: going from "A" to "B" on a page
    // called "Home" first restores "Home", so "Home" is remembered again.
    const before = document.title;
    document.title = title;
    return () => void (document.title = before);
  }, [title]);
}
