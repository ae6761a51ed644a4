/*
 * Runs methods of the API client against a fake HTTP service and compares the requests and results
 * with tables. The tables are grouped by how a method reports failure, so one row serves two
 * tests: success in the common test, and a 403 in the test of its group. `beforeEach` builds a new
 * client, freezes the clock and sets a default answer, which a test may replace before it calls
 * `run`. `run` finds the method by its dotted name, advances the fake clock through any retries
 * and returns either `result` or `failure`. The later tests cover single rules, such as the
 * encoding of ids, repeated requests and file names.
 */
import axios from 'axios';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { fakeService, type FakeAnswer } from '../fakeService.fixture.ts';
import { PelQuintApiClient } from '../PelQuintApiClient.ts';

/** What a call sends besides its address. */
interface Sent {
  /**
   * When left out, the request is expected to have no body at all.
   */
  body?: unknown;
  /**
   * Only three header names are compared. When this is left out, none of the three may be present.
   */
  headers?: Record<string, string>;
  /**
   * In milliseconds; when left out, 10,000 is expected.
   */
  timeout?: number;
}

/**
 * What a call answers of the HTTP response: the whole "response", a record with its body under "data", the "body"
 * itself, or a value of its own.
 */
type Answered = 'response' | 'data' | 'body' | { is: unknown };
/**
 * The address is the HTTP method, a space, then the path with its encoded query. For example,
 * ['space.getStats', ['S'], 'GET spaces/S/statistics', 'response'] calls
 * `client.space.getStats('S')` and, having no fifth element, expects no body, the usual timeout
 * and none of the compared headers.
 */
type Row = [call: string, args: unknown[], address: string, answered: Answered, sent?: Sent];

/**
 * Short, distinct values make a swapped argument visible: with the ids exchanged, the address
 * would read `spaces/R/rooms/S`. The objects below extend this one, and the rows spread it, so it
 * must not be changed by a test.
 */
const room = { spaceId: 'S', roomId: 'R' };
const link = { ...room, linkId: 'L' };
const record = { ...room, recordId: 'C' };
/**
 * `id` serves both playbacks and playback events, since the methods for each take it under that
 * name.
 */
const show = { id: 'P', spaceId: 'S' };
const demo = { ...room, clientUniqueId: 'B' };
/**
 * Also the starting time of the fake clock, so values taken from the current time can be
 * predicted, such as the `idempotenceKey` of `payments.changePlan`.
 */
const day = new Date('2026-01-02T03:04:05Z');
/**
 * The same moment as `day`, as an ISO string with milliseconds and with its colons percent-encoded
 * as %3A.
 */
const dayInQuery = '2026-01-02T03%3A04%3A05.000Z';

/** Has what every method reads. */
const body = {
  id: 'new',
  items: [],
  length: 0,
  total: 0,
  type: 'webinar',
  createdAt: day.toISOString(),
  startDate: '',
  sessionStartDate: day.toISOString(),
  playbackId: 'P',
  recordId: 'C',
  totalViews: 3,
  readinessStatusChangedAt: day.toISOString(),
  miroToken: 'M',
  transcription: { summary: 'Short' },
  ...Object.fromEntries(
    [
      'activeCall',
      'callId',
      'chat',
      'clientId',
      'clientSecret',
      'presence',
      'privateMeta',
      'room',
      'secret',
      'signalingToken',
      'signedUrl',
      'size',
      'token',
      'totalByRooms',
      'url',
      'userToken',
    ].map((field) => [field, field]),
  ),
};
/**
 * The form an event has after its dates are converted: the `createdAt` string becomes a Date, the
 * empty `startDate` becomes null, and `endDate`, which the body lacks, becomes null as well.
 * `sessionStartDate` stays a string here; rows for methods that convert it too override it with
 * `day`.
 */
const event = { ...body, createdAt: day, startDate: null, endDate: null };
/**
 * For methods that resolve without a value. The wrapper object tells "expects undefined" apart
 * from the named kinds of answer.
 */
const nothing = { is: undefined };
/**
 * For methods that report success as an object without `error`.
 */
const emptyRecord = { is: {} };

