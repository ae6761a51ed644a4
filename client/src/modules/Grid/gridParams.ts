/*
 * Names the parts of the room's and the local participant's state that the grid depends on, so
 * that a plain object with these fields can take the place of a whole store, as in `TestGrid`.
 * `GridRoom` is read-only for the grid, while `GridParticipant` also carries two setters for view
 * settings. These are types alone and leave nothing at run time.
 */
import type { Peer } from '../Peers/Peer.ts';
import type { ActiveCallData } from '../OutsideData/activeCall.ts';
import type { RoomType } from '#shared/rooms.ts';
import type { UserSettings } from '../User/UserSettings.ts';
import type { LastSpeaker } from './DynamicSpeakerSlot.ts';

/** What the grid follows in the room store. */
export interface GridRoom {
  readonly id: string | null;
  readonly spaceId: string | null;
  readonly type: RoomType | null;
  readonly isWebinar: boolean;
  readonly isIframe: boolean;
  readonly isMovingParticipant: boolean;
  readonly room: { readonly isPublic?: boolean } | null;
  readonly sortedPeers: readonly Peer[];
  readonly allPeers: readonly Peer[];
  readonly myPeer: Peer | null;
  readonly totalDemoSlots: number;
  readonly isAutoRecordingAllowed: boolean;
  readonly activeSpeakers: LastSpeaker;
  readonly calls: { readonly callData: Pick<ActiveCallData, 'pins' | 'viewSettings' | 'viewSettingsMeta'> | null };
  readonly remoteDrawing: {
    readonly isSlotAnnotationsPanelVisible: boolean;
    readonly sessions: readonly { readonly drawerId: string; readonly status: string; readonly demoId: string }[];
  };
  readonly remoteControl: {
    readonly isController: boolean;
    /**
     * Serves as the peer id for the zoom reset, and just while `isController` is true and
     * `remoteControlSession` is set.
     */
    readonly controlledId: string | null;
    readonly remoteControlSession: object | null;
  };
}

/** The local participant's store. */
export interface GridParticipant {
  readonly id: string | undefined;
  readonly roomPermissions: { readonly canSyncGridViewSettings: boolean } | null;
  readonly userSettings: Pick<
    UserSettings,
    'gridViewSyncableSettings' | 'gridViewVideoFitOption' | 'setGridViewSyncableSettings' | 'setGridViewVideoFitOption'
  >;
}
