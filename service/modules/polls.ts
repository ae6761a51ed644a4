/*
 * Holds the polls of chat channels, takes answers and tells each side what it may know. A template
 * stays at status 'new'; starting it makes a copy with its own ids and answers, and votes go to
 * that copy. Templates and runs share one map and one counter of ids. Handlers first find person,
 * channel and poll, then change the poll, and only then publish, since the published counts are
 * read from the stored answers. toRecord decides what a reader gets in a response, tellCounts what
 * goes out live.
 */
import type {
  PollDto,
  PollFields,
  PollOptionDto,
  PollParticipantAnswerDto,
  PollVotesUpdatePayload,
} from '#chat/polls/pollRecords.ts';
import { type ChatChannel, type ChatPerson, isModerator, realtimeUserOf, refuseOrdinary } from '../state/chat.ts';
import { verifyJwt } from '../state/jwt.ts';
import { type CreateModule, Refusal, type ServiceRequest } from '../http/module.ts';
import { pick, routeTable } from '../http/table.ts';

/**
 * The polls of the chat's channels. A template is started as often as one likes, each time as a poll of its own. Only
 * moderators hear who answered what, on a realtime channel of their own.
 */
export const polls: CreateModule = ({ chats, realtime }) => {
  // Templates and runs together; templateId is null for a template and names the template for a
  // run.
  const held = new Map<number, Poll>();
  const timers = new Map<number, NodeJS.Timeout>();
  // Polls, options and written answers draw from this one counter, so an option's id belongs to a
  // single poll. The vote route relies on that to find a poll by an option alone.
  let lastId = 0;
  const nextId = () => (lastId += 1);
  const all = () => [...held.values()];

  const personOf = ({ headers }: ServiceRequest) => {
    const claims = verifyJwt(headers.authorization?.replace(/^Bearer /, ''), 'chat');
    if (!claims) throw new Refusal(401, { code: 'unauthorized' });
    return chats.person(claims.sub);
  };
  const channelOf = (request: ServiceRequest, id: unknown) => chats.channelFor(personOf(request), id);
  // A pollId that is no number becomes NaN, which is not in the map, and ends in the same 404 as
  // an unknown one.
  const pollOf = (request: ServiceRequest) => {
    const poll = held.get(Number(request.params.pollId));
    if (!poll) throw new Refusal(404, { code: 'poll_not_found' });
    return { poll, person: personOf(request), channel: channelOf(request, poll.channelId) };
  };
  // For moderators only. It also gives the template behind the poll: for run 12 with templateId 5
  // that is poll 5, and for poll 5 it is poll 5 itself. Starting or changing by a run's id
  // therefore acts on its template.
  const ledPollOf = (request: ServiceRequest) => {
    const { poll, person, channel } = pollOf(request);
    refuseOrdinary(person, channel);
    return { poll, person, channel, template: held.get(poll.templateId ?? poll.id) ?? poll };
  };

  const tellModerators = (channel: ChatChannel, event: string, payload: unknown) => {
    const name = `moderators_${channel.id}`;
    // Roles are looked at again for each event, before it is published. Who became a moderator
    // meanwhile hears this one already, and a member who no longer is one doesn't.
    for (const member of channel.members) {
      if (isModerator(member, channel)) realtime.subscribe(realtimeUserOf(member), name);
      else realtime.unsubscribe(realtimeUserOf(member), name);
    }
    realtime.publish(name, { event, payload });
  };
  /** Moderators learn the right answers with the first count. */
  const tellAll = (channel: ChatChannel, event: string, poll: Poll) =>
    chats.publish(channel, event, toRecord(poll, false));
  const tellCounts = (channel: ChatChannel, poll: Poll, participantAnswer: PollParticipantAnswerDto) => {
    // Both flags are true by default, so counts({}) is the full version for moderators. A hidden
    // count is sent as 0, a hidden right answer as null.
    const counts = ({ isKnown = true, isRight = true }): PollVotesUpdatePayload => ({
      channelId: poll.channelId,
      pollId: poll.id,
      timestamp: Date.now(),
      ...countPeople(poll),
      options: poll.options.map(({ id, valid }) => ({
        id,
        votesCount: isKnown ? votesFor(poll, id) : 0,
        valid: isRight ? valid : null,
      })),
    });
    const isKnown = poll.votesVisibility === 'all';
    const isRight = poll.correctAnswersVisibility === 'immediate';
    const payload = counts({ isKnown, isRight });
    // With votes hidden and right answers immediate, the channel gets each option with its valid
    // and a count of 0. With both hidden the list of options is empty, and only the numbers of
    // people are left.
    chats.publish(channel, 'poll-votes-update', isKnown || isRight ? payload : { ...payload, options: [] });
    // Last, for moderators hear both and this one says more.
    tellModerators(channel, 'poll-votes-update', { ...counts({}), participantAnswer });
  };

  // Reached from the timer, the stop route and deletion. Clearing the timer keeps it from stopping
  // the poll a second time; for a poll without one, clearTimeout does nothing.
  const stop = (channel: ChatChannel, poll: Poll) => {
    clearTimeout(timers.get(poll.id));
    timers.delete(poll.id);
    // Has to come before tellAll: only with status 'done' does toRecord give the right answers to
    // everybody. The counts per option still go out as 0 there, as the record has no reader who
    // voted.
    Object.assign(poll, { status: 'done', stoppedAt: now() });
    tellAll(channel, 'poll-stop', poll);
  };

  const recordFor = (person: ChatPerson, channel: ChatChannel, poll: Poll) =>
    toRecord(poll, isModerator(person, channel), person);

  return {
    routes: routeTable({
      'GET chat/polls'(request) {
        const channel = channelOf(request, request.query.get('channelId'));
        refuseOrdinary(personOf(request), channel);
        const listed = all().filter(({ channelId }) => channelId === channel.id);
        return listed.map((poll) => recordFor(personOf(request), channel, poll));
      },
      'GET chat/polls/current'(request) {
        const channel = channelOf(request, request.query.get('channelId'));
        const running = all().filter((poll) => poll.channelId === channel.id && poll.status === 'in_progress');
        return running.map((poll) => recordFor(personOf(request), channel, poll));
      },
      'POST chat/polls/create'(request) {
        const channel = channelOf(request, request.body.channelId);
        refuseOrdinary(personOf(request), channel);
        // The poll takes its id before its options do. With the counter at 0, a poll of two
        // options becomes 1 with options 2 and 3.
        const poll: Poll = { ...newPoll(nextId(), channel.id), ...written(request.body, nextId) };
        held.set(poll.id, poll);
        return toRecord(poll, true);
      },
      'POST chat/polls/vote'(request) {
        const { ids, answer, poll_id: pollId } = request.body;
        // Doubles are dropped after turning ids into numbers, so ['7', 7] is one choice and passes
        // in a poll that allows only one.
        const optionIds: number[] = Array.isArray(ids) ? [...new Set(ids.map(Number))] : [];
        // Without poll_id the first option leads to the poll. With neither, nothing matches and
        // the answer is 404; an open-ended poll has to be named by poll_id unless it has options
        // too.
        const poll = all().find(({ id, options }) =>
          pollId ? id === Number(pollId) : options.some((option) => option.id === optionIds[0]),
        );
        if (!poll) throw new Refusal(404, { code: 'poll_not_found' });
        const person = personOf(request);
        const channel = chats.channelFor(person, poll.channelId);
        if (poll.status !== 'in_progress') throw new Refusal(409, { code: 'poll_not_running' });
        // Who merely joined through participants/me has an empty entry and may still vote.
        if (hasAnswered(poll, person)) throw new Refusal(409, { code: 'already_voted' });

        // Blank text is no answer. A choice needs at least one option, no more than one unless the
        // poll is multiselect, and only options of this very poll.
        const isText = typeof answer === 'string' && answer.trim() !== '';
        const isChoice =
          optionIds.length > 0 &&
          (poll.isMultiselect || optionIds.length === 1) &&
          optionIds.every((id) => poll.options.some((option) => option.id === id));
        if (poll.isOpenEnded ? !isText : !isChoice) throw new Refusal(400, { code: 'bad_request' });

        if (poll.isOpenEnded) {
          // The id is stored with the text, so that votesOf later lists the answer under the id
          // published now.
          const vote = { id: nextId(), answer };
          poll.answers.set(person, { vote });
          const payload = { ...vote, pollId: poll.id, channelId: poll.channelId, user: userOf(person) };
          if (poll.votesVisibility === 'all') chats.publish(channel, 'poll-vote-open-ended', payload);
          else tellModerators(channel, 'poll-vote-open-ended', payload);
          return;
        }
        // Stored before counting, because tellCounts and recordFor read the answers map. It
        // replaces the empty entry of someone who had only joined.
        poll.answers.set(person, { optionIds });
        tellCounts(channel, poll, answerOf(poll, person));
        return recordFor(person, channel, poll).options;
      },
      'GET chat/polls/:pollId'(request) {
        const { poll, person, channel } = pollOf(request);
        return recordFor(person, channel, poll);
      },
      'PATCH chat/polls/:pollId'(request) {
        const { template } = ledPollOf(request);
        const runs = all().filter(({ templateId }) => templateId === template.id);
        // Checked before anything is deleted, so a refused change leaves template and runs as they
        // were.
        if (runs.some(({ status }) => status === 'in_progress')) throw new Refusal(409, { code: 'poll_running' });
        // What people answered does not belong to the new question.
        for (const { id } of runs) held.delete(id);
        Object.assign(template, written(request.body, nextId), { updatedAt: now() });
        return toRecord(template, true);
      },
      'DELETE chat/polls/:pollId'(request) {
        const { poll, channel } = ledPollOf(request);
        // Deleting a template takes its runs along; deleting a run takes that run alone, since no
        // templateId names a run. all() is a copy, so the map may shrink during the loop.
        for (const one of all().filter(({ id, templateId }) => id === poll.id || templateId === poll.id)) {
          held.delete(one.id);
          // Works after the deletion, as stop uses the poll it is given and not the map. It
          // cancels the timer and tells the channel.
          if (one.status === 'in_progress') stop(channel, one);
        }
      },
      'POST chat/polls/:pollId/start'(request) {
        const { template, channel } = ledPollOf(request);
        // The limit is one running poll for the channel, whichever template it comes from.
        const isOneRunning = all().some((poll) => poll.channelId === channel.id && poll.status === 'in_progress');
        if (isOneRunning) throw new Refusal(409, { code: 'poll_running' });
        // New option ids and a new answers map keep the votes of different runs apart; a plain
        // spread would share the template's map. Template 1 with options 2 and 3 gives, with the
        // counter at 3, run 4 with options 5 and 6.
        const run: Poll = {
          ...template,
          id: nextId(),
          templateId: template.id,
          options: template.options.map((option) => ({ ...option, id: nextId() })),
          status: 'in_progress',
          createdAt: now(),
          startedAt: now(),
          answers: new Map(),
        };
        held.set(run.id, run);
        if (run.autoStopDuration === 'fiveMinutes') {
          // Kept so that stop and close can cancel it. 5 * 60,000 is 300,000 ms.
          timers.set(
            run.id,
            setTimeout(() => stop(channel, run), 5 * 60_000),
          );
        }
        tellAll(channel, 'poll-start', run);
        return toRecord(run, true);
      },
      'POST chat/polls/:pollId/stop'(request) {
        const { poll, channel } = ledPollOf(request);
        if (poll.status !== 'in_progress') throw new Refusal(409, { code: 'poll_not_running' });
        stop(channel, poll);
        return toRecord(poll, true);
      },
      'PUT chat/polls/:pollId/participants/me'(request) {
        const { poll, person, channel } = pollOf(request);
        if (poll.status !== 'in_progress') throw new Refusal(409, { code: 'poll_not_running' });
        // Calling again publishes nothing, and an answer already given isn't overwritten by the
        // empty entry.
        if (poll.answers.has(person)) return;
        // An empty entry means asked but not answered. With three people entered and one answer,
        // the counts are 3 participants and 1 answered.
        poll.answers.set(person, {});
        if (!poll.isOpenEnded) tellCounts(channel, poll, answerOf(poll, person));
      },
    }),
    close() {
      // A pending timer would hold the process open for up to five minutes and stop its poll after
      // closing.
      for (const timer of timers.values()) clearTimeout(timer);
    },
  };
};

