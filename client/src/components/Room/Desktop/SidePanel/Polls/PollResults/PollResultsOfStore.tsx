/*
 * Reads the results, the draft and the sent answer of one poll from the room store and hands them
 * to PollResults as plain props. Drafts are stored in the panel under the id of the poll, so they
 * outlive this component.
 */
import { observer } from 'mobx-react-lite';
import {
  hasAnswers,
  type PollAnswer,
  type PollForm,
  type PollId,
  type PollParticipantResult,
} from '#modules/Polls/polls.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { PollResults } from './PollResults.tsx';

/** The results screen with what the room knows of the poll. */
export const PollResultsOfStore = observer(({ poll }: { poll: PollForm & { id: PollId } }) => {
  const { myPeer, polls: store } = useStores().roomStore;
  // The type of the answer picks the request: a text goes out as a free answer, a list as option
  // ids.
  const submit = (answer: PollAnswer) =>
    typeof answer === 'string' ? store.sendFreeAnswer(answer) : store.sendAnswer(answer);
  return (
    <PollResults
      poll={poll}
      participantsResults={store.participantsResults}
      overallResults={store.panel.overallResults}
      isPollActive={store.isCurrentPoll(poll.id)}
      isModerator={Boolean(myPeer?.isModerator)}
      userAnswer={getUserAnswer(poll, store.selectedPollUserAnswer)}
      draft={store.panel.getOwnAnswer(poll.id)}
      onDraftChange={(answer) => store.panel.setOwnAnswer(poll.id, answer)}
      onSubmitAnswer={(answer) => void submit(answer)}
    />
  );
});

/**
 * Turns the viewer's own row into the form of a draft. Null means not answered yet, which keeps
 * the question open for input.
 */
function getUserAnswer({ isOpenEnded }: PollForm, row: PollParticipantResult | null): PollAnswer | null {
  if (!row || !hasAnswers(row)) return null;
  return isOpenEnded ? (row.answers[0] ?? '') : row.optionIds;
}