/** Answers `{ error, errorDetails }`. */
// oxfmt-ignore
const wrapped: Row[] = [
  ['room.getRoomByAlias', ['demo'], 'GET spaces/room-by-alias/demo', 'response'],
  ['room.getRooms', ['S', { limit: 5, type: 'lesson' }], 'GET spaces/S/rooms?limit=5&type=lesson', 'data', { timeout: 30_000 }],
  ['room.createRoom', [{ spaceId: 'S', name: 'N' }], 'POST spaces/S/rooms', 'data', { body: { spaceId: 'S', name: 'N' }, timeout: 30_000 }],
  ['room.updateRoom', [{ spaceId: 'S', id: 'R', name: 'N', redirectUrl: null, type: 'lesson', joinSettings: {} }], 'PUT spaces/S/rooms/R', 'response', { body: { name: 'N', redirectUrl: null }, timeout: 30_000 }],
  ['room.deleteRoom', ['S', 'R'], 'DELETE spaces/S/rooms/R', 'response', { timeout: 20_000 }],
  ['room.getTotalRoomsCount', ['S'], 'GET spaces/S/rooms/count', 'response'],
  ['room.getRoomJoinData', ['demo', 'L'], 'GET spaces/room-join-data/demo', 'response', { headers: { 'x-access-link': 'L' } }],
  ['room.emitReaction', ['S', 'R', 'fire', 'me'], 'POST spaces/S/rooms/R/reactions', 'response', { body: { type: 'fire', peerId: 'me' } }],
  ['room.finishCallForEveryone', ['S', 'R'], 'POST spaces/S/rooms/R/finish-call', 'response', { body: room }],
  ['room.switchOffDevices', ['S', 'R', 'all', ['camera']], 'POST spaces/S/rooms/R/switch-off-devices', emptyRecord, { body: { auditory: 'all', devicesTypes: ['camera'] } }],
  ['room.turnOffDevices', ['S', 'R', ['camera'], ['p']], 'POST spaces/S/rooms/R/turn-off-devices', nothing, { body: { labels: ['camera'], peerIds: ['p'] } }],
  ['room.restrictDevicesAtRoom', [{ ...room, labels: ['camera'] }], 'POST spaces/S/rooms/R/restrict-devices', 'response', { body: { labels: ['camera'] } }],
  ['room.createInvite', ['S', 'R', 'role'], 'POST spaces/S/rooms/R/invites', 'response', { body: { role: 'role' } }],
  ['room.revokeAllTemporaryRoles', [room], 'DELETE spaces/S/rooms/R/temporary-roles', 'response'],
  ['room.startDirectChat', [{ ...room, secondParticipantId: 'p', tabId: 't' }], 'POST spaces/S/rooms/R/chat/create-direct', 'response', { body: { tabId: 't', secondParticipantId: 'p' } }],
  ['room.getPreJoinParticipantList', ['S', 'R'], 'GET spaces/S/rooms/R/pre-join-participants?limit=20', 'response'],
  ['room.createBreakoutRooms', [{ ...room, namePrefix: 'G', amount: 2, enumerationStartIdx: 1 }], 'POST spaces/S/rooms/R/breakout-rooms', 'response', { body: { namePrefix: 'G', amount: 2, enumerationStartIdx: 1 }, timeout: 20_000 }],
  ['room.updateBreakoutRooms', [{ ...room, amount: 3 }], 'PUT spaces/S/rooms/R/breakout-rooms', 'response', { body: { amount: 3 }, timeout: 30_000 }],
  ['room.getBreakoutRooms', [room], 'GET spaces/S/rooms/R/breakout-rooms', 'response'],
  ['room.startBreakoutRooms', [{ ...room, groups: [] }], 'POST spaces/S/rooms/R/breakout-rooms/session', 'response', { body: { groups: [] } }],
  ['room.stopBreakoutRooms', [room], 'DELETE spaces/S/rooms/R/breakout-rooms/session', 'response'],
  ['room.updateJoinFields', [{ ...room, fields: [1] }], 'PUT spaces/S/rooms/R/join-settings/fields', 'response', { body: { fields: [1] } }],
  ['room.startBroadcast', [demo], 'POST spaces/S/rooms/R/demonstrations/broadcast/start', 'response', { body: { clientUniqueId: 'B' } }],
  ['room.stopBroadcast', [{ ...demo, demonstrationId: 'D' }], 'DELETE spaces/S/rooms/R/demonstrations/broadcast/stop/D?clientUniqueId=B', 'response'],
  ['room.startMiro', [{ ...demo, meta: { id: 'm' } }], 'POST spaces/S/rooms/R/demonstrations/miro/start', 'response', { body: { clientUniqueId: 'B', meta: { id: 'm' } } }],
  ['room.stopMiro', [{ ...demo, demonstrationId: 'D' }], 'DELETE spaces/S/rooms/R/demonstrations/miro/stop/D?clientUniqueId=B', 'response'],
  ['room.startMicroboard', [{ ...demo, meta: {} }], 'POST spaces/S/rooms/R/demonstrations/microboard/start', 'response', { body: { clientUniqueId: 'B', meta: {} } }],
  ['room.stopMicroboard', [{ ...demo, demonstrationId: 'D' }], 'DELETE spaces/S/rooms/R/demonstrations/microboard/stop/D?clientUniqueId=B', 'response'],
  ['room.startEmbeddedContent', [{ ...demo, meta: {} }], 'POST spaces/S/rooms/R/demonstrations/embedded/start', 'response', { body: { clientUniqueId: 'B', meta: {} } }],
  ['room.stopEmbeddedContent', [{ ...demo, demonstrationId: 'D' }], 'DELETE spaces/S/rooms/R/demonstrations/embedded/stop/D?clientUniqueId=B', 'response'],
  ['room.getWaitingRoomUserJoinToken', [{ ...room, name: 'Ann' }], 'POST spaces/S/rooms/R/waitroom/join', 'response', { body: { name: 'Ann' } }],
  ['room.getWaitingRoomAdminJoinToken', [room], 'POST spaces/S/rooms/R/waitroom/track-token', 'response'],
  ['room.allowEverybodyEnterRoom', [room], 'PUT spaces/S/rooms/R/waitroom/accept', nothing],
  ['room.declineEverybodyEnterRoom', [room], 'PUT spaces/S/rooms/R/waitroom/decline', nothing],
  ['room.allowParticipantEnterRoom', [{ ...room, waitId: 'W' }], 'PUT spaces/S/rooms/R/waitroom/accept/W', nothing],
  ['room.declineParticipantEnterRoom', [{ ...room, waitId: 'W' }], 'PUT spaces/S/rooms/R/waitroom/decline/W', nothing],
  ['room.getWaitingRoomPresence', [room], 'GET spaces/S/rooms/R/waitroom/presence?list=false', 'response'],

  ['calls.pinSlots', [{ ...room, pins: [], shouldReplace: true }], 'POST spaces/S/rooms/R/calls/pins', 'response', { body: { pins: [], replace: true } }],
  ['calls.unPinSlots', [{ ...room, pinsIds: ['a'] }], 'DELETE spaces/S/rooms/R/calls/pins?pinsIds%5B0%5D=a', 'response'],
  ['calls.syncGridViewSettings', [{ ...room, participantId: 'p', gridViewSettings: [] }], 'PUT spaces/S/rooms/R/calls/view-settings', 'response', { body: { viewSettings: [], participantId: 'p' } }],

  ...['start', 'pause', 'resume', 'stop'].map((step): Row => [
    `record.${step}`,
    [room],
    `POST spaces/S/rooms/R/records/${step}`,
    'response',
  ]),
  ['record.getCurrentRecord', [room], 'GET spaces/S/rooms/R/records/current', 'response'],
  ['record.getPublicationMeta', [record], 'GET spaces/S/rooms/R/records/C/publication-meta', { is: { data: { readinessStatusChangedAt: day, totalViews: 3 } } }],
  ['record.requestTranscription', [record], 'POST spaces/S/rooms/R/records/C/transcribe?makeSummary=true', 'response', { body: {} }],
  ['recordBroadcast.start', [{ ...room, rtmpUrl: 'u', rtmpSecret: 'k' }], 'POST spaces/S/rooms/R/streamings/start', 'response', { body: { rtmpUrl: 'u', rtmpSecret: 'k' } }],
  ['recordBroadcast.stop', [room], 'POST spaces/S/rooms/R/streamings/stop', 'response'],
  ['recordBroadcast.getCurrent', [room], 'GET spaces/S/rooms/R/streamings/current', 'response'],

  ['user.createUser', [{ username: 'A', email: 'e', password: 'p', phone: ' ', captchaToken: 'c', meta: {}, utm: { utm_source: 'ad' } }], 'POST users', 'response', { body: { username: 'A', email: 'e', password: 'p', captchaToken: 'c', utm_source: 'ad' } }],
  ['user.getUserInfo', [], 'GET users/me', 'response'],
  ['participant.createCentrifugeToken', ['S', 'p', 't'], 'POST spaces/S/participants/p/centrifuge-token', 'response', { body: { ticket: 't' } }],

  ['space.getUsers', ['S'], 'GET spaces/S/users', 'response'],
  ['space.fetchSpaces', [300, 0, 'N'], 'GET spaces?limit=300&offset=0&name=N', 'response'],
  ['space.getSpaceById', ['S'], 'GET spaces/S', 'response'],
  ['space.createSpace', [{ name: 'N' }], 'POST spaces', 'response', { body: { name: 'N' } }],
  ['space.updateSpace', [{ spaceId: 'S', name: 'N', logo: null, accountId: 'x' }], 'PUT spaces/S', 'response', { body: { name: 'N', logo: null } }],
  ['space.deleteSpace', ['S'], 'DELETE spaces/S', 'response'],
  ['space.getStats', ['S'], 'GET spaces/S/statistics', 'response'],
  ['space.changeUserRole', ['S', 'u', 'role'], 'PUT spaces/S/users/role', 'response', { body: { userId: 'u', role: 'role' } }],
  ['space.revokeUserRole', ['S', 'u'], 'DELETE spaces/S/users/role', 'response', { body: { userId: 'u' } }],
  ['space.changeOverriddenSpacePermissions', ['S', { userId: 'u' }], 'PATCH spaces/S/overridden-permissions', 'response', { body: { userId: 'u' } }],

  ['accessLink.activateAccessLink', [link], 'PUT spaces/S/rooms/R/access-link/L', 'response', { body: {} }],
  ['accessLink.getAccessLinkById', [link], 'GET spaces/S/rooms/R/access-link/L', 'response'],
  ['accessLink.getAccessLinks', [{ ...room, name: '' }], 'GET spaces/S/rooms/R/access-link', 'response'],
  ['accessLink.createAccessLink', [{ ...room, name: 'N', role: 'r', type: 'permanent' }], 'POST spaces/S/rooms/R/access-link', 'response', { body: { name: 'N', role: 'r', type: 'permanent' } }],
  ['accessLink.deleteAccessLink', [link], 'DELETE spaces/S/rooms/R/access-link/L', 'response'],
  ['accessLink.updateAccessLink', [{ ...link, name: 'N', role: 'r' }], 'PATCH spaces/S/rooms/R/access-link/L', 'response', { body: { name: 'N', role: 'r' } }],
  ['accessLink.refuseOwnTemporaryRole', [room], 'DELETE spaces/S/rooms/R/temporary-roles/refuse-own', 'response'],
  ['peerRoomRole.grantTemporaryRole', [{ ...room, participantId: 'p', role: 'r' }], 'POST spaces/S/rooms/R/temporary-roles', 'response', { body: { participantId: 'p', role: 'r' } }],
  ['peerRoomRole.revokeTemporaryRole', [{ ...room, participantId: 'p' }], 'DELETE spaces/S/rooms/R/temporary-roles/revoke?participantId=p', 'response'],
  ['remoteControl.request', [{ ...room, controllerId: 'a', controlledId: 'b', action: 'view' }], 'POST spaces/S/rooms/R/remote-control/request', 'response', { body: { controllerId: 'a', controlledId: 'b', action: 'view' } }],
  ['remoteControl.accept', [{ ...room, controllerId: 'a', controlledId: 'b' }], 'POST spaces/S/rooms/R/remote-control/accept', 'response', { body: { controllerId: 'a', controlledId: 'b' } }],
  ['remoteControl.reject', [{ ...room, controllerId: 'a', controlledId: 'b', reason: 'x' }], 'POST spaces/S/rooms/R/remote-control/reject', 'response', { body: { controllerId: 'a', controlledId: 'b', reason: 'x' } }],
  ['remoteControl.finish', [{ ...room, participantId: 'b' }], 'POST spaces/S/rooms/R/remote-control/finish', 'response', { body: { participantId: 'b' } }],
  ...['request', 'accept', 'finish'].map((step): Row => [
    `remoteDrawing.${step}`,
    [{ ...room, hostId: 'a', drawerId: 'b', demoId: 'D' }],
    `POST spaces/S/rooms/R/remote-drawing/${step}`,
    'response',
    { body: { hostId: 'a', drawerId: 'b', demonstrationId: 'D' } },
  ]),
  ['remoteDrawing.reject', [{ ...room, hostId: 'a', drawerId: 'b', demoId: 'D', reason: 'x' }], 'POST spaces/S/rooms/R/remote-drawing/reject', 'response', { body: { hostId: 'a', drawerId: 'b', demonstrationId: 'D', reason: 'x' } }],

  ['playbacks.fetchPlayback', [show], 'GET spaces/S/playbacks/P', 'data'],
  ['playbacks.deletePlaybackTimeline', [show], 'DELETE spaces/S/playbacks/P/timeline', 'response'],
  ['playbacks.uploadPlaybackTimeline', [{ ...show, timeline: { duration: 1 } }], 'PUT spaces/S/playbacks/P/timeline', 'response', { body: { duration: 1 }, timeout: 30_000 }],
  ['playbacks.previewPlayback', [show], 'POST spaces/S/playbacks/P/preview', { is: { data: { ...body, id: 'P', recordId: null } } }],
  ['playbackEvents.fetchPlaybackEventById', [{ id: 'E' }], 'GET events/E', { is: { data: { ...event, sessionStartDate: day } } }],
  ['playbackEvents.fetchPlaybackEventByAlias', [{ alias: 'a' }], 'GET events/event-by-alias/a', { is: { data: { ...event, sessionStartDate: day } } }],
  ['playbackEvents.joinPlaybackEvent', [{ id: 'E', clientUniqueId: 'B' }], 'POST events/E/join', 'data', { body: { clientUniqueId: 'B' } }],
  ['playbackEvents.joinPlaybackEventByAlias', [{ alias: 'a', clientUniqueId: 'B' }], 'POST events/event-by-alias/a/play-record', 'data', { body: { clientUniqueId: 'B' } }],
  ['playbackEvents.fetchPlaybackEventSessions', [{ spaceId: 'S', playbackId: 'P', group: 'active' }], 'GET spaces/S/playbacks/P/event-sessions?group=active', { is: { data: body } }],

  ['assets.signSpaceAsset', [{ spaceId: 'S', objectName: 'o', contentType: 'video', kind: 'playbackVideos' }], 'POST spaces/S/assets/sign', 'response', { body: { objectName: 'o', contentType: 'video', kind: 'playbackVideos' } }],
  ['assets.fetchSpaceAsset', ['S', 'A'], 'GET spaces/S/assets/A', 'response'],
  ['analytics.getPlaybackAnalytics', [{ spaceId: 'S', playbackEventId: 'E' }], 'GET spaces/S/analytics/playback-report?playbackEventId=E', { is: { data: { report: body } } }],
  ['payments.getCurrentPlan', [''], 'GET plans/current', 'response'],
  ['accounts.getPublicMeta', ['S'], 'GET accounts/public-meta?spaceId=S', 'response'],
  ['static.getTimeZones', ['ru'], 'GET static/timezones/ru', 'response'],
  ['root.activatePlanSubscription', ['trf'], 'POST subscription-activation-links/trf', 'response'],
];