/**
 * Narrows the shared record: options have ids here. The answers map compares people by identity,
 * so it counts on chats.person giving the same object for the same person.
 */
interface Poll extends PollDto {
  channelId: number;
  options: (PollOptionDto & { id: number })[];
  /** Of everybody who was asked; empty until they answer. */
  answers: Map<ChatPerson, { optionIds?: number[]; vote?: { id: number; answer: string } }>;
}

const now = () => new Date().toISOString();

/**
 * Makes a template: no templateId, and a status that neither voting nor stopping accepts.
 */
const newPoll = (id: number, channelId: number): Poll => ({
  id,
  channelId,
  question: '',
  options: [],
  status: 'new',
  templateId: null,
  createdAt: now(),
  // What holds for a poll that doesn't say who sees what.
  correctAnswersVisibility: 'immediate',
  votesVisibility: 'all',
  answers: new Map(),
});

/** What a moderator writes. Options are new ones each time. */
function written(body: Partial<PollDto>, nextId: () => number) {
  // valid has three values. Marked right it is true; otherwise it is false in a poll with
  // withAnswer and null in one without. answerOf compares with ===, so null must not occur where
  // answers are judged.
  const options = (body.options ?? []).map(({ option, valid }) => ({
    id: nextId(),
    option: String(option),
    // Only a test has wrong answers.
    valid: Boolean(valid) || (body.withAnswer ? false : null),
  }));
  return { ...(pick(body, settingNames) as Settings), question: String(body.question ?? ''), options };
}

