import type { Peer } from '#modules/Peers/Peer.ts';
import type { RoomStore } from '#modules/Room/RoomStore.ts';

/** What the participants are to the call. The values are the ids of the groups' headers as well. */
export const ParticipantsGroupType = {
  RaisedHands: 'raised-hands',
  Moderators: 'moderators',
  Speakers: 'speakers',
  Participants: 'participants',
} as const;
export type ParticipantsGroupType = (typeof ParticipantsGroupType)[keyof typeof ParticipantsGroupType];

export interface ParticipantsGroupInfo {
  type: ParticipantsGroupType;
  title: GroupTitle;
  /** Also those who are folded away. */
  peersCounter: number;
  peers: readonly Peer[];
}

type GroupTitle = 'common.raisedHands' | 'common.moderators' | 'common.speakers' | 'common.participants';
type People = Pick<RoomStore, 'usersPeers' | 'usersWithRaisedHand' | 'isWebinar'>;

const groups: { type: ParticipantsGroupType; title: GroupTitle; peersIn(room: People): readonly Peer[] }[] = [
  {
    type: ParticipantsGroupType.RaisedHands,
    title: 'common.raisedHands',
    peersIn: ({ usersWithRaisedHand }) => usersWithRaisedHand,
  },
  {
    type: ParticipantsGroupType.Moderators,
    title: 'common.moderators',
    peersIn: ({ usersPeers }) => usersPeers.filter(({ isModerator }) => isModerator),
  },
  {
    type: ParticipantsGroupType.Speakers,
    title: 'common.speakers',
    peersIn: ({ usersPeers }) => usersPeers.filter(({ isSpeaker }) => isSpeaker),
  },
  {
    // The viewers of a webinar are seen only while their hand is raised.
    type: ParticipantsGroupType.Participants,
    title: 'common.participants',
    peersIn: ({ usersPeers, isWebinar }) =>
      isWebinar ? [] : usersPeers.filter(({ isModerator, isSpeaker }) => !isModerator && !isSpeaker),
  },
];

/** The groups that have anybody in them. Whoever raises a hand stands in two. */
export function getParticipantsGroups(
  room: People,
  collapsed: ReadonlySet<ParticipantsGroupType>,
): ParticipantsGroupInfo[] {
  return groups
    .map(({ type, title, peersIn }) => {
      const peers = peersIn(room);
      return { type, title, peersCounter: peers.length, peers: collapsed.has(type) ? [] : peers };
    })
    .filter(({ peersCounter }) => peersCounter > 0);
}
