import { useEffect, useEffectEvent, useRef } from 'react';
import type { AccessLinksError } from '#modules/AccessLinks/AccessLinks.ts';
import { isRefusalStatus } from '#modules/Api/apiErrors.ts';
import { ErrorCode } from '#modules/Api/errorCodes.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { hasQueryParam, urlQueryService } from '#shared/urlQueryService.ts';
import { logger } from '#modules/Telemetry/logger.ts';

/** Gives the person the name and the role of the link that they came with, once the service has accepted it. */
export function useAccessLinkActivation() {
  const { participantStore, roomStore, uiStore } = useStores();
  const { accessLinks, room } = roomStore;
  /** A link may be good for one activation only. */
  const roomInActivation = useRef<string | null>(null);

  const applyLink = () => {
    const link = accessLinks.roomAccessLink;
    if (!link || !roomStore.type) return;
    const { name, role, type } = link;
    logger.info('Activating room access link from URL param', { linkName: name, linkRole: role, linkType: type });
    if (name) participantStore.participantInfo.setInfo({ username: name });
    roomStore.setRoleInRoom(role);
    accessLinks.setTempRole(role);
    participantStore.updateRoleInRoom(role, roomStore.type);
    roomStore.waitingRoom.setInitialJoinApproval(role);
  };

  const conclude = (isActivated: boolean) => {
    if (isActivated) {
      if (hasQueryParam('accessLink')) urlQueryService.removeAccessLinkFromUrl();
      applyLink();
    } else if (hasQueryParam('accessLink')) {
      accessLinks.clearStorageData();
      uiStore.showErrorPage(failReasonOf(accessLinks.error));
    }
  };

  const activate = useEffectEvent(async (room: RoomInfo | null) => {
    if (!room || accessLinks.roomAccessLink !== undefined || roomInActivation.current === room.id) return;
    if (uiStore.isLeavingRoom || uiStore.isRoomLeft) return;
    roomInActivation.current = room.id;
    accessLinks.setIsBeingApplied(true);
    try {
      const isActivated = await accessLinks.activateRoomAccessLink();
      // Unless moved to another room meanwhile.
      if (roomStore.id === room.id) conclude(isActivated);
    } finally {
      roomInActivation.current = null;
      accessLinks.setIsBeingApplied(false);
    }
  });
  useEffect(() => void activate(room), [room]);

  return { roomAccessLink: accessLinks.settledLink };
}

/** Without an error the address names no link. One that the service could not look at is good for another try. */
function failReasonOf(error: AccessLinksError | null): ErrorCode {
  const { status, errorSubCode } = error?.errorDetails ?? {};
  if (errorSubCode === ErrorCode.NOT_ALLOWED_TO_DOWNGRADE_ROLE) return errorSubCode;
  return error && !isRefusalStatus(status) ? ErrorCode.SOMETHING_WENT_WRONG : ErrorCode.ACCESS_DENIED;
}
