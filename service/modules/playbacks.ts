/*
 * Keeps recorded shows, their timelines and the events that schedule them, and hands out the video
 * to whoever joins. An event points to its show by playbackId; findSession turns the event's
 * schedule and the show's duration into a current showing, and joining answers with a signed video
 * address that the videos route checks again. Published records are turned into events at each
 * lookup and are not stored among them. The maps live in memory and begin with the welcome show.
 * Managing routes go through find or spaceAdmin, while visitors' routes go through eventBy.
 */
import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { isRecord } from '#shared/schemas.ts';
import { Access, personOf, userIdOf } from '../state/access.ts';
import { countView } from '../state/recording.ts';
import type { ChatPart } from '../state/attendance.ts';
import { createChatToken } from '../state/chatTokens.ts';
import { signJwt, verifyJwt } from '../state/jwt.ts';
import { type CreateModule, Refusal, type ServiceRequest, sessionOf } from '../http/module.ts';
import { findSession, type Schedule } from '../state/showings.ts';
import { sessionId, ShowingSessions, type Session } from '../state/showingSessions.ts';
import { hasName, pageOf, pick, routeTable } from '../http/table.ts';
import { createWelcomeShow, firstSpaceOf } from '../state/welcomeShow.ts';

/**
 * Serves for shows and events alike. Fields beyond the named ones are unknown, hence the String
 * and Number around them where they are read.
 */
interface Entry extends Schedule {
  id: string;
  spaceId: string;
  name: string;
  [field: string]: unknown;
}

