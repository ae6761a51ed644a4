import { useState } from 'react';
import { generatePath, useNavigate, useParams } from 'react-router';
import { pelQuintApiClient } from '../../modules/Api/PelQuintApiClient.ts';
import { RoomRole } from '../../modules/Roles/roles.ts';
import { useStores } from '../../modules/Root/StoresContext.ts';
import { isAbsoluteHttpUrl, redirectTo, resolveRedirect } from '../../modules/Shared/address.ts';
import { isWhiteLabel } from '../../modules/Shared/deployment.ts';
import { AppRoute } from '../../modules/Shared/routes.ts';
import { getQueryParam, parseUrl } from '../../modules/Shared/urlQueryService.ts';
import { logger } from '../../modules/Telemetry/logger.ts';
import { settings } from '../../settings.ts';
import type { FeedbackState } from '../Room/leaving/endCallPage.ts';

/** What this page reads of the record that leaving a room hands to it. */
export type EndedCall = Pick<FeedbackState, 'spaceId' | 'roomUrl' | 'roomOriginalRole'>;

/** The ways out of the page after a call. */
export function useEndCallExits(call: EndedCall | null) {
  const { authStore, roomStore, uiStore } = useStores();
  const navigate = useNavigate();
  const { roomAlias = '' } = useParams();
  const [target] = useState(() => resolveRedirect(getQueryParam('to')));
  const roomPath = generatePath(AppRoute.Room, { roomAlias });

  const goTo = (address: string) => {
    // Who comes back from another site comes back to the room.
    history.replaceState(history.state, '', roomPath);
    if (isAbsoluteHttpUrl(address)) redirectTo(address);
    else void navigate(address, { replace: true });
  };

  const goToThanks = () => {
    const path = generatePath(AppRoute.Thanks, { roomAlias });
    goTo(isWhiteLabel() ? `${path}?iswhitelabel=1` : path);
  };

  const exit = () => {
    const { isOneTimeGuestToken, isTemporalUser, isUser } = authStore;
    if ((isTemporalUser || isOneTimeGuestToken) && !roomStore.isIframe) goTo(`${settings.productOrigin}/call_end_v2`);
    else if (!call) goTo(target ?? roomPath);
    else if (roomStore.isIframe) goToThanks();
    else if (!isUser) goTo(AppRoute.SignUp);
    else goTo((call.roomOriginalRole !== RoomRole.Guest && target) || AppRoute.Root);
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
    const { accessLinks, parentRoomId } = roomStore;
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
