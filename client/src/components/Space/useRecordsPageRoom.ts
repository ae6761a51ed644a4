import { useContext, useEffect, useEffectEvent, useState } from 'react';
import { useNavigate, useParams } from 'react-router';
import { ErrorCode } from '#modules/Api/errorCodes.ts';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import { roomRecordsStoreHolder } from '#modules/Record/roomRecordsStoreHolder.ts';
import { isSpaceAdminRole } from '#shared/roles.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppRoute } from '#shared/routes.ts';
import { RoutePattern } from '../App/Routes/RoutePattern.ts';

/**
 * On the page of a room's records: brings the room of the address into their store and answers the id of its space. Only
 * those who administer the space may stay, and only where there is room for the records.
 */
export function useRecordsPageRoom(): string | undefined {
  const { roomStore, spaceStore, uiStore } = useStores();
  const navigate = useNavigate();
  const isRecordsPage = useContext(RoutePattern) === AppRoute.RoomRecords;
  const { roomAlias } = useParams();
  const [loaded, setLoaded] = useState<RoomInfo | null>(null);
  const shown = isRecordsPage ? roomRecordsStoreHolder.getInstance().room : null;
  // Whoever comes from the list of rooms has brought the room along.
  if (shown && shown.alias === roomAlias && loaded?.alias !== roomAlias) setLoaded(shown);
  const room = isRecordsPage && loaded?.alias === roomAlias ? loaded : null;

  const isUnknown = isRecordsPage && !room;
  useEffect(() => {
    if (!isUnknown || !roomAlias) return;
    let isWanted = true;
    void pelQuintApiClient.room.getRoomByAlias(roomAlias).then(({ data, errorDetails }) => {
      if (!isWanted) return;
      if (data) setLoaded(data);
      else if (errorDetails) roomStore.handleRoomFetchError(errorDetails);
    });
    return () => void (isWanted = false);
  }, [isUnknown, roomAlias, roomStore]);

  const { space } = spaceStore;
  const { isPhoneView } = uiStore;
  const enter = useEffectEvent(() => {
    if (!room || space?.id !== room.spaceId) return;
    const records = roomRecordsStoreHolder.getInstance();
    if (space.roleInSpace && !isSpaceAdminRole(space.roleInSpace)) uiStore.showErrorPage(ErrorCode.ACCESS_DENIED);
    else if (isPhoneView) void navigate(`/space/${room.spaceId}`, { replace: true });
    else if (records.room?.alias !== room.alias) records.setRoom(room);
  });
  // oxlint-disable-next-line react/exhaustive-effect-dependencies -- whichever of them comes last
  useEffect(() => enter(), [room, space, isPhoneView]);

  return room?.spaceId;
}
