import * as v from 'valibot';
import { RoomRole } from '#shared/roles.ts';
import { listOf, maybe, oneOf, orElse, record } from '#shared/schemas.ts';
import { personName } from './peerAppData.ts';

/** Who is in a call already. They named themselves. */
export const preJoinParticipantsSchema = listOf(
  'participant before the call',
  record({
    id: v.string(),
    name: orElse(personName, ''),
    roomRole: orElse(oneOf(RoomRole), RoomRole.Guest),
    image: maybe(v.nullable(v.string())),
  }),
);
