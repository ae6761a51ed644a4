import { RoomLayout } from '../Layout/RoomLayout.tsx';
import type { RoomJoin } from '../useRoomJoin.ts';
import { MobileAppPageRedirect } from './MobileAppPageRedirect.tsx';

/** The room on a phone or tablet, for those who don't go on in the mobile application. */
export const RoomMobile = (join: RoomJoin) => (
  <MobileAppPageRedirect>
    <RoomLayout {...join} />
  </MobileAppPageRedirect>
);
