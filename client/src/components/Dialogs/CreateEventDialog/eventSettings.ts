/*
 * Translates between a stored room and the form that edits it. getEventDefaultValues fills gaps
 * with defaults and turns permissions into prohibitions; toRoomSettings reverses this when the
 * form is saved. The two have to stay in step, since a setting inverted or merged in one must be
 * undone in the other. validateRedirectUrl serves the form's address field and returns either true
 * or a translated message.
 */
import { t } from '#locales/i18n.ts';
import type { RoomSettings } from '#modules/Api/records.ts';
import { isValidUrl } from '#shared/address.ts';
import { MAX_REDIRECT_URL_LENGTH } from '#shared/constants.ts';
import { getWordEnding } from '#shared/language.ts';
import { RoomType, WaitingRoomAudience } from '#shared/rooms.ts';
import { ReactionType } from '#shared/ui.ts';
import type { JoinSettings, RoomToEdit, RoomsListStore } from '#modules/Space/RoomsListStore.ts';
import type { RoomChanges } from '#modules/Space/RoomsModule.ts';

/** The settings of an event as its form shows them. Those that begin with "forbid" count for conferences only. */
export interface EventSettingsFormValues extends Pick<
  RoomSettings,
  | 'isAutoRecordingAllowed'
  | 'isHandRaisingAllowed'
  | 'redirectUrl'
  | 'notificationSettings'
  | 'reactionSettings'
  | 'participantsCounterSettings'
> {
  eventName: string;
  /**
   * Stands for waitingRoomAudience: on is All, off is Nobody. A room with another audience opens
   * as off and is saved as Nobody.
   */
  isWaitingRoomEnabled: boolean;
  joinSettings: JoinSettings;
  /**
   * The opposite of isChatAllowed, like the "forbid" switches below: off, the starting state when
   * the room says nothing, means allowed.
   */
  isChatDisabled: boolean;
  forbidCamera: boolean;
  forbidMicrophone: boolean;
  /**
   * Covers two stored flags, for screen media and for custom media, which are saved with the same
   * value.
   */
  forbidScreenSharing: boolean;
  forbidRemoteDrawing: boolean;
  /** The address stays in the form while this is off. */
  isRedirectOn: boolean;
  /** The choice of reactions stays in the form while this is off. */
  isReactionsAllowed: boolean;
}

const defaultReactionSettings: RoomSettings['reactionSettings'] = {
  [ReactionType.Heart]: true,
  [ReactionType.ThumbUp]: true,
  [ReactionType.ThumbDown]: true,
  [ReactionType.Fire]: true,
};

/** What the form starts with. Older rooms lack some of the settings. */
export function getEventDefaultValues(
  room: RoomToEdit,
  eventName: string,
  normalizeJoinSettings: RoomsListStore['normalizeJoinSettings'],
): EventSettingsFormValues {
  // One reaction that is on is enough. A room without the setting falls back to the defaults and
  // so counts as allowed, while a record with every reaction off does not.
  const isReactionsAllowed = Object.values(room.reactionSettings ?? defaultReactionSettings).includes(true);
  // These defaults step in for undefined only, so a stored false stays and leads to
  // forbidScreenSharing.
  const { isScreenMediaPublishingAllowed = true, isCustomMediaPublishingAllowed = true } = room;
  // Nested settings are spread into new objects, so that editing the form does not reach into the
  // room they came from.
  return {
    eventName,
    isWaitingRoomEnabled: room.waitingRoomAudience === WaitingRoomAudience.All,
    isAutoRecordingAllowed: room.isAutoRecordingAllowed ?? false,
    joinSettings: normalizeJoinSettings(room.joinSettings, room.type === RoomType.Webinar),
    isChatDisabled: !(room.isChatAllowed ?? true),
    forbidCamera: !(room.isCameraPublishingAllowed ?? true),
    forbidMicrophone: !(room.isMicrophonePublishingAllowed ?? true),
    forbidScreenSharing: !isScreenMediaPublishingAllowed || !isCustomMediaPublishingAllowed,
    forbidRemoteDrawing: !(room.isRemoteDrawingAllowed ?? true),
    redirectUrl: room.redirectUrl ?? null,
    isRedirectOn: Boolean(room.redirectUrl),
    notificationSettings: {
      ...(room.notificationSettings ?? { joinRequest: true, userJoined: false, demoStarted: false, raiseHand: true }),
    },
    isHandRaisingAllowed: room.isHandRaisingAllowed ?? true,
    isReactionsAllowed,
    // Whoever switches them on again begins with all of them.
    reactionSettings: { ...((isReactionsAllowed && room.reactionSettings) || defaultReactionSettings) },
    participantsCounterSettings: {
      ...(room.participantsCounterSettings ?? { hideOnJoinScreen: false, hideInRoom: false }),
    },
  };
}