/** Answers `{ error }`. */
// oxfmt-ignore
const textOnly: Row[] = [
  ['calls.fetchActiveCallData', ['S', 'R'], 'GET spaces/S/rooms/R/active-call-data', 'data'],
  ['calls.fetchCalls', ['S', 'R', day], `GET spaces/S/analytics/calls?roomId=R&date=${dayInQuery}`, { is: { data: [] } }],
  ['calls.postAnnouncement', ['S', 'R', { text: 'x' }], 'POST spaces/S/rooms/R/calls/announcements', 'data', { body: { text: 'x' } }],
  ['calls.deleteAnnouncement', ['S', 'R', 'N'], 'DELETE spaces/S/rooms/R/calls/announcements/N', emptyRecord],
  ['record.getRecords', [{ ...room, limit: 25, dateFrom: day }], `GET spaces/S/rooms/R/records/?dateFrom=${dayInQuery}&limit=25`, 'data'],
  ['user.getOrCreateRoomChatToken', [{ roomId: 'R', displayName: 'Ann', chatJoinAttemptId: 'J' }], 'POST users/me/chat-token', 'body', { body: { roomId: 'R', displayName: 'Ann' }, headers: { 'x-cj-id': 'J' } }],
  ['user.getOrCreateEventChatToken', [{ id: 'E', username: 'Ann', clientUniqueId: 'B' }], 'GET events/E/chat-user-token?username=Ann&clientUniqueId=B', 'body'],
  ['user.getOrCreateEventPreviewChatToken', [{ ...show, username: 'Ann', clientUniqueId: 'B' }], 'GET spaces/S/playbacks/P/chat-user-token?username=Ann&clientUniqueId=B', 'body'],
  ['user.updateChatUserProfile', [{ chatToken: 'T', username: 'Ann' }], 'PUT users/me/update-chat-user/T', emptyRecord, { body: { username: 'Ann' } }],
  ['user.deleteUserAvatar', [], 'DELETE users/me/image', emptyRecord],
  ['participant.updatePeerAppData', ['S', 'p', { peerId: 'p', appData: {} }], 'PUT spaces/S/participants/p/app-data', emptyRecord, { body: { peerId: 'p', appData: {} } }],
  ['playbacks.createPlayback', [{ spaceId: 'S', name: 'N', type: 'webinar' }], 'POST spaces/S/playbacks', 'data', { body: { name: 'N', type: 'webinar' } }],
  ['playbacks.fetchPlaybacks', [{ spaceId: 'S', limit: 5 }], 'GET spaces/S/playbacks?limit=5', 'data'],
  ['playbacks.fetchPlaybackTimeline', [show], 'GET spaces/S/playbacks/P/timeline', 'data'],
  ['playbacks.removePlayback', [show], 'DELETE spaces/S/playbacks/P', { is: { data: true } }],
  ['playbacks.updatePlayback', [{ ...show, assetId: null }], 'PUT spaces/S/playbacks/P', 'data', { body: { assetId: null }, timeout: 100_000 }],
  ['playbackEvents.createPlaybackEvent', [{ spaceId: 'S', playbackId: 'P', name: 'N', endDate: null }], 'POST spaces/S/playback-events', { is: { data: event } }, { body: { playbackId: 'P', name: 'N', endDate: null } }],
  ['playbackEvents.fetchPlaybackEvents', [{ spaceId: 'S', playbackId: 'P' }], 'GET spaces/S/playback-events?playbackId=P', { is: { data: body } }],
  ['playbackEvents.fetchPlaybackEvent', [show], 'GET spaces/S/playback-events/P', { is: { data: { ...event, sessionStartDate: day } } }],
  ['playbackEvents.removePlaybackEvent', [show], 'DELETE spaces/S/playback-events/P', { is: { data: true } }],
  ['playbackEvents.fetchPlaybackEventTimeline', [show], 'GET spaces/S/playback-events/P/timeline', 'data'],
  ['playbackEvents.updatePlaybackEvent', [{ ...show, name: 'N', startDate: day }], 'PUT spaces/S/playback-events/P', { is: { data: event } }, { body: { name: 'N', startDate: day.toISOString() } }],
  ['assets.sign', [{ name: 'a.png', type: 'image/png' }], 'POST assets/sign', 'response', { body: { objectName: 'a.png', contentType: 'image/png', directory: 'image' } }],
  ['assets.createAsset', [{ spaceId: 'S', name: 'N', kind: 'avatars' }], 'POST spaces/S/assets', 'response', { body: { name: 'N', kind: 'avatars' } }],
  ['assets.updateAsset', [{ id: 'A', spaceId: 'S', name: 'N' }], 'PUT spaces/S/assets/A', 'response', { body: { name: 'N' } }],
  ['assets.deleteAsset', [{ id: 'A', spaceId: 'S' }], 'DELETE spaces/S/assets/A', 'response'],
  ['assets.getAssets', ['S'], 'GET spaces/S/assets?limit=100', { is: { data: [] } }],
  ['analytics.getReport', ['S', 'R', 'K'], 'GET spaces/S/analytics/report?spaceId=S&roomId=R&callId=K', { is: { data: { report: body } } }, { timeout: 20_000 }],
  ['payments.getPlans', [], 'GET plans', { is: { data: [] } }],
  ['payments.changePlan', [{ planId: 'p', paymentSystem: 'prodamus' }], 'POST payments', 'data', { body: { planId: 'p', paymentSystem: 'prodamus', idempotenceKey: String(day.getTime()) } }],
];

