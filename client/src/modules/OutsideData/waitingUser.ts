import * as v from 'valibot';
import { maybe, orElse, record, text } from '#shared/schemas.ts';
import { personName } from './peerAppData.ts';

/** Somebody who waits to be let in. Without a name they can still be let in or sent away. */
export const waitingUserSchema = record({
  /** Of this wait, not of the person. */
  waitId: v.pipe(v.string(), v.nonEmpty()),
  name: orElse(personName, ''),
  email: maybe(text(320)),
  image: maybe(v.string()),
});
