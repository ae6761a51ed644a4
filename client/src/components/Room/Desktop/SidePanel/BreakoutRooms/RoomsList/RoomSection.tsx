/*
 * Draws the fold line of one breakout room with its enter button. It holds no state: the list
 * passes in whether the room is open, and a click goes to the shared store, which makes the list
 * compute its rows anew.
 */
import { observer } from 'mobx-react-lite';
import type { DraftRoom } from '#modules/Breakout/BreakoutRoomsDraft.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { CollapsableGroupLayout } from '#ui-kit/components/CollapsableGroup.tsx';
import { EnterRoomButton } from './EnterRoomButton.tsx';

interface RoomSectionProps {
  room: DraftRoom;
  roomName: string;
  /**
   * The list passes false for a room without people, which matches `isCollapsable` below.
   */
  isOpen: boolean;
  participantsNumber: number;
}

/** The header of a breakout room. The cards of its people follow it in the list. */
export const RoomSection = observer(({ room, roomName, isOpen, participantsNumber }: RoomSectionProps) => (
  <CollapsableGroupLayout
    id={room.roomId}
    groupName={roomName}
    isTopDividerShown={false}
    isBottomDividerShown={false}
    isCollapsable={participantsNumber > 0}
    isCollapsed={!isOpen}
    toggleCollapseGroup={(id) => breakoutRoomsStore.getInstance().toggleBreakoutRoomsSection(id)}
    controls={
      <EnterRoomButton roomId={room.roomId} roomAlias={room.alias ?? ''} participantsNumber={participantsNumber} />
    }
  />
));