/** Rejects with the failure of the HTTP client. */
// oxfmt-ignore
const rejecting: Row[] = [
  ['room.getRoomById', ['S', 'R', 'L'], 'GET spaces/S/rooms/R', { is: { room: body } }, { headers: { 'x-access-link': 'L' } }],
  ['call.createJoinCredentials', [{ roomId: 'R' }], 'POST calls/join-credentials', 'body', { body: { roomId: 'R' } }],
  ['record.checkSecret', [{ ...record, secret: 'x' }], 'PUT spaces/S/rooms/R/records/check-secret', 'body', { body: { recordId: 'C', secret: 'x' } }],
  ['record.getDownloadRecordUrl', [record], 'GET spaces/S/rooms/R/records/download/C', 'body'],
  ['record.deleteRecord', [record], 'DELETE spaces/S/rooms/R/records/C', nothing],
  ['record.getSizeInSpace', ['S'], 'GET spaces/S/records/size', 'body'],
  ['record.updateRecord', [{ ...record, name: 'N' }], 'PUT spaces/S/rooms/R/records/C', 'body', { body: { name: 'N' }, timeout: 100_000 }],
  ['record.getTranscription', [record], 'GET spaces/S/rooms/R/records/C/transcription', { is: body.transcription }],
  ['user.updateUserProfile', [{ username: 'Ann' }], 'PUT users/me', 'response', { body: { username: 'Ann' } }],
  ['user.requestChangeEmail', ['e', 'c'], 'POST users/me/request-change-email', 'response', { body: { newEmail: 'e', captchaToken: 'c' } }],
  ['user.changeEmail', ['t'], 'POST users/me/change-email', 'response', { body: { confirmationToken: 't' } }],
  ['user.requestChangePassword', ['e', 'c', true], 'POST users/me/request-change-password', 'response', { body: { email: 'e', captchaToken: 'c', forgotPassword: true } }],
  ['user.changePassword', ['p', 't'], 'POST users/me/change-password', 'response', { body: { password: 'p', confirmationToken: 't' } }],
  ['participant.update', [{ spaceId: 'S', participantId: 'p', roomId: 'R' }], 'PUT spaces/S/participants/p', 'body', { body: { roomId: 'R' } }],
  ['participant.kick', [{ ...room, participantId: 'p' }], 'POST spaces/S/rooms/R/participants/kick', nothing, { body: { participantId: 'p' } }],
  ['space.getSpacesWhereIamOwner', [], 'GET spaces?onlyOwnSpaces=true', 'response'],
  ['invite.createInvite', ['S', 'r'], 'POST spaces/S/invites', { is: 'new' }, { body: { role: 'r' } }],
  ['invite.activateInvite', ['S', 'I'], 'POST spaces/S/invites/I/activate', { is: true }],
  ['issue.createIssue', [{ a: 1 }], 'POST issues', { is: 'new' }, { body: { a: 1 } }],
  ['issue.pushIssuerDump', [{ id: 'I', a: 1 }], 'PUT issues/I/push-issuer-dump', nothing, { body: { id: 'I', a: 1 } }],
  ['issue.pushDefendantDump', [{ id: 'I' }], 'PUT issues/I/push-defendant-dump', nothing, { body: { id: 'I' } }],
  ['integrations.getMiroToken', [], 'GET integrations/miro-token', { is: 'M' }],
];

