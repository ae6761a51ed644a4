import type { ReactNode } from 'react';

/**
 * Places in the room page whose pieces are still to come. Each stands under the name of its piece, draws nothing or
 * answers "no", and goes from here when the piece gets a file of its own.
 */

// Around the room
export const MobileAppPageRedirect = ({ children }: { children: ReactNode }) => children;

// Hooks that run while the room stands
export const usePulse = (_options: { isEnabled: boolean }): Pulse => calm;

// Dialogs. Those without a flag in `UiStore` decide for themselves whether they stand.
export const PulseStats = nothing<{ data: Pulse['chartData'] }>;
export const VideoEffectsDialog = nothing<{ applyButtonStatsId?: string }>;

// In the bar
/** What the controls of the call lead to. Where it is still to come they show only themselves, or stay away. */
export const isBuilt: Readonly<Record<ControlTarget, boolean>> = {
  users: true,
  chat: true,
  polls: false,
  announcements: true,
  effects: false,
  profile: true,
  support: false,
  accessLinks: true,
  breakoutRooms: true,
  activity: false,
};

// Beside and over the tiles
export const Pip = nothing;

// In the side panel
export const VideoEffectsSidePanel = nothing;

// In the desktop application's sharing panel
/** What one draws with on the shared screen. Tells when it has changed its size. */
export const AnnotationsPanel = nothing<{
  drawSettings: DrawSettings;
  setDrawSettings(change: Partial<DrawSettings>): void;
  onDrawPanelToggle(): void;
}>;

type ControlTarget =
  | 'users'
  | 'chat'
  | 'polls'
  | 'announcements'
  | 'effects'
  | 'profile'
  | 'support'
  | 'accessLinks'
  | 'breakoutRooms'
  | 'activity';

/** Sizes in pixels of the overlay; opacity up to 255. */
export interface DrawSettings {
  color: string;
  pencilSize: number;
  opacity: number;
  eraserSize: number;
}

/** How lively the room is, now and over the last minutes. */
export interface Pulse {
  value: number;
  chartData: readonly { time: number; value: number }[];
}

const calm: Pulse = { value: 0, chartData: [] };

function nothing<Props = object>(_props: Props): ReactNode {
  return null;
}
