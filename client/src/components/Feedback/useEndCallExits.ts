import { useState } from 'react';
import { generatePath, useNavigate, useParams } from 'react-router';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { redirectTo } from '#modules/Branding/appLinks.ts';
import { resolveRedirect } from '#shared/address.ts';
import { isWhiteLabel } from '#shared/deployment.ts';
import { AppRoute } from '#shared/routes.ts';
import { getQueryParam, parseUrl } from '#shared/urlQueryService.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { chooseExit, type EndedCall, thanksPath } from './chooseExit.ts';

export type EndCallExits = ReturnType<typeof useEndCallExits>;

/** The ways out of the page after a call. */
export function useEndCallExits(call: EndedCall | null) {
  const { authStore, roomStore, uiStore, userStore } = useStores();
  const navigate = useNavigate();
  const { roomAlias = '' } = useParams();
  const [target] = useState(() => resolveRedirect(getQueryParam('to')));

  const goTo = (address: string) => {
    // Who comes back from another site comes back to the room.
    history.replaceState(history.state, '', generatePath(AppRoute.Room, { roomAlias }));
    // Rooms of the desktop application have a scheme of its own.
    if (address.startsWith('/')) void navigate(address, { replace: true });
    else redirectTo(address);
  };

  const goToThanks = () => goTo(thanksPath(roomAlias, isWhiteLabel()));

  const exit = () => {
    const { isOneTimeGuestToken, isTemporalUser, isUser } = authStore;
    goTo(
      chooseExit({
        isVisitor: isTemporalUser || isOneTimeGuestToken,
        isUser,
        userId: userStore.id,
        isIframe: roomStore.isIframe,
        isWhiteLabel: isWhiteLabel(),
        roomAlias,
        target,
        call,
      }),
    );
  };

  const returnToMeeting = async () => {
    uiStore.resetRoomLeavingState();
    const parentAlias = await findParentAlias();
    const { search = location.search } = parseUrl(call?.roomUrl ?? '') ?? {};
    if (parentAlias) goTo(`${generatePath(AppRoute.Room, { roomAlias: parentAlias })}${search}`);
    else if (call?.roomUrl) goTo(call.roomUrl);
  };

  /** Out of a breakout room one returns to the room that it belongs to. */
  const findParentAlias = async () => {
    const { accessLinks } = roomStore;
    // A page that is loaded anew has no room.
    const parentRoomId = roomStore.parentRoomId ?? call?.parentRoomId;
    if (!call?.spaceId || !parentRoomId) return undefined;
    try {
      const accessLinkId = accessLinks.getAccessLinkId({ roomId: parentRoomId });
      const { room } = await pelQuintApiClient.room.getRoomById(call.spaceId, parentRoomId, accessLinkId);
      return room?.alias;
    } catch (error) {
      logger.error('Room: Error while getting parent room', { case: 'returnToMeeting', error });
      return undefined;
    }
  };

  return { exit, goToThanks, returnToMeeting };
}