/** Rejects with an error whose message is the text or code of the failure. */
// oxfmt-ignore
const rejectingWithText: Row[] = [
  ['personalTokenApi.getAllTokens', [], 'GET auth/personal-tokens', 'body'],
  ['personalTokenApi.createToken', ['N'], 'POST auth/personal-tokens', 'body', { body: { label: 'N' } }],
  ['personalTokenApi.revokeToken', ['T'], 'DELETE auth/personal-tokens/T', nothing],
  ['space.webhook.get', ['S'], 'GET spaces/S/webhook', 'body'],
  ['space.webhook.create', ['S', 'u'], 'POST spaces/S/webhook', 'body', { body: { url: 'u' } }],
  ['space.webhook.update', ['S', 'u', false], 'PUT spaces/S/webhook', 'body', { body: { url: 'u', isActive: false } }],
  ['space.webhook.delete', ['S'], 'DELETE spaces/S/webhook', nothing],
  ['space.webhook.refreshSecret', ['S'], 'PUT spaces/S/webhook/refresh-secret', 'body'],
  ['space.oauth2client.get', ['S'], 'GET spaces/S/oauth2-client', 'body'],
  ['space.oauth2client.create', ['S'], 'POST spaces/S/oauth2-client', 'body'],
  ['space.oauth2client.delete', ['S'], 'DELETE spaces/S/oauth2-client', nothing],
];