export type EventRoomSettings = RoomChanges & { name: string };

/** The form's values as the service stores them. */
export function toRoomSettings(
  values: EventSettingsFormValues,
  { type, isNew }: { type: RoomType; isNew: boolean },
): EventRoomSettings {
  const { redirectUrl, isRedirectOn, isReactionsAllowed, reactionSettings } = values;
  // Written when reactions are off, since there is no separate stored switch. The choice made
  // before is lost with it: a room with just heart on, saved while off, opens again with all four
  // selected.
  const noReactions = { heart: false, 'thumb-up': false, 'thumb-down': false, fire: false };
  // For a type other than Lesson the condition spreads false, which adds no keys. The address
  // works alike: a new room without one gets no redirectUrl, whereas an existing room gets null
  // when the switch is off or the text is empty, which clears the stored address.
  return {
    name: values.eventName,
    ...(type === RoomType.Lesson && {
      ...getScreenSharingPublishingFlags(values.forbidScreenSharing),
      isRemoteDrawingAllowed: !values.forbidRemoteDrawing,
      isMicrophonePublishingAllowed: !values.forbidMicrophone,
      isCameraPublishingAllowed: !values.forbidCamera,
    }),
    joinSettings: values.joinSettings,
    isAutoRecordingAllowed: values.isAutoRecordingAllowed,
    waitingRoomAudience: values.isWaitingRoomEnabled ? WaitingRoomAudience.All : WaitingRoomAudience.Nobody,
    isChatAllowed: !values.isChatDisabled,
    notificationSettings: { ...values.notificationSettings },
    isHandRaisingAllowed: values.isHandRaisingAllowed,
    reactionSettings: isReactionsAllowed ? { ...reactionSettings } : noReactions,
    ...((!isNew || redirectUrl) && { redirectUrl: (isRedirectOn && redirectUrl) || null }),
    participantsCounterSettings: { ...values.participantsCounterSettings },
  };
}

const getScreenSharingPublishingFlags = (isForbidden: boolean) => ({
  isScreenMediaPublishingAllowed: !isForbidden,
  isCustomMediaPublishingAllowed: !isForbidden,
});

/** True, or what is wrong with the address. */
export function validateRedirectUrl(text: string): string | true {
  // Cheapest checks first: empty, then too long, then malformed, so an overlong address is told
  // its length even if it is malformed as well.
  const { length } = text;
  if (!length) return t('common.requiredToFill');
  if (length > MAX_REDIRECT_URL_LENGTH) {
    // The word form follows the entered length, not the limit.
    const pluralSymbol = getWordEnding('symbol', length);
    return t('events.dialog.endCall.tooLongURL', { maxLength: MAX_REDIRECT_URL_LENGTH, length, pluralSymbol });
  }
  // An error text is truthy too, so callers must compare the result with true instead of testing
  // it as a condition.
  return isValidUrl(text) || t('events.dialog.endCall.invalidURL');
}
