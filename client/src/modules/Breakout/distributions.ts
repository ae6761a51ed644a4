import type { DraftRoom } from './BreakoutRoomsDraft.ts';

/** In a new order, each of them equally likely. */
export function shuffle<Item>(items: readonly Item[], random = Math.random): Item[] {
  const shuffled = [...items];
  for (let last = shuffled.length - 1; last > 0; last -= 1) {
    const other = Math.floor(random() * (last + 1));
    [shuffled[last], shuffled[other]] = [shuffled[other]!, shuffled[last]!];
  }
  return shuffled;
}

/** Everybody goes where the fewest are at that moment, to the first of several such rooms. */
export function spreadEvenly(rooms: readonly DraftRoom[], participantIds: readonly string[]): DraftRoom[] {
  const filled = rooms.map((room) => ({ ...room, participantIds: [...room.participantIds] }));
  for (const id of participantIds) findLeastFilled(filled)?.participantIds.push(id);
  return filled;
}

/** So many more into each room, from the first on, until nobody is left. */
export function fillByCount(
  rooms: readonly DraftRoom[],
  participantIds: readonly string[],
  countPerRoom: number,
): DraftRoom[] {
  return rooms.map((room, index) => {
    const newcomers = participantIds.slice(index * countPerRoom, (index + 1) * countPerRoom);
    return newcomers.length ? { ...room, participantIds: [...room.participantIds, ...newcomers] } : room;
  });
}

/** The first one with the fewest participants. */
export function findLeastFilled<Room extends Pick<DraftRoom, 'participantIds'>>(
  rooms: readonly Room[],
): Room | undefined {
  let least = rooms[0];
  for (const room of rooms) if (room.participantIds.length < least!.participantIds.length) least = room;
  return least;
}