type Settings = Omit<PollFields, 'question' | 'options' | 'validOptions'>;
/**
 * The settings a body may set; status or templateId in a body are ignored. The cast in written
 * isn't checked against this list, so a setting added to Settings alone would be dropped silently.
 */
const settingNames = [
  'isOpenEnded',
  'isMultiselect',
  'withAnswer',
  'answerPreset',
  'correctAnswersVisibility',
  'votesVisibility',
  'autoStopDuration',
];

const userOf = ({ id, displayName, username }: ChatPerson) => ({ id, displayName, username });

/**
 * An entry counts by its keys: { optionIds } or { vote } is an answer, an empty or missing entry
 * is not.
 */
const hasAnswered = (poll: Poll, person: ChatPerson) => Object.keys(poll.answers.get(person) ?? {}).length > 0;

const votesFor = ({ answers }: Poll, optionId: number) =>
  [...answers.values()].filter(({ optionIds }) => optionIds?.includes(optionId)).length;

/** What people wrote, under the ids that it was announced with. */
const votesOf = ({ answers }: Poll) =>
  [...answers].flatMap(([person, { vote }]) => (vote ? [{ ...vote, user: userOf(person) }] : []));

const countPeople = (poll: Poll) => ({
  participantsCount: poll.answers.size,
  answeredParticipantsCount: [...poll.answers.keys()].filter((person) => hasAnswered(poll, person)).length,
});