/** Says yes or no. */
// oxfmt-ignore
const asking: Row[] = [
  ['room.verifyWaitingRoomTicket', [{ ...room, ticket: 't' }], 'POST spaces/S/rooms/R/waitroom/verify-ticket', { is: true }, { body: { ticket: 't' } }],
  ['user.checkPermission', ['S', 'record', 'read', 'C'], 'GET users/me/can?spaceId=S&object=record&objectId=C&action=read', { is: true }],
  ['user.checkIsSpaceModerator', ['S'], 'GET users/me/can?spaceId=S&object=space&action=update', { is: true }],
];

let client: PelQuintApiClient;
/**
 * The fake service reads this variable anew for each request, so assigning it inside a test
 * affects the requests that follow.
 */
let answer: FakeAnswer;
/**
 * Requests in the order they were sent. To start counting afresh, a test empties this array in
 * place, because a new array would not be the one being filled.
 */
let received: ReturnType<typeof fakeService>;
/**
 * Fake clock time of the latest request, from which the total waiting time between retries is
 * worked out.
 */
let lastRequestAt: number;

// Runs before each test, so a captcha provider, an answer or a recorded request from one test does
// not reach the next.
beforeEach(() => {
  // Fake timers come first, so that waits started by the client run on the fake clock and take no
  // real time.
  vi.useFakeTimers({ now: day });
  // Failure paths write to the console, for instance when a room chat token cannot be had. The
  // mocks keep the test output readable.
  vi.spyOn(console, 'error').mockReturnValue();
  vi.spyOn(console, 'warn').mockReturnValue();
  client = new PelQuintApiClient();
  answer = [200, body];
  // Attached to this client's own axios instance. The callback runs once per request, which is why
  // the time is noted here.
  received = fakeService(client.api, () => {
    lastRequestAt = Date.now();
    return answer;
  });
  // Vitest runs a function returned from `beforeEach` as cleanup after the test. `void` makes that
  // cleanup return undefined.
  return () => void vi.useRealTimers();
});

/** Calls a method by its path in the API client and waits for all retries. */
async function run(call: string, args: unknown[]) {
  // 'space.webhook.get' splits into three names; `pop` takes 'get' and leaves ['space',
  // 'webhook'].
  const names = call.split('.');
  const method = names.pop()!;
  // Walks from the client through the remaining names, here to `client.space.webhook`. A call with
  // two names takes one step.
  const family = names.reduce<any>((object, name) => object[name], client);
  // The method is called on its object, so `this` is right inside it. Both handlers are attached
  // at once, before time moves: a rejection during the timers below is then already handled and
  // becomes a plain value instead of an unhandled rejection.
  const outcome = family[method](...args).then(
    (result: unknown) => ({ result }),
    (failure: unknown) => ({ failure }),
  );
  // Must come before `outcome` is awaited. A retry waits on a fake timer, so awaiting first would
  // hang, as nothing would move the clock.
  await vi.runAllTimersAsync();
  return (await outcome) as { result?: any; failure?: any };
}

/**
 * The success test treats the five groups alike, because the fourth element of a row says what to
 * expect. The refusal tests below take the groups one by one.
 */
const everything = [...wrapped, ...textOnly, ...rejecting, ...rejectingWithText, ...asking];

