import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ErrorCode } from '../../modules/Api/errorCodes.ts';
import type { RoomInfo } from '../../modules/Api/records.ts';
import { useStores } from '../../modules/Root/StoresContext.ts';
import { hasQueryParam, urlQueryService } from '../../modules/Shared/urlQueryService.ts';
import { logger } from '../../modules/Telemetry/logger.ts';

/** Gives the person the name and the role of the link that they came with, once the service has accepted it. */
export function useAccessLinkActivation() {
  const { participantStore, roomStore, uiStore } = useStores();
  const { accessLinks, room } = roomStore;
  /** A link may be good for one activation only. */
  const roomInActivation = useRef<string | null>(null);
  const [isActivating, setActivating] = useState(false);

  const applyLink = () => {
    const link = accessLinks.roomAccessLink;
    if (!link || !roomStore.type) return;
    const { name, role, type } = link;
    logger.info('Activating room access link from URL param', { linkName: name, linkRole: role, linkType: type });
    if (name) participantStore.participantInfo.setUsername(name);
    roomStore.setRoleInRoom(role);
    accessLinks.setTempRole(role);
    participantStore.updateRoleInRoom(role, roomStore.type);
    roomStore.waitingRoom.setInitialJoinApproval(role);
  };

  const activate = useEffectEvent(async (room: RoomInfo | null) => {
    if (!room || accessLinks.roomAccessLink !== undefined || roomInActivation.current === room.id) return;
    if (uiStore.isLeavingRoom || uiStore.isRoomLeft) return;
    roomInActivation.current = room.id;
    setActivating(true);
    const isActivated = await accessLinks.activateRoomAccessLink();
    setActivating(false);
    roomInActivation.current = null;
    // Moved to another room meanwhile.
    if (roomStore.id !== room.id) return;

    if (isActivated) {
      if (hasQueryParam('accessLink')) urlQueryService.removeAccessLinkFromUrl();
      applyLink();
    } else if (hasQueryParam('accessLink')) {
      const isDowngrade = accessLinks.error?.errorDetails?.errorSubCode === ErrorCode.NOT_ALLOWED_TO_DOWNGRADE_ROLE;
      accessLinks.clearStorageData();
      uiStore.showErrorPage(isDowngrade ? ErrorCode.NOT_ALLOWED_TO_DOWNGRADE_ROLE : ErrorCode.ACCESS_DENIED);
    }
  });
  // oxlint-disable-next-line react/set-state-in-effect -- it marks the time that the service takes
  useEffect(() => void activate(room), [room]);

  // The store has the link as soon as it is fetched, when the service may still refuse it.
  const { roomAccessLink } = accessLinks;
  return { roomAccessLink: isActivating ? undefined : roomAccessLink };
}
