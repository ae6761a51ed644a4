/*
 * Holds the shared vocabulary of the event dialog: the event types, the settings sections with
 * their menu, and the small helpers that derive keys and ids from a type. The string values matter
 * beyond comparison, because they are built into translation keys and form ids. Rooms know only
 * their RoomType, so getEventType leads from there to the texts and titles used here.
 */
import Bell from 'lucide-react/icons/bell';
import Headphones from 'lucide-react/icons/headphones';
import ListChecks from 'lucide-react/icons/list-checks';
import MessageSquare from 'lucide-react/icons/message-square';
import PhoneOff from 'lucide-react/icons/phone-off';
import ScreenShare from 'lucide-react/icons/screen-share';
import Settings from 'lucide-react/icons/settings';
import { RoomType } from '#shared/rooms.ts';

/** What people can make in a space. An autowebinar has an editor of its own and no settings here. */
export const EventType = {
  Conference: 'Conference',
  Webinar: 'Webinar',
  Autowebinar: 'Autowebinar',
} as const;
/**
 * The union of the values above, under the same name, so one import serves as both value and type.
 */
export type EventType = (typeof EventType)[keyof typeof EventType];

/** The sections of the settings. */
export const EventSettingsPanel = {
  CommonSettings: 'CommonSettings',
  JoinFieldsSettings: 'JoinFieldsSettings',
  DemoSettings: 'DemoSettings',
  DevicesSettings: 'DevicesSettings',
  ChatSettings: 'ChatSettings',
  EndCallSettings: 'EndCallSettings',
  NotificationAndReactionSettings: 'NotificationAndReactionSettings',
  DevSettings: 'DevSettings',
} as const;
/**
 * DevSettings is a member as well, though the menu below has no entry for it.
 */
export type EventSettingsPanel = (typeof EventSettingsPanel)[keyof typeof EventSettingsPanel];

/** The menu of the settings, in its order. */
export const eventSettingsMenuItems = [
  { panel: EventSettingsPanel.CommonSettings, icon: Settings, text: 'events.dialog.menu.commonSettings' },
  { panel: EventSettingsPanel.JoinFieldsSettings, icon: ListChecks, text: 'events.dialog.menu.joinFieldsSettings' },
  { panel: EventSettingsPanel.DevicesSettings, icon: Headphones, text: 'events.dialog.menu.devicesSettings' },
  { panel: EventSettingsPanel.DemoSettings, icon: ScreenShare, text: 'events.dialog.menu.screenSharingSettings' },
  { panel: EventSettingsPanel.ChatSettings, icon: MessageSquare, text: 'events.dialog.menu.chatSettings' },
  { panel: EventSettingsPanel.EndCallSettings, icon: PhoneOff, text: 'events.dialog.menu.endCallSettings' },
  {
    panel: EventSettingsPanel.NotificationAndReactionSettings,
    icon: Bell,
    text: 'events.dialog.menu.notificationAndReactionSettings',
  },
] as const;

/** Where the texts of each type stand. */
export const eventTypeTexts = {
  [EventType.Conference]: 'events.dialog.conference',
  [EventType.Webinar]: 'events.dialog.webinar',
  [EventType.Autowebinar]: 'events.dialog.autowebinar',
} as const;

/**
 * Whatever is not a webinar counts as a conference. Autowebinar never comes out of this.
 */
export const getEventType = (roomType: RoomType): EventType =>
  roomType === RoomType.Webinar ? EventType.Webinar : EventType.Conference;

/**
 * A new webinar gives events.dialog.mainTitle.createNewWebinar, so each type needs a createNew and
 * an edit text. The const assertion keeps the key a literal type instead of a plain string.
 */
export function getEventDialogTitleKey(type: EventType, { isNew }: { isNew: boolean }) {
  return `events.dialog.mainTitle.${isNew ? 'createNew' : 'edit'}${type}` as const;
}

/** The button that saves stands outside the form and finds it by this. */
export const getEventFormId = (type: EventType) => `${type}-edit-form`;

/**
 * Goes to the name inputs as maxLength, so the browser stops typing there, before the name is
 * trimmed.
 */
export const MAX_EVENT_NAME_LENGTH = 255;
