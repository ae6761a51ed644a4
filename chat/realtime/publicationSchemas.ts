/*
 * Describes what the payload of each socket event has to look like before it reaches the models.
 * The small schemas at the top are combined into one per event, and the keys of publicationSchemas
 * double as the list of events that the chat accepts, since readPublication drops a name that is
 * not among them. The handlers work with what the check returns, so a field they need has to be
 * named here.
 */
import * as v from 'valibot';
import { listOf, maybe, oneOf, orElse, record, type Schema, text } from '#shared/schemas.ts';
import { type MessageRecord, MessageType } from '../models/records.ts';

// People write most of what the back end passes on. What stays here as it came is read by nobody else's screen.

const id = v.union([v.string(), v.number()]);
/**
 * Shared by display names, user names and the old and new names in a message's meta, so a change
 * here reaches all of them.
 */
const name = text(200);
/**
 * May be missing, so readers bring their own default, as syncChannelPolls does with votesCount ??
 * 0.
 */
const count = maybe(v.number());
/**
 * Spread into the events that belong to a channel. The id stays a string or a number, as it came;
 * handlers turn it into a string before they look a channel up.
 */
const channel = { channelId: id };

/**
 * The id is the one field with neither maybe nor orElse. A role is any string here, so one that
 * the chat has not heard of passes.
 */
const userSchema = record({
  id,
  displayName: orElse(name, ''),
  username: maybe(name),
  avatarUrl: maybe(v.nullable(v.string())),
  role: maybe(v.string()),
  isMuted: maybe(v.boolean()),
});

const attachmentSchema = record({
  url: v.string(),
  name: orElse(text(500), ''),
  size: orElse(v.number(), 0),
  mimeType: orElse(v.string(), ''),
});

/**
 * The satisfies clause ties the keys to MessageRecord: a field added to that type does not compile
 * until it is listed here. It does not compare the types of the fields, so those have to be kept
 * in step by hand.
 */
const messageSchema = record({
  id,
  randomId: maybe(v.nullable(v.string())),
  text: orElse(v.string(), ''),
  type: maybe(oneOf(MessageType)),
  createdAt: v.string(),
  userId: maybe(v.nullable(id)),
  meta: maybe(
    record({
      event: maybe(v.string()),
      data: maybe(
        record({
          userId: maybe(id),
          oldDisplayName: maybe(name),
          newDisplayName: maybe(name),
          newName: maybe(name),
        }),
      ),
    }),
  ),
  attachments: maybe(listOf('chat attachment', attachmentSchema)),
} satisfies Record<keyof MessageRecord, unknown>);

/**
 * One limit for free text in both places where it occurs, the open votes and the participants'
 * answers.
 */
const answerText = text(5000);
const pollUserSchema = record({ id, displayName: orElse(name, ''), username: maybe(name) });
const pollVoteSchema = record({ id, answer: orElse(answerText, ''), user: pollUserSchema });
/**
 * Serves the results and answers inside a poll as well as the single participantAnswer of a votes
 * update. Chosen options and free text are both optional, so either kind of poll fits.
 */
const participantAnswerSchema = record({
  isCorrect: maybe(v.nullable(v.boolean())),
  user: pollUserSchema,
  optionIds: maybe(listOf('poll answer', v.number())),
  answer: maybe(v.nullable(answerText)),
});

/**
 * Starts and stops both carry the whole poll. Only channelId, id and status have neither maybe nor
 * orElse, and a status outside the four words fails the picklist, so a new one has to be added
 * here before the back end sends it.
 */
const pollSchema = record({
  ...channel,
  id,
  question: orElse(text(5000), ''),
  options: orElse(
    listOf(
      'poll option',
      record({
        id,
        option: orElse(text(5000), ''),
        valid: maybe(v.nullable(v.boolean())),
        votesCount: count,
        isVoted: maybe(v.boolean()),
      }),
    ),
    [],
  ),
  status: v.picklist(['new', 'queued', 'in_progress', 'done']),
  templateId: orElse(v.nullable(v.number()), null),
  createdAt: orElse(v.string(), ''),
  startedAt: maybe(v.nullable(v.string())),
  stoppedAt: maybe(v.nullable(v.string())),
  isOpenEnded: maybe(v.boolean()),
  withAnswer: maybe(v.boolean()),
  isMultiselect: maybe(v.boolean()),
  isVoted: maybe(v.boolean()),
  votes: maybe(listOf('poll vote', pollVoteSchema, 10_000)),
  participantsCount: count,
  answeredParticipantsCount: count,
  participantResults: maybe(listOf('poll result', participantAnswerSchema, 10_000)),
  participantAnswers: maybe(listOf('poll answer', participantAnswerSchema, 10_000)),
});

/**
 * The channel stands beside the message because a message record has no field for it.
 */
const messageInChannel = record({ ...channel, message: messageSchema });
/**
 * For events that say no more than which channel they are about.
 */
const inChannel = record(channel);
const ofUser = record({ userId: id });

/** The payload of each event of the chat's sockets. */
export const publicationSchemas: Readonly<Record<string, Schema<object>>> = {
  message: messageInChannel,
  'direct-message': messageInChannel,
  'system:message': messageInChannel,
  'trigger-direct-ui-redirect': record({
    tabId: v.string(),
    id,
    messages: orElse(listOf('chat message', messageSchema), []),
    users: orElse(listOf('chat user', userSchema), []),
  }),
  'user-update-profile': record({
    userId: id,
    displayName: maybe(name),
    avatarUrl: maybe(v.nullable(v.string())),
    lang: maybe(v.picklist(['en', 'ru'])),
    role: maybe(v.string()),
  }),
  'message-pinned': inChannel,
  'delete-messages': record({ ...channel, ids: listOf('chat message id', id, 100_000) }),
  'clean-channel-messages': inChannel,
  'user-connected': record({ user: userSchema }),
  'user-muted': ofUser,
  'user-unmuted': ofUser,
  'user-update-channel-settings': record({
    ...channel,
    settings: record({
      slowModeInSecs: orElse(v.number(), 0),
      disallowLinks: orElse(v.boolean(), false),
      disallowPreviews: orElse(v.boolean(), false),
      moderatorAttachmentsOnly: orElse(v.boolean(), false),
      moderatorSendsMessagesOnly: orElse(v.boolean(), false),
      moderatorStartsDirectsOnly: orElse(v.boolean(), false),
    }),
  }),
  'poll-start': pollSchema,
  'poll-stop': pollSchema,
  'poll-votes-update': record({
    ...channel,
    pollId: id,
    options: orElse(
      listOf('poll option', record({ id, votesCount: orElse(v.number(), 0), valid: maybe(v.nullable(v.boolean())) })),
      [],
    ),
    timestamp: orElse(v.number(), 0),
    answeredParticipantsCount: count,
    participantsCount: count,
    participantAnswer: maybe(participantAnswerSchema),
  }),
  'poll-vote-open-ended': record({
    ...channel,
    pollId: id,
    id,
    answer: orElse(answerText, ''),
    user: pollUserSchema,
  }),
};