function answerOf(poll: Poll, person: ChatPerson): PollParticipantAnswerDto {
  const { optionIds = [], vote } = poll.answers.get(person) ?? {};
  const isJudged = poll.withAnswer && optionIds.length > 0;
  // Right means exactly the right options, no fewer and no more. With 5 and 7 right and 6 wrong,
  // [5, 7] is correct, while [5] fails at 7 and [5, 6, 7] fails at 6. It is null where the poll
  // isn't judged or nothing was chosen.
  const isCorrect = isJudged ? poll.options.every(({ id, valid }) => optionIds.includes(id) === valid) : null;
  return { isCorrect, user: userOf(person), optionIds, ...(vote && { answer: vote.answer }) };
}

/** Ordinary people learn the right answers and those of others only where the poll shows them. */
function toRecord({ answers, ...poll }: Poll, isLeading: boolean, reader?: ChatPerson): PollDto {
  // The answers are taken out of poll so that spreading it below doesn't put the map of people
  // into the record. The helpers need them, so whole has them back.
  const whole = { ...poll, answers };
  const own = reader && answers.get(reader);
  const isVoted = Boolean(reader && hasAnswered(whole, reader));
  // An ordinary reader sees counts only after voting, and only if votes are visible to all. The
  // poll's end doesn't open them to someone who didn't vote.
  const isShared = isLeading || (poll.votesVisibility === 'all' && isVoted);
  // Right answers, by contrast, open to everybody at the end, and before it to those who voted
  // where they are immediate.
  const isRightShown =
    isLeading || poll.status === 'done' || (poll.correctAnswersVisibility === 'immediate' && isVoted);
  // Leaders get everybody. An ordinary reader gets their own entry, and those of others only in an
  // open-ended poll whose votes are shared; in a poll with options, others appear just as counts.
  const people = [...answers.keys()].filter(
    (person) => isLeading || person === reader || (isShared && poll.isOpenEnded),
  );
  // What is hidden keeps its place as null or 0, so a count of 0 may mean withheld as well as
  // none. Only votes is left out altogether.
  return {
    ...poll,
    ...countPeople(whole),
    isVoted,
    options: poll.options.map((option) => ({
      ...option,
      valid: isRightShown ? option.valid : null,
      votesCount: isShared ? votesFor(whole, option.id) : 0,
      isVoted: Boolean(own?.optionIds?.includes(option.id)),
    })),
    participantResults: people.map((person) => answerOf(whole, person)),
    ...(poll.isOpenEnded && isShared && { votes: votesOf(whole) }),
  };
}
