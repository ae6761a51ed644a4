/*
 * Declares, for each event of a room, the shape its payload must have, and derives the payload
 * types from the same table so that checks and types can't drift apart. Nothing is parsed here;
 * the table only holds the schemas. Pins, view settings, announcements and demonstrations use the
 * schemas of the call state, so a change to one of those alters both the events and the state.
 * Events without details share one schema whose type offers no fields to read.
 */
import * as v from 'valibot';
import { RoomRole } from '#shared/roles.ts';
import { RoomType, WaitingRoomAudience } from '#shared/rooms.ts';
import { listOf, maybe, oneOf, orElse, record, type Schema, switches, text } from '#shared/schemas.ts';
import { ReactionType } from '#shared/ui.ts';
import { RemoteControlRejectReason } from '../Api/families/RemoteControlApi.ts';
import { RemoteDrawingRejectReason } from '../Api/families/RemoteDrawingApi.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { RecordState } from '../Record/RecordState.ts';
import {
  announcementsSchema,
  callRestrictionsSchema,
  callStateSchema,
  dateSchema,
  demonstrationsSchema,
  pinsSchema,
  viewSettingsMetaSchema,
  viewSettingsSchema,
} from './activeCall.ts';
import { planSchema } from './plan.ts';

/**
 * An identifier is any string: no format or length is asked for, and an empty one passes. The
 * short name lets records list it as a bare property.
 */
const id = v.string();

/**
 * Only the slug has no fallback, for a field that can't be told apart from others is of no use;
 * title, type and enabled have one.
 */
const joinFieldSchema = record({
  slug: v.picklist(['userName', 'email', 'phone']),
  title: orElse(text(500), ''),
  type: orElse(v.string(), ''),
  enabled: orElse(v.boolean(), false),
  required: maybe(v.boolean()),
});

/**
 * The two statuses differ: the outer one is free text that falls back to an empty string, the one
 * within the session must be one of three words.
 */
const breakoutRoomsSchema = record({
  status: orElse(v.string(), ''),
  session: orElse(v.nullable(record({ status: v.picklist(['ready', 'started', 'stopped']) })), null),
});

/** What has changed of a room's record: everything else stays as it was. */
const roomChangeSchema = record({
  id: maybe(id),
  alias: maybe(v.string()),
  appId: maybe(id),
  channelId: maybe(id),
  spaceId: maybe(id),
  parentRoomId: maybe(v.nullable(id)),
  name: maybe(text(500)),
  type: maybe(oneOf(RoomType)),
  roleInRoom: maybe(oneOf(RoomRole)),
  waitingRoomAudience: maybe(oneOf(WaitingRoomAudience)),
  redirectUrl: maybe(v.nullable(v.string())),
  breakoutRooms: maybe(breakoutRoomsSchema),
  joinSettings: maybe(record({ fields: listOf('join field', joinFieldSchema) })),
  isPublic: maybe(v.boolean()),
  isRecordAllowed: maybe(v.boolean()),
  isScreensharingAllowed: maybe(v.boolean()),
  isChatAllowed: maybe(v.boolean()),
  isAutoRecordingAllowed: maybe(v.boolean()),
  isMicrophonePublishingAllowed: maybe(v.boolean()),
  isCameraPublishingAllowed: maybe(v.boolean()),
  isScreenMediaPublishingAllowed: maybe(v.boolean()),
  isCustomMediaPublishingAllowed: maybe(v.boolean()),
  isAvatarsAllowed: maybe(v.boolean()),
  isSelfRenamingAllowed: maybe(v.boolean()),
  isHandRaisingAllowed: maybe(v.boolean()),
  isRemoteDrawingAllowed: maybe(v.boolean()),
  notificationSettings: maybe(switches(['joinRequest', 'userJoined', 'demoStarted', 'raiseHand'])),
  reactionSettings: maybe(switches(Object.values(ReactionType))),
  participantsCounterSettings: maybe(switches(['hideOnJoinScreen', 'hideInRoom'])),
});

/**
 * The room needs both its id and its alias, as neither has a fallback. The list of groups in the
 * session event falls back to an empty one, so a handler can go through it without a check.
 */
const breakoutGroupSchema = record({
  room: record({ id, alias: v.string() }),
  participantIds: listOf('breakout participant', id, 10_000),
});

/** An event that says all by its name. */
const newsSchema = orElse(record({}), {}) as Schema<object>;

/**
 * Plain properties rather than a schema, so that events can spread them and add their own.
 * Requested, accepted and rejected all take both ids, and a change here reaches the three of them;
 * the finish event names nobody.
 */
