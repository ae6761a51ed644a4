/*
 * Answers the HTTP calls of the text chat: it turns a bearer token into a person, finds the
 * channel that the request means, and leaves messages and membership to the shared state in
 * hosted.chats. Apart from settings, sign-up, sign-in and the upload itself, the handlers start at
 * visitorOf, directly or through the helpers above the route table, so identity and rank are
 * settled before anything changes. Files take two steps: a signed announcement over the API, then
 * an upload that brings the signature back and becomes a message.
 */
import { randomUUID } from 'node:crypto';
import type { AppSettingsRecord, ChannelSettings } from '#chat/models/records.ts';
import {
  type ChatChannel,
  type ChatPerson,
  type ChatVisit,
  chatRoleOf,
  isModerator,
  pageSize,
  refuseOrdinary,
  socketChannelOf,
} from '../state/chat.ts';
import { ChatAccounts } from '../state/chatAccounts.ts';
import { signJwt, verifyJwt } from '../state/jwt.ts';
import { type CreateModule, Refusal, type ServiceRequest } from '../http/module.ts';
import { routeTable } from '../http/table.ts';

/** The text chat's own API. Its tokens come from the service's other side, or from a sign-in of its own. */
export const chat: CreateModule = (hosted) => {
  const { chats } = hosted;
  const accounts = new ChatAccounts();
  // Holds two kinds of strings: bearer tokens whose claims have been applied, and upload
  // signatures that have been spent. Entries are only added, and they live in memory as long as
  // the module does.
  const knownTokens = new Set<string>();

  /** Who asks, and for which channel they came. */
  const visitorOf = ({ headers }: ServiceRequest) => {
    // The prefix is cut only where it stands in exactly this form, so a bare token is read as
    // well.
    const token = headers.authorization?.replace(/^Bearer /, '');
    const claims = verifyJwt(token, 'chat');
    if (!token || !claims) throw new Refusal(401, { code: 'unauthorized' });
    const person = chats.person(claims.sub);
    const { channelId, appId, displayName, role } = claims as { [claim: string]: string | undefined };
    // A token tells once: later changes of the name or the role win over it.
    if (!knownTokens.has(token)) {
      // Marked at once, because one request may come through here several times: joining by
      // external id does so in enter and again for the person.
      knownTokens.add(token);
      chats.changeProfile(person, profileOf({ displayName, avatarUrl: hosted.users.get(claims.sub)?.image }));
      // Kept under the external id of the channel, the same key that ownRole reads. A token
      // without a channel sets no role here.
      if (channelId) person.roles.set(channelId, chatRoleOf(role));
    }
    return { person, channelId, appId };
  };

  /** A token is for one room or event; an account of the chat application may enter its public rooms. */
  const enter = (request: ServiceRequest, externalId: string): ChatChannel => {
    const { channelId, appId } = visitorOf(request);
    const room = hosted.rooms.get(externalId);
    // The test for undefined comes first, or a token without an application would match a room
    // that has none either. Once it holds, a missing room fails the comparison, so isPublic is
    // read only from a room that exists.
    const isOpen = appId !== undefined && room?.appId === appId && room.isPublic;
    if (channelId !== externalId && !isOpen) throw new Refusal(403, { code: 'forbidden' });
    // The token's own claim is enough even when no room has this id; the channel then goes by the
    // plain name.
    return chats.channelOf(externalId, room?.name ?? 'Chat');
  };

  /** Only an account of the chat application has a list of channels: it is in all of them at once. */
  const visitOf = (request: ServiceRequest): ChatVisit | undefined => {
    const { channelId } = visitorOf(request);
    if (!channelId) return undefined;
    // An empty parameter falls back to the token's channel just as a missing one does, which is
    // why this is not a test for null alone.
    const externalId = request.query.get('externalId') || channelId;
    return { externalId, parentExternalId: hosted.rooms.get(externalId)?.parentRoomId ?? undefined };
  };

  // The id stays unknown because it comes from the path in some routes and from the body in
  // others.
  const memberOf = (request: ServiceRequest, channelId: unknown) => {
    const { person } = visitorOf(request);
    return { person, channel: chats.channelFor(person, channelId) };
  };
  // The result of refuseOrdinary is not looked at: the channel is returned only because that call
  // throws for those without the rank.
  const moderatorOf = (request: ServiceRequest, channelId: unknown) => {
    const { person, channel } = memberOf(request, channelId);
    refuseOrdinary(person, channel);
    return channel;
  };

  // Serves both send routes. Text of nothing but spaces is refused, yet accepted text is stored as
  // it came, with its outer spaces.
  const writeText = (request: ServiceRequest, isDirect: boolean) => {
    const { person, channel } = memberOf(request, request.body.channelId);
    const { text } = request.body;
    if (typeof text !== 'string' || !text.trim()) throw new Refusal(400, { code: 'bad_request' });
    // Each route takes only its own kind of channel: a direct one sent to the plain route compares
    // true with false and gets a 400.
    if ((channel.type === 'direct') !== isDirect) throw new Refusal(400, { code: 'bad_request' });
    return chats.write(person, channel, { text });
  };

  /** Mutes hold in the room that the moderator has come for; those of a chat account, which came for none, in all it leads. */
  const mute = (request: ServiceRequest, isMuted: boolean) => {
    const { person, channelId } = visitorOf(request);
    const muted = chats.personById(request.params.userId);
    // Starts from the channels of the one who asks, so nobody is muted in a channel that the asker
    // is not in. An unknown person leaves the list empty.
    const channels = chats.channelsOf(person).filter((channel) => {
      // With a channel in the token, rank is not tested here but in the loop below, so an ordinary
      // member is refused there instead of being told that the user was not found.
      const isMeant = channelId ? channel.externalId === channelId : isModerator(person, channel);
      return isMeant && channel.type !== 'direct' && muted && channel.members.has(muted);
    });
    // The same answer covers an unknown person and one who shares no fitting channel with the
    // asker.
    if (!muted || !channels.length) throw new Refusal(404, { code: 'user_not_found' });
    for (const channel of channels) {
      refuseOrdinary(person, channel);
      chats.mute(muted, channel, isMuted);
    }
  };

  return {
    routes: [
      ...routeTable({
        'GET chat/applications/:appId/settings': ({ params, origin }) =>
          appSettings(origin, accounts.access(params.appId!)),
        'POST chat/signup': ({ body }) => accounts.signUp(body),
        'POST chat/login': ({ body }) => accounts.signIn(body),

        'GET chat/centrifuge-token': (request) => ({
          token: chats.connectionToken(visitorOf(request).person, visitOf(request)),
        }),
        'GET chat/resubscribe'(request) {
          const { person } = visitorOf(request);
          // The query has the name of the socket channel, not an id, so the name is worked out for
          // each channel of the person and compared. A channel of others is therefore never found.
          const channel = chats.channelsOf(person).find((one) => socketChannelOf(one) === request.query.get('channel'));
          if (!channel) throw new Refusal(403, { code: 'forbidden' });
          chats.subscribe(person, channel);
          return {};
        },

        'GET chat/get-initial'(request) {
          const { person, appId } = visitorOf(request);
          const place = chats.channelByExternalId(request.query.get('externalId') ?? undefined);
          // Direct conversations are left out here; get-directs lists them.
          const channels = chats.channelsOf(person, visitOf(request)).filter(({ type }) => type !== 'direct');
          const publics = [...hosted.rooms.values()].flatMap((room) => {
            // A token without an application gets no public rooms at all; an account sees those of
            // its own application that it has not joined yet.
            if (!appId || room.appId !== appId || !room.isPublic) return [];
            const channel = chats.channelOf(room.id, room.name);
            return channel.members.has(person) ? [] : [{ id: channel.id, name: channel.name }];
          });
          // The role is set after the spread, so it replaces whatever role the record of the user
          // may carry.
          const users = { ...chats.userRecord(person, place), role: ownRole(request, person) };
          return { user: users, channels: channels.map((channel) => chats.channelRecord(channel)), publics };
        },
        'POST chat/channels/join-external/:externalId'(request) {
          const channel = enter(request, request.params.externalId!);
          // Runs only when enter has not thrown, so nobody joins a channel that their token does
          // not open.
          chats.join(visitorOf(request).person, channel);
          return chats.channelRecord(channel);
        },
        'POST chat/channels/join'(request) {
          const { person } = visitorOf(request);
          // Somebody who is already a member gets the record straight away, without enter. A
          // missing id becomes NaN, which equals no channel's id.
          const known = chats.channelsOf(person).find(({ id }) => id === Number(request.body.id));
          if (known) return chats.channelRecord(known);
          // The body has the number of a channel while enter judges by external id, so the rooms
          // are searched for the one whose channel has that number.
          const wanted = [...hosted.rooms.keys()].find(
            (roomId) => chats.channelByExternalId(roomId)?.id === Number(request.body.id),
          );
          const channel = enter(request, wanted ?? '');
          chats.join(person, channel);
          return chats.channelRecord(channel);
        },

        'GET chat/channels/get-directs'(request) {
          const { person } = visitorOf(request);
          // A missing or unreadable date parses to NaN and becomes 0, which lets every
          // conversation through.
          const dateFrom = Date.parse(request.query.get('dateFrom') ?? '') || 0;
          const parent = request.query.get('parentChannelExternalId');
          const channels = chats.channelsOf(person).filter(({ type, parentExternalId, messages, createdAt }) => {
            if (type !== 'direct' || (parent && parentExternalId !== parent)) return false;
            // Judged by the last message, or by the creation of the channel while it has none. An
            // old conversation with a new message thus still counts as recent.
            return Date.parse(messages.at(-1)?.createdAt ?? createdAt) >= dateFrom;
          });
          return { channels: channels.map((channel) => chats.channelRecord(channel, 1)) };
        },
        'PUT chat/channels/direct'(request) {
          const { person } = visitorOf(request);
          const parent = chats.channelByExternalId(request.body.parentChannelExternalId);
          const other = chats.personById(request.body.userId);
          if (!parent || !other) throw new Refusal(404, { code: 'not_found' });
          const channel = chats.channelRecord(chats.openDirect(person, other, parent));
          return { channel, users: channel.users };
        },
        'PATCH chat/channels/:channelId/settings'(request) {
          // Arguments are evaluated from left to right, so rank is checked before the body is
          // read. The whole set of settings is handed over: what the body omits is switched off.
          chats.changeSettings(moderatorOf(request, request.params.channelId), channelSettings(request.body));
        },

        'GET chat/channels/:channelId/messages': (request) =>
          pageOf(memberOf(request, request.params.channelId).channel, request.query),
        'POST chat/messages/send': (request) => writeText(request, false),
        'POST chat/messages/send-direct': (request) => writeText(request, true),
        'DELETE chat/messages/channel/:channelId': (request) =>
          chats.clean(moderatorOf(request, request.params.channelId)),
        'DELETE chat/messages/:messageId'(request) {
          const { channel, message } = chats.messageFor(visitorOf(request).person, request.params.messageId);
          chats.deleteMessages(channel, [Number(message.id)]);
        },

        'GET chat/messages-pinned/channel/:channelId'(request) {
          const { id: channelId, pins, messages } = memberOf(request, request.params.channelId).channel;
          // The message is looked up anew by its id, so a pin whose message is no longer in the
          // channel goes out without one.
          return pins.map((pin) => ({ ...pin, channelId, message: messages.find(({ id }) => id === pin.messageId) }));
        },
        'POST chat/messages-pinned'(request) {
          const { channel, message } = chats.messageFor(visitorOf(request).person, request.body.messageId);
          chats.pin(channel, Number(message.id));
        },
        'DELETE chat/messages-pinned/:pinId': (request) => chats.unpin(visitorOf(request).person, request.params.pinId),

        'POST chat/users/fetch'(request) {
          const { person, channelId } = visitorOf(request);
          // Only people who share a channel with the asker can be fetched. The set merges those
          // who are met in several channels.
          const met = new Set(chats.channelsOf(person).flatMap(({ members }) => [...members]));
          // Ids may come as text or numbers. Unknown ones are left out silently, and a body
          // without ids gives an empty list.
          const wanted = [...met].filter(({ id }) => request.body.ids?.map(Number).includes(id));
          return wanted.map((one) => chats.userRecord(one, chats.channelByExternalId(channelId)));
        },
        'POST chat/users/:userId/mute': (request) => mute(request, true),
        'POST chat/users/:userId/unmute': (request) => mute(request, false),
        'PATCH chat/profile'(request) {
          const { person } = visitorOf(request);
          chats.changeProfile(person, profileOf(request.body));
          return { ...chats.userRecord(person), role: ownRole(request, person) };
        },

        'POST chat/files/send-file-message/:externalId'(request) {
          const { person } = visitorOf(request);
          // The external id is first turned into the channel's own id, so that channelFor decides
          // for this person as it does in the other routes.
          const channel = chats.channelFor(person, chats.channelByExternalId(request.params.externalId)?.id);
          chats.refuseSilenced(person, channel, true);
          const { filename, contentLength, randomId, message = '' } = request.body;
          const file = { filename, contentLength, randomId, message, channelId: channel.id };
          // The signature carries all that takeUpload needs, so no list of announced files is
          // kept. The random jti keeps two equal announcements apart; with the same text, the
          // second would count as spent after the first.
          const signature = signJwt(
            { type: 'chat-upload', sub: String(person.id), jti: randomUUID(), ...file },
            60 * 60,
          );
          return { uploaderUrl: `${request.origin}/v1/chat/uploads`, signature };
        },
      }),
      { method: 'POST', path: '/v1/chat/uploads', handle: takeUpload },
    ],
    control: {
      /** Who may come into the chats of an application without this service's tokens. */
      openChat: ({ appId, ...access }: { appId: string } & Partial<AppSettingsRecord>) => accounts.open(appId, access),
    },
  };

  // Gives the role in the channel that the token is for, and 'user' where none is kept.
  function ownRole(request: ServiceRequest, person: ChatPerson) {
    return person.roles.get(visitorOf(request).channelId ?? '') ?? 'user';
  }

  /** The file that was announced becomes a message of its sender. A signature works once. */
  async function takeUpload({ headers, body, origin }: ServiceRequest) {
    // A missing header becomes the text 'undefined', which is no token and so ends in the refusal
    // below.
    const signature = String(headers.signature);
    const claims = verifyJwt(signature, 'chat-upload');
    if (!claims || knownTokens.has(signature)) throw new Refusal(403, { code: 'forbidden' });
    // The subject here is the chat's own person id, put in by send-file-message, hence personById
    // and not person as for bearer tokens.
    const person = chats.personById(claims.sub)!;
    const channel = chats.channelFor(person, claims.channelId);

    // Response serves as the parser of the multipart body. It needs the original content type,
    // since the boundary between the parts is written there.
    const form = await new Response(body, { headers: { 'content-type': headers['content-type'] ?? '' } }).formData();
    const file = [...form.values()].find((value) => typeof value !== 'string');
    // The size must be exactly the one announced: 999 bytes for an announced 1000 get a 400. The
    // signature is not spent yet, so the upload can be tried again with it.
    if (!file || file.size !== claims.contentLength) throw new Refusal(400, { code: 'bad_request' });
    knownTokens.add(signature);

    const id = randomUUID();
    const mimeType = file.type || 'application/octet-stream';
    hosted.files.set(id, { bytes: new Uint8Array(await file.arrayBuffer()), type: mimeType });
    // The name comes from the signed claims and not from the form, so it is the one that was
    // announced.
    const attachment = { url: `${origin}/v1/files/${id}`, name: String(claims.filename), size: file.size, mimeType };
    const { message, randomId } = claims as { [claim: string]: any };
    chats.write(person, channel, { text: String(message), randomId, attachments: [attachment] });
    return { status: 200, body: {} };
  }
};

