/*
 * Declares, in types alone, the narrow view of the room and the participant through which the
 * screen state reads the call and acts on it. Readonly stops assignment through this view; the
 * values themselves still change.
 */
import type { RolePermissions } from '../Roles/RolePermissions.ts';
import type { RoomType } from '#shared/rooms.ts';
import type { UserSettings } from '../User/UserSettings.ts';
import type { MenuSettings } from './UiGridViewMenu.ts';

/** What the state of the screen needs of the stores of the call. */
export interface CallStores {
  readonly roomStore: {
    readonly name: string | null;
    readonly type: RoomType | null;
    readonly isWebinar: boolean;
    readonly isBreakoutRoom: boolean;
    readonly isChatAllowed: boolean;
    readonly isSlotFullScreenOpened: boolean;
    readonly breakoutRooms: { readonly status?: string } | null;
    /**
     * Empty while the person has no peer in the room, so the role is unknown then, not simply that
     * of a non-moderator.
     */
    readonly myPeer: { readonly isModerator: boolean } | null | undefined;
    readonly polls: { readonly currentPoll: { readonly id: unknown } | null };
    readonly chat: { closeChatInPopupWindow(): void; close(): void };
    readonly accessLinks: { closeDialog(): void };
    readonly waitingRoom: { removeTicket(): void };
    readonly grid: { readonly viewSettings: MenuSettings };
    leave(): Promise<unknown>;
    /**
     * A rejection means that the call goes on; UiStore then shows an error and does not leave.
     */
    finishCallForEveryone(): Promise<unknown>;
  };
  readonly participantStore: {
    readonly userSettings: UserSettings;
    readonly client: { readonly id: string | null | undefined };
    readonly clientUniqueId: string;
    readonly isNoChat: boolean;
    readonly roomPermissions: RolePermissions | null;
    readonly isWebinarHost: boolean;
    readonly isWebinarGuest: boolean;
  };
}