/** Recorded shows and their scheduled showings. */
export const playbacks: CreateModule = (hosted) => {
  const access = new Access(hosted);
  const shows = new Map<string, Entry>();
  const timelines = new Map<string, unknown>();
  const events = new Map<string, Entry>();
  const sessions = new ShowingSessions();
  // The welcome timeline is kept as a function of the origin, not as data. timelineOf recognises
  // it by identity, so it has to be this same object in the map.
  const welcome = createWelcomeShow(firstSpaceOf(hosted));
  shows.set(welcome.show.id, welcome.show);
  timelines.set(welcome.show.id, welcome.timeline);
  events.set(welcome.event.id, welcome.event);

  // Asks for the space's admin first, then looks the entry up. An entry of another space gets the
  // same 404 as a missing one, since undefined differs from the space's id as well, so the answer
  // doesn't tell that it exists.
  const find = (entries: Map<string, Entry>, request: ServiceRequest) => {
    const space = access.spaceAdmin(request);
    const entry = entries.get(request.params.id!);
    if (entry?.spaceId !== space.id) throw new Refusal(404, { code: 'not_found' });
    return entry;
  };
  /** Of a show without one, nothing is replayed. */
  const timelineOf = (showId: string, { origin }: ServiceRequest) => {
    // A duration that is null, missing or 0 falls back to videoLength. It matters only for the
    // empty timeline built in the next step.
    const duration = Number(shows.get(showId)?.duration) || videoLength;
    const timeline = timelines.get(showId) ?? { duration, announcements: [], chat: { users: [], messages: [] } };
    // Once a PUT has stored another timeline for the welcome show, the comparison fails and the
    // stored one is returned as it is. After a DELETE the empty one is returned.
    return timeline === welcome.timeline ? welcome.timeline(origin) : timeline;
  };
  // Makes a lookup by id or by alias. Unlike find it goes across all spaces and asks for a
  // session, not for an admin.
  const eventBy = (field: 'id' | 'alias') => (request: ServiceRequest) => {
    sessionOf(request);
    const wanted = request.params[field];
    // Stored events come first, so they win over a record with the same value. A record's
    // playbackId is its own id, under which shows has no entry, so the draft check lets it
    // through.
    const event = [...events.values(), ...publishedRecords()].find((one) => one[field] === wanted);
    // A draft is shown to those only who prepare it, in its preview.
    if (!event || shows.get(String(event.playbackId))?.readinessStatus === 'draft')
      throw new Refusal(404, { code: 'not_found' });
    return event;
  };
  /** The link of a published record shows it from its beginning to everybody who comes. */
  const publishedRecords = (): Entry[] =>
    [...hosted.records.values()]
      .filter((record) => record.publicationStatus === 'published')
      .map(({ id, name, spaceId, createdAt, playbackEventAlias: alias }) => ({
        id,
        name,
        spaceId,
        alias,
        playbackId: id,
        type: 'record',
        joinSettings: { fields: [] },
        timezone: 'UTC',
        createdAt,
      }));
  // Lists one space's entries, narrowed by a single exact field and by name. Without a value for
  // the field, all of them pass. Paging comes last, so pages are cut from the matches and not from
  // the whole map.
  const listed = (entries: Map<string, Entry>, request: ServiceRequest, filter: string) => {
    const space = access.spaceAdmin(request);
    const wanted = request.query.get(filter);
    const items = [...entries.values()].filter(
      (entry) =>
        entry.spaceId === space.id &&
        (!wanted || entry[filter] === wanted) &&
        hasName(request.query.get('name'), entry.name),
    );
    return pageOf(items, request.query);
  };
  // The event of a published record has no show, so its duration here is 240,000, whatever the
  // record's own duration is.
  const durationOf = (event: Entry) => Number(shows.get(String(event.playbackId))?.duration) || videoLength;
  const sessionOfEvent = (event: Entry) => findSession(event, durationOf(event));
  const showingsOf = (show: Entry) => [...events.values()].filter(({ playbackId }) => playbackId === show.id);
  const sessionsOf = (show: Entry) => showingsOf(show).flatMap((event) => sessions.list(event, durationOf(event)));
  /** How often the show is shown, and to how many. */
  const countersOf = (show: Entry) => {
    // An event falls into exactly one of the first three counts: with a start and a recurrence,
    // with a start alone, or with no start. A weekly event, a single one and an undated one give
    // 1, 1 and 1.
    const own = showingsOf(show);
    const count = (fits: (event: Entry) => unknown) => own.filter(fits).length;
    const all = sessionsOf(show);
    // Compared as text with endDate, which gives the order of time only while both are ISO strings
    // in UTC. A session ending exactly now counts as completed; one without an end counts as
    // neither running nor completed.
    const now = new Date().toISOString();
    return {
      recurring: count(({ startDate, recurrence }) => startDate && recurrence),
      nonRecurring: count(({ startDate, recurrence }) => startDate && !recurrence),
      persistent: count(({ startDate }) => !startDate),
      sessionsRunning: all.filter(({ endDate }) => endDate && endDate > now).length,
      sessionsCompleted: all.filter(({ endDate }) => endDate && endDate <= now).length,
      participated: all.reduce((sum, session) => sum + Number(session.uniqueParticipantsCount), 0),
    };
  };
  const withCounters = (show: Entry) => ({ ...show, counters: countersOf(show) });
  // Join settings are read from the show at each request, so a change to the show reaches events
  // scheduled before it. The event's own copy serves where there is no show, as with published
  // records. The session's start is worked out anew and not stored.
  const described = (event: Entry) => ({
    ...event,
    joinSettings: shows.get(String(event.playbackId))?.joinSettings ?? event.joinSettings,
    sessionStartDate: new Date(sessionOfEvent(event).start).toISOString(),
  });
  const join = (event: Entry, request: ServiceRequest) => {
    // Goes first because it throws when nothing is running: a refused visitor is then neither
    // entered as a participant nor counted as a view.
    const answer = showing(event, request);
    sessions.join(event, answer, request);
    // For a published record the event's id is the record's id. The event of a show whose type is
    // also 'record' has a random id, finds no record and counts no view.
    const record = event.type === 'record' && hosted.records.get(event.id);
    if (record) countView(record, personOf(request));
    return answer;
  };
  // Counts what one person wrote during one session: messages in the channels tied to the event,
  // by this person, between start and end with both ends included.
  const chatOf = (subject: string, { playbackEventId: externalId, startDate, endDate }: Session): ChatPart => {
    const person = hosted.chats.person(subject);
    const written = hosted.chats
      .channelsOf(person, { externalId })
      .flatMap(({ messages }) => messages.filter(({ userId }) => userId === person.id))
      .filter(({ createdAt }) => createdAt >= startDate && createdAt <= (endDate ?? '9999'));
    return { displayName: person.displayName, messagesCount: written.length };
  };
  // Builds what a player needs for the running showing, for join and for the preview alike. It
  // changes nothing, so a preview leaves no trace in the sessions.
  const showing = (event: Entry, request: ServiceRequest) => {
    const { start, end, isRunning } = sessionOfEvent(event);
    if (!isRunning) throw new Refusal(409, { code: 'conflict_request' });
    const show = shows.get(String(event.playbackId));
    // The first that is not null wins: the show's asset, its record, then the playback id. A new
    // show with assetId null and recordId 'r1' plays 'r1'; a published record without a show plays
    // the video under its own id.
    const videoId = String(show?.assetId ?? show?.recordId ?? event.playbackId);
    const startDate = new Date(start).toISOString();
    return {
      id: sessionId(event, startDate),
      mediaUrl: signVideo(request.origin, videoId),
      source: 'file',
      startDate,
      endDate: new Date(end).toISOString(),
      chatChannelId: event.id,
      recordId: show?.recordId ?? videoId,
      accountId: hosted.spaces.get(event.spaceId)?.ownerId,
      project: 'vortaxel',
    };
  };

  return {
    routes: [
      {
        method: 'GET',
        path: '/v1/videos/:id',
        handle({ params, query }) {
          // The signature stands in place of a session here. Its subject must be the id in the
          // path, so a link to one video doesn't open another. When verifyJwt yields nothing, the
          // comparison fails as well and the answer is 403.
          if (verifyJwt(query.get('signature'), 'video')?.sub !== params.id)
            throw new Refusal(403, { code: 'forbidden' });
          const file = hosted.files.get(params.id!);
          // The film of a running recording comes later.
          if (!file && hosted.records.has(params.id!)) throw new Refusal(404, { code: 'not_found' });
          // One video stands in for all that nobody uploaded here.
          const [body, type] = file ? [file.bytes, file.type] : [welcomeVideo(), 'video/webm'];
          return { body, headers: { 'content-type': type } };
        },
      },
      {
        method: 'POST',
        path: '/v1/analytics/event-metrics',
        handle(request) {
          sessions.takeReport(request);
          return { status: 202, body: {} };
        },
      },
      {
        method: 'GET',
        path: '/v1/spaces/:spaceId/analytics/playback-report',
        handle(request) {
          const { query, params } = request;
          // find reads the id from the path's parameters, so the one from the query is put there.
          // That brings its admin and space checks along.
          const event = find(events, { ...request, params: { ...params, id: query.get('playbackEventId') ?? '' } });
          const wanted = query.get('playbackEventSessionId');
          // Sessions are listed anew from the event and searched by id, so a session id of another
          // event ends in 404.
          const session = sessions.list(event, durationOf(event)).find(({ id }) => id === wanted);
          if (!session) throw new Refusal(404, { code: 'not_found' });
          return sessions.report(session, (subject) => chatOf(subject, session));
        },
      },
      ...routeTable({
        'GET spaces/:spaceId/playbacks'(request) {
          const page = listed(shows, request, 'recordId');
          return { ...page, items: page.items.map(withCounters) };
        },
        'POST spaces/:spaceId/playbacks'(request) {
          const { id: spaceId } = access.spaceAdmin(request);
          const { name, recordId = null, type, joinSettingsFields: fields = [] } = request.body;
          // A new show is a draft, and eventBy hides its events until a PUT sets another
          // readinessStatus. A recordId given here leaves assetId null, and showing then falls
          // back to the record.
          const draft = { readinessStatus: 'draft', assetId: null, duration: null, joinSettings: { fields } };
          const show = { ...draft, id: randomUUID(), spaceId, name, recordId, type };
          shows.set(show.id, show);
          return show;
        },
        'GET spaces/:spaceId/playbacks/:id': (request) => withCounters(find(shows, request)),
        'PUT spaces/:spaceId/playbacks/:id'(request) {
          const { joinSettingsFields: fields, recordId } = request.body;
          // Of the body only these fields are taken, which keeps id and spaceId out of a caller's
          // reach.
          const changed = pick(request.body, ['name', 'readinessStatus', 'recordId', 'assetId', 'duration']);
          const show = find(shows, request);
          // The record has to belong to the show's space, and this is checked before the show is
          // touched. Its id and duration override those in the body: with duration 5 sent and a
          // record of 90, 90 is stored. A record's duration of 0 becomes null and later falls back
          // to videoLength.
          if (recordId) {
            const record = hosted.records.get(recordId);
            if (record?.spaceId !== show.spaceId) throw new Refusal(404, { code: 'not_found' });
            // The video of a record is an asset by the same id.
            Object.assign(changed, { assetId: recordId, duration: record.duration || null });
          }
          // Changes the stored object in place, so the map needs no new set. joinSettings is
          // replaced as a whole when fields are sent; otherwise Object.assign skips the undefined.
          return Object.assign(show, changed, fields && { joinSettings: { fields } });
        },
        'DELETE spaces/:spaceId/playbacks/:id'(request) {
          const show = find(shows, request);
          // Events go with their show, or they would point to a show that is gone. showingsOf
          // returns a list of its own, so deleting from the map in this loop is fine.
          for (const { id } of showingsOf(show)) events.delete(id);
          timelines.delete(show.id);
          shows.delete(show.id);
        },
        'GET spaces/:spaceId/playbacks/:id/timeline': (request) => timelineOf(find(shows, request).id, request),
        'PUT spaces/:spaceId/playbacks/:id/timeline'(request) {
          // Checked before the show is looked up, so a malformed body gets 400 even for an unknown
          // show.
          if (!isTimeline(request.body)) throw new Refusal(400);
          timelines.set(find(shows, request).id, request.body);
          return request.body;
        },
        'DELETE spaces/:spaceId/playbacks/:id/timeline': (request) => void timelines.delete(find(shows, request).id),
        'POST spaces/:spaceId/playbacks/:id/preview'(request) {
          // The show plays the part of its own event: with playbackId set to its own id, showing
          // finds the show again. Drafts work here because the draft check sits in eventBy, which
          // is not on this path.
          const show = find(shows, request);
          // A preview begins with whoever asks for it.
          return { ...showing({ ...show, playbackId: show.id }, request), playbackId: show.id, recordId: null };
        },
        'GET spaces/:spaceId/playbacks/:id/event-sessions'(request) {
          return pageOf(sessions.select(sessionsOf(find(shows, request)), request.query), request.query);
        },
        'GET spaces/:spaceId/playbacks/:id/chat-user-token': (request) => ({
          userToken: createChatToken(
            request,
            find(shows, request).id,
            request.query.get('username') ?? '',
            'moderator',
          ),
        }),

        'GET spaces/:spaceId/playback-events': (request) => listed(events, request, 'playbackId'),
        'POST spaces/:spaceId/playback-events'(request) {
          const { id: spaceId } = access.spaceAdmin(request);
          const show = shows.get(request.body.playbackId);
          // Covers an unknown show and one of another space alike, so an event and its show stay
          // in the same space.
          if (show?.spaceId !== spaceId) throw new Refusal(404, { code: 'not_found' });
          const id = randomUUID();
          const { type, joinSettings } = show;
          // The alias is the first group of the UUID: an id beginning '3f2b8c1d-' gives
          // '3f2b8c1d'.
          const common = { id, alias: id.slice(0, 8), spaceId, type, joinSettings };
          // Only names from schedule come out of the body, so spreading times last can't overwrite
          // id, spaceId or playbackId. Without a name the event takes the show's.
          const { name, ...times } = pick(request.body as Entry, schedule);
          const createdAt = new Date().toISOString();
          const event: Entry = { ...common, createdAt, playbackId: show.id, name: name ?? show.name, ...times };
          events.set(id, event);
          return event;
        },
        'GET spaces/:spaceId/playback-events/:id': (request) => described(find(events, request)),
        'PUT spaces/:spaceId/playback-events/:id': (request) =>
          Object.assign(find(events, request), pick(request.body, schedule)),
        'DELETE spaces/:spaceId/playback-events/:id': (request) => void events.delete(find(events, request).id),
        'GET spaces/:spaceId/playback-events/:id/timeline': (request) =>
          timelineOf(String(eventBy('id')(request).playbackId), request),

        'GET events/event-by-alias/:alias': (request) => described(eventBy('alias')(request)),
        'POST events/event-by-alias/:alias/play-record': (request) => join(eventBy('alias')(request), request),
        'GET events/:id': (request) => described(eventBy('id')(request)),
        'POST events/:id/join': (request) => join(eventBy('id')(request), request),
        'GET events/:id/chat-user-token'(request) {
          // Through eventBy, so there is no chat token for the event of a draft either.
          const event = eventBy('id')(request);
          // Who leads the space leads the chats of its events.
          const role = access.ownRoomRole(event, userIdOf(request));
          return { userToken: createChatToken(request, event.id, request.query.get('username') ?? '', role) };
        },
      }),
    ],
  };
};

