import * as v from 'valibot';
import { PaymentCurrency } from '#shared/accounts.ts';
import { listOf, maybe, oneOf, orElse, record, text } from '#shared/schemas.ts';
import { GridViewSetting, GridViewSettingAudience } from '#shared/ui.ts';
import { AnnouncementAudience, AnnouncementButtonType } from '../Announcements/announcement.ts';
import { DemonstrationType } from '../Demonstrations/DemonstrationType.ts';
import { SlotViewType } from '../Grid/slotViews.ts';
import { RecordState } from '../Record/RecordState.ts';

// What the service keeps of a running call. Most of it was written by participants.

/** A banner over the call: texts and one button. */
export const announcementSchema = record({
  id: v.string(),
  auditory: orElse(oneOf(AnnouncementAudience), AnnouncementAudience.All),
  type: orElse(oneOf(AnnouncementButtonType), AnnouncementButtonType.PromoButton),
  title: maybe(text(500)),
  description: maybe(text(2000)),
  buttonText: maybe(text(200)),
  /** Where the button leads, or the address of the payment form. Either may lack its scheme. */
  url: maybe(v.string()),
  /** What the payment form asks for. */
  amount: maybe(v.number()),
  currency: maybe(oneOf(PaymentCurrency)),
  /** Markup that the banner shows in a frame. */
  customHtml: maybe(v.string()),
  /** The file that brought the markup; only its author's browser knows it. */
  htmlFileName: maybe(text(255)),
  /** Who showed it and when, as the service knows it. */
  userId: maybe(v.string()),
  createdAt: maybe(v.string()),
});
export const announcementsSchema = listOf('announcement', announcementSchema);

/** The view of a tile that moderators fixed for everybody. */
const pinSchema = record({
  /** A participant's peer id, a slot's id, or the demonstration id of a board or broadcast. */
  targetId: orElse(v.string(), ''),
  type: v.picklist(['participant', 'screensharing', 'board', 'broadcast']),
  meta: record({ slotViewType: oneOf(SlotViewType), slotId: v.string() }),
});
export const pinsSchema = listOf('pin', pinSchema);

/** One running demonstration, as the service reports it. */
const demonstrationSchema = record({
  id: v.string(),
  type: oneOf(DemonstrationType),
  /** What whoever started it sent along: each kind of demonstration reads its own. */
  meta: orElse(record({}), {}) as v.GenericSchema<unknown, Readonly<Record<string, unknown>>>,
  /** Of a guest, the group of the access token. */
  startedUserId: orElse(v.string(), ''),
});
export const demonstrationsSchema = listOf('demonstration', demonstrationSchema);

const viewSettingSchema = record({
  slug: oneOf(GridViewSetting),
  enabled: v.boolean(),
  availableFor: orElse(oneOf(GridViewSettingAudience), GridViewSettingAudience.All),
});
export const viewSettingsSchema = listOf('view setting', viewSettingSchema);
export const viewSettingsMetaSchema = record({ updatedBy: maybe(record({ participantId: maybe(v.string()) })) });

export const callRestrictionsSchema = record({
  /** How long the call may last. */
  kickOutTimeSec: maybe(v.number()),
  /** How long before its end people are told. */
  timeToRoomKickOutNotificationSec: maybe(v.number()),
});

const activeCallSchema = record({ id: v.string(), startedAt: v.string() });

const activeCallDataSchema = record({
  callId: v.string(),
  callStartedAt: v.string(),
  restrictions: maybe(v.nullable(callRestrictionsSchema)),
  demonstrations: maybe(demonstrationsSchema),
  pins: maybe(pinsSchema),
  viewSettings: maybe(viewSettingsSchema),
  viewSettingsMeta: maybe(v.nullable(viewSettingsMetaSchema)),
  announcements: maybe(announcementsSchema),
});

/** As much of a call's state as its announcements need. */
export const announcedSchema = record({
  activeCallData: maybe(v.nullable(record({ announcements: maybe(announcementsSchema) }))),
});

/** Milliseconds since the epoch or a date as a text. */
export const dateSchema = v.union([v.string(), v.number()]);

const recordSchema = record({
  id: v.string(),
  state: oneOf(RecordState),
  createdAt: maybe(dateSchema),
  startedAt: maybe(v.nullable(dateSchema)),
  duration: maybe(v.nullable(v.number())),
});

/** The state of the call as a whole. Null says that there is none; what is absent is not known. */
export const callStateSchema = record({
  activeCall: maybe(v.nullable(activeCallSchema)),
  activeCallData: maybe(v.nullable(activeCallDataSchema)),
  activeRecord: maybe(v.nullable(recordSchema)),
  activeStreaming: maybe(v.nullable(record({ callId: v.string() }))),
});

export type ActiveCall = v.InferOutput<typeof activeCallSchema>;
export type ActiveCallData = v.InferOutput<typeof activeCallDataSchema>;
export type CallRestrictions = v.InferOutput<typeof callRestrictionsSchema>;
export type CallState = v.InferOutput<typeof callStateSchema>;
export type Demonstration = v.InferOutput<typeof demonstrationSchema>;
export type GridViewSettingItem = v.InferOutput<typeof viewSettingSchema>;
export type SlotPin = v.InferOutput<typeof pinSchema>;
export type ViewSettingsMeta = v.InferOutput<typeof viewSettingsMetaSchema>;
