import type { ReactNode } from 'react';

/**
 * Places in the room page whose pieces are still to come. Each stands under the name of its piece, draws nothing or
 * answers "no", and goes from here when the piece gets a file of its own.
 */

// In the bar
/** What the controls of the call lead to. Where it is still to come they show only themselves, or stay away. */
export const isBuilt: Readonly<Record<ControlTarget, boolean>> = {
  users: true,
  chat: true,
  polls: false,
  announcements: true,
  effects: true,
  profile: true,
  support: true,
  accessLinks: true,
  breakoutRooms: true,
  activity: true,
};

// Beside and over the tiles
export const Pip = nothing;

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

function nothing<Props = object>(_props: Props): ReactNode {
  return null;
}