/**
 * What a caller may write into an event, both when creating and when changing it. A field left out
 * of this list is dropped from the body.
 */
const schedule = ['name', 'recurrence', 'startDate', 'endDate', 'timezone'];

/**
 * Stands in for the duration wherever a show has none, in empty timelines and in the reckoning of
 * sessions alike.
 */
const videoLength = 240_000;
const readVideo = () => readFileSync(new URL('../files/welcomeShow.webm', import.meta.url));
/**
 * Read at the first request that needs it, then kept for the life of the process. If reading
 * throws, this stays undefined and the next request tries again.
 */
let video: Uint8Array | undefined;
const welcomeVideo = () => (video ??= readVideo());

/** An address that holds for an hour, and says so. */
function signVideo(origin: string, id: string) {
  // One value goes into both the token and X-Amz-Expires, so what the address says and what the
  // signature allows agree.
  const lifetime = 60 * 60;
  // Strips dashes, colons and the fraction of a second: a time of 03:04:05.678Z becomes 030405Z.
  const date = new Date().toISOString().replace(/[-:]|\.\d+/g, '');
  // Type and subject are what the videos route compares, so a change here needs the same change
  // there.
  const signature = signJwt({ type: 'video', sub: id }, lifetime);
  const query = new URLSearchParams({ 'X-Amz-Date': date, 'X-Amz-Expires': String(lifetime), signature });
  return `${origin}/v1/videos/${encodeURIComponent(id)}?${query}`;
}

function isTimeline({ announcements, chat }: any): boolean {
  const lists = [announcements, chat?.messages, chat?.users];
  // The order matters: spreading a missing list would throw, so all three are known to be arrays
  // before their items are looked at. A message of { offset: 1000 } alone fails, having no data.
  // Users need only be records, without an offset.
  return lists.every(Array.isArray) && [...announcements, ...chat.messages].every(isItem) && chat.users.every(isRecord);
}

/** Everything has its moment, and all but the end of an announcement says something. */
const isItem = (item: any) =>
  isRecord(item) && Number.isFinite(item.offset) && (item.event === 'hide' || isRecord(item.data));