/** What is empty changes nothing. */
const profileOf = ({ displayName, avatarUrl }: { displayName?: string; avatarUrl?: string | null }) => ({
  ...(displayName && { displayName: String(displayName) }),
  ...(avatarUrl && { avatarUrl: String(avatarUrl) }),
});

/** Oldest first: what came after a message, or a page of what came before one. */
function pageOf({ messages }: ChatChannel, query: URLSearchParams) {
  // A missing parameter reads as null and becomes 0, which the tests below take as not given.
  const [after, before, until] = ['after', 'before', 'until'].map((name) => Number(query.get(name)));
  // A limit of 500 is cut to 100; a missing, zero or unreadable one gives the usual page.
  const limit = Math.min(Number(query.get('limit')) || pageSize, 100);
  // Takes the nearest ones that follow: with ids 1 to 10, after 4 and limit 3 this gives 5, 6 and
  // 7. The other bounds are then ignored.
  if (after) return messages.filter(({ id }) => Number(id) > after).slice(0, limit);
  const older = before ? messages.filter(({ id }) => Number(id) < before) : messages;
  // With before 8 and limit 3 the end of the older ones is taken: 5, 6 and 7. With until 3 as
  // well, the answer is 3 to 7, and the limit does not apply. Both slices rely on the messages
  // being kept oldest first.
  return until ? older.filter(({ id }) => Number(id) >= until) : older.slice(-limit);
}

