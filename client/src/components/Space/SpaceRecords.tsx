/*
 * Opens the recordings dialog over the space page, for a whole space or for one room, as the
 * address asks. For a space the address sets a flag in the UI store and the flag draws the dialog;
 * for a room the route pattern is enough, once the records store has its room. Both share the
 * records store from the holder and the same close function, which empties and disposes of that
 * store before it leaves the address.
 */
import { observer } from 'mobx-react-lite';
import { useContext, useEffect, useState } from 'react';
import { useNavigate, useParams } from 'react-router';
import { roomRecordsStoreHolder } from '#modules/Record/roomRecordsStoreHolder.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppRoute } from '#shared/routes.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { RoomRecordsDialog } from '../Dialogs/RoomRecordsDialog/RoomRecordsDialog.tsx';
import { RoutePattern } from '../App/Routes/RoutePattern.ts';

/** The recordings of the space or of one room, over the page, while the address says so. */
export const SpaceRecords = observer(() => {
  const { uiStore, spaceStore } = useStores();
  const isOfRoom = useContext(RoutePattern) === AppRoute.RoomRecords;
  const { spaceId, action } = useParams();
  const navigate = useNavigate();
  const { isPhoneView, isSpaceRecordsDialogOpen } = uiStore;

  const isAsked = action === 'records' && Boolean(spaceId);
  useEffect(() => {
    if (!isAsked) return;
    // Phones get no such dialog: the address is replaced, not pushed, so the back button does not
    // return to the records and bounce again.
    if (isPhoneView) void navigate(`/space/${spaceId}`, { replace: true });
    else uiStore.setIsSpaceRecordsDialogOpen(true);
    // Leaving the address in any way, the back button included, lowers the flag and so closes the
    // dialog.
    return () => uiStore.setIsSpaceRecordsDialogOpen(false);
  }, [isAsked, isPhoneView, spaceId, navigate, uiStore]);

  const close = () => {
    const cloudRecords = roomRecordsStoreHolder.getInstance();
    // Read before the reset below, because the room sits in the store that is about to be emptied.
    // Without a room the space now open is used.
    const closedSpaceId = cloudRecords.room?.spaceId ?? spaceStore.space?.id;
    uiStore.setIsSpaceRecordsDialogOpen(false);
    cloudRecords.reset();
    roomRecordsStoreHolder.dispose();
    void navigate(`/space/${closedSpaceId}`, { replace: true });
  };
  if (isSpaceRecordsDialogOpen) {
    const cloudRecords = roomRecordsStoreHolder.getInstance();
    return <RoomRecordsDialog cloudRecords={cloudRecords} isSpaceRecordsDialog withPublishing onClose={close} />;
  }
  return isOfRoom && <RecordsOfRoom onClose={close} />;
});

/** An address with a record in it shows that one alone, until the person goes back to all of them. */
const RecordsOfRoom = observer(({ onClose }: { onClose(): void }) => {
  const navigate = useNavigate();
  // The initializer runs on the first render only, so later changes of the query do not alter
  // which record is shown. A missing parameter becomes undefined, which means no single record.
  const [recordId, setRecordId] = useState(() => getQueryParam('recordId') ?? undefined);
  const cloudRecords = roomRecordsStoreHolder.getInstance();
  const { room } = cloudRecords;
  if (!room) return null;

  const goBack = () => {
    setRecordId(undefined);
    // Replaces the address by one without the record, in step with the state cleared above.
    void navigate(`/room/${room.alias}/records`, { replace: true });
  };
  return (
    <RoomRecordsDialog
      cloudRecords={cloudRecords}
      withPublishing
      initialRecordId={recordId}
      onNavigateBack={goBack}
      onClose={onClose}
    />
  );
});
