/*
 * Turns what the stores hold after a room was left into one move: an address, the state handed to
 * the next page, whether the room's history entry is replaced, and sometimes a second tab. The
 * left room is read once, then the cases are tried in a fixed order and the first that fits
 * returns: a free call over its time, a redirect, an admin's first call, and otherwise the
 * feedback page. The page states are built in layers, each builder spreading the smaller one
 * beneath it. Nothing navigates here, yet the choice has a side effect, because the time limit
 * case sets a stamp.
 */
import { generatePath } from 'react-router';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { isRoomAdminRole } from '#shared/roles.ts';
import { brokenOff, RecordState } from '#modules/Record/RecordState.ts';
import type { RootStore } from '#modules/Root/RootStore.ts';
import { isAbsoluteHttpUrl } from '#shared/address.ts';
import { buildParticipantUtmQuery } from '#shared/campaign.ts';
import { getClientInfo } from '#shared/clientInfo.ts';
import { JOURNEY_DELAY_KEY } from '#shared/constants.ts';
import { getClientBrand, isVortaxelDomain, isWhiteLabel } from '#shared/deployment.ts';
import { RoomLeavingState, type RoomType } from '#shared/rooms.ts';
import { AppRoute } from '#shared/routes.ts';
import { getSessionStorageItem } from '#shared/storage.ts';
import { featureFlags } from '#modules/Telemetry/featureFlags.ts';
import { thanksPath } from '../../Feedback/chooseExit.ts';
import { setCallLimitStamp } from './callLimitStamp.ts';
import { buildEndCallUrl, type EndCallPageState, type PostCallSummary } from './endCallPage.ts';

export interface Exit {
  address: string;
  /** The room goes from the browser's list of pages. */
  isReplaced: boolean;
  /**
   * Absent after a redirect: neither the thanks page nor the list of spaces is handed details of
   * the call.
   */
  state?: EndCallPageState;
  /** Opened besides. */
  newTab?: string;
}

/** Where the person goes who has left the room; null while nobody has. */
export function chooseExit(rootStore: RootStore): Exit | null {
  const left = readLeftRoom(rootStore);
  if (!left) return null;
  const { authStore, roomStore, userStore, spaceStore } = rootStore;
  const { roomAlias, spaceId, reason } = left;
  const endCallPage = generatePath(AppRoute.EndCall, { roomAlias });

  // Comes before the redirect, so a space owner whose free call ran out gets the limit dialog even
  // if a redirect is set. The stamp is set for everybody in this case; those who don't own the
  // space then fall through to the exits below.
  if (isFreeCallOverTime(rootStore, reason)) {
    setCallLimitStamp({ spaceId, roomAlias, userId: userStore.id ?? '', endedAt: Date.now() });
    if (spaceStore.isSpaceOwner) {
      const state: EndCallPageState = { ...commonState(left), endCallDialog: 'callTimeLimit', roomAlias };
      return { address: endCallPage, isReplaced: true, state };
    }
  }

  const { redirectUrl, roleInRoom } = roomStore;
  const isAdmin = isRoomAdminRole(roleInRoom);
  // The address is the owner's text: only a web page may open.
  if (!isAdmin && redirectUrl && isAbsoluteHttpUrl(redirectUrl)) {
    const isOtherBrand = isOfAnotherBrand(rootStore);
    // Without an account one would find only a sign-in behind the list of spaces.
    const isThanked = roomStore.isIframe && (isOtherBrand || !authStore.isUser);
    // Inside a frame, a signed-in user of our own brand still goes to the list of spaces, while a
    // guest or anybody on another brand is thanked. Outside a frame all of them go to the list.
    const address = isThanked ? thanksPath(roomAlias, isOtherBrand) : AppRoute.SpaceOnly;
    return { address, isReplaced: true, newTab: redirectUrl };
  }

  // Compared with false on purpose: while the user's meta is not loaded, the value is undefined
  // and the call does not count as the first.
  const isFirstCall = userStore.meta?.hasAnyCall === false && !getSessionStorageItem(JOURNEY_DELAY_KEY);
  if (isAdmin && isFirstCall && featureFlags.isOn('vqFirstVisitNewPath')) {
    // This exit uses the bare path, without the query that feedbackAddress builds, and carries the
    // summary in place of the details from describeCall.
    const state = { ...feedbackState(rootStore, left), postCallSummary: summarize(rootStore, roomAlias) };
    return { address: endCallPage, isReplaced: true, state };
  }
  // The browser's way back would lead into the group again, past the waiting room of the main one.
  const isPutOutOfGroup = Boolean(roomStore.parentRoomId) && reason === RoomLeavingState.LeftDueCallKickedOut;
  const address = feedbackAddress(rootStore, left);
  // The one exit that normally keeps the room in the history, so that going back leads to it.
  return { address, isReplaced: isPutOutOfGroup, state: describeCall(rootStore, left) };
}