/**
 * Builds a full record from a partial body. A slow mode of -5 or of unreadable text becomes 0, and
 * '30' becomes the number 30.
 */
const channelSettings = (body: Partial<ChannelSettings>): ChannelSettings => ({
  slowModeInSecs: Math.max(0, Number(body.slowModeInSecs) || 0),
  disallowLinks: Boolean(body.disallowLinks),
  disallowPreviews: Boolean(body.disallowPreviews),
  moderatorAttachmentsOnly: Boolean(body.moderatorAttachmentsOnly),
  moderatorSendsMessagesOnly: Boolean(body.moderatorSendsMessagesOnly),
  moderatorStartsDirectsOnly: Boolean(body.moderatorStartsDirectsOnly),
});

/**
 * What was opened for the application is spread last and so wins over these defaults.
 */
function appSettings(origin: string, access: Partial<AppSettingsRecord>): AppSettingsRecord {
  // Only the leading 'http' is replaced, so 'https' turns into 'wss' and the socket stays
  // encrypted where the page is.
  const socketUrl = `${origin.replace(/^http/, 'ws')}/connection/websocket`;
  return {
    displayDirect: true,
    // Without the header only moderators find their way out of the direct conversations.
    displayHeader: true,
    socketUrl,
    socketTransportEndpoints: [
      { transport: 'websocket', endpoint: socketUrl },
      { transport: 'sse', endpoint: `${origin}/connection/sse` },
    ],
    socketEmulationEndpoint: `${origin}/emulation`,
    ...access,
  };
}