// `%j` prints the arguments as JSON in the title. The default for `sent` covers rows of four
// elements.
test.each(everything)('%s %j sends %s', async (call, args, address, answered, sent = {}) => {
  const { result, failure } = await run(call, args);

  // Checked first, so that a rejected call shows its error instead of a puzzling mismatch on an
  // undefined result.
  expect(failure).toBeUndefined();
  // A success must not be repeated, and a method may not make a second request of its own.
  expect(received).toHaveLength(1);
  // Headers are split off because they are compared by a looser rule than the rest.
  const { headers, ...request } = received[0]!;
  // `toMatchObject` overlooks other properties, so the body gets its own check. A row that names a
  // timeout, such as 30,000 for `room.createRoom`, replaces the usual 10,000.
  expect(request).toMatchObject({ address, timeout: sent.timeout ?? 10_000 });
  // Compared with `toEqual`, so a surplus field fails. This is what shows that `space.updateSpace`
  // drops `accountId` and that `user.createUser` leaves out a blank phone and an empty `meta`.
  expect(request.body).toEqual(sent.body);
  // Keeps only the headers a row can speak about; others that the client adds are ignored. Names
  // are compared in lower case.
  const own = Object.entries(headers).filter(([name]) =>
    ['x-access-link', 'x-cj-id', 'x-captcha-provider'].includes(name),
  );
  // An unexpected header of the three fails too: without `sent.headers` the filtered set must be
  // empty.
  expect(Object.fromEntries(own)).toEqual(sent.headers ?? {});

  // A whole response carries more than is listed here, so it is matched in part. The 'data' kind
  // must be exactly one field holding the body, and 'body' uses `toBe`, which demands the very
  // object the service answered and not a copy.
  if (answered === 'response') expect(result).toMatchObject({ status: 200, headers: {}, data: body });
  else if (answered === 'data') expect(result).toEqual({ data: body });
  else if (answered === 'body') expect(result).toBe(body);
  else expect(result).toEqual(answered.is);
});

// Each group gets the same 403, so the differences between these tests are the differences between
// the ways of reporting failure.
describe('a refusal', () => {
  // Runs after the outer `beforeEach` and so replaces its 200 answer. The body has only a
  // sub-code, so the text 'forbidden' has to come from the status.
  beforeEach(() => void (answer = [403, { subCode: 'x' }]));

  // `errorDetails` is matched in part, by status and sub-code, while the outer `toEqual` rules out
  // further defined fields such as `data`.
  test.each(wrapped)('of %s is answered with its details', async (call, args) => {
    const { result } = await run(call, args);
    expect(result).toEqual({
      error: 'forbidden',
      errorDetails: expect.objectContaining({ status: 403, errorSubCode: 'x' }),
    });
  });
  // An exact match: a result that also carried `errorDetails` would fail, which keeps this group
  // apart from the one above.
  test.each(textOnly)('of %s is answered with its text', async (call, args) => {
    expect((await run(call, args)).result).toEqual({ error: 'forbidden' });
  });
  // The axios error must arrive unchanged, so that a caller can still read `response.status` from
  // it.
  test.each(rejecting)('of %s rejects as it is', async (call, args) => {
    expect(axios.isAxiosError((await run(call, args)).failure)).toBe(true);
  });
  // The failure must be an ordinary error and no longer an axios one. Comparing a pair shows both
  // facts at once when the test fails.
  test.each(rejectingWithText)('of %s rejects with its text', async (call, args) => {
    const { failure } = await run(call, args);
    expect([axios.isAxiosError(failure), failure.message]).toEqual([false, 'forbidden']);
  });
  // A refusal is an answer to the question here, so the call resolves with false and does not
  // reject.
  test.each(asking)('of %s means no', async (call, args) => {
    expect((await run(call, args)).result).toBe(false);
  });
});

// An unencoded slash would add segments, and '?' or '#' would cut the path short. The percent sign
// is encoded as well: '%2e%2e' becomes '%252e%252e', so a server that decodes once gets the given
// id back and not two dots.
test.each([
  ['../../users/me', 'GET spaces/..%2F..%2Fusers%2Fme'],
  ['a?b=c#d', 'GET spaces/a%3Fb%3Dc%23d'],
  ['%2e%2e', 'GET spaces/%252e%252e'],
])('the id %s stays one segment of the path', async (id, address) => {
  await run('space.getSpaceById', [id]);
  expect(received[0]?.address).toBe(address);
});

// Percent-encoding does not alter dots, and URL resolution treats '.' and '..' as steps in the
// path: `spaces/..` would lead out of `spaces`. Such ids therefore have to fail before a request
// is made.
test.each(['.', '..'])('the id %s is never sent', async (id) => {
  // The same error surfaces in two ways: `getSpaceById` turns it into `error`, while `getRoomById`
  // on the next line rejects. Both messages quote the id.
  expect((await run('space.getSpaceById', [id])).result.error).toContain(`"${id}"`);
  expect((await run('room.getRoomById', ['S', id])).failure.message).toContain(`"${id}"`);
  expect(received).toHaveLength(0);
});

// The last case has status 200 but an HTML page as its body, so the status alone must not count as
// a yes. Vitest spreads array cases into arguments only if each case is an array; the string among
// these keeps `[500]` whole in `given`.
test.each<FakeAnswer>([[500], 'network failure', [200, '<html>', { 'content-type': 'text/html' }]])(
  'a permission check that ends in %j says neither yes nor no',
  async (given) => {
    answer = given;
    // The exact match also proves that there is no `result`, so neither true nor false came back.
    expect(await run('user.checkIsSpaceModerator', ['S'])).toEqual({ failure: expect.any(Error) });
  },
);

