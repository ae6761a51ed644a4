/*
 * Sets the page title and renders the popups of an event. The title falls back to the general one
 * while the event has no name. The profile and link dialogs are mounted only while their store
 * field is set, and closing them goes through the store.
 */
import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AnnouncementPopup } from '../../Room/SharedComponents/AnnouncementPopup/AnnouncementPopup.tsx';
import { OpenLinkDialog } from '../../Chat/OpenLinkDialog.tsx';
import UserProfileDialog from '../../UserProfile/UserProfileDialog.tsx';

/** What may stand over an event. */
export const SharedComponents = observer(() => {
  const { eventStore, roomStore, uiStore } = useStores();
  const { chat } = roomStore;
  return (
    <>
      <title>{eventStore.name || uiStore.htmlTitle}</title>
      <AnnouncementPopup />
      {uiStore.isUserProfileOpen && <UserProfileDialog onClose={() => uiStore.closeUserProfile()} />}
      {chat.openLinkUrl && <OpenLinkDialog address={chat.openLinkUrl} onClose={() => chat.closeChatOpenLinkDialog()} />}
    </>
  );
});
