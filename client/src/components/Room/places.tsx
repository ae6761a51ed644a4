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