// Contrasts reading with changing: a 404 for call data is asked for again, while a change of pins
// that failed on the network is sent just once.
test('a call that is not there yet is asked for eleven times; a failed pin change is not repeated', async () => {
  answer = [404];
  expect((await run('calls.fetchActiveCallData', ['S', 'R'])).result).toEqual({ error: 'not_found' });
  expect(received).toHaveLength(11);
  // Eleven requests have ten waits between them, which add up to 27,500 ms, or 2,750 ms on
  // average. Changing the number of attempts or a delay changes this sum.
  expect(lastRequestAt - day.getTime()).toBe(27_500);

  // Empties the shared array in place, so the next count covers only the pin request.
  received.length = 0;
  answer = 'network failure';
  expect((await run('calls.pinSlots', [{ ...room, pins: [] }])).result.error).toBe('connection_refused');
  expect(received).toHaveLength(1);
});

test('equal requests for past calls are one', async () => {
  // Both calls start before either is awaited, so the second is made while the first is still
  // under way.
  const [first, second] = await Promise.all([
    run('calls.fetchCalls', ['S', 'R', day]),
    run('calls.fetchCalls', ['S', 'R', day]),
  ]);
  expect(received).toHaveLength(1);
  // `toBe` shows that both callers hold the same object; one that altered its result would alter
  // the other's.
  expect(first.result).toBe(second.result);
});

// The provider stays set across both calls, yet only the first has the header, because only
// `requestChangeEmail` carries a captcha token. That gives the name first and undefined second.
test('captcha tokens travel with the name of their provider', async () => {
  client.user.setCaptchaProvider('yandex');
  await run('user.requestChangeEmail', ['e', 'c']);
  await run('user.changeEmail', ['t']);
  expect(received.map(({ headers }) => headers['x-captcha-provider'])).toEqual(['yandex', undefined]);
});

// The page holds a valid event and one of type 'lesson'. The valid one is not returned alone: the
// whole call answers with `error`. The pattern is tied to the end of the text only, so words may
// stand before it, but the id and type must close it.
test('an event of an unknown type fails with its whole page', async () => {
  answer = [200, { items: [event, { ...event, id: 'E7', type: 'lesson' }], total: 2 }];
  const { result } = await run('playbackEvents.fetchPlaybackEvents', [{ spaceId: 'S' }]);
  expect(result.error).toMatch(/Not compatible PlaybackEvent type: playbackEventId=E7, type=lesson$/);
});

// The quoted `filename` wins over `filename*` in the first case. The second holds UTF-8 bytes read
// as Latin-1, one character per byte, and must be decoded back. In the third, 'Ü' is byte DC, and
// with 'b' after it that is not valid UTF-8, so the name must stay as it is. The fourth has only
// the percent-encoded form. A header without a name, or no header, gives undefined.
test.each([
  [`attachment; filename="Отчёт 1.xlsx"; filename*=UTF-8''x`, 'Отчёт 1.xlsx'],
  [`attachment; filename="${Buffer.from('Отчёт 1.xlsx').toString('latin1')}"`, 'Отчёт 1.xlsx'],
  ['attachment; filename="Übersicht.xlsx"', 'Übersicht.xlsx'],
  [`attachment; filename*=UTF-8''%D0%9E%D1%82%D1%87%D1%91%D1%82.xlsx`, 'Отчёт.xlsx'],
  ['attachment', undefined],
  [undefined, undefined],
])('the name of a report sent as %s', (disposition, expected) => {
  // Called directly and not through `run`, because it only reads the given headers and returns at
  // once.
  expect(client.analytics.extractReportFilename({ 'content-disposition': disposition })).toBe(expected);
});

describe('a record', () => {
  test('is not changed without a change', async () => {
    // `record` consists of ids only, so there is nothing to change, and the method must reject
    // before it sends a request.
    const { failure } = await run('record.updateRecord', [record]);
    expect(failure.message).toBe('Name or PublicationStatus must be exists');
    expect(received).toHaveLength(0);
  });

  test('is downloaded by the desktop application', async () => {
    const downloadFileByUrl = vi.fn();
    // The presence of this global selects the desktop route. `onDownloadComplete` only has to
    // exist for this test.
    vi.stubGlobal('desktopApi', { downloadFileByUrl, onDownloadComplete: () => {} });
    // Here the body is the download address itself, a bare string.
    answer = [200, 'https://files.example/C'];
    await run('record.downloadRecord', [record]);
    // Undone before the assertion, so a failing one does not leave the stub in place for later
    // tests.
    vi.unstubAllGlobals();
    expect(downloadFileByUrl).toHaveBeenCalledWith('https://files.example/C');
  });

  // Both browser strings contain 'Safari/', so that word alone cannot tell them apart; the first
  // also has 'Chrome/', the second 'Version/'. The expected target is '_blank' for the first and
  // empty for the second.
  test.each([
    ['an ordinary browser itself, in a tab of its own', 'Chrome/140.0.0.0 Safari/537.36', '_blank'],
    ['Safari without one, which it would not open', 'Version/18.5 Safari/605.1.15', ''],
  ])('is downloaded by %s', async (_, browser, target) => {
    // Stands in for the anchor element and starts with an empty `target`, so '' in the second case
    // means that no new tab was asked for.
    const link = { href: '', target: '', click: vi.fn() };
    // Whatever element is asked for, the same object comes back, which lets the test inspect it
    // afterwards.
    vi.stubGlobal('document', { createElement: () => link });
    vi.stubGlobal('navigator', { userAgent: `Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) ${browser}` });
    answer = [200, 'https://files.example/C'];
    await run('record.downloadRecord', [record]);
    vi.unstubAllGlobals();
    expect(link).toMatchObject({ href: 'https://files.example/C', target });
    // Setting the address alone downloads nothing; the click starts it, and a second click would
    // start another download.
    expect(link.click).toHaveBeenCalledOnce();
  });
});