const controlParties = { controllerId: id, controlledId: id };
/**
 * Only the requested and accepted events carry all three. A rejection has the drawer and perhaps
 * the demonstration, and a finish has the drawer alone, so a handler of those can't look for the
 * host. Acceptance must also bring a channel, which is optional for remote control.
 */
const drawingParties = { hostId: id, drawerId: id, demonstrationId: id };

/** What the service sends with each event of a room. */
export const roomEventSchemas = {
  [RoomEvent.UpdateRoomSettings]: record({ room: roomChangeSchema }),
  [RoomEvent.RemoteControlRequested]: record(controlParties),
  [RoomEvent.RemoteControlAccepted]: record({ ...controlParties, p2pChannel: maybe(id) }),
  [RoomEvent.RemoteControlRejected]: record({ ...controlParties, reason: maybe(oneOf(RemoteControlRejectReason)) }),
  [RoomEvent.RemoteControlFinish]: newsSchema,
  [RoomEvent.RemoteDrawingRequested]: record(drawingParties),
  [RoomEvent.RemoteDrawingAccepted]: record({ ...drawingParties, p2pChannel: id }),
  [RoomEvent.RemoteDrawingRejected]: record({
    drawerId: id,
    demonstrationId: maybe(id),
    reason: maybe(oneOf(RemoteDrawingRejectReason)),
  }),
  [RoomEvent.RemoteDrawingFinish]: record({ drawerId: id }),
  [RoomEvent.ParticipantTemporaryRoleAssignmentIntent]: record({ roomId: id, accessLinkId: id }),
  [RoomEvent.UpdateTemporaryRoleForParticipant]: record({
    participantId: id,
    /** None when it was taken back. */
    role: maybe(v.nullable(oneOf(RoomRole))),
    originalRoomRole: maybe(v.nullable(oneOf(RoomRole))),
  }),
  [RoomEvent.RoomCentrifugeConnected]: newsSchema,
  [RoomEvent.PinsUpdatedInCall]: record({ pins: pinsSchema, userId: maybe(id) }),
  [RoomEvent.ViewSettingsUpdatedInCall]: record({
    viewSettings: viewSettingsSchema,
    viewSettingsMeta: maybe(v.nullable(viewSettingsMetaSchema)),
  }),
  [RoomEvent.FinishRoomCallForEveryone]: orElse(record({ code: maybe(v.string()), reason: maybe(v.string()) }), {}),
  [RoomEvent.UpdateRoomParticipantsCount]: record({
    participantsCountInRoom: maybe(v.pipe(v.number(), v.integer(), v.minValue(0))),
  }),
  [RoomEvent.ActiveCallState]: orElse(callStateSchema, {}),
  [RoomEvent.SwitchOffParticipantsMedia]: newsSchema,
  /** Null for somebody who has to leave. */
  [RoomEvent.UpdateParticipant]: record({ participantId: id, roomId: maybe(v.nullable(id)) }),
  [RoomEvent.NewReaction]: record({ peerId: id, reactionType: oneOf(ReactionType) }),
  [RoomEvent.RecordState]: record({
    id,
    recordState: maybe(oneOf(RecordState)),
    createdAt: maybe(v.nullable(dateSchema)),
    startedAt: maybe(v.nullable(dateSchema)),
    duration: maybe(v.nullable(v.number())),
  }),
  [RoomEvent.AnnouncementsUpdated]: record({ activeAnnouncements: announcementsSchema }),
  [RoomEvent.BreakoutRoomsSessionEvent]: record({
    action: v.string(),
    groups: orElse(listOf('breakout group', breakoutGroupSchema), []),
  }),
  [RoomEvent.DemonstrationsUpdated]: record({
    startedDemonstrationId: maybe(id),
    stoppedDemonstrationId: maybe(id),
    /** After the change. */
    allDemonstrations: demonstrationsSchema,
  }),
  [RoomEvent.UpdateRoom]: newsSchema,
  [RoomEvent.RoomStreaming]: record({ recordState: oneOf(RecordState) }),
  [RoomEvent.PlanUpdated]: record({ newPlan: v.nullable(planSchema) }),
  [RoomEvent.RestrictionsUpdated]: record({ callId: id, restrictions: callRestrictionsSchema }),
} satisfies Record<RoomEvent, Schema<object>>;

/**
 * These are the types after parsing, with fallbacks filled in: the groups of a breakout event are
 * always a list, while its optional neighbours in other events, such as the reason of a rejection,
 * may still be undefined.
 */
export type RoomEventPayloads = {
  /**
   * Looking the schema up by name ties each event to its own payload. This works because the table
   * is checked with satisfies: an annotation would widen each payload to a bare object, and
   * without either an event lacking a schema would show up only here.
   */
  [Name in RoomEvent]: v.InferOutput<(typeof roomEventSchemas)[Name]>;
};
