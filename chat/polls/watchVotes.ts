import type { Channel } from '../models/Channel.ts';

/** Open answers that come from now on stay also when what was on its way, and lacks them, is taken over. */
export function watchVotes(channel: Channel) {
  const known = new Set(channel.polls.flatMap(({ votes }) => votes));
  return (take: () => void) => {
    const newer = channel.polls.map(({ id, votes }) => ({ id, votes: votes.filter((vote) => !known.has(vote)) }));
    take();
    for (const { id, votes } of newer) for (const vote of votes) channel.findPollById(id)?.addVote(vote);
  };
}
