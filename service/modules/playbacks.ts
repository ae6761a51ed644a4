import { randomUUID } from 'node:crypto';
import { Access, personOf } from '../access.ts';
import { createChatToken } from '../chatTokens.ts';
import { Refusal, sessionOf, type CreateModule, type ServiceRequest } from '../module.ts';
import { hasName, pageOf, pick, routeTable } from '../table.ts';

interface Entry {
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

  const find = (entries: Map<string, Entry>, request: ServiceRequest) => {
    const space = access.spaceAdmin(request);
    const entry = entries.get(request.params.id!);
    if (entry?.spaceId !== space.id) throw new Refusal(404, { code: 'not_found' });
    return entry;
  };
  const timelineOf = (showId: string) => {
    if (!timelines.has(showId)) throw new Refusal(404, { code: 'not_found' });
    return timelines.get(showId);
  };
  const eventBy = (field: 'id' | 'alias') => (request: ServiceRequest) => {
    sessionOf(request);
    const event = [...events.values()].find((one) => one[field] === request.params[field]);
    if (!event) throw new Refusal(404, { code: 'not_found' });
    return event;
  };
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
  const showing = (event: Entry, request: ServiceRequest) => {
    const show = shows.get(String(event.playbackId));
    return {
      id: `${event.id}-${personOf(request)}`,
      mediaUrl: show?.mediaUrl ?? '',
      source: 'file',
      startDate: event.startDate ?? new Date().toISOString(),
      endDate: event.endDate ?? null,
      chatChannelId: event.id,
      recordId: show?.recordId ?? null,
      accountId: hosted.spaces.get(event.spaceId)?.ownerId,
      project: 'vortaxel',
    };
  };

  return {
    routes: routeTable({
      'GET spaces/:spaceId/playbacks': (request) => listed(shows, request, 'recordId'),
      'POST spaces/:spaceId/playbacks'(request) {
        const { id: spaceId } = access.spaceAdmin(request);
        const { name, recordId = null, type, joinSettingsFields: fields = [] } = request.body;
        const draft = { readinessStatus: 'draft', assetId: null, duration: null, joinSettings: { fields } };
        const show = { ...draft, id: randomUUID(), spaceId, name, recordId, type };
        shows.set(show.id, show);
        return show;
      },
      'GET spaces/:spaceId/playbacks/:id': (request) => find(shows, request),
      'PUT spaces/:spaceId/playbacks/:id'(request) {
        const { joinSettingsFields: fields } = request.body;
        const changed = pick(request.body, ['name', 'readinessStatus', 'recordId', 'assetId', 'duration']);
        return Object.assign(find(shows, request), changed, fields && { joinSettings: { fields } });
      },
      'DELETE spaces/:spaceId/playbacks/:id': (request) => void shows.delete(find(shows, request).id),
      'GET spaces/:spaceId/playbacks/:id/timeline': (request) => timelineOf(find(shows, request).id),
      'PUT spaces/:spaceId/playbacks/:id/timeline'(request) {
        if (!Array.isArray(request.body.announcements)) throw new Refusal(400, { code: 'bad_request' });
        timelines.set(find(shows, request).id, request.body);
        return request.body;
      },
      'DELETE spaces/:spaceId/playbacks/:id/timeline': (request) => void timelines.delete(find(shows, request).id),
      'POST spaces/:spaceId/playbacks/:id/preview'(request) {
        const show = find(shows, request);
        return { ...showing({ ...show, playbackId: show.id }, request), playbackId: show.id };
      },
      'GET spaces/:spaceId/playbacks/:id/event-sessions'(request) {
        find(shows, request);
        return { items: [], total: 0 };
      },
      'GET spaces/:spaceId/playbacks/:id/chat-user-token': (request) => ({
        userToken: createChatToken(request, find(shows, request).id, request.query.get('username') ?? '', 'moderator'),
      }),

      'GET spaces/:spaceId/playback-events': (request) => listed(events, request, 'playbackId'),
      'POST spaces/:spaceId/playback-events'(request) {
        const { id: spaceId } = access.spaceAdmin(request);
        const show = shows.get(request.body.playbackId);
        if (show?.spaceId !== spaceId) throw new Refusal(404, { code: 'not_found' });
        const id = randomUUID();
        const { type, joinSettings } = show;
        const common = { id, alias: id.slice(0, 8), spaceId, type, joinSettings };
        const { name, ...times } = pick(request.body as Entry, schedule);
        const createdAt = new Date().toISOString();
        const event: Entry = { ...common, createdAt, playbackId: show.id, name: name ?? show.name, ...times };
        events.set(id, event);
        return event;
      },
      'GET spaces/:spaceId/playback-events/:id': (request) => find(events, request),
      'PUT spaces/:spaceId/playback-events/:id': (request) =>
        Object.assign(find(events, request), pick(request.body, schedule)),
      'DELETE spaces/:spaceId/playback-events/:id': (request) => void events.delete(find(events, request).id),
      'GET spaces/:spaceId/playback-events/:id/timeline': (request) =>
        timelineOf(String(find(events, request).playbackId)),

      'GET events/event-by-alias/:alias': eventBy('alias'),
      'POST events/event-by-alias/:alias/play-record': (request) => showing(eventBy('alias')(request), request),
      'GET events/:id': eventBy('id'),
      'POST events/:id/join': (request) => showing(eventBy('id')(request), request),
      'GET events/:id/chat-user-token': (request) => ({
        userToken: createChatToken(request, eventBy('id')(request).id, request.query.get('username') ?? '', 'guest'),
      }),
    }),
  };
};

const schedule = ['name', 'recurrence', 'startDate', 'endDate', 'timezone'];
