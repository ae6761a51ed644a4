/** A breakout room as the panel names it: by its place in the list. */
export interface RoomOption {
  value: string;
  label: string;
  participantCount: number;
}