interface LeftRoom {
  reason: RoomLeavingState;
  roomId: string;
  roomType: RoomType;
  roomAlias: string;
  spaceId: string;
}

/**
 * Gives null if even one field is empty, so the builders below may rely on every field of LeftRoom
 * being set.
 */
function readLeftRoom({ roomStore, uiStore }: RootStore): LeftRoom | null {
  const { id: roomId, type: roomType, roomAlias, spaceId } = roomStore;
  const { isRoomLeft, roomLeavingState: reason } = uiStore;
  if (!isRoomLeft || !reason || !roomId || !roomType || !roomAlias || !spaceId) return null;
  return { reason, roomId, roomType, roomAlias, spaceId };
}

function isFreeCallOverTime({ userStore, paymentStore }: RootStore, reason: RoomLeavingState): boolean {
  const { freePlanAlias } = getBrandConfig();
  // Either store may name the plan, and one match is enough.
  const isFree = [userStore.planAlias, paymentStore.currentPlan?.alias].includes(freePlanAlias);
  const isOverTime = reason === RoomLeavingState.LeftDueCallTimeLimit;
  return isOverTime && isFree && isVortaxelDomain() && featureFlags.isOn('vq45MinutesLimitReEntryRestriction');
}

/** What the room's address says would stay behind with it: the next page has to hear it. */
const isOfAnotherBrand = ({ roomStore }: RootStore) => roomStore.isWhiteLabel || isWhiteLabel();

function feedbackAddress(rootStore: RootStore, left: LeftRoom): string {
  const { participantStore, roomStore, userStore } = rootStore;
  const { roomId, roomType, roomAlias, spaceId } = left;
  const { isIframe } = roomStore;
  return buildEndCallUrl({
    utm: userStore.id ? '' : buildParticipantUtmQuery({ roomId, roomType, content: 'exit' }),
    roomAlias,
    isIframe,
    isWhiteLabel: isOfAnotherBrand(rootStore),
    to: participantStore.roomPermissions?.canUseSpaceRoomsList ? generatePath(AppRoute.Space, { spaceId }) : undefined,
  });
}

function commonState({ reason, spaceId }: LeftRoom) {
  // Takes the user agent out, as CommonState leaves it out too. The location is read at this
  // moment, so the state has to be built before the navigation, or roomUrl would be the next
  // page's address.
  const { userAgent: _, ...client } = getClientInfo();
  return { ...client, endCallReason: reason, project: getClientBrand(), roomUrl: location.href, spaceId };
}

function feedbackState({ spaceStore }: RootStore, left: LeftRoom) {
  const { roomId, roomType } = left;
  const accountId = spaceStore.space?.accountId;
  // The dialog name must stay a literal type, since it tells the members of EndCallPageState
  // apart.
  return { ...commonState(left), endCallDialog: 'feedback' as const, accountId, roomId, roomType };
}

function summarize({ recordStore, roomStore }: RootStore, roomAlias: string): PostCallSummary {
  const { peakParticipantsInRoom: peakPeers, roomCall } = roomStore;
  const { status } = recordStore.cloudRoomRecorder;
  // Without call data the duration is 0, which also makes hasValidCall false. With a peak of 2
  // people, 300 seconds are enough and 299 are not.
  const callDuration = roomCall?.duration ?? 0;
  return {
    peakPeers,
    hadRecording: status !== RecordState.Idle && !brokenOff.has(status),
    roomAlias,
    callDuration,
    hasValidCall: peakPeers >= 2 && callDuration >= 300,
  };
}

function describeCall(rootStore: RootStore, left: LeftRoom): EndCallPageState {
  const { authStore, participantStore, paymentStore, roomStore, userStore } = rootStore;
  const { accessLinks, calls, peakParticipantsInRoom: peakParticipants, roomCall, roleInRoom } = roomStore;
  // The seconds below run from the person's own joining, unlike the duration in summarize: someone
  // who joined 90,500 ms ago gets 90. Without a joining time the field is undefined, not 0.
  const joinedAt = roomCall?.joinedAt;
  return {
    ...feedbackState(rootStore, left),
    parentRoomId: roomStore.parentRoomId,
    planAlias: paymentStore.currentPlan?.alias,
    clientUniqueId: participantStore.clientUniqueId || undefined,
    userId: authStore.isUser ? userStore.id : undefined,
    userRole: participantStore.getRoomRole(),
    participantId: participantStore.id,
    callId: calls.callId || undefined,
    roomOriginalRole: accessLinks.originalRole ?? roleInRoom,
    peakParticipants,
    callDurationSeconds: joinedAt ? Math.floor((Date.now() - joinedAt) / 1000) : undefined,
  };
}
