/** A tile's place in the grid. The values travel in pins. */
export const SlotViewType = {
  /** A small picture inside the first big tile. */
  Mini: 'mini',
  Small: 'small',
  Big: 'big',
  /** A small picture inside the second big tile. */
  MiniSecondary: 'mini-secondary',
  BigSecondary: 'big-secondary',
} as const;
export type SlotViewType = (typeof SlotViewType)[keyof typeof SlotViewType];

/** The ids of tiles of which there is at most one. */
export const SpecialSlotId = {
  /** Follows the last active speaker. */
  Dynamic: 'dynamic_slot',
  Board: 'board_slot',
  Broadcast: 'broadcast_slot',
  EmbeddedContent: 'embedded_content_slot',
  Invite: 'invite_slot',
} as const;
export type SpecialSlotId = (typeof SpecialSlotId)[keyof typeof SpecialSlotId];

/** How many tiles a page may hold, whatever the window offers. */
export const SlotsPerPageLimit = {
  VideoWebinar: 3,
  VideoConferenceMobile: 4,
  VideoConferenceDesktop: 12,
  /** Big ones. */
  Demo: 2,
} as const;

export function isBigViewType(view: SlotViewType): boolean {
  return view === SlotViewType.Big || view === SlotViewType.BigSecondary;
}

export function isMiniViewType(view: SlotViewType): boolean {
  return view === SlotViewType.Mini || view === SlotViewType.MiniSecondary;
}
