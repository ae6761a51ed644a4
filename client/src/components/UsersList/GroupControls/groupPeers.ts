/*
 * Finds the peers of a group in the room's lists. The group buttons share it, so they agree on who
 * belongs to a group.
 */
import type { Peer } from '#modules/Peers/Peer.ts';
import type { RoomStore } from '#modules/Room/RoomStore.ts';
import { ParticipantsGroupType } from '../participantsGroups.ts';

type People = Pick<RoomStore, 'moderatorsPeers' | 'notModeratorsPeers' | 'usersPeers' | 'usersWithRaisedHand'>;

/**
 * A Record has to name every group type, so a new one won't compile until it gets its peers here.
 */
const peersOf: Record<ParticipantsGroupType, (room: People) => readonly Peer[]> = {
  [ParticipantsGroupType.Moderators]: ({ moderatorsPeers }) => moderatorsPeers,
  [ParticipantsGroupType.Participants]: ({ notModeratorsPeers }) => notModeratorsPeers,
  // Speakers are filtered from all users, so the same person may also be in another group.
  [ParticipantsGroupType.Speakers]: ({ usersPeers }) => usersPeers.filter(({ isSpeaker }) => isSpeaker),
  [ParticipantsGroupType.RaisedHands]: ({ usersWithRaisedHand }) => usersWithRaisedHand,
};

/** Those whom the actions of a group concern. Of the participants that is everybody who doesn't moderate. */
export const getGroupPeers = (room: People, groupType: ParticipantsGroupType) => peersOf[groupType](room);
