import * as v from 'valibot';
import { RoomRole } from '#shared/roles.ts';
import { maybe, oneOf, record, type Schema, text } from '#shared/schemas.ts';
import { OutboundConnectionQuality, RemoteControlRole, RemoteDrawingRole } from '../Peers/peerAppData.ts';
import type { PeerFeature } from '../Peers/PeerFeatures.ts';

export const personName = text(200);

/** What a participant tells every other one. It is sent and received whole; any field may be absent. */
export const peerAppDataSchema = record({
  name: maybe(personName),
  /** Before a moderator renamed the participant. */
  originalName: maybe(personName),
  /** The present name was given by a moderator. */
  isChangeNameInCall: maybe(v.boolean()),
  image: maybe(v.nullable(v.string())),
  userId: maybe(v.string()),
  roomId: maybe(v.string()),
  spaceId: maybe(v.string()),
  clientUniqueId: maybe(v.string()),
  transformParams: maybe(
    record({
      /** In degrees. */
      videoIncline: maybe(v.pipe(v.number(), v.finite())),
      videoFlipH: maybe(v.boolean()),
      videoFlipV: maybe(v.boolean()),
    }),
  ),
  /** Not shown to the viewers of a webinar. */
  isOutOfScreen: maybe(v.boolean()),
  isNoMic: maybe(v.boolean()),
  isNoCam: maybe(v.boolean()),
  roleInRoom: maybe(oneOf(RoomRole)),
  isTemporaryRole: maybe(v.boolean()),
  /** Newer clients can more: their features stay in the record, for a moderator may send it back. */
  features: maybe(v.array(v.string()) as unknown as Schema<PeerFeature[]>),
  remoteControlRole: maybe(oneOf(RemoteControlRole)),
  remoteDrawingRole: maybe(oneOf(RemoteDrawingRole)),
  /** See `describeClient`. */
  host: maybe(text(500)),
  isHandRaised: maybe(v.boolean()),
  /** In milliseconds since the epoch. */
  handRaisedAt: maybe(v.nullable(v.number())),
  /** Somebody's second connection that only shares a screen: no participant of its own. */
  isScreensharingPeer: maybe(v.boolean()),
  /** The recorder in the cloud. */
  isBroadcaster: maybe(v.boolean()),
  /** A `CompactNetworkQuality`. `decodeNetworkQuality` reads it: odd is not the same as absent there. */
  nq: v.optional(v.unknown()),
  outboundConnectionQuality: maybe(oneOf(OutboundConnectionQuality)),
});
