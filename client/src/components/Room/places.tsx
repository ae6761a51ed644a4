import type { ReactNode } from 'react';

/**
 * Places in the room page whose pieces are still to come. Each stands under the name of its piece, draws nothing or
 * answers "no", and goes from here when the piece gets a file of its own.
 */

// Around the room
/** How long the person must still wait before entering this room again; null while that is being found out. */
export const useReEntryRestriction = (_roomAlias: string): ReEntryRestriction | null => nothingToWaitFor;
export const RoomSettingsDialogProvider = ({ children }: { children: ReactNode; onRoomChange(): void }) => children;
export const MobileAppPageRedirect = ({ children }: { children: ReactNode }) => children;

// Hooks that run while the room stands
export const usePipHotkey = () => {};
export const useWaitingRoomManagement = () => {};
export const useDemoBoardType = () => {};
export const usePulse = (_options: { isEnabled: boolean }): Pulse => calm;

// Dialogs
export const InvitesAndRolesDialog = nothing;
export const IsParticipantInRoom = nothing<{ isVisible: boolean }>;
export const RecordBroadcastSettingsDialog = nothing;
export const UserProfileDialog = nothing<{ onClose(): void }>;
export const PulseStats = nothing<{ data: Pulse['chartData'] }>;
export const BroadcastInfo = nothing;
export const EmbeddedContentDialog = nothing;
export const VideoEffectsDialog = nothing<{ applyButtonStatsId?: string }>;
export const DesktopAppSharing = nothing;

// Beside and over the tiles
export const SidePanel = nothing;
export const OnAir = nothing<{ targetId?: string }>;
export const UserList = nothing;
export const PollsMobile = nothing;
export const ChatWithReload = nothing<{ isVisible: boolean }>;
export const ChatSelectFileMenu = nothing;

export interface ReEntryRestriction {
  timeToWaitMs: number;
  spaceId?: string;
  isOwner: boolean;
  spaceRole?: string;
}

/** How lively the room is, now and over the last minutes. */
export interface Pulse {
  value: number;
  chartData: readonly { time: number; value: number }[];
}

const nothingToWaitFor: ReEntryRestriction = { timeToWaitMs: 0, isOwner: false };
const calm: Pulse = { value: 0, chartData: [] };

function nothing<Props = object>(_props: Props): ReactNode {
  return null;
}
