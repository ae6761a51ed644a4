/*
 * Validates the replay data and gives both kinds of announcement entry one output shape, an offset
 * with data, so a reader only has to test data for null. The exported type is inferred from the
 * schema, and the empty value is checked against it at compile time.
 */
import * as v from 'valibot';
import { listOf, maybe, orElse, record, text } from '#shared/schemas.ts';
import { announcementSchema } from './activeCall.ts';

const id = v.union([v.string(), v.number()]);
/**
 * Infinity fails here, while negative and fractional numbers pass.
 */
const offset = v.pipe(v.number(), v.finite());

/** Without data it takes the shown announcement away. */
const announcementItemSchema = v.union([
  v.pipe(
    record({ offset, event: v.literal('hide') }),
    v.transform((item) => ({ offset: item.offset, data: null })),
  ),
  v.pipe(
    record({ offset, data: announcementSchema }),
    v.transform((item) => ({ offset: item.offset, data: item.data })),
  ),
]);

const messageItemSchema = record({
  offset,
  data: record({ id, userId: maybe(v.nullable(id)), text: orElse(text(10_000), '') }),
});

/** What is replayed beside the video of an event: a file that somebody has uploaded. */
export const timelineSchema = record({
  duration: orElse(offset, 0),
  recordId: maybe(v.string()),
  announcements: orElse(listOf('timeline announcement', announcementItemSchema, 100_000), []),
  chat: orElse(
    record({
      users: orElse(listOf('timeline user', record({ id, displayName: orElse(text(200), '') }), 100_000), []),
      messages: orElse(listOf('timeline message', messageItemSchema, 100_000), []),
    }),
    { users: [], messages: [] },
  ),
});

export type EventTimeline = v.InferOutput<typeof timelineSchema>;

/**
 * One shared object: pushing into its arrays would change it for every importer.
 */
export const emptyTimeline: EventTimeline = { duration: 0, announcements: [], chat: { users: [], messages: [] } };
